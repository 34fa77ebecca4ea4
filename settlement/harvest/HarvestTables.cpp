/*
 * Sorts the rewards of a throw by tile and by building, and adds, counts and subtracts them.
 * Combined merges several rewards of one building into one, Counted reduces a reward to currencies
 * and xp, and SumOf and Rest build on Counted. Rest thus leaves what the tables do not account
 * for. Apart from the tables' constructor these are free functions that return new messages and
 * leave their inputs as they are.
 */
#include "settlement/harvest/HarvestTables.h"

#include "services/inventory/Currency.h"
#include "services/inventory/LootPackage.h"

namespace Orvex {

using namespace Inventory;

HarvestTables::HarvestTables(const google::protobuf::RepeatedPtrField<SettlementRewardsProto>& all) {
    for (const SettlementRewardsProto& group : all) {
        const auto& plot = group.plot_id();
        // A plot of 0, 0, 0, which is also what an unset plot reads as, marks a group of tile
        // rewards. A later reward for the same tile replaces the earlier one, while a building
        // keeps all of its rewards in order.
        const bool isOfTiles = !plot.x() && !plot.y() && !plot.z();
        for (const BuildingRewardsProto& reward : group.building_rewards())
            if (isOfTiles)
                tiles[reward.tile_reward().tile_id()] = reward;
            else
                buildings[plot].push_back(reward);
    }
}

// Roads, duel points and tickets are told elsewhere.
static void Add(Resource::CurrencyProto& to, const Resource::CurrencyProto& amounts) {
    // Only the types listed here are carried over; any other is dropped from the sum.
    for (const Resource::ResourceType type :
         {Resource::BRICK, Resource::GRAIN, Resource::LUMBER, Resource::ORE, Resource::WOOL,
          Resource::EXPLORER, Resource::GOLD, Resource::RESEARCH_POINT, Resource::TOTEM})
        AddAmount(to, type, Amount(amounts, type));
}

BuildingRewardsProto Combined(std::span<const BuildingRewardsProto> rewards, int effects,
                              const std::function<bool(const std::string& cardId)>& isDiceGame) {
    if (rewards.empty()) return {};
    // Taken before the span may be shortened below, so it is the last of all rewards and not the
    // last of those added up.
    const BuildingRewardsProto& latest = rewards.back();
    if (rewards.size() == 1) return latest;
    // Whole multiples of `effects` are cut down to one set: of 6 rewards with 3 effects the first
    // 3 count, whereas 4 rewards with 3 effects are all added.
    if (effects > 0 && rewards.size() % size_t(effects) == 0) rewards = rewards.first(size_t(effects));
    // The first reward with a card is copied whole as the starting point, which keeps those of its
    // fields that the loop does not add up. If none has a card, the sum starts empty.
    const auto base = std::ranges::find_if(
        rewards, [](const auto& reward) { return !reward.loot_package().card_id().empty(); });
    BuildingRewardsProto sum;
    if (base != rewards.end()) sum = *base;
    for (const BuildingRewardsProto& reward : rewards) {
        // Compared by address and not by content: another reward with equal values still has to be
        // counted.
        if (base != rewards.end() && &reward == &*base) continue;
        *sum.mutable_plot_id() = reward.plot_id();
        if (!reward.has_loot_package()) continue;
        auto& loot = *sum.mutable_loot_package();
        // A negative xp counts as 0 and cannot lower the sum.
        loot.set_xp(loot.xp() + std::max(reward.loot_package().xp(), 0));
        if (reward.loot_package().has_currencies())
            Add(*loot.mutable_currencies(), reward.loot_package().currencies());
        for (const std::string& card : reward.loot_package().card_id())
            if (!isDiceGame(card)) *loot.add_card_id() = card;
        // Each possible card gets a randomized entry of its own. It is left out if all its ids are
        // dice games, which also holds for a card without ids.
        for (const Loot::RandomLootRevuProto& drawn : reward.loot_package().randomized_loot())
            for (const Loot::RandomizedCardProto& card : drawn.cards().potential_cards())
                if (!std::ranges::all_of(card.card_ids(), isDiceGame))
                    *loot.add_randomized_loot()->mutable_cards()->add_potential_cards() = card;
    }
    // The latest state replaces the earlier ones and is not summed.
    if (latest.has_building_meter_update())  // each tile has charged it
        *sum.mutable_building_meter_update() = latest.building_meter_update();
    return sum;
}

RewardsProto Counted(const BuildingRewardsProto& reward) {
    RewardsProto counted;
    *counted.mutable_currencies() = reward.loot_package().currencies();
    counted.set_xp(reward.loot_package().xp());
    // What a tile pays comes on top of the currencies in the loot package.
    if (reward.has_tile_reward())
        AddAmount(*counted.mutable_currencies(), reward.tile_reward().resource_type(),
                  reward.tile_reward().amount());
    return counted;
}

RewardsProto SumOf(std::span<const BuildingRewardsProto> rewards) {
    RewardsProto sum;
    for (const BuildingRewardsProto& reward : rewards) {
        const RewardsProto part = Counted(reward);
        AddAmounts(*sum.mutable_currencies(), part.currencies());
        sum.set_xp(sum.xp() + part.xp());
    }
    return sum;
}

int CountCards(const BuildingRewardsProto& reward) {
    const Loot::LootPackageProto& loot = reward.loot_package();
    return NumRandomCards(loot) + loot.card_id_size();
}

// `all` is passed by value and serves as the working copy from which each shown reward is taken.
RewardsProto Rest(RewardsProto all, const HarvestTables& shown) {
    const auto take = [&all](const BuildingRewardsProto& reward) {
        const RewardsProto part = Counted(reward);
        AddAmounts(*all.mutable_currencies(), part.currencies(), -1);
        all.set_xp(std::max(all.xp() - part.xp(), 0));
        for (const std::string& id : reward.loot_package().card_id()) {
            // Each id removes one card at most, so of three equal cards two remain if one was
            // shown. An id that is not found changes nothing.
            const auto card = std::ranges::find(all.dev_cards(), id, &CardItemProto::id);
            if (card != all.dev_cards().end()) all.mutable_dev_cards()->erase(card);
        }
    };
    for (const auto& [face, reward] : shown.tiles) take(reward);
    for (const auto& [plot, rewards] : shown.buildings) std::ranges::for_each(rewards, take);
    return all;
}

}  // namespace Orvex
