#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class InventoryManager;

// Marks that say for which things the player has no more room.
class InventoryHeaderAlerts : public Component {
public:
    void OnCreate() override;

private:
    void Update();

    Slot<Picture> _cards{this, "cards"}, _resources{this, "resources"}, _games{this, "games"};
    Inject<InventoryManager> _inventoryManager;
};

}  // namespace Orvex
