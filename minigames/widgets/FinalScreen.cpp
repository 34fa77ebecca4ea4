/*
 * Plays the farewell in two taps: the first scrolls the background up from below and swaps the
 * texts, the second leaves.
 */
#include "minigames/widgets/FinalScreen.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

static const ShownBy<FinalScreen> kRow{"FinalScreenUI"};

void FinalScreen::OnCreate() {
    constexpr float kBelow = -2000;
    _background->Transform().SetAnchoredPosition({0, kBelow});
    _after->SetAlpha(0);
    _closeButton->Hide();
    OnTap(_scrollButton, &FinalScreen::Scroll);
    OnTap(_closeButton, &FinalScreen::GoBack);
}

Task<> FinalScreen::Scroll() {
    constexpr float kRise = 3.3f, kGo = 3, kCome = 0.6f;
    // Stays visible during the rise, but a second tap must not start the scroll again.
    _scrollButton->SetInteractable(false);
    // Neither fade is awaited: both run during the rise and end 0.3 seconds before it.
    Fade(*_before, 0, kGo);
    Fade(*_picture, 0, kGo);
    co_await MoveAnchored(*_background, {0, 0}, kRise).SetEase(Ease::InOutSine);
    _scrollButton->Hide();
    co_await Fade(*_after, 1, kCome);
    _closeButton->Show();
}

}  // namespace Orvex
