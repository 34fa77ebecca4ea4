#pragma once

#include "engine/core/Task.h"
#include "platform/plugin/AuthManager.h"
#include "protocol/platform/Proxy.pb.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Platform.h"
#include "runtime/messages/Message.h"

namespace Orvex {

// None when the social service could not be reached. Whether it did what was asked stands in the answer.
template <auto Id>
using AnswerTo = std::optional<ReplyOf<Id>>;

// Speaks with the social service through the game server. An operation is a line:
//
//   Task<AnswerTo<SocialAction::REMOVE_FRIEND>> SocialApi::RemoveFriend(const std::string& id) {
//       return Send<SocialAction::REMOVE_FRIEND>([&](auto& request) { request.set_player_id(id); });
//   }
class SocialService : public BasePlatformApi {
protected:
    template <auto Id, class Fill>
    Task<AnswerTo<Id>> Send(Fill fill, bool unbatched = false) {
        RequestOf<Id> inner;
        fill(inner);
        const auto wrap = [&](auto& request) {
            request.set_action(uint32_t(Id));
            request.set_host(_authManager->ServerHostPort());
            request.set_payload(MessageBytes(inner));
        };
        const ProcessActionParams params{.Unbatched = unbatched};
        const auto reply = co_await Call<PlatformClientAction::PROXY_SOCIAL_ACTION>(wrap, params);
        if (!reply.Result()) co_return std::nullopt;
        co_return ParseMessage<ReplyOf<Id>>(reply->payload());
    }
    template <auto Id>
    Task<AnswerTo<Id>> Send() {
        return Send<Id>([](auto&) {});
    }

private:
    Inject<Corvane::Platform::Mimeo::AuthManager> _authManager;
};

}  // namespace Orvex
