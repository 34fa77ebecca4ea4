#pragma once

#include <functional>

#include "engine/core/Task.h"
#include "protocol/Forward.h"

namespace Orvex {

struct RewardsCollectedSignal;

// Carries rewards to the player before they are counted: out of the world, or over the whole screen.
class RewardVisuals {
public:
    virtual ~RewardVisuals() = default;
    // Ends when all of it has arrived, at once if there is nothing that it shows. The signal is there until
    // the first wait.
    virtual Engine::Task<> Fly(const RewardsCollectedSignal& signal) = 0;
};

// Shows the player what an action brought: `Fire(RewardsCollectedSignal{reply->rewards()});`
struct RewardsCollectedSignal {
    enum VisualsMode { SidebarOnly, ScreenSpace, WorldSpace };

    const Inventory::RewardsProto& Rewards;
    VisualsMode Mode = SidebarOnly;
    std::function<void()> OnVisualsComplete = {};                   // once nothing flies any more
    RewardVisuals *TokenVisuals = nullptr, *CardVisuals = nullptr;  // in WorldSpace
    bool SkipCardSpawnAnimation = true;
    const Inventory::AchievementStatusProto* Achievement = nullptr;
};

// All that was to be shown has been seen; also when there was nothing.
struct RewardsScreenComplete {};

}  // namespace Orvex
