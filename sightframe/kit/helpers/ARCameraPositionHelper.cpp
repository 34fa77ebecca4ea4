/*
 * Sets the node's position and rotation on each frame update from the camera's pose, for the way
 * the screen is held.
 */
#include "sightframe/kit/helpers/ARCameraPositionHelper.h"

#include "engine/core/Node.h"
#include "engine/render/SceneRenderer.h"
#include "sightframe/kit/MatrixUtils.h"

namespace Sightframe {

void ARCameraPositionHelper::OnStart() {
    _hub->DidUpdateFrame.Add(*this, [this](IARSession&, const Frame& frame) { Follow(*frame); });
}

void ARCameraPositionHelper::Follow(const ARFrame& frame) {
    const auto held = Viewport::Of(Scope().GetOrAdd<SceneRenderer>()).orientation;
    // The view matrix leads from the scene to the camera, so its inverse places the camera in the
    // scene.
    const glm::mat4 pose = glm::inverse(frame.Camera().GetViewMatrix(held));
    Host().SetPosition(MatrixUtils::ToPosition(pose));
    Host().SetRotation(MatrixUtils::ToRotation(pose));
}

}  // namespace Sightframe
