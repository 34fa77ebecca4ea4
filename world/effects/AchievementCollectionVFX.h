#pragma once

#include "services/inventory/RewardSignals.h"
#include "world/effects/Effects.h"

namespace Orvex {

struct BadgeSpriteMappings;

// The button of the profile shows itself for a while, in front of that order.
struct PlayerProfileButtonPeepSignal {
    float PeepDuration;
    int SortingOrder;
};
// Something has flown there.
struct PlayerProfileItemCollectedSignal {};

// The badge of an achievement flies to the player's profile.
class AchievementCollectionVFX : public Service, public RewardVisuals {
public:
    // One at a time; another one meanwhile is left out.
    Task<> Fly(const RewardsCollectedSignal& signal) override;

    FlightTarget ProfileButton{.viewport = {0.5f, 0.08f}};

private:
    static constexpr int kRanks = 5;

    Inject<Effects> _effects;
    Inject<BadgeSpriteMappings> _badges;
    Task<> _flight;
};

}  // namespace Orvex
