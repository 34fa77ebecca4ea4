#include "progression/recap/DailyRecapWatch.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "services/season/DailyRecapUtility.h"
#include "world/WorldSignals.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void DailyRecapWatch::OnCreate() {
    _moments->Add(*this, {.isDue = [this] { return !IQuestSidebar::In(Scope()) && IsDue(); },
                          .play = [this] { return Open(); },
                          .once = true});
    Remind();
}

bool DailyRecapWatch::IsDue() const { return _recap->IsDailyRecapAvailable(); }

Task<> DailyRecapWatch::Open() {
    Fire(OpenScreenSignal{kDailyRecap});
    co_await Until([this] { return !_history->IsOpen(kDailyRecap); });
    Fire(RewardsLeftBehind{});
}

Task<> DailyRecapWatch::Remind() {
    const auto isDue = [this] { return IsDue(); };
    while (true) {
        while (!IsDue()) co_await Seconds(1);
        PromotionData promotion{.id = "dailyrecap", .flyout = "Daily Recap"};
        if (co_await Offer(std::move(promotion), isDue)) co_await Open();
    }
}

}  // namespace Orvex
