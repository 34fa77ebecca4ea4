/*
 * Declares the screen that pairs a local strategy map with the season's regional and worldwide
 * standings. It opens for a place given as a string, and two toggles stand for its local and
 * global sides. The Slot members tie the code to layout elements by the names in quotes, while the
 * Inject members bring in the services that supply regions, scores, totems and deals. Work that
 * has to wait is declared as Task, and the plain methods return at once. The region in sight, the
 * chosen filter and the running flows are kept as members, shared by these methods.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UITimer.h"
#include "engine/core/Flow.h"
#include "progression/rankings/GlobalMap.h"
#include "progression/rankings/LocalMap.h"
#include "progression/rankings/LocalMapMarkers.h"
#include "progression/rankings/MapToolpinOverlay.h"
#include "progression/rankings/RankingsBarGraph.h"
#include "progression/season/SeasonClockUi.h"

namespace Orvex {

// These appear below only as references or inside Inject and Ref, so the header gets by without
// including theirs. Types held in a Slot, such as LocalMap, do have their headers included.
class Deals;
class RegionAreas;
class ScoreResponse;
class SeasonUtility;
class StrategyMapLessons;

// How the season stands around the player, on a map of the land with everything worth a visit, and in the
// world, with what the player has done for it.
class RegionRankingsController : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    // Whoever knows of a place may open the map there.
    void OnOpen(const std::string& place) override;
    void OnBackKey() override;

private:
    void ShowPage(bool isGlobal);
    const std::string& HomeRegion() const;
    Task<> ShowHome();
    void GoTo(const LatLng& place);
    void FollowRegion();
    Task<> LoadPoints();
    // Takes the response as changeable, whereas ShowScores gets it const and can only read it.
    void Follow(ScoreResponse& scores);
    void ShowScores(const ScoreResponse& scores);
    void Select(const StrategyMapPin::Settings* pin);
    void Tap(glm::vec2 at);
    void Say(const char* text);
    void ExplainPoints();
    Task<> Do(MapToolpinOverlay::Deed deed);

    void ShowFilters();
    void Choose(PinFilter filter);

    // Each string has to match an element's name in the layout, so renaming one means renaming
    // both.
    Slot<Button> _backButton{this, "backButton"}, _playerButton{this, "playerButton"},
        _totemButton{this, "totemButton"}, _homeButton{this, "homeButton"}, _soloButton{this, "soloButton"},
        _pointsButton{this, "pointsButton"}, _giftsButton{this, "giftsButton"},
        _worldMapButton{this, "worldMapButton"};
    Slot<Element> _giftIsDue{this, "giftIsDue"};
    Slot<Row> _filters{this, "filters"};
    Slot<UI::UITimer> _countdown{this, "countdown"};
    Slot<SeasonClockNumbers> _clock{this, "clock"};
    Slot<ToggleGroup> _tabs{this, "tabs"};
    Slot<Toggle> _localToggle{this, "localToggle"}, _globalToggle{this, "globalToggle"};
    Slot<Element> _top{this, "top"}, _local{this, "local"}, _global{this, "global"}, _scores{this, "scores"},
        _searching{this, "searching"}, _home{this, "home"};
    Slot<Label> _summary{this, "summary"}, _homeName{this, "homeName"}, _isHome{this, "isHome"},
        _region{this, "region"}, _leader{this, "leader"}, _points{this, "points"}, _red{this, "red"},
        _blue{this, "blue"}, _yellow{this, "yellow"}, _notice{this, "notice"};
    Slot<GlobalMap> _globe{this, "globe"};
    Slot<RankingsBarGraph> _standings{this, "standings"}, _homeStandings{this, "homeStandings"};
    Slot<UI::UrlImageLoader> _homePhoto{this, "homePhoto"};
    Slot<LocalMap> _map{this, "map"};
    Slot<LocalMapMarkers> _markers{this, "markers"};
    Slot<MapToolpinOverlay> _overlay{this, "overlay"};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<Map> _world;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RegionAreas> _areas;
    Inject<RegionMapApi> _regions;
    Inject<SeasonUtility> _season;
    Inject<TotemsController> _totems;
    std::string _shown;  // the region whose scores are in sight
    LatLng _regionsAskedAt;
    // Starts at All, the filter under which StrategyMapPin::Passes lets every pin through.
    PinFilter _filter = PinFilter::All;
    // Kept as members because a Flow held in a local variable would end with the method that
    // started it.
    Flow _lesson, _hand;
    // Its Teach method needs a LocalMap and LocalMapMarkers, the types that _map and _markers
    // hold.
    Ref<StrategyMapLessons> _lessons;
    Tween _fading;
};

}  // namespace Orvex
