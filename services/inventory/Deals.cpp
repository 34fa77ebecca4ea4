#include "services/inventory/Deals.h"

#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

// Free things, too.
static int CountPurchases(const PlayerInventoryUpdate& inventory) {
    int count = 0;
    for (const auto& [item, history] :
         inventory.Held().Get<Inventory::PurchasedItemsProto>().purchased_items())
        count += history.timestamps_size();
    return count;
}

std::function<bool()> Deals::WatchPayment() const {
    std::vector<std::string> cards;
    for (const auto& card : _inventory->Held().All<Inventory::CardItemProto>()) cards.push_back(card.uid());
    return [this, cards = std::move(cards), before = _inventory->Balances(),
            purchases = CountPurchases(*_inventory)] {
        const auto isLess = [&](int type) {
            const auto resource = Resource::ResourceType(type);
            return Amount(_inventory->Balances(), resource) < Amount(before, resource);
        };
        const auto isGone = [this](const std::string& uid) {
            return !_inventory->Held().Find<Inventory::CardItemProto>(uid);
        };
        return std::ranges::any_of(std::views::iota(0, Resource::ResourceType_ARRAYSIZE), isLess) ||
               std::ranges::any_of(cards, isGone) || CountPurchases(*_inventory) > purchases;
    };
}

// In real time: the game's may stand still while somebody takes their reward.
Task<> Deals::ReadHoldings() {
    bool isRead = co_await _inventory->RequestInventoryAndPoiCollection();
    while (!isRead) {
        co_await RealSeconds(2);
        isRead = co_await _inventory->RequestInventoryAndPoiCollection();
    }
}

Task<> Deals::EndOf(const Task<>& celebration) {
    constexpr double kLongest = 5;
    const double end = Loop().clock.realTime + kLongest;
    while (celebration.Running() && Loop().clock.realTime < end) co_await NextFrame();
}

void Deals::HandOut(const Inventory::RewardsProto& rewards, RewardsShown shown) {
    if (shown == RewardsShown::OverMap && rewards.vp() < 1)
        Fire(PlayerRewardsCollected{rewards});
    else if (shown != RewardsShown::Later)
        Fire(RewardsCollectedSignal{rewards, RewardsCollectedSignal::ScreenSpace});
}

}  // namespace Orvex
