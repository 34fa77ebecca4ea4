#include "app/screens/CollapsablePanel.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

void CollapsablePanel::OnStart() {
    _collapseButtonToggle->Changed.Add(*this, &CollapsablePanel::OnCollapseToggle);
    OnCollapseToggle(_collapsed);
}

void CollapsablePanel::OnCollapseToggle(bool isOn) {
    const RectTransform& panel = _collapsablePanel->Transform();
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
