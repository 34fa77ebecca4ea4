/*
 * Plays the flight of collected rewards from a point in the world. Fly creates a node there that
 * carries the token and card visuals, hands these to whoever handles RewardsCollectedSignal, and
 * waits until the node is gone. Trade boxes pop out of a node of their own.
 */
#include "world/objects/WorldRewards.h"

#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/RewardSignals.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/effects/CollectibleCardVisuals.h"
#include "world/effects/CollectibleTokenVisuals.h"
#include "world/effects/CollectibleTradeboxVisuals.h"

namespace Orvex {

void WorldRewards::OnCreate() {
    On<PlayerRewardsCollected>([this](const PlayerRewardsCollected& signal) {
        Fly(Scope().Get<PlayerAvatarMovementController>().Host().Position(), signal.Rewards);
    });
}

// The first one stands for all.
Task<> WorldRewards::PopOut(glm::vec3 from, Resource::ResourceType resource) {
    const Ref<Node> place = _scene->AddChild("TradeBox");
    place->SetPosition(from);
    Task<> box = place->Add<CollectibleTradeboxVisuals>().Play(resource);
    co_await box;
    // The node may have been destroyed by others during the wait.
    if (place) place->Destroy();
}

Task<> WorldRewards::Fly(const glm::vec3& from, const Inventory::RewardsProto& rewards) {
    // A count rather than a flag, since several flights can overlap.
    ++_flying;
    // Not awaited: the box plays beside the other rewards, and IsFlying doesn't count it.
    if (!rewards.trade_boxes().empty()) PopOut(from, rewards.trade_boxes(0).resource_type());
    const Ref<Node> source = _scene->AddChild("Rewards");
    source->SetPosition(from);
    // The visuals belong to the source node, so both pointers hold only until OnVisualsComplete
    // destroys it.
    Fire(RewardsCollectedSignal{.Rewards = rewards,
                                .Mode = RewardsCollectedSignal::WorldSpace,
                                .OnVisualsComplete =
                                    [source] {
                                        if (source) source->Destroy();
                                    },
                                .TokenVisuals = &source->Add<CollectibleTokenVisuals>(),
                                .CardVisuals = &source->Add<CollectibleCardVisuals>()});
    while (source) co_await NextFrame();
    // Reached when the source is gone, by the callback or otherwise.
    --_flying;
}

}  // namespace Orvex
