/*
 * Shows a label together with a hand that sweeps across the screen again and again until End is
 * called. Begin starts the loop in Sweep, and _sweeping keeps hold of it so that End can stop it.
 */
#include "world/objects/places/SwipeHint.h"

#include "engine/ui/Ui.h"
#include "guide/TutorialHandController.h"

namespace Orvex {

void SwipeHint::Begin() {
    // A second Begin would otherwise leave the first hand and its loop behind.
    End();
    Show();
    _sweeping = Sweep();
}

void SwipeHint::End() {
    _sweeping.Stop();
    // The fade-in isn't awaited by Sweep, so stopping the task alone might leave it running.
    KillTweensOf(this);
    Hide();
    if (_hand) _hand->Host().Destroy();
    _hand = nullptr;
}

Task<> SwipeHint::Sweep() {
    _hand = Host().Parent()->Create<TutorialHandController>();
    TutorialHandController& hand = *_hand;
    SetAlpha(0);
    co_await Seconds(0.2);
    // The three seconds lie between two sweeps, not before the first.
    for (;; co_await Seconds(3)) {
        const glm::vec2 screen = Ui::In(Scope()).ScreenSize();
        hand.SetPosition(screen * glm::vec2(0.28f, 0.45f));
        co_await Seconds(0.5);
        Fade(*this, 1, 0.3f);
        co_await hand.FadeIn();
        co_await Seconds(0.4);
        co_await hand.TapDown();
        // On a screen 1000 wide the hand goes from 280 to 720 at the same height.
        co_await hand.Move(screen * glm::vec2(0.72f, 0.45f));
        co_await Seconds(0.35);
        co_await hand.TapUp();
        co_await hand.FadeOut();
        co_await Seconds(0.5);
        co_await Fade(*this, 0, 0.5f);
        co_await Seconds(0.5);
    }
}

}  // namespace Orvex
