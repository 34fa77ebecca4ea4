/*
 * Makes a button spring between its pressed and normal size while DynamicScaling is on.
 */
#include "app/screens/ScrollViewButton.h"

#include "engine/core/Node.h"

namespace Orvex {

void ScrollViewButton::ScaleTo(float factor) {
    if (!DynamicScaling) return;
    _scaling.Kill();
    // Measured from _startScale and not from the present scale, so quick taps don't add up.
    _scaling = Scale(Host(), _startScale * factor, 0.25f).SetEase(Ease::OutElastic);
}
void ScrollViewButton::OnPress(const Touch&) { ScaleTo(ScalePressed); }
void ScrollViewButton::OnRelease(const Touch&) { ScaleTo(1); }
void ScrollViewButton::Draw(Painter& painter) {
    if (DynamicScaling)
        Graphic::Draw(painter);
    else
        Button::Draw(painter);
}

}  // namespace Orvex
