/*
 * Runs the guide's lessons on the strategy map and records which ones are finished. Teach picks at
 * most one lesson per call: the surroundings first, and the filter button only once that one is
 * done. PointAt adds a hint on an offered button after the map lesson. Completed tutorial steps
 * are the only memory between calls, so where a step is marked decides whether a lesson that was
 * cut short comes back.
 */
#include "progression/rankings/StrategyMapLessons.h"

#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/TutorialState.h"
#include "progression/rankings/LocalMap.h"
#include "progression/rankings/LocalMapMarkers.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/InventoryManager.h"
#include "world/hud/SettlementNavigationPanel.h"

namespace Orvex {

static constexpr const char *kMapKnown = "STRATEGY_MAP_INTRO_FINISH",
                            *kFiltersKnown = "STRATEGY_FIND_COMMUNITY_SETTLEMENT_INITIAL_SCREEN";

bool StrategyMapLessons::IsDone(const char* step) const {
    return _inventoryManager->IsTutorialStepCompleted(step);
}

// The map lesson blocks the filter lesson: while kMapKnown is open, this returns even if
// TOTEMS_INTRO isn't done yet and nothing was shown.
Task<> StrategyMapLessons::Teach(LocalMap& map, LocalMapMarkers& markers, Button& filterButton) {
    if (_chain->Version() != MainQuestVersion::V3 || !_inventoryManager->CanShowTotem()) co_return;
    if (!IsDone(kMapKnown)) {
        if (IsDone("TOTEMS_INTRO")) co_await ShowSurroundings(map, markers);
        co_return;
    }
    if (IsDone(kFiltersKnown) ||
        !_inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW_SETTLEMENTS) ||
        !_gameMaster->IsFeatureEnabled("NEAREST_SETTLEMENT_FEATURE"))
        co_return;
    constexpr bool kAtTop = true;  // below are the filters
    Tutorial::At(TutorialState::PhaseSettlementNavigationStart);
    // Held in a variable so that the words stay up while the click below is awaited; they end with
    // this routine.
    const Flow words = _modules->Dialogue("Are you looking for a settlement? Tap here, and you see them all.",
                                          ModuleSpawner::Display::WaitForInput, "", kAtTop);
    Tutorial::At(TutorialState::PhaseSettlementNavigationReadyTap);
    co_await _modules->Click(filterButton);
    Tutorial::At(TutorialState::PhaseSettlementNavigationEnd);
    // Marked only after the click, so a player who leaves earlier gets the lesson again.
    for (const char* step : {kFiltersKnown, "SETTLEMENT_NAVIGATION"}) _chain->CompleteTutorialStep(step);
}

// Here the steps are marked before the click, unlike in Teach: the hint comes once, even if the
// player ignores it.
Task<> StrategyMapLessons::PointAt(Button& offered) {
    if (_chain->Version() != MainQuestVersion::V3 || !_inventoryManager->CanShowTotem() ||
        !IsDone(kMapKnown) || IsDone(kWayToSettlementKnown[1]))
        co_return;
    for (const char* step : kWayToSettlementKnown) _chain->CompleteTutorialStep(step);
    co_await _modules->Click(offered);
}

Task<> StrategyMapLessons::ShowSurroundings(LocalMap& map, LocalMapMarkers& markers) {
    using enum ModuleSpawner::Display;
    const Tutorial tutorial(*this);
    // Fixed at the start, so moving the map during the dialogue doesn't change where distances are
    // measured from.
    const LatLng here = map.Middle();
    const auto find = [&] { return markers.Nearest(StrategyMapPin::EntityTypes::ResourceCenter, here); };
    {
        const Flow words = _modules->Dialogue("Let me see what there is around you ...", WaitForInput);
        // Ends at the first resource center found, or when the search is over without one. The
        // block around it takes the waiting words away before the next dialogue.
        co_await Until([&] { return find() || markers.HasSearched(); });
    }
    // Returns without marking kMapKnown, so the lesson is tried again on a later visit.
    if (!find()) {
        co_await _modules->Dialogue("No resource center far and wide! Look again when you are elsewhere.");
        co_return;
    }
    co_await _modules->Dialogue("This is the land around you. And there is a resource center!", WaitForInput,
                                "Show me");
    map.GlideTo(find()->Location);
    co_await Seconds(1);
    co_await _modules->Dialogue("Tap any place, and your totem can go there while you stay where you are.");
    _chain->CompleteTutorialStep(kMapKnown);
}

}  // namespace Orvex
