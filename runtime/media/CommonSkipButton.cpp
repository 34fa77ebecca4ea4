/*
 * Shows a button that speeds up the loop's clock. The view is built at the first offer and reused;
 * a click sets the clock's scale and hides the button, and stopping puts back scale 1 and the
 * default speed and delay. An update ends the skipping once the delay has passed.
 */
#include "runtime/media/CommonSkipButton.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

static constexpr int kTop = std::numeric_limits<int16_t>::max();

class SkipButtonView : public Component {
public:
    Slot<Button> skipButton{this, "skipButton"};
};

void CommonSkipButton::Offer() {
    if (!_enabled) return;
    if (!_view) {
        Node& node = _scene->AddChild("CommonSkipButton");
        node.Add<Canvas>().SetOrder(kTop);
        _view = &node.Create<SkipButtonView>();
        _view->skipButton->Clicked.Add(*this, &CommonSkipButton::BeginSkipping);
    }
    _view->Host().SetActive(true);
}

void CommonSkipButton::ForceSortOrderToTop() {
    // Others at 32767 go down to 32766, our own canvas too if it is among them, which is why it is
    // raised afterwards.
    for (Canvas* canvas : Ui::In(Scope()).canvases)
        if (canvas->Order() == kTop) canvas->SetOrder(kTop - 1);
    if (_view) _view->Host().GetInParents<Canvas>()->SetOrder(kTop);
}

void CommonSkipButton::AllowSkipping(float skipSpeed, float failsafeDelay) {
    _skipSpeed = skipSpeed;
    _failsafeDelay = failsafeDelay;
    Offer();
}

void CommonSkipButton::ForceBeginSkipping() {
    // Offer makes the view that BeginSkipping goes on to use.
    Offer();
    BeginSkipping();
}

void CommonSkipButton::BeginSkipping() {
    if (!_enabled) return;
    Loop().clock.scale = _skipSpeed;
    _isSkipping = true;
    // Real time, since game time is sped up: at a scale of 100 a second of it passes in 10
    // milliseconds.
    _startSkipTimestamp = Loop().clock.realTime;
    _view->Host().SetActive(false);
}

void CommonSkipButton::InterruptSkipping() {
    if (!_enabled) return;
    _isSkipping = false;
    Loop().clock.scale = 1;
}

void CommonSkipButton::StopSkipping() {
    InterruptSkipping();
    if (_view) _view->Host().SetActive(false);
    _skipSpeed = kSkipSpeed;
    _failsafeDelay = kFailsafeDelay;
}

void CommonSkipButton::SetEnabled(bool enabled) {
    const float scale = Loop().clock.scale;
    const bool isTaken = !_isSkipping || scale != _skipSpeed;
    // Must come before _enabled turns false, because InterruptSkipping does nothing while
    // disabled. A scale that isn't from our skipping is put back after it.
    if (!enabled) StopSkipping();
    if (isTaken) Loop().clock.scale = scale;
    _enabled = enabled;
}

void CommonSkipButton::OnDestroy() {
    // Otherwise InterruptSkipping would return early and leave the clock's scale as it is.
    _enabled = true;
    StopSkipping();
}

void CommonSkipButton::OnUpdate() {
    if (_isSkipping && Loop().clock.realTime - _startSkipTimestamp > _failsafeDelay) StopSkipping();
}

}  // namespace Orvex
