/*
 * Slides a panel in from below and out again, and closes another kind of panel on OK. Show and
 * Hide ignore repeated calls.
 */
#include "app/screens/Modals.h"

namespace Orvex {

void ModalAnimation::OnJoin() {
    _root = Host().GetOrAdd<RectTransform>();
    _root->Place("fill bottom");
    _root->SetIgnoresLayout(true);
    Host().SetActive(false);
}

void ModalAnimation::Slide(float from, float to, float duration) {
    _slide.Kill();
    auto move = [this](float height) { _root->SetAnchoredPosition({_root->AnchoredPosition().x, height}); };
    move(from);
    _slide = Animate(*this, from, to, duration, move).SetEase(Ease::OutQuad);
}

void ModalAnimation::Show(float duration) {
    if (std::exchange(_isShowing, true)) return;
    // During a slide the position isn't the resting one, so the earlier value stays. With rest 0
    // and height 300, the panel comes up from -300 and later leaves to -310.
    if (!_slide.Running()) _rest = _root->AnchoredPosition().y;
    Host().SetActive(true);
    Slide(_rest - _root->Height(), _rest, duration);
}

void ModalAnimation::Hide(float duration) {
    if (!std::exchange(_isShowing, false)) return;
    Slide(_root->AnchoredPosition().y, _rest - _root->Height() - 10, duration);
    _slide.OnComplete([this] {
        Host().SetActive(false);
        // Put back while out of sight, so the next Show reads the true resting height.
        _root->SetAnchoredPosition({_root->AnchoredPosition().x, _rest});
    });
}

void OKModal::OnCreate() {
    _okButton->Clicked.Add(*this, [this] {
        OnOKButton.Run();
        Host().SetActive(false);
    });
}

}  // namespace Orvex
