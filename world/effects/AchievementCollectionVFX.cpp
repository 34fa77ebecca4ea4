/*
 * Sends the badge of a collected achievement flying to the profile button, has the button peep out
 * on the way and reports the arrival afterwards.
 */
#include "world/effects/AchievementCollectionVFX.h"

#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/data/Mappings.h"
#include "world/effects/ScreenFlight.h"

namespace Orvex {

Task<> AchievementCollectionVFX::Fly(const RewardsCollectedSignal& signal) {
    constexpr float kPeepAtAge = 0.4f, kPeepSeconds = 2;
    if (!signal.Achievement || _flight.Running()) co_return;
    const auto mapped = _badges->find(signal.Achievement->achievement().id());
    if (mapped == _badges->end())
        Log::Error("No badge for the achievement " + signal.Achievement->achievement().id());
    // A level of 0 gives rank1 and a level of 7 gives rank5, so the mark stays within the ranks
    // there are.
    const int rank = std::clamp(int(signal.Achievement->level_reached()), 1, kRanks);
    ScreenFlight badge{.icon = mapped == _badges->end() ? "badge" : mapped->second.UISprite,
                       .mark = "rank" + std::to_string(rank)};
    badge.size = 260, badge.seconds = 1.6f, badge.to = ProfileButton;
    // The step may run many times past that age. The exchange sets the flag on the first of them,
    // so the signal goes out once.
    badge.step = [this, hasPeeped = false](float age) mutable {
        if (age <= kPeepAtAge || std::exchange(hasPeeped, true)) return;
        Fire(PlayerProfileButtonPeepSignal{kPeepSeconds, 32764});
    };
    _flight = Orvex::Fly(*_effects, std::move(badge));
    co_await _flight;
    Fire(PlayerProfileItemCollectedSignal{});
}

}  // namespace Orvex
