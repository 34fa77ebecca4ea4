/*
 * Lets a button be dragged left by up to _reach and settles it at one of the two ends on release.
 * With a reach of 0 no drag is taken.
 */
#include "app/widgets/SwipeButton.h"

#include "engine/core/Node.h"
#include "engine/ui/Tweens.h"

namespace Orvex {

void SwipeButton::SetReach(float units) {
    _reach = units;
    _settling.Kill();
    Transform().SetAnchoredPosition({0, 0});
}

bool SwipeButton::TakesDrag(const Touch& touch) const {
    const glm::vec2 moved = glm::abs(touch.Moved());
    return _reach > 0 && moved.x > moved.y;
}
void SwipeButton::OnDragBegin(const Touch&) {
    _settling.Kill();
    _speed = 0;
}
void SwipeButton::OnDrag(const Touch& touch) {
    // The floor keeps a node scaled to 0 from dividing by zero.
    const float by = touch.Delta().x / std::max(Host().WorldScale().x, 1e-6f);
    // Half old, half new, so that one jerky step doesn't decide alone: two steps of -8 from rest
    // give -4, then -6, which passes kQuick.
    _speed = glm::mix(_speed, by, 0.5f);
    Transform().SetAnchoredPosition({std::clamp(Transform().AnchoredPosition().x + by, -_reach, 0.f), 0});
}
// A quick finger decides, else the nearer end.
void SwipeButton::OnDragEnd(const Touch&) {
    constexpr float kQuick = 5;
    const bool isNearer = Transform().AnchoredPosition().x < -_reach / 2;
    const bool isAside = std::abs(_speed) > kQuick ? _speed < 0 : isNearer;
    _settling = MoveAnchored(*this, {isAside ? -_reach : 0, 0}, 0.2f).SetEase(Ease::OutQuad);
}

}  // namespace Orvex
