#include "progression/recap/DailyRecapWatch.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "services/season/DailyRecapUtility.h"
#include "world/hud/MapMoments.h"

namespace Orvex {

void DailyRecapWatch::OnCreate() {
    _moments->Add(*this, {.isDue = [this] { return _recap->IsDailyRecapAvailable(); },
                          .play = [this] { return Open(); },
                          .once = true});
}

Task<> DailyRecapWatch::Open() {
    Fire(OpenScreenSignal{kDailyRecap});
    co_await Until([this] { return !_history->IsOpen(kDailyRecap); });
}

}  // namespace Orvex
