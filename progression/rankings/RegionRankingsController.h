#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/BarGraph.h"
#include "app/widgets/UITimer.h"
#include "progression/rankings/GlobalMap.h"

namespace Orvex {

class PlayerApi;
class RegionMapApi;
class SeasonUtility;
class ScoreResponse;

// How the season stands around the player and in the world, and what the player has done for it.
class RegionRankingsController : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& place) override;

private:
    void ShowPage(bool isGlobal);
    Task<> LoadRegion();
    Task<> LoadPoints();
    void Follow(ScoreResponse& scores);
    void ShowScores(const ScoreResponse& scores);

    Slot<Button> _backButton{this, "backButton"};
    Slot<UI::UITimer> _countdown{this, "countdown"};
    Slot<ToggleGroup> _tabs{this, "tabs"};
    Slot<Toggle> _localToggle{this, "localToggle"}, _globalToggle{this, "globalToggle"};
    Slot<Label> _region{this, "region"}, _leader{this, "leader"}, _points{this, "points"};
    Slot<GlobalMap> _globe{this, "globe"};
    Slot<BarGraph> _standings{this, "standings"};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _players;
    Inject<RegionMapApi> _regions;
    Inject<SeasonUtility> _season;
    std::string _shown;  // the region whose scores are in sight
    Task<> _loading;
};

}  // namespace Orvex
