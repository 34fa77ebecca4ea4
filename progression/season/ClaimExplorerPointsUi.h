#pragma once

#include "app/widgets/UrlImageLoader.h"
#include "progression/rankings/FactionScore.h"
#include "progression/rankings/GlobalMap.h"
#include "services/player/Standings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class Effects;
class HarvestApi;
class PlayerApi;
class PlayerInventoryUpdate;
class RegionMapApi;
class SoundManager;

// Counts what the place of the player's faction is worth to them. The server pays it with the next season.
class ExplorerPointsCounter : public Component {
protected:
    // By place, in the whole world or in a region.
    std::array<int, 3> Worth(bool isWorld) const;
    void Reset();
    // They fly from there to the counter.
    Task<> Count(int points, float apart, const Element& from);

    Slot<Label> _points{this, "points"};
    Slot<UI::UrlImageLoader> _photo{this, "photo"};  // of the region
    Slot<Button> _nextButton{this, "nextButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<HarvestApi> _harvest;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RegionMapApi> _regions;
    Inject<SoundManager> _sound;

private:
    Task<> Receive(glm::vec2 from);  // one, from that point of the screen

    Inject<Effects> _effects;
    int _tally = 0;
};

// In the world, and then in the player's region.
class ClaimExplorerPointsUi : public ExplorerPointsCounter {
public:
    // Until the player has seen both.
    Task<> Claim(std::string seasonId);

private:
    Task<> Show(Standings standings, std::string place, std::array<int, 3> worth);

    Slot<Label> _title{this, "title"}, _notice{this, "notice"};
    Slot<GlobalMap> _globe{this, "globe"};
    Slot<Element> _region{this, "region"};
    Slot<FactionScore> _first{this, "first"}, _second{this, "second"}, _third{this, "third"};
    Slot<Panel> _firstRow{this, "firstRow"}, _secondRow{this, "secondRow"}, _thirdRow{this, "thirdRow"};
    Slot<Label> _firstWorth{this, "firstWorth"}, _secondWorth{this, "secondWorth"},
        _thirdWorth{this, "thirdWorth"};
    bool _hasContributed = false;
};

// The first generation of it, with both on one page.
class ClaimExplorerPointsUi_V1 : public ExplorerPointsCounter {
public:
    Task<> Claim(std::string seasonId);

private:
    Task<> Show(Standings standings, Slot<Label>& place, std::array<int, 3> worth);

    Slot<GlobalMap> _globe{this, "globe"};
    Slot<Element> _around{this, "around"};
    Slot<Label> _region{this, "region"}, _placeInWorld{this, "placeInWorld"},
        _placeAround{this, "placeAround"};
};

}  // namespace Orvex
