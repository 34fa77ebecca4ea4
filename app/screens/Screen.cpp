/*
 * Carries a screen from its opening to its end. Enter stores what it opens with and picks OnOpen
 * or OnReturn; Appear, Hide and End share one tween, and _shown tells whether the screen is in
 * sight or on its way there.
 */
#include "app/screens/Screen.h"

#include "app/screens/ScreenHistoryManager.h"

namespace Orvex {

void Screen::OnJoin() {
    _group = Host().Add<CanvasGroup>();
    _group->SetShown(false);
}

void Screen::KeepFromSecondTap(const Control& button, float mostSeconds) {
    auto& guard = button.Host().GetOrAdd<SecondTapGuard>();
    guard.mostSeconds = mostSeconds;
    _keptFromSecondTap.emplace_back(guard);
}
void Screen::AwaitSecondTap() {
    for (const auto& guard : _keptFromSecondTap)
        if (guard) guard->Await();
}

void Screen::GoBack() { Scope().Get<ScreenHistoryManager>().GoBackFrom(Id()); }

void Screen::FadeTo(float alpha, std::function<void()> then) {
    _fade.Kill();
    _fade = Fade(*_group, alpha, _fadeSeconds);
    _fade.SetUnscaled().OnComplete(std::move(then));
}

void Screen::Enter(const OpenScreenSignal& signal) {
    AwaitSecondTap();
    const bool isNew = signal.With.has_value() || !signal.CardId.empty();
    // The first opening goes to OnOpen in any case; a later one that brings neither With nor
    // CardId keeps the old _openedWith and counts as a return.
    if (std::exchange(_isOpen, true) && !isNew) return OnReturn();
    _openedWith = signal.With.has_value() ? signal.With : signal.CardId;
    OnOpen();
}

bool Screen::Appear() {
    if (std::exchange(_shown, true)) return false;
    Host().SetActive(true);
    Host().MoveToFront();
    _group->SetInteractable(true);
    _group->SetBlocksTouches(true);
    FadeTo(1, nullptr);
    return true;
}

bool Screen::HidesOthers() const {
    const auto* face = Host().Get<Graphic>();
    return face && face->GetStyle().fill.a >= 1;
}

void Screen::Hide(bool replaced) {
    if (!_shown) return;
    Leave(replaced, [this] {
        _group->SetAlpha(0);
        Host().SetActive(false);
    });
}
// Doesn't ask for _shown as Hide does: a screen that is already hidden has to be destroyed too.
void Screen::End(bool replaced) {
    Leave(replaced, [this] { Host().Destroy(); });
}
void Screen::Leave(bool replaced, std::function<void()> then) {
    _shown = false;
    _group->SetInteractable(false);  // and yet in the way of a second tap, which isn't for what stands behind
    // When replaced, alpha fades to the value it has, so the tween merely delays what follows by
    // _fadeSeconds.
    FadeTo(replaced ? _group->Alpha() : 0, std::move(then));
}

}  // namespace Orvex
