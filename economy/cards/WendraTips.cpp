/*
 * Picks the guide's hint for a tab of the backpack. Find walks the table in order and returns the
 * first tip for the tab that wasn't dismissed, whose features and gate are open and whose
 * condition doesn't make it needless. The addresses of the table's entries serve as identity, so
 * Dismiss must be given the tip that Find returned, not a copy.
 */
#include "economy/cards/WendraTips.h"

#include "economy/cards/Backpack.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerProfileManager.h"

namespace Orvex {

// Of several for a tab the first that is needed counts.
static const std::vector<WendraTip> kTips = {
    {Backpack::Buildings,
     WendraCondition::Buildings,
     "Research a building once, then craft as many as you can pay for.",
     0,
     0,
     {"BACKPACK_UNLOCK_TAB"}},
    {Backpack::Games,
     WendraCondition::Display,
     "Dice games lie about on the map, and people there have some.",
     0,
     0,
     {"MAP_VIEW_SHRUBS"},
     Gate::People},
    {Backpack::Games,
     WendraCondition::Display,
     "Dice games lie about on the map.",
     0,
     0,
     {"MAP_VIEW_SHRUBS"}},
    {Backpack::Special,
     WendraCondition::Feature,
     "Start a boost before you set out: it runs at once.",
     0,
     0,
     {"MAP_VIEW"}},
    {Backpack::Goods, WendraCondition::Resource,
     "100 pieces make a card. Dice games and settlements bring more."},
    {Backpack::Goods, WendraCondition::Gold, "Gold comes with quests and levels.", 10},
};

bool WendraTips::IsNeedless(const WendraTip& tip) const {
    const auto& balances = _inventory->Balances();
    // A max other than 0 decides alone. The gold tip has min 10 and max 0, so it shows at 9 gold
    // and is needless from 10 on.
    const auto fits = [&](int amount) { return tip.max ? amount < tip.max : amount >= tip.min; };
    const auto isOpen = [this](std::string_view feature) {
        return _inventoryManager->IsClientFeatureAvailable(feature);
    };
    switch (tip.condition) {
        case WendraCondition::Display:
            // Strictly more than min, unlike fits: with min 0 a single game is enough.
            return tip.min < _inventoryManager->MinigameCount();
        case WendraCondition::Resource:
            // One resource that is short keeps the tip; all five must reach the price of a card.
            for (const auto type :
                 {Resource::BRICK, Resource::GRAIN, Resource::LUMBER, Resource::ORE, Resource::WOOL})
                if (Amount(balances, type) < kPiecesPerCard) return false;
            return true;
        case WendraCondition::ExplorerPoints:
            return fits(balances.explorer());
        case WendraCondition::Gold:
            return fits(balances.gold());
        case WendraCondition::Feature:
            // Find already demands that all features are open, so there a tip that lists some
            // stays until dismissed. With an empty list none_of is true and the tip is needless.
            return std::ranges::none_of(tip.features, isOpen);
        case WendraCondition::Buildings:
            // Both must hold: level 5 with 4 researched cards is the least that silences the tip.
            return _inventory->Held().Get<Inventory::PlayerStatsProto>().level() > 4 &&
                   _crafting->ResearchedBuildingCards().size() > 3;
        case WendraCondition::TradeBoxes:
            return !_inventory->Held().All<Inventory::TradeBoxProto>().empty();
        default:
            return false;
    }
}

const WendraTip* WendraTips::Find(int tab) const {
    const auto isOpen = [this](std::string_view feature) {
        return _inventoryManager->IsClientFeatureAvailable(feature);
    };
    for (const WendraTip& tip : kTips)
        if (tip.tab == tab && !_dismissed.contains(&tip) && std::ranges::all_of(tip.features, isOpen) &&
            (!tip.gate || _gates->IsOpen(*tip.gate)) && !IsNeedless(tip))
            return &tip;
    return nullptr;
}

}  // namespace Orvex
