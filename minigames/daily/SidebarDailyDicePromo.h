#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class HarvestApi;
class InventoryManager;
class IQuestSidebar;
class PlayerProfileManager;
class ScreenHistoryManager;

// Offers the dice of the day beside the map, as soon as there are some.
class SidebarDailyDicePromo : public Service {
public:
    void OnCreate() override;

private:
    Task<> Live();
    Task<> Offer();
    Task<> Play();

    Inject<HarvestApi> _harvest;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerProfileManager> _gates;
    Inject<ScreenHistoryManager> _history;
    Inject<IQuestSidebar> _sidebar{Need::Optional};
    bool _isTapped = false;
};

}  // namespace Orvex
