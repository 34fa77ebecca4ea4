#include "world/objects/WorldRewards.h"

#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"

namespace Orvex {

Task<> WorldRewards::Fly(const glm::vec3& from, const Inventory::RewardsProto& rewards) {
    _inventory->RequestInventoryAndPoiCollection();
    return Show(from, rewards);
}

Task<> WorldRewards::Show(const glm::vec3& from, const Inventory::RewardsProto& rewards) {
    ++_flying;
    const auto arrived = std::make_shared<bool>(false);
    Ref<Node> place = _scene->AddChild("Rewards");
    place->SetPosition(from);
    Fire(RewardsCollectedSignal{.Rewards = rewards,
                                .Mode = RewardsCollectedSignal::WorldSpace,
                                .OnVisualsComplete = [arrived] { *arrived = true; },
                                .TokenVisuals = &place->Add<CollectibleTokenVisuals>(),
                                .CardVisuals = &place->Add<CollectibleCardVisuals>()});
    while (!*arrived) co_await NextFrame();
    if (place) place->Destroy();
    --_flying;
}

}  // namespace Orvex
