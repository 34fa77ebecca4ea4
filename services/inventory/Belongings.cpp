/*
 * Compares what the player holds now with a snapshot taken earlier, leaving out what replies have
 * already accounted for. Arrivals sums up those replies, and Belongings subtracts the sum from the
 * live inventory both when it is built and when it is asked. What differs between the two moments
 * was therefore not reported by a noted reply: HavePaid looks for losses and purchases, Gained for
 * additions. The inventory and the arrivals are held by reference and have to outlive the
 * snapshot.
 */
#include "services/inventory/Belongings.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

using Inventory::CardItemProto, Inventory::RewardsProto, Inventory::TradeBoxProto;
using Resource::ResourceType;

// Free things, too.
static int CountPurchases(const Holdings& held) {
    int count = 0;
    // An item with three timestamps adds three, so buying the same item again raises the count.
    for (const auto& [item, history] : held.Get<Inventory::PurchasedItemsProto>().purchased_items())
        count += history.timestamps_size();
    return count;
}

Arrivals::Arrivals() : total(std::make_unique<RewardsProto>()) {}
Arrivals::~Arrivals() = default;

// Noting the same rewards twice would double currencies and XP, while the uids, being a set, would
// stay the same.
void Arrivals::Note(const RewardsProto& rewards) {
    AddAmounts(*total->mutable_currencies(), rewards.currencies());
    total->set_xp(total->xp() + rewards.xp());
    for (const auto& card : rewards.dev_cards()) uids.insert(card.uid());
    for (const auto& box : rewards.trade_boxes()) uids.insert(box.uid());
}

// Experience() reads _inventory and _arrived, so both must stay declared before _experience in the
// class.
Belongings::Belongings(const PlayerInventoryUpdate& inventory, const Arrivals& arrived, bool isCurrent)
    : IsCurrent(isCurrent),
      _inventory(inventory),
      _arrived(arrived),
      _purchases(CountPurchases(inventory.Held())),
      _experience(Experience()) {
    // Amounts are indexed by the enum's value, so a resource type beyond the array's 16 slots has
    // to stop the build.
    static_assert(Resource::ResourceType_ARRAYSIZE <= std::tuple_size<decltype(_amounts)>());
    for (int type = 0; type < Resource::ResourceType_ARRAYSIZE; ++type) _amounts[size_t(type)] = Amount(type);
    for (const auto& card : inventory.Held().All<CardItemProto>()) _uids.insert(card.uid());
    for (const auto& box : inventory.Held().All<TradeBoxProto>()) _uids.insert(box.uid());
}
Belongings::~Belongings() = default;

int Belongings::Amount(int resource) const {
    // With a balance of 100 and 20 arrived, the snapshot stores 80. If 30 more arrive by reply and
    // the balance is then 150, this gives 100, and Gained reports the 20 that no reply told of.
    return Orvex::Amount(_inventory.Balances(), ResourceType(resource)) -
           Orvex::Amount(_arrived.total->currencies(), ResourceType(resource));
}
int Belongings::Experience() const {
    return _inventory.Held().Get<Inventory::PlayerStatsProto>().experience_points() - _arrived.total->xp();
}

bool Belongings::HavePaid() const {
    const Holdings& held = _inventory.Held();
    const auto isLess = [&](int type) { return Amount(type) < _amounts[size_t(type)]; };
    // Cards and trade boxes share one set of uids, so one is gone when neither kind has it.
    const auto isGone = [&](const std::string& uid) {
        return !held.Find<CardItemProto>(uid) && !held.Find<TradeBoxProto>(uid);
    };
    return std::ranges::any_of(std::views::iota(0, Resource::ResourceType_ARRAYSIZE), isLess) ||
           std::ranges::any_of(_uids, isGone) || CountPurchases(held) > _purchases;
}

RewardsProto Belongings::Gained() const {
    RewardsProto gained;
    // Resources that shrank are skipped here, as a loss is HavePaid's concern.
    for (int type = 0; type < Resource::ResourceType_ARRAYSIZE; ++type)
        if (const int more = Amount(type) - _amounts[size_t(type)]; more > 0)
            AddAmount(*gained.mutable_currencies(), ResourceType(type), more);
    gained.set_xp(std::max(0, Experience() - _experience));
    const auto takeNew = [&](const auto& held, auto& found) {
        // New means neither owned at the snapshot nor named by a reply noted before or after it.
        for (const auto& item : held)
            if (!_uids.contains(item.uid()) && !_arrived.uids.contains(item.uid())) *found.Add() = item;
    };
    takeNew(_inventory.Held().All<CardItemProto>(), *gained.mutable_dev_cards());
    takeNew(_inventory.Held().All<TradeBoxProto>(), *gained.mutable_trade_boxes());
    // The currencies message is created only when some resource grew, which is why its mere
    // presence counts as a reward.
    gained.set_has_rewards(gained.has_currencies() || gained.xp() > 0 || gained.dev_cards_size() > 0 ||
                           gained.trade_boxes_size() > 0);
    return gained;
}

}  // namespace Orvex
