/*
 * Turns its target about the target's own y axis while a finger drags, and eases it back
 * afterwards to the rotation it had when SetTarget was called.
 */
#include "app/widgets/DragSpin.h"

#include "engine/core/Node.h"

namespace Orvex {

void DragSpin::SetTarget(Node& target) {
    _target = target;
    _startRotation = target.LocalRotation();
}

void DragSpin::OnDrag(const Touch& touch) {
    if (!_target) return;
    const float turn = std::clamp(touch.Delta().x * Speed, -Clamp, Clamp);
    _target->SetLocalRotation(_target->LocalRotation() *
                              glm::angleAxis(glm::radians(-turn), glm::vec3(0, 1, 0)));
}

void DragSpin::OnUpdate() {
    if (_dragging || !_target || _target->LocalRotation() == _startRotation) return;
    // A share of the way that is left, 0.08 for a tenth of a second at Speed 0.4. The cap at 1
    // keeps a long frame from overshooting.
    const float part = std::min(Speed * 2 * Loop().clock.delta, 1.f);
    _target->SetLocalRotation(glm::normalize(glm::lerp(_target->LocalRotation(), _startRotation, part)));
}

}  // namespace Orvex
