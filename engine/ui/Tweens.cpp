/*
 * Builds tweens of a single property by giving AnimateTo its getter and setter.
 */
#include "engine/ui/Tweens.h"

namespace Engine {

Tween Fade(Element& element, float alpha, float seconds) {
    return AnimateTo(element, alpha, seconds, &Element::Alpha, &Element::SetAlpha);
}
Tween Tint(Graphic& graphic, Color color, float seconds) {
    return AnimateTo(graphic, color, seconds, &Graphic::GetColor, &Graphic::SetColor);
}
Tween MoveAnchored(Element& element, glm::vec2 to, float seconds) {
    // The transform is what gets animated, so the target is set to the element separately.
    return AnimateTo(element.Transform(), to, seconds, &RectTransform::AnchoredPosition,
                     &RectTransform::SetAnchoredPosition)
        .SetTarget(&element);
}

}  // namespace Engine
