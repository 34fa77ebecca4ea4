#pragma once

#include "engine/core/Node.h"

namespace Orvex {

class CameraOrbitController;

// On something in the world: a CameraFacingBillboard beside it turns to the world's camera, and if wanted it
// grows with the distance to that.
class OrbitCameraInjector : public Component {
public:
    bool scaleWithCameraDistance = false;
    float minCameraDistance = 110;  // at which it has its base scale
    float baseScale = 1;

    void OnStart() override;
    void OnUpdate() override;

private:
    Inject<CameraOrbitController> _cameraOrbitController;
    std::optional<glm::vec3> _lastCameraPos, _lastPos;
};

}  // namespace Orvex
