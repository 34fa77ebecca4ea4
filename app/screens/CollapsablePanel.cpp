/*
 * Slides a panel between two heights and keeps the toggle, the optional graphic and the stored
 * state in step with it.
 */
#include "app/screens/CollapsablePanel.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

void CollapsablePanel::OnStart() {
    _collapseButtonToggle->Changed.Add(*this, &CollapsablePanel::OnCollapseToggle);
    OnCollapseToggle(_collapsed);
}

void CollapsablePanel::OnCollapseToggle(bool isOn) {
    const RectTransform& panel = _collapsablePanel->Transform();
    if (!normalYPosition) normalYPosition = panel.AnchoredPosition().y;
    // Heights set beforehand are kept. Otherwise a panel resting at 200 and 150 high collapses to
    // 50. Both are fixed on the first call, since later the panel may be halfway through a slide.
    if (!collapsedYPosition) collapsedYPosition = *normalYPosition - panel.Height();
    _collapseButtonToggle->SetOn(isOn);
    _collapsed = isOn;
    if (_toggleOffGraphic) _toggleOffGraphic->Show(!isOn);
    _slide.Kill();
    const glm::vec2 to(panel.AnchoredPosition().x, isOn ? *collapsedYPosition : *normalYPosition);
    _slide = MoveAnchored(*_collapsablePanel, to, animTime).SetEase(animEase);
}

}  // namespace Orvex
