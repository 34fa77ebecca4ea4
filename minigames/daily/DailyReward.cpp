/*
 * Shows what one die has brought as an icon with a count, picking a single kind when the rewards
 * hold several.
 */
#include "minigames/daily/DailyReward.h"

#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex {

void DailyReward::Show(const Inventory::RewardsProto& rewards) {
    using namespace Resource;
    std::string icon = "card";
    std::string count = std::to_string(rewards.dev_cards_size());
    // Each later match overwrites the earlier one: with 50 gold and 2 ore, the label shows the
    // ore.
    for (const ResourceType type : {GOLD, WOOL, LUMBER, GRAIN, BRICK, ORE})  // the last that there is counts
        if (const int amount = Amount(rewards.currencies(), type); amount > 0) {
            icon = GoodOf(type)->icon;
            count = AmountText(type, amount);
        }
    SetStyle("tally");
    SetIcon(icon);
    SetText(count == "1" ? "" : "x" + count);
    Show(count != "0");
}

}  // namespace Orvex
