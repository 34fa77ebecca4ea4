#pragma once

#include "app/screens/ScreenSignals.h"
#include "world/hud/SidebarPromotion.h"

namespace Orvex {

class DailyRecapUtility;
class MapMoments;
class ScreenHistoryManager;

inline constexpr ScreenId<> kDailyRecap{"DailyRecap"};

// The recap waits beside the map until its rewards are taken. Where nothing can wait there, it opens by
// itself.
class DailyRecapWatch : public SidebarPromotion {
public:
    void OnCreate() override;

private:
    Task<> Open();
    Task<> Remind();

    Inject<DailyRecapUtility> _recap;
    Inject<MapMoments> _moments;
    Inject<ScreenHistoryManager> _history;
};

}  // namespace Orvex
