/*
 * Counts down to a moment on the shared clock and shows the rest as text. Setting a time stores
 * the absolute expiration, and each tick works out the rest from it, so missed frames add no
 * error. When nothing is left, Expire clears the expiration, tells the handlers and switches the
 * two nodes.
 */
#include "app/widgets/UITimer.h"

#include "app/localization/LocalizationManager.h"
#include "runtime/Epoch.h"

namespace Orvex::UI {

using namespace std::chrono;
using Utils::Epoch;

void UITimer::SetTimerExpiration(int64_t expirationFromEpoch, bool addBufferTime) {
    SetTimeRemaining(seconds(expirationFromEpoch - Epoch::CurrentLong()), addBufferTime);
}

void UITimer::SetTimeRemaining(Ticks timeRemaining, bool addBufferTime) {
    // With 10 seconds left and the buffer of 6, the timer counts 4. With 6 or fewer it expires at
    // once, and OnTimerFinishedCountingDown does not run.
    if (addBufferTime) timeRemaining -= BufferTime;
    if (timeRemaining <= Ticks(0)) return Expire(false);
    _expiration = (Ticks(seconds(Epoch::CurrentLong())) + timeRemaining).count();
    if (DisableOnExpiration) DisableOnExpiration->SetActive(true);
    if (EnableOnExpiration) EnableOnExpiration->SetActive(false);
    if (IsLive()) Tick();
}

void UITimer::SetPrefix(std::string key) { _timerPrefixKey = std::move(key); }
void UITimer::SetSuffix(std::string key) { _timerSuffixKey = std::move(key); }

void UITimer::OnUpdate() {
    // Rebuilds the text just when the clock's second has changed, not on each frame.
    if (_shownAt != Epoch::CurrentLong()) Tick();
}
void UITimer::Tick() {
    if (!_expiration) return;
    _shownAt = Epoch::CurrentLong();
    UpdateTextField();
    if (_timeRemaining <= Ticks(0)) Expire(true);
}

void UITimer::Expire(bool finishedCountingDown) {
    // Cleared before the handlers run, so that one of them can set a new time and the check after
    // them can see it.
    _expiration.reset();
    OnTimerExpired.Run();
    if (finishedCountingDown) OnTimerFinishedCountingDown.Run();
    if (_expiration) return;  // set anew
    if (DisableOnExpiration) DisableOnExpiration->SetActive(false);
    if (EnableOnExpiration) EnableOnExpiration->SetActive(true);
}

void UITimer::UpdateTextField() {
    _timeRemaining = Ticks(*_expiration) - Ticks(seconds(Epoch::CurrentLong()));
    OnTimerUpdated.Run();
    // A moment already past counts as 0. For 90061 seconds this gives 1 day, 1 hour, 1 minute and
    // 1 second; from a full day upwards the text leaves out the seconds.
    const int64_t total = std::max<int64_t>(0, floor<seconds>(_timeRemaining).count());
    const int64_t day = total / 86400, hour = total / 3600 % 24, minute = total / 60 % 60,
                  second = total % 60;
    const auto letters = _localizationManager->UnitLetters();
    std::string text;
    if (total >= 86400)
        text =
            Format("{0}{1} {2}{3} {4}{5}", day, letters.Days, hour, letters.Hours, minute, letters.Minutes);
    else if (hour > 0)
        text = Format("{0}{1} {2}{3} {4:00}{5}", hour, letters.Hours, minute, letters.Minutes, second,
                      letters.Seconds);
    else if (total > 59)
        text = Format("{0}{1} {2:00}{3}", minute, letters.Minutes, second, letters.Seconds);
    else
        text = Format("{0}{1}", second, letters.Seconds);
    const std::string prefix = _localizationManager->GetTextByKey(_timerPrefixKey),
                      suffix = _localizationManager->GetTextByKey(_timerSuffixKey);
    if (!prefix.empty()) text = prefix + " " + text;
    if (!prefix.empty() || !suffix.empty()) text += " " + suffix;
    SetText(std::move(text));
}

}  // namespace Orvex::UI
