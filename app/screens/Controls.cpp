/*
 * Holds the press and drawing behavior of two buttons and the slide of a panel. The first button
 * scales its node, the second dims or darkens its content, and the panel moves between two
 * remembered heights.
 */
#include "app/screens/Controls.h"

namespace Orvex {

void ScrollViewButton::ScaleTo(float factor) {
    if (!DynamicScaling) return;
    _scaling.Kill();
    // Measured from the scale at start, not the current one, so quick presses don't add up: a node
    // at 2 goes to 1.9 and back to 2.
    _scaling = Scale(Host(), _startScale * factor, 0.25f).SetEase(Ease::OutElastic);
}
void ScrollViewButton::OnPress(const Touch&) { ScaleTo(ScalePressed); }
void ScrollViewButton::OnRelease(const Touch&) { ScaleTo(1); }
void ScrollViewButton::Draw(Painter& painter) {
    // With scaling on, the scale shows the press, so the button's own drawing is passed over.
    if (DynamicScaling)
        Graphic::Draw(painter);
    else
        Button::Draw(painter);
}

bool ButtonWithChildren::Begin(float& alpha) const {
    if (!Interactable()) alpha *= 0.4f;
    return true;
}
void ButtonWithChildren::DrawAbove(Painter& painter) {
    // Painted after the content, so the darkening covers the children too.
    if (IsPressed()) painter.Rectangle(Transform().PaintArea(), {0, 0, 0, 0.1f}, _style.radius);
}

void CollapsablePanel::OnStart() {
    _collapseButtonToggle->Changed.Add(*this, &CollapsablePanel::OnCollapseToggle);
    OnCollapseToggle(_collapsed);
}

void CollapsablePanel::OnCollapseToggle(bool isOn) {
    const RectTransform& panel = _collapsablePanel->Transform();
    // Read before the first slide; afterwards the anchored position may be anywhere between the
    // two ends.
    if (!NormalYPosition) NormalYPosition = panel.AnchoredPosition().y;
    if (!CollapsedYPosition) CollapsedYPosition = *NormalYPosition - panel.Height();
    _collapseButtonToggle->SetOn(isOn);
    _collapsed = isOn;
    if (_toggleOffGraphic) _toggleOffGraphic->Show(!isOn);
    _slide.Kill();
    const glm::vec2 to(panel.AnchoredPosition().x, isOn ? *CollapsedYPosition : *NormalYPosition);
    _slide = MoveAnchored(*_collapsablePanel, to, AnimTime).SetEase(AnimEase);
}

}  // namespace Orvex
