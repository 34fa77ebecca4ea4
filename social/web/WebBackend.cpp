/*
 * Asks the game server for a web token and fetches addresses over HTTP, each as a coroutine that
 * gives a text or a Failure with a reason. The two calls share no state: Get takes its address as
 * it is, so a token has to be in it already. Details of a failed fetch go to the log, while the
 * caller gets one fixed text.
 */
#include "social/web/WebBackend.h"

#include "engine/net/Http.h"
#include "protocol/platform/WebToken.pb.h"
#include "rpc/calls/Platform.h"
#include "runtime/log/Log.h"
#include "social/web/WebView.h"

namespace Orvex {

using Corvane::Platform::Debugging::Log;

Task<Answer<std::string>> WebBackend::GetWebToken() {
    const auto reply = co_await Call<PlatformClientAction::GET_WEB_TOKEN_ACTION>(
        [](auto& request) { request.set_client_id(kClientId); },
        {.IgnoreErrorMessage = kAnyRefusal});  // the caller tells
    // Tested before Success, so that the text below is built from the reply's own status only when
    // the call didn't time out.
    if (reply.TimedOut()) co_return Failure{std::string(EnumName(reply.Status()))};
    if (!reply.Success())
        co_return Failure{"Error getting web token: " + reply->Status_Name(reply->status())};
    co_return reply->access_token();
}

Task<Answer<std::string>> WebBackend::Get(std::string address) {
    const std::string place = address.substr(0, address.find('?'));
    HttpReply reply = co_await _http->Send(HttpRequest(std::move(address)));
    // A 404 ends in the second branch, a 204 in the third; only 200 returns the body, and the rest
    // fall through to the Failure.
    if (reply.NetworkError())
        Log::ErrorToChannel(kHearthlightLog, "Web request failed with network error. URL: {0} error: {1}",
                            place, reply.error);
    else if (reply.status >= 400)
        Log::ErrorToChannel(kHearthlightLog, "Web request failed with HTTP error. URL: {0} error:  {1}",
                            place, reply.status);
    else if (reply.status != 200)
        Log::ErrorToChannel(kHearthlightLog,
                            "Web request failed with unexpected response code.  Expected: {0} Actual: {1}",
                            200, reply.status);
    else {
        Log::VerboseToChannel(kHearthlightLog, "Successful request. content: {0} bytes uri: {1}",
                              reply.body.size(), place);
        co_return std::move(reply.body);
    }
    co_return Failure{"Error requesting URI"};
}

}  // namespace Orvex
