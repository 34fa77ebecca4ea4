/*
 * Carries a chit from where it stands to a point of the screen and destroys it when the time is
 * up. The target is worked out anew in each frame from the camera, so the path bends along when
 * the camera moves.
 */
#include "settlement/harvest/SettlementViewRewardChitFlyEffect.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/render/Camera.h"

namespace Orvex {

void SettlementViewRewardChitFlyEffect::FlyToScreenPosition(const glm::vec3& screenPosition, float duration) {
    _startPosition = Host().Position();
    _startRotation = Host().Rotation();
    _targetScreenPosition = screenPosition;
    _duration = duration;
    Apply(_elapsedTime);
}

void SettlementViewRewardChitFlyEffect::OnUpdate() {
    _elapsedTime += Loop().clock.delta;
    if (_elapsedTime > _duration) Host().Destroy();
    Apply(_elapsedTime);
}

void SettlementViewRewardChitFlyEffect::Apply(float time) {
    const Camera* camera = Camera::Main(Scope());
    // Without a camera it stays in place, but its time still runs out.
    if (!camera) return;
    const float part = time / _duration;
    const glm::vec3 target = camera->ViewportToWorld(_targetScreenPosition);
    Host().SetPosition(_startPosition + (target - _startPosition) * part);
    // Its upper side faces the player in the end.
    const glm::quat facing = camera->Host().Rotation() * FromEuler({-90, 0, 0});
    // In the last frame part can exceed 1, and the turn must not go past its goal.
    Host().SetRotation(glm::slerp(_startRotation, facing, std::min(part, 1.f)));
}

}  // namespace Orvex
