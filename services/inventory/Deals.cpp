#include "services/inventory/Deals.h"

#include "engine/core/FrameLoop.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

// In real time: the game's may stand still while somebody takes their reward.
Task<> Deals::ReadHoldings() {
    while (!co_await _inventory->RequestInventoryAndPoiCollection()) co_await RealSeconds(2);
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
