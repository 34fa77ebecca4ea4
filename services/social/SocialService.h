#pragma once

#include "engine/core/Task.h"
#include "protocol/platform/Proxy.pb.h"
#include "rpc/BasePlatformApi.h"
#include "runtime/messages/Message.h"

namespace Orvex {

// Speaks with the social service through the game server. An operation is a line:
//
//   Task<AnswerTo<SocialAction::REMOVE_FRIEND>> SocialApi::RemoveFriend(std::string id) {
//       return Send<SocialAction::REMOVE_FRIEND>([&](auto& request) { request.set_player_id(id); });
//   }
template <auto Id>
using AnswerTo = std::optional<ReplyOf<Id>>;  // none when the service could not be reached

class SocialService : public BasePlatformApi {
protected:
    template <auto Id, class Fill>
    Task<AnswerTo<Id>> Send(Fill fill) {
        RequestOf<Id> inner;
        fill(inner);
        const auto reply = co_await Call<PlatformClientAction::PROXY_SOCIAL_ACTION>([&](auto& request) {
            request.set_action(int(Id));
            request.set_host("localhost");
            request.set_payload(MessageBytes(inner));
        });
        if (!reply.Result()) co_return AnswerTo<Id>();
        co_return ParseMessage<ReplyOf<Id>>(reply->payload());
    }
};

}  // namespace Orvex
