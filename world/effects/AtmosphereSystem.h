#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "runtime/math/LatLng.h"
#include "world/effects/Atmospheres.h"

namespace Engine {
class SceneRenderer;
}

namespace Orvex {

class AtmosphereSky;
class CameraOrbitController;
class EnvironmentController;
class GameMasterTemplateUpdate;
class Map;
class SoundManager;
class WorldTargetController;

// The light on the map follows the real sun there, as long as the server wants day and night; else it is
// always day. Of several, the one that was switched on last counts.
class AtmosphereSystem : public Component {
public:
    // 0.001 with the sun overhead, 0.5 at the horizon, 1 straight below.
    static float TimeOfDay(float sunAltitude);
    // For whoever works on the looks.
    std::optional<float> overrideTimeOfDay;

    // For the camera that is about to draw. The world's own does so by itself.
    void ApplySettings();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Initialize();
    void Follow();
    void RefreshLook();
    void Show(const AtmosphereSettingsAsset& look, const glm::vec4& opacities);
    bool IsInstance() const;

    Inject<Atmospheres> _atmospheres;
    Inject<CameraOrbitController> _camera;
    Inject<EnvironmentController> _environment;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Map> _map;
    Inject<SceneRenderer> _renderer;
    Inject<SoundManager> _sound;
    Inject<WorldTargetController> _targets;
    Ref<AtmosphereSky> _sky;
    AtmosphereSettingsAsset _settings;  // as shown now
    LatLng _latLng;
    float _timeOfDay = 0, _lastTimeOfDay = -1;
    double _initTimestamp = 0, _nextLook = 0;
    std::optional<size_t> _index;
    Tween _transition;
};

}  // namespace Orvex
