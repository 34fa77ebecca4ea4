/*
 * Shows or hides its element depending on whether the features it requires are open. Enabling just
 * marks it as stale, and the next update refreshes it; the inventory signal does so directly.
 * Refresh applies the chosen action and then runs OnFeatureToggled, even if nothing has changed.
 */
#include "app/widgets/FeatureLockedItem.h"

#include "engine/core/Node.h"
#include "engine/ui/Canvas.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/IInventoryManager.h"

namespace Orvex {

// Also heard while switched off, so that the element can come back.
void FeatureLockedItem::OnCreate() { On<InventoryApiUpdatedSignal>(&FeatureLockedItem::Refresh); }

bool FeatureLockedItem::IsAvailable() const {
    const auto all = [](const auto& features, auto&& isOpen) {
        return std::all_of(features.begin(), features.end(), isOpen);
    };
    // An empty list counts as met, so an item without requirements is available. A service that is
    // absent fails any requirement listed for it.
    return all(RequiredFeatures,
               [&](auto& flag) {
                   return _inventoryManager && _inventoryManager->IsClientFeatureAvailable(flag);
               }) &&
           all(GmtFeatureRequirements, [&](auto flag) { return _gmt && _gmt->IsFeatureEnabled(flag); }) &&
           all(LevelUpFeatureRequirements, [&](auto feature) {
               return _playerProfileManager && _playerProfileManager->CheckFeatureUnlocked(feature);
           });
}

void FeatureLockedItem::Refresh() {
    // With InvertValue set, an available item gives true != true and is hidden.
    const bool shown = IsAvailable() != InvertValue;
    switch (Action) {
        case ToggleAction::DISABLE:
            Host().SetActive(shown);
            break;
        case ToggleAction::FADE_CANVAS_GROUP:
            Host().GetOrAdd<CanvasGroup>().SetShown(shown);
            break;
        case ToggleAction::DISABLE_CANVAS:
            Host().GetOrAdd<Canvas>().SetEnabled(shown);
            break;
        case ToggleAction::NONE:
            break;
    }
    // Cleared after the switch, since SetActive may lead to OnEnable, which marks it again.
    _stale = false;
    OnFeatureToggled.Run(shown);
}

}  // namespace Orvex
