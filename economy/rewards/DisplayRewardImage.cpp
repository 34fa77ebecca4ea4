/*
 * Picks one picture for a set of rewards, trying cards, then currencies, then experience, and
 * shows it as the icon.
 */
#include "economy/rewards/DisplayRewardImage.h"

#include "economy/Goods.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex {

static std::string PictureOf(const Inventory::RewardsProto& rewards) {
    // Only the first card counts. Rarity 3 gives "rank4"; values outside 0 to 4 are clamped to the
    // nearest end.
    if (rewards.dev_cards_size())
        return "rank" + std::to_string(std::clamp<int>(rewards.dev_cards(0).rarity(), 0, 4) + 1);
    // The order is the ranking: the first currency with an amount wins, however much there is of a
    // later one.
    for (const auto type : {Resource::GRAIN, Resource::LUMBER, Resource::WOOL, Resource::BRICK, Resource::ORE,
                            Resource::GOLD, Resource::RESEARCH_POINT})
        if (Amount(rewards.currencies(), type)) return GoodOf(type)->icon;
    return rewards.xp() > 0 ? "xp" : "";
}

void DisplayRewardImage::UpdateGraphics(const Inventory::RewardsProto& rewards) {
    SetIcon(PictureOf(rewards));
}

}  // namespace Orvex
