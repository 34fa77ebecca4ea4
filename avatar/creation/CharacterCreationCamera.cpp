/*
 * Moves and zooms an orthographic camera along one value, which eases towards the target that
 * SetNear stores.
 */
#include "avatar/creation/CharacterCreationCamera.h"

#include "engine/core/Node.h"
#include "engine/motion/Smooth.h"
#include "engine/render/Camera.h"

namespace Orvex {

void CharacterCreationCamera::OnJoin() {
    _camera = Host().Get<Camera>();
    Place();
}

void CharacterCreationCamera::OnUpdate() {
    // Close enough counts as there, so a resting camera isn't placed anew at each update.
    if (std::abs(_near - _now) < 0.001f) return;
    _now = SmoothDamp(_now, _near, _velocity, 0.15f, Loop().clock.delta);
    Place();
}

// Halfway, at 0.5, the height is 6.7 and the size 3.7.
void CharacterCreationCamera::Place() {
    Host().SetLocalPosition({0, glm::mix(5.5f, 7.9f, _now), 20});
    _camera->orthographicSize = glm::mix(4.7f, 2.7f, _now);
}

}  // namespace Orvex
