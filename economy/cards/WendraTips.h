#pragma once

#include "engine/core/Scoped.h"
#include "engine/text/EnumNames.h"

namespace Orvex {

class CraftingUtility;
class DevCardCollection;
class InventoryManager;
class PlayerInventoryUpdate;
class PlayerProfileManager;
enum class Gate;

// When a player no longer needs what the guide tells.
enum class WendraCondition { None, Display, Resource, ExplorerPoints, Gold, Feature, Buildings, TradeBoxes };

struct WendraTip {
    int tab;  // of the backpack
    WendraCondition condition;
    const char* text;
    int min = 0, max = 0;  // with a most, below that; else from the least on
    std::vector<std::string_view> features = {};
    std::optional<Gate> gate = {};
};

// The guide's hints on the tabs of the backpack.
class WendraTips : public Service {
public:
    // Null when there is nothing to be said there.
    const WendraTip* Find(int tab) const;
    void Dismiss(const WendraTip& tip) { _dismissed.insert(&tip); }
    // The condition holds, so the tip stays away.
    bool IsNeedless(const WendraTip& tip) const;

private:
    Inject<CraftingUtility> _crafting;
    Inject<DevCardCollection> _collection;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    std::set<const WendraTip*> _dismissed;
};

}  // namespace Orvex
