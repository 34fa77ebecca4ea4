#pragma once

#include "engine/core/Component.h"

namespace Engine {
class SceneRenderer;
}

namespace Orvex {

class CameraOrbitController;
class Map;

// Fits what the camera of the world sees to its height: how near and far, where haze begins, and whether
// there are shadows.
class WorldViewCameraClippingController : public Component {
public:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    Inject<CameraOrbitController> _camera;
    Inject<Map> _map;
    Inject<SceneRenderer> _renderer;
};

}  // namespace Orvex
