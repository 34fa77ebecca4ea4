#pragma once

#include "engine/core/FrameLoop.h"
#include "rpc/ApiResponse.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"

namespace Orvex {

// Buying, crafting, research, salvage, boosts: whatever takes something from the player goes through here,
// one at a time. It outlives the screen that asked for it.
class Deals : public Service {
public:
    // From the first tap until the inventory shows what came of it.
    bool Running() const { return _running; }

    // `send` makes the call. Nothing is taken from the screen before: views follow the inventory. Once the
    // server has agreed, `celebrate` may show that before the rewards come. An empty response, if another
    // deal is running.
    template <class Send>
    Task<BasePlatformApiResponse> Make(Send send, std::function<Task<>()> celebrate = nullptr) {
        if (std::exchange(_running, true)) co_return BasePlatformApiResponse();
        const auto reply = co_await send();
        Task<> celebration;
        if (reply.Success() && celebrate) celebration = celebrate();
        // Also after a refusal, and above all when no answer came: only the inventory knows what was taken.
        while (!co_await _inventory->RequestInventoryAndPoiCollection()) co_await Seconds(2);
        const double end = Loop().clock.gameTime + kLongestCelebration;
        co_await Until([&] { return !celebration.Running() || Loop().clock.gameTime > end; });
        _running = false;
        if constexpr (requires { reply->rewards(); })
            if (reply.Success())
                Fire(RewardsCollectedSignal{reply->rewards(), RewardsCollectedSignal::ScreenSpace});
        co_return reply;
    }

private:
    static constexpr double kLongestCelebration = 5;
    Inject<PlayerInventoryUpdate> _inventory;
    bool _running = false;
};

}  // namespace Orvex
