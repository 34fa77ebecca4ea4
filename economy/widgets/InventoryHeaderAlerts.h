#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class InventoryManager;

// Marks that say for which things the player has no more room.
class InventoryHeaderAlerts : public Component {
public:
    enum Kind { Cards, Resources, Games };

    void OnCreate() override;
    // What the screen counts beside them needs no mark.
    void LeaveOut(Kind counted);

private:
    void Update();

    Slot<Picture> _cards{this, "cards"}, _resources{this, "resources"}, _games{this, "games"};
    Inject<InventoryManager> _inventoryManager;
    std::optional<Kind> _counted;
};

}  // namespace Orvex
