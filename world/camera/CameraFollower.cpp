/*
 * Copies the orbit camera's position and rotation onto its own node at the end of each frame,
 * after that camera's late update.
 */
#include "world/camera/CameraFollower.h"

#include "engine/core/FrameLoop.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

Task<> CameraFollower::Follow() {
    for (;;) {
        co_await EndOfFrame();
        Host().SetPosition(_cameraOrbitController->Host().Position());
        Host().SetRotation(_cameraOrbitController->Host().Rotation());
    }
}

}  // namespace Orvex
