#pragma once

#include "engine/core/Task.h"
#include "platform/plugin/AuthManager.h"
#include "rpc/BasePlatformApi.h"
#include "runtime/messages/Message.h"
#include "services/social/Answer.h"

namespace Orvex {

// Whether the social service did what was asked stands in its reply.
template <auto Id>
using AnswerTo = Answer<ReplyOf<Id>>;

// Speaks with the social service through the game server: the only way there. An operation is a line:
//
//   Task<AnswerTo<SocialAction::REMOVE_FRIEND>> SocialApi::RemoveFriend(const std::string& id) {
//       return Send<SocialAction::REMOVE_FRIEND>([&](auto& request) { request.set_player_id(id); });
//   }
class SocialService : public BasePlatformApi {
public:
    // The player is banned there: whatever is asked of this object fails at once from then on.
    bool HasReceivedAccessDeniedError() const { return _isDenied; }

protected:
    template <auto Id, class Fill>
    Task<AnswerTo<Id>> Send(Fill fill, bool unbatched = false) {
        RequestOf<Id> request;
        fill(request);
        const auto payload = co_await Exchange(uint32_t(Id), MessageBytes(request), unbatched);
        if (!payload) co_return Failure{payload.Error()};
        auto reply = ParseMessage<ReplyOf<Id>>(*payload);
        if (!reply) co_return Failure{"The reply can't be read"};
        co_return std::move(*reply);
    }
    template <auto Id>
    Task<AnswerTo<Id>> Send() {
        return Send<Id>([](auto&) {});
    }

private:
    Task<Answer<std::string>> Exchange(uint32_t action, std::string request, bool unbatched);

    Inject<Corvane::Platform::Mimeo::AuthManager> _authManager;
    std::string _assignedHost;  // which the service wants to be asked at
    bool _isDenied = false;
};

}  // namespace Orvex
