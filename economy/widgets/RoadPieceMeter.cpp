/*
 * Shows progress towards the next road piece as text and bar, first from the stats held in the
 * inventory, then from each stats signal.
 */
#include "economy/widgets/RoadPieceMeter.h"

#include "engine/text/Format.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void RoadPieceMeter::OnCreate() {
    On<PlayerStatsUpdatedSignal>([this](const PlayerStatsUpdatedSignal& signal) { Update(signal.Stats); });
    Update(_inventory->Held().Get<Inventory::PlayerStatsProto>());
}

void RoadPieceMeter::Update(const Inventory::PlayerStatsProto& stats) {
    // At least 1, because the bar divides by it.
    const int paces = std::max(int(_gameMaster->RoadEarnPaces()), 1);
    const bool isFull = _inventoryManager->RoadPiecesFull();
    // With no room for more roads the bar stays full whatever was walked. Otherwise 30 of 100
    // paces give "30/100m" and 0.3, and progress beyond the goal is capped.
    const int walked = isFull ? paces : std::min(int(stats.road_progress()), paces);
    if (isFull)
        _text->SetTextKey("ROADS FULL");
    else
        _text->SetText(Format("{0}/{1}m", walked, paces));
    _progress->SetValue(float(walked) / float(paces));
}

}  // namespace Orvex
