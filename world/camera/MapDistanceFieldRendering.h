#pragma once

#include "engine/core/Node.h"

namespace Engine {
class Camera;
class SceneRenderer;
}  // namespace Engine

namespace Orvex {

class Map;
class WorldTargetController;

// The map from above as a texture, "_gSDFMapTexture", for effects that ask where streets and water are;
// "_MapCamera_Data" tells its middle and half its side. Drawing it costs so much that it is off until an
// effect switches it on, and done anew only when something has changed.
class MapDistanceFieldRendering : public Component {
public:
    bool renderMapEveryFrame = false;

    void OnCreate() override { SetEnabled(false); }
    void OnEnable() override;
    void OnLateUpdate() override;
    int Renders() const { return _renders; }

private:
    static constexpr int kPixels = 1024;
    static constexpr float kRerenderDistance = 10, kMapRadiusMultiplier = 1.25f;

    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    Inject<SceneRenderer> _renderer;
    Ref<Camera> _camera;
    glm::vec3 _lastPlace{0};
    float _lastRadius = 0;
    int _renders = 0;
    bool _forceNewRender = true;
};

}  // namespace Orvex
