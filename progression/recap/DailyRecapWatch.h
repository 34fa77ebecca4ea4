#pragma once

#include "app/screens/ScreenSignals.h"
#include "world/hud/SidebarPromotion.h"

namespace Orvex {

class DailyRecapUtility;
class MapMoments;
class ScreenHistoryManager;

inline constexpr ScreenId<> kDailyRecap{"DailyRecap"};

// Opens the recap on the map, once a day. It waits beside that until its rewards are taken.
class DailyRecapWatch : public SidebarPromotion {
public:
    void OnCreate() override;

private:
    Task<> Open();
    Task<> Remind();

    Inject<DailyRecapUtility> _recap;
    Inject<MapMoments> _moments;
    Inject<ScreenHistoryManager> _history;
    bool _hasOpened = false;
};

}  // namespace Orvex
