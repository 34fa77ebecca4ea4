/*
 * Fades a message in for a few seconds when a tile was not collected, and picks the text by
 * whether the resource cards are full. Outside the world view it only logs.
 */
#include "world/hud/ParkPlayUI.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Log.h"
#include "services/inventory/InventoryManager.h"
#include "world/parkplay/ParkPlayTile.h"

namespace Orvex {

void ParkPlayUI::OnCreate() {
    SetAlpha(0);
    On<TileNotCollected>(&ParkPlayUI::OnTileNotCollected);
}

void ParkPlayUI::OnTileNotCollected() {
    if (_screens->CurrentScreenId() != kWorldView) return Log::Warning("not in worldview to see ParkPlayUI");
    SetTextKey(_inventoryManager->ResourceCardsFull() ? "Resource Garden disabled!<br>Resources Full."
                                                      : "Moving too fast for<br>Resource Gardens!");
    // Two running sequences would both drive the alpha; a new signal starts the time over.
    _show.Kill();
    _show = Sequence(*this)
                .Append(Fade(*this, 1, 0.2f).SetEase(Ease::InCirc))
                .Interval(5)
                .Append(Fade(*this, 0, 1).SetEase(Ease::InCirc))
                .Run();
}

}  // namespace Orvex
