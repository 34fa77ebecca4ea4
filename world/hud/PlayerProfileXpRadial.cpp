/*
 * Fills the ring with the progress to the next level, on enabling and again with each inventory
 * update signal.
 */
#include "world/hud/PlayerProfileXpRadial.h"

#include "services/inventory/InventorySignals.h"
#include "services/player/PlayerProfileManager.h"

namespace Orvex {

void PlayerProfileXpRadial::OnEnable() {
    On<InventoryApiUpdatedSignal>(&PlayerProfileXpRadial::Refresh);
    Refresh();
}

void PlayerProfileXpRadial::Refresh() {
    _ring->SetFillAmount(Scope().Get<PlayerProfileManager>().ProgressToNextLevel());
}

}  // namespace Orvex
