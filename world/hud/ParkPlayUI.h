#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class InventoryManager;
class ScreenHistoryManager;

// Says why a garden's tile under the player's feet gives nothing.
class ParkPlayUI : public Label {
public:
    void OnCreate() override;

private:
    void OnTileNotCollected();

    Inject<InventoryManager> _inventoryManager;
    Inject<ScreenHistoryManager> _screens;
    Tween _show;
};

}  // namespace Orvex
