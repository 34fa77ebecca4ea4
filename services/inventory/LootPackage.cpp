/*
 * Works out what a loot package can give at most, by walking its sure part and its randomised
 * entries. The functions only read the package and keep no state between calls.
 * MaxResourceCurrencyTotal builds on MaxRandomAmount, once for each of the five resources.
 */
#include "services/inventory/LootPackage.h"

#include "protocol/inventory/Loot.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex::Loot {

int32_t MaxRandomAmount(const LootPackageProto& package, Resource::ResourceType type) {
    // Summed in 64 bits and narrowed on return, so the additions themselves have room for many
    // large maxima.
    int64_t total = 0;
    for (const RandomLootRevuProto& loot : package.randomized_loot())
        for (const RangedCurrencyProto& range : loot.ranged_currencies().currencies())
            if (range.resource() == type) total += range.max_currency_awarded();
    return int32_t(total);
}

int32_t MaxResourceCurrencyTotal(const LootPackageProto& package) {
    // With 2 bricks sure and random maxima of 3 and 5, the result is 10; gold counts in neither
    // part.
    int64_t total = ResourceTotal(package.currencies());
    for (auto type : {Resource::BRICK, Resource::GRAIN, Resource::LUMBER, Resource::ORE, Resource::WOOL})
        total += MaxRandomAmount(package, type);
    return int32_t(total);
}

int32_t NumRandomCards(const LootPackageProto& package) {
    // Counts candidate entries, not ids: one entry that lists B and C adds 1.
    int32_t cards = 0;
    for (const RandomLootRevuProto& loot : package.randomized_loot())
        cards += loot.cards().potential_cards_size();
    return cards;
}

std::vector<std::string> CardIds(const LootPackageProto& package) {
    std::vector<std::string> ids;
    for (const RandomLootRevuProto& loot : package.randomized_loot())
        for (const RandomizedCardProto& card : loot.cards().potential_cards())
            ids.insert(ids.end(), card.card_ids().begin(), card.card_ids().end());
    // Duplicates stay, so a card that is listed twice also appears twice.
    ids.insert(ids.end(), package.card_id().begin(), package.card_id().end());
    return ids;
}

std::vector<std::string> GuaranteedCards(const LootPackageProto& package,
                                         std::span<const std::string> manualCardIds) {
    std::vector<std::string> ids(package.card_id().begin(), package.card_id().end());
    ids.insert(ids.end(), manualCardIds.begin(), manualCardIds.end());
    return ids;
}

}  // namespace Orvex::Loot
