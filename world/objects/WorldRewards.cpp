#include "world/objects/WorldRewards.h"

#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

Task<> WorldRewards::Fly(const glm::vec3& from, const Inventory::RewardsProto& rewards) {
    _inventory->RequestInventoryAndPoiCollection();
    return Show(from, rewards);
}

Task<> WorldRewards::Show(const glm::vec3& from, const Inventory::RewardsProto& rewards) {
    ++_flying;
    const auto arrived = std::make_shared<bool>(false);
    Fire(RewardsCollectedSignal{.Rewards = rewards, .OnVisualsComplete = [arrived] { *arrived = true; }});
    while (!*arrived) co_await NextFrame();
    --_flying;
}

}  // namespace Orvex
