/*
 * Gives a billboard on this node the orbit camera as its target and, if asked, scales the node
 * with its distance from that camera.
 */
#include "world/camera/OrbitCameraInjector.h"

#include "runtime/math/Billboard.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

void OrbitCameraInjector::OnStart() {
    if (auto* billboard = Host().Get<CameraFacingBillboard>())
        billboard->target = _cameraOrbitController->Camera().Host();
}

void OrbitCameraInjector::OnUpdate() {
    if (!scaleWithCameraDistance) return;
    const glm::vec3 camera = _cameraOrbitController->Host().Position(), place = Host().Position();
    // While neither has moved, the scale stays, even if baseScale has changed.
    if (_lastCameraPos == camera && _lastPos == place) return;
    _lastCameraPos = camera;
    _lastPos = place;
    // With minCameraDistance 50 and baseScale 1, a node 100 away gets scale 2.
    Host().SetLocalScale(glm::vec3(glm::distance(camera, place) / minCameraDistance * baseScale));
}

}  // namespace Orvex
