#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/Answer.h"

namespace Corvane::Platform::Protos {
enum UpdateIncomingGameInviteRequest_NewStatus : int;
}

namespace Orvex {

class SocialApi;

// Friends want the player to try another of the maker's games.
struct GameInvite {
    std::string AppKey;
    std::vector<std::string> FriendUsernames;
    bool IsSeen = false;
};

class GameInviteService : public Service {
public:
    // None where that isn't in use.
    Task<Answer<std::vector<GameInvite>>> GetGameInvites();
    // An invitation that was seen remains, one that was read is gone. Ends with nothing, or with why it
    // failed.
    Task<std::string> UpdateGameInvite(
        std::string appKey, Corvane::Platform::Protos::UpdateIncomingGameInviteRequest_NewStatus status);

private:
    Inject<SocialApi> _social;
};

}  // namespace Orvex
