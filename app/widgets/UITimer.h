#pragma once

#include "engine/text/DateTime.h"
#include "engine/ui/Graphic.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex::UI {

// Counts down to a moment of the server's: "2h 5m 07s", once a second.
class UITimer : public Label {
public:
    // Subtracted when asked for, so that nobody acts in the last moment.
    static constexpr std::chrono::seconds BufferTime{6};

    HandlerList<> OnTimerUpdated, OnTimerExpired;
    HandlerList<> OnTimerFinishedCountingDown;  // not when the time had passed already
    Ref<Node> DisableOnExpiration, EnableOnExpiration;

    void SetTimerExpiration(int64_t expirationFromEpoch, bool addBufferTime = false);
    void SetTimeRemaining(Ticks timeRemaining, bool addBufferTime = false);
    void SetPrefix(std::string key);
    void SetSuffix(std::string key);
    Ticks TimeRemaining() const { return _timeRemaining; }

    void OnEnable() override { Tick(); }
    void OnUpdate() override;

private:
    void Tick();
    void Expire(bool finishedCountingDown);
    void UpdateTextField();

    Inject<PlatformAPI::LocalizationManager> _localizationManager;
    std::string _timerPrefixKey, _timerSuffixKey;
    std::optional<int64_t> _expiration;  // in ticks since 1970; the clock may be set anew meanwhile
    Ticks _timeRemaining{};
    int64_t _shownAt = 0;  // all clocks change in the same moment
};

}  // namespace Orvex::UI
