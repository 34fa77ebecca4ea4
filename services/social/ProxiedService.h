#pragma once

#include "engine/core/Task.h"
#include "rpc/BasePlatformApi.h"
#include "runtime/messages/Message.h"
#include "services/social/Answer.h"

namespace Orvex {

// Whether a service behind the game server did what was asked stands in its reply.
template <auto Id>
using AnswerTo = Answer<ReplyOf<Id>>;

// Speaks with a service that can only be reached through the game server. An operation is a line:
//
//   Task<AnswerTo<SocialAction::REMOVE_FRIEND>> SocialApi::RemoveFriend(const std::string& id) {
//       return Send<SocialAction::REMOVE_FRIEND>([&](auto& request) { request.set_player_id(id); });
//   }
class ProxiedService : public BasePlatformApi {
protected:
    template <auto Id, class Fill>
    Task<AnswerTo<Id>> Send(Fill fill, bool unbatched = false) {
        RequestOf<Id> request;
        fill(request);
        const auto payload = co_await Exchange(uint32_t(Id), MessageBytes(request), unbatched);
        if (!payload) co_return payload.Why();
        auto reply = ParseMessage<ReplyOf<Id>>(*payload);
        if (!reply) co_return Failure{"The reply can't be read", true};
        co_return std::move(*reply);
    }
    template <auto Id>
    Task<AnswerTo<Id>> Send() {
        return Send<Id>([](auto&) {});
    }

private:
    // How a request gets there, and what comes back.
    virtual Task<Answer<std::string>> Exchange(uint32_t action, std::string request, bool unbatched) = 0;
};

}  // namespace Orvex
