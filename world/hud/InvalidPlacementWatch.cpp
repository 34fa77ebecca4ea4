/*
 * Queues each SpawnedInvalidPlacement that is signalled and offers MapMoments a turn while one
 * waits or the solo settlement is invalid. Each turn of GiveBack deals with one case, the
 * settlement first, and leaves the rest queued.
 */
#include "world/hud/InvalidPlacementWatch.h"

#include "protocol/player/PlayerRpc.pb.h"
#include "services/inventory/InventoryManager.h"
#include "world/hud/MapMoments.h"
#include "world/objects/panels/InvalidPlacementUi.h"

namespace Orvex {

void InvalidPlacementWatch::OnCreate() {
    On<SpawnedInvalidPlacement>([this](const auto& placement) { _found.push_back(placement); });
    _moments->Add(*this, {.isDue = [this] { return HasInvalidSettlement() || !_found.empty(); },
                          .play = [this] { return GiveBack(); }});
}

bool InvalidPlacementWatch::HasInvalidSettlement() const {
    return _inventoryManager->HasSoloSettlement() && !_inventoryManager->SoloSettlement().is_valid() &&
           InvalidPlacementUi::IsNeeded(*_inventoryManager, {});
}

Task<> InvalidPlacementWatch::GiveBack() {
    if (HasInvalidSettlement()) co_return Fire(kInvalidPlacement.With({}));
    // Not empty here: without an invalid settlement, isDue holds only while something is queued.
    const SpawnedInvalidPlacement placement = _found.front();
    // Removed even if no longer needed, or the turn would stay due.
    _found.erase(_found.begin());
    if (InvalidPlacementUi::IsNeeded(*_inventoryManager, placement)) Fire(kInvalidPlacement.With(placement));
    co_return;
}

}  // namespace Orvex
