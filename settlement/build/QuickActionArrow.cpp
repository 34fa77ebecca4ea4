/*
 * Keeps an arrow floating above its target by turning the world position into an offset from the
 * parent's centre late in each frame.
 */
#include "settlement/build/QuickActionArrow.h"

#include "engine/core/FrameLoop.h"
#include "engine/render/Camera.h"

namespace Orvex {

void QuickActionArrow::OnJoin() {
    Picture::OnJoin();
    SetStyle("avatar gold");
    SetIcon("down");
    Transform().SetSize({88, 88});
    Transform().SetPadding(glm::vec4(16));
    Transform().SetAnchor({0.5f, 0.5f});
    Transform().SetPivot({0.5f, 0});
}

void QuickActionArrow::OnLateUpdate() {
    const Camera* camera = Camera::Main(Scope());
    const RectTransform* parent = Transform().Parent();
    if (!target || !camera || !parent) return;
    const glm::vec2 at = parent->ToLocal(glm::vec2(camera->WorldToScreen(target->Position())));
    // Swings 12 units either way, so the arrow's foot stays 48 to 72 above the target.
    const float bob = 12 * std::sin(float(Loop().clock.gameTime) * 6);
    Transform().SetAnchoredPosition(at - parent->Area().Center() + glm::vec2(0, 60 + bob));
}

}  // namespace Orvex
