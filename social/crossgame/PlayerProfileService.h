#pragma once

#include "social/crossgame/PlayerProfileDetails.h"

namespace Orvex {

class Choices;
class SocialApi;

// Profiles across the maker's games. What fails says why.
class PlayerProfileService : public Service {
public:
    Task<Answer<PlayerProfileDetails>> GetPlayerProfile();
    Task<Answer<PlayerProfileDetails>> GetFriendProfile(std::string playerId);
    // As it came last; an empty one until then.
    const PlayerProfileDetails& CachedFriendProfile(const std::string& playerId) { return _known[playerId]; }
    // The game whose name stands on the player's own; empty once that is saved, else why it isn't.
    Task<std::string> UpdateAppKeyOfName(std::string appKey);

private:
    Inject<Choices> _choices;
    Inject<SocialApi> _social;
    std::map<std::string, PlayerProfileDetails> _known;
};

}  // namespace Orvex
