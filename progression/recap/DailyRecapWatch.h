#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Scoped.h"
#include "engine/core/Task.h"

namespace Orvex {

class DailyRecapUtility;
class MapMoments;
class ScreenHistoryManager;

inline constexpr ScreenId<> kDailyRecap{"DailyRecap"};

// Opens the recap on the map, once a day.
class DailyRecapWatch : public Service {
public:
    void OnCreate() override;

private:
    Task<> Open();

    Inject<DailyRecapUtility> _recap;
    Inject<MapMoments> _moments;
    Inject<ScreenHistoryManager> _history;
};

}  // namespace Orvex
