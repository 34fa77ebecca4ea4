/*
 * Carries the player's running boosts over to the effects on the map. Inventory changes and opened
 * screens both lead to Refresh, which compares each state with the one last passed on and calls
 * the effects only where it differs.
 */
#include "economy/boosts/PlayerBoostEffectsController.h"

#include "app/screens/ScreenHistoryManager.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "services/inventory/InventoryManager.h"

namespace Orvex {

void PlayerBoostEffectsController::OnCreate() {
    On<InventoryApiUpdatedSignal>(&PlayerBoostEffectsController::Refresh);
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        _isOnMap = signal.Screen == kWorldView;
        Refresh();
    });
}

void PlayerBoostEffectsController::Refresh() {
    // Leaves before the remembered states are touched, so the first Refresh that finds effects
    // still passes on what is active.
    if (!_effects) return;
    const bool isShowing = _isOnMap && _inventoryManager->IsBoostActive(Modifier::PLAYER_SCROLLS);
    // This one also depends on the map being open. Leaving it hides the scout although the boost
    // runs on; coming back shows it and searches for targets anew.
    if (std::exchange(_isShowing, isShowing) != isShowing) {
        _effects->ShowScout(isShowing);
        if (isShowing) _effects->SearchForTargets();
    }
    const bool hasRange = _inventoryManager->IsBoostActive(Modifier::SCOUT);
    if (std::exchange(_hasRange, hasRange) != hasRange) _effects->SetRangeBoosted(hasRange);
    const bool hasParks = _inventoryManager->IsBoostActive(Modifier::PARK_HARVEST);
    if (std::exchange(_hasParks, hasParks) != hasParks) _effects->SetParkHarvester(hasParks);
}

// Any enabled BoostWidget of this type answers the signal with a ripple.
void PlayerBoostEffectsController::ReportScouted() {
    Fire(BoostActivitySignal{Modifier::PLAYER_SCROLLS, 2, 1});
}

}  // namespace Orvex
