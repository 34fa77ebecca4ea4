/*
 * Switches controls off for a moment after a tap, through a canvas group added to each. The
 * subclasses pick the controls and hand them to Take; a use then goes to the TapLimiter, whose
 * signals close and reopen the gates.
 */
#include "app/screens/ClickLimiter.h"

#include "engine/core/Log.h"
#include "engine/ui/Toggle.h"

namespace Orvex {

void ClickLimiter::Take(Control& control) {
    // Subscribes once, with the first control; a limiter that found none doesn't listen.
    if (_gates.empty()) On(&ClickLimiter::OnTapReadyUpdated);
    _gates.push_back(control.Host().Add<CanvasGroup>());
}

void ClickLimiter::OnUsed() {
    bool staysUsable = Limit == LimitMode::RespondersExceptSender;
    if (!staysUsable) Allow(false);
    // A sender that stays usable names itself, so that OnTapReadyUpdated can pass over its own
    // closing signal. Reopening signals are obeyed whoever sent them.
    _taps->DelayNextTap(restoreDelay, Limit, staysUsable ? this : nullptr);
}

void ClickLimiter::OnTapReadyUpdated(const TapLimiter::TapReadyUpdated& signal) {
    if (signal.Enabled || signal.Sender != this) Allow(signal.Enabled);
}

void ClickLimiter::Allow(bool allowed) {
    for (auto& gate : _gates) {
        if (!gate) continue;
        gate->SetInteractable(allowed);
        gate->SetAlpha(allowed || Mode == DisableMode::Enable ? 1 : 0.4f);
    }
}

void ButtonClickLimiter::OnCreate() {
    auto* button = Host().GetInChildren<Button>(true);
    if (!button) return Log::Error("ButtonClickLimiter on " + Host().Name() + " has no button!");
    Take(*button);
    button->Clicked.Add(*this, &ButtonClickLimiter::OnUsed);
}

void ButtonClickLimiterGroup::OnCreate() {
    for (Button* button : Host().GetAllInChildren<Button>()) {
        Take(*button);
        // Such a button still gets a gate here, but its own limiter reports the tap, so it isn't
        // reported twice.
        if (!button->Host().Get<ButtonClickLimiter>())
            button->Clicked.Add(*this, &ButtonClickLimiterGroup::OnUsed);
    }
}

void ToggleClickLimiter::OnCreate() {
    auto* toggle = Host().GetInChildren<Toggle>(true);
    if (!toggle) return Log::Error("ToggleClickLimiter on " + Host().Name() + " has no Toggle!");
    Take(*toggle);
    toggle->Changed.Add(*this, &ToggleClickLimiter::OnUsed);
}

}  // namespace Orvex
