#pragma once

#include "engine/ui/Widgets.h"
#include "progression/rankings/FactionScore.h"
#include "progression/rankings/GlobalMap.h"
#include "services/player/Standings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class HarvestApi;
class PlayerApi;
class PlayerInventoryUpdate;
class RegionMapApi;
class SoundManager;

// What the place of the player's faction is worth to them, in the world and then in their region. The server
// pays it with the next season.
class ClaimExplorerPointsUi : public Component {
public:
    // Until the player has seen both.
    Task<> Claim(std::string seasonId);

private:
    Task<> Show(Standings standings, std::string place, std::array<int, 3> worth);
    // By place, as the loot packages of that map have it.
    template <class Places>
    std::array<int, 3> WorthOf(const Places& lootIds) const;

    Slot<Label> _title{this, "title"}, _points{this, "points"}, _notice{this, "notice"};
    Slot<GlobalMap> _globe{this, "globe"};
    Slot<Element> _region{this, "region"};
    Slot<FactionScore> _first{this, "first"}, _second{this, "second"}, _third{this, "third"};
    Slot<Label> _firstWorth{this, "firstWorth"}, _secondWorth{this, "secondWorth"},
        _thirdWorth{this, "thirdWorth"};
    Slot<Button> _nextButton{this, "nextButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _players;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RegionMapApi> _regions;
    Inject<SoundManager> _sound;
    bool _hasContributed = false;
    int _tally = 0;
};

}  // namespace Orvex
