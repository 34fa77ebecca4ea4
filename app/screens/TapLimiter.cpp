/*
 * Closes a gate for taps up to a time on the game clock or until a screen opens. OpenScreenSignal
 * only clears that wait. The gate itself reopens in OnUpdate, which ends any freeze and fires
 * TapReadyUpdated once.
 */
#include "app/screens/TapLimiter.h"

#include "app/screens/ScreenSignals.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

static constexpr double kLongestWait = 10;

void TapLimiter::OnCreate() { On<OpenScreenSignal>(&TapLimiter::StopWaiting); }

bool TapLimiter::IsTapReady() const { return !_waitsUntil && Loop().clock.gameTime > NextTapTime; }

bool TapLimiter::TakeTap(float delay) {
    if (!IsTapReady()) return false;
    DelayNextTap(delay);
    return true;
}

void TapLimiter::DelayNextTap(float delay, LimitMode mode, const Owner* sender) {
    UiInput& input = *Ui::In(Scope()).input;
    input.CancelTouches();
    StopWaiting();
    NextTapTime = Loop().clock.gameTime + delay;
    _open = false;
    if (mode != LimitMode::All)
        Fire(TapReadyUpdated{false, sender});
    else if (!std::exchange(_frozen, true))
        input.Freeze(*this);
}

void TapLimiter::DelayUntilScreenOpen(LimitMode mode, const Owner& sender) {
    // Comes first, because DelayNextTap clears any earlier wait and would clear this one too.
    DelayNextTap(0, mode, &sender);
    _waitsFor = sender;
    _waitsUntil = Loop().clock.realTime + kLongestWait;
}
void TapLimiter::StopWaiting() { _waitsUntil.reset(); }

void TapLimiter::OnUpdate() {
    if (_open) return;
    const Clock& clock = Loop().clock;
    // A sender that has ended means no screen is coming, just as the time limit does.
    if (_waitsUntil && (!_waitsFor || clock.realTime > *_waitsUntil)) {
        Log::Warning("the awaited screen did not open");
        StopWaiting();
    }
    // The game may go slower or stand still, not the player.
    if (clock.scale < 1) NextTapTime -= clock.realDelta - clock.delta;
    if (!IsTapReady()) return;
    // The flag pairs one Freeze with one Unfreeze, however often the gate was closed in between.
    if (std::exchange(_frozen, false)) Ui::In(Scope()).input->Unfreeze(*this);
    _open = true;
    Fire(TapReadyUpdated{true});
}

}  // namespace Orvex
