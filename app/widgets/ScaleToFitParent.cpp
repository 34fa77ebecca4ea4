/*
 * Sets the node's scale from the ratio of the parent's size to its natural size, as the mode
 * picks.
 */
#include "app/widgets/ScaleToFitParent.h"

#include "engine/core/Node.h"

namespace Orvex {

void ScaleToFitParent::OnLateUpdate() {
    const RectTransform& rect = Transform();
    const glm::vec2 natural = NaturalSize == glm::vec2(0) ? rect.Size() : NaturalSize;
    if (Mode == AspectMode::None || !rect.Parent() || natural.x <= 0 || natural.y <= 0) return;
    const glm::vec2 ratio = rect.Parent()->Size() / natural;
    // Indexed by the mode, so the order must be the enum's. A 200x100 parent over a natural
    // 100x100 gives ratios 2 and 1: FitInParent takes 1, EnvelopeParent 2.
    const float scales[] = {1, ratio.y, ratio.x, std::min(ratio.x, ratio.y), std::max(ratio.x, ratio.y)};
    const glm::vec3 scale(scales[int(Mode)]);
    if (Host().LocalScale() != scale) Host().SetLocalScale(scale);
}

}  // namespace Orvex
