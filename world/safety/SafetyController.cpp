/*
 * Answers the governor's speed signals: a warning when driving begins, and fewer things on the map
 * at the middle and high levels.
 */
#include "world/safety/SafetyController.h"

#include "world/WorldSignals.h"

namespace Orvex {

void SafetyController::OnCreate() {
    On<AreYouDriving>(&SafetyController::OnAreYouDriving);
    On<YouAreNotDriving>([this] {
        if (_warning) _warning->Host().Destroy();
    });
    // The player's figure stays longest.
    constexpr int kAllButPlayer = ~ShowPoiTypeMask::Player;
    On<OverSpeedLimitMed>([this] { Fire(HideAllPOIs{kAllButPlayer}); });
    On<OverSpeedLimitMedEnd>([this] { Fire(ShowAllPOIs{kAllButPlayer}); });
    On<OverSpeedLimitHi>([this] { Fire(HideAllPOIs{ShowPoiTypeMask::Player}); });
    On<OverSpeedLimitHiEnd>([this] { Fire(ShowAllPOIs{ShowPoiTypeMask::Player}); });
}

void SafetyController::OnAreYouDriving() {
    // On another screen the flag stays unset, so a later signal can still bring the warning. Once
    // shown, it doesn't return, even after being closed.
    if (_screenHistory->CurrentScreenId() != kWorldView || _warning || _shownThisSession) return;
    _shownThisSession = true;
    _warning = _warnings->Create(WarningType::TooFast);
}

}  // namespace Orvex
