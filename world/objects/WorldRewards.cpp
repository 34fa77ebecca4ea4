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
    const Ref<Node> source = _scene->AddChild("Rewards");
    source->SetPosition(from);
    Fire(RewardsCollectedSignal{.Rewards = rewards,
                                .Mode = RewardsCollectedSignal::WorldSpace,
                                .OnVisualsComplete =
                                    [source] {
                                        if (source) source->Destroy();
                                    },
                                .TokenVisuals = &source->Add<CollectibleTokenVisuals>(),
                                .CardVisuals = &source->Add<CollectibleCardVisuals>()});
    while (source) co_await NextFrame();
    --_flying;
}

}  // namespace Orvex
