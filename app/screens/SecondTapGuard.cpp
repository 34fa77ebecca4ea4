/*
 * Keeps a button shut after Await until the touches pause; each touch meanwhile starts the wait
 * anew.
 */
#include "app/screens/SecondTapGuard.h"

#include "engine/ui/Control.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

void SecondTapGuard::OnCreate() {
    Ui::In(Scope()).input->TouchesBegan.Add(*this, [this] {
        if (Interactable()) return;
        if (auto* button = Host().Get<Control>()) button->SetResting(true);
        AwaitPause();
    });
}

void SecondTapGuard::Await() {
    _latest = Loop().clock.realTime + mostSeconds;
    SetInteractable(false);
    AwaitPause();
}

void SecondTapGuard::AwaitPause() {
    constexpr double kPause = 0.6;
    // With mostSeconds at 2, a touch 1.7 s after Await leaves 0.3 s instead of 0.6, so steady
    // tapping can't hold the button back past the deadline.
    const double left = std::clamp(_latest - Loop().clock.realTime, 0.0, kPause);
    _pause.Kill();
    _pause = DelayedCall(*this, float(left), [this] { End(); }).SetUnscaled();
}

void SecondTapGuard::End() {
    _pause.Kill();
    SetInteractable(true);
    if (auto* button = Host().Get<Control>()) button->SetResting(false);
}

}  // namespace Orvex
