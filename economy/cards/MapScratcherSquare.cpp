/*
 * Fades the cover while a finger holds it and reports a completed hold. The square does not
 * uncover itself then: the owner answers with Reveal(), and UpdateRpCost() makes it ready for a
 * further press.
 */
#include "economy/cards/MapScratcherSquare.h"

namespace Orvex {

void MapScratcherSquare::OnCreate() {
    Host().Add<PressGesture>().Pressed.Add(*this, &MapScratcherSquare::Press);
    _press = Host().Add<LongPressGesture>();
    _press->seconds = LongPressDuration;
    _press->Failed.Add(*this, [this] {
        _reveal.Kill();
        _reveal = Fade(*_cover, 1, 0.3f);
    });
    _press->LongPressed.Add(*this, [this] {
        // Set before the handlers run, so that one which calls Reveal() at once gets the pop.
        _isHeld = _hasEnough;
        if (_hasEnough) LongPressFinished.Run();
    });
}

void MapScratcherSquare::UpdateRpCost(int cost, bool hasEnough) {
    _hasEnough = hasEnough;
    // While a finger is down, the fade it started is left running and just the price changes.
    if (_press->Touches().empty()) {
        _reveal.Kill();
        _cover->Host().SetLocalScale(glm::vec3(1));
        _cover->SetAlpha(1);
        _cover->Show();
    }
    _cost->SetStyle(hasEnough ? "chip" : "chip lacks");
    _cost->SetIcon("researchPoint");
    _cost->SetText(std::to_string(cost));
    _press->SetEnabled(true);
}

void MapScratcherSquare::Press() {
    if (!_cover->Host().Active()) return;
    if (!_hasEnough) return FlashRed();
    _reveal.Kill();
    _reveal = Fade(*_cover, 0.2f, LongPressDuration);
}

void MapScratcherSquare::FlashRed() {
    _press->Cancel();
    const Color fill = _cover->GetStyle().fill;
    Animate(*this, 0.2f, [this, fill](float t) {
        // The red rises and falls: none at t = 0, full at 0.5, none again at 1.
        _cover->SetFill(glm::mix(fill, Color(1, 0, 0, 1), 1 - std::abs(2 * t - 1)));
    });
}

// The exchange uses up the hold, so a later call without a new one skips the pop.
void MapScratcherSquare::Reveal() { std::exchange(_isHeld, false) ? RevealPop() : RevealImmediately(); }
void MapScratcherSquare::RevealPop() {
    constexpr float kPop = 0.3f;  // seconds
    _press->SetEnabled(false);
    Scale(_cover->Host(), glm::vec3(1.4f), kPop).SetEase(Ease::OutBack);
    _reveal.Kill();
    _reveal = Fade(*_cover, 0, kPop).OnComplete([this] { _cover->Hide(); });
}
void MapScratcherSquare::RevealImmediately() {
    _cover->Hide();
    _press->SetEnabled(false);
}

}  // namespace Orvex
