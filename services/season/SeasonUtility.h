#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "engine/text/DateTime.h"

namespace Engine {
class StoredSettings;
}
namespace Orvex::Season {
class SeasonProto;
}

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class PlayerApi;
class PlayerInventoryUpdate;
class PlayerProfileManager;

// Which season runs, which one is over, and whether the player takes part.
class SeasonUtility : public Service {
public:
    // False until the player's records and a season are there.
    bool IsKnown() const;
    // The player takes part in the season that runs now.
    bool IsJoined() const;
    // The player's season is over and no other runs yet: nothing scores.
    bool IsBreak() const;
    bool HasCurrentSeason() const;
    const Season::SeasonProto& Current() const;
    // The season whose results the player has before them, and the one to join; without an id when there is
    // none.
    const Season::SeasonProto& Ended() const;
    const Season::SeasonProto& Upcoming() const;

    Engine::Ticks CurrentSeasonTimeLeft() const;  // below 0 when it is over
    int CalculateSeasonDay() const;               // the first one is 0
    // The gift of this day waits for the player.
    bool HasDailyReward() const;
    // By hours before the end, the last ones first.
    struct MinigameBoostInfo {
        uint32_t Hours;
        float Multiplier;
    };
    std::vector<MinigameBoostInfo> MinigameBoostInfos() const;
    float CurrentMinigameBonusMultiplier() const;

    // Asks which seasons there are by now: the one that was to come may be over, too.
    Task<> ReadAnew();
    // Moves the player into the season that comes next, with everything that the last one still had for them.
    // False when that did not work: it can be tried again. Goes on when whoever asked is gone.
    Task<bool> Join(std::vector<std::string> cardIds = {});

    // What the last one has brought, until it is the player's.
    bool HasUnclaimedReward() const;
    Task<> CollectReward();

private:
    const std::string& JoinedId() const;
    bool TookPartInCurrent() const;

    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<StoredSettings> _settings;
};

}  // namespace Orvex
