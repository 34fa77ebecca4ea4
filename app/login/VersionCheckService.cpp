/*
 * Posts the client's version and platform to the server and turns the reply into one Result. The
 * status is judged before the body, and only a body that cannot be parsed leads to another
 * request. Whatever brings no verdict ends as WwwFailure.
 */
#include "app/login/VersionCheckService.h"

#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "protocol/platform/ClientUpgrade.pb.h"
#include "rpc/MimeoInstaller.h"
#include "runtime/messages/Message.h"

namespace Orvex {

using namespace Corvane::Platform::Rpc;

auto VersionCheckService::RunVersionCheck(double forceTimeout) -> Task<Result> {
    constexpr int kMaxWwwRetries = 3;  // of answers that nobody can read
    ClientUpgradeRequestProto request;
    request.set_version(_device->appVersion);
    request.set_operating_system(OS_ANDROID);
    HttpRequest post("https://" + _server->Host + "/client_upgrade");
    post.Body(request.SerializeAsString(), "application/octet-stream")
        .Header("Accept: application/octet-stream")
        .Timeout(forceTimeout);
    for (int tries = 0; tries < kMaxWwwRetries; ++tries) {
        const HttpReply reply = co_await _http->Send(post);
        // A dead connection ends the loop after one request, while three unreadable answers use up
        // all three tries.
        if (reply.NetworkError()) break;
        if (reply.status == 403) co_return Result::Forbidden;
        if (reply.status == 400) co_return Result::InvalidParams;
        ClientUpgradeResponseProto answer;
        if (ParseMessage(reply.body, answer))
            co_return answer.needs_upgrade() ? Result::OutOfDate : Result::UpToDate;
    }
    co_return Result::WwwFailure;
}

}  // namespace Orvex
