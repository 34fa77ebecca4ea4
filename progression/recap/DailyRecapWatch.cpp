/*
 * Offers the daily recap in two ways: as a map moment where there is no quest sidebar, and as a
 * sidebar promotion from a loop that keeps running. Both ask the same availability check and go
 * through Open, which finishes once the screen has closed.
 */
#include "progression/recap/DailyRecapWatch.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "services/season/DailyRecapUtility.h"
#include "world/WorldSignals.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void DailyRecapWatch::OnCreate() {
    _moments->Add(*this,
                  {.isDue = [this] { return !IQuestSidebar::In(Scope()) && _recap->IsDailyRecapAvailable(); },
                   .play = [this] { return Open(); },
                   .once = true});
    Remind();
}

Task<> DailyRecapWatch::Open() {
    Fire(OpenScreenSignal{kDailyRecap});
    co_await Until([this] { return !_history->IsOpen(kDailyRecap); });
    Fire(RewardsLeftBehind{});
}

Task<> DailyRecapWatch::Remind() {
    const auto isDue = [this] { return _recap->IsDailyRecapAvailable(); };
    while (true) {
        while (!isDue()) co_await Seconds(1);
        PromotionData promotion{.id = "dailyrecap", .flyout = "Daily Recap"};
        // Awaiting Open holds the loop until the screen is closed, so no second promotion appears
        // over it.
        if (co_await Offer(std::move(promotion), isDue)) co_await Open();
    }
}

}  // namespace Orvex
