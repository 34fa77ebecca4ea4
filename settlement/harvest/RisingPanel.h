#pragma once

#include "engine/ui/Tweens.h"
#include "engine/ui/Widgets.h"

// Panels of a harvest come from below the screen and leave that way.
namespace Orvex {

inline glm::vec2 BelowScreen(const Element& panel) {
    return panel.Transform().AnchoredPosition() - glm::vec2(0, panel.Transform().Height() + 100);
}
// To where it stands now.
inline Tween RiseFromBelow(Element& panel, float seconds, Ease ease = Ease::OutQuad) {
    const glm::vec2 place = panel.Transform().AnchoredPosition();
    panel.Transform().SetAnchoredPosition(BelowScreen(panel));
    return MoveAnchored(panel, place, seconds).SetEase(ease);
}

}  // namespace Orvex
