#pragma once

#include "engine/ui/Widgets.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerInventoryUpdate;

// How far the player has walked towards the next piece of road.
class RoadPieceMeter : public Component {
public:
    void OnCreate() override;

private:
    void Update(const Inventory::PlayerStatsProto& stats);

    Slot<Label> _text{this, "text"};
    Slot<ProgressBar> _progress{this, "progress"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
