#pragma once

#include "engine/motion/Tween.h"
#include "engine/render/Camera.h"
#include "engine/text/EnumNames.h"
#include "world/camera/CameraOrbitSettings.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}
namespace Engine {
class StoredSettings;
}

namespace Orvex {

class Map;
class WorldTargetController;

// What fingers may do with the camera.
NAMED_ENUM(CameraOrbitStates, int32_t, FullControl, ZoomAndRotateOnly, RotateOnly, PanOnly, NoControl)
// In the other mode somebody else moves the camera's node.
NAMED_ENUM(OrbitMode, int32_t, InteractionMode, ComposeShotMode)

// The camera of the world: it turns around a target, the steeper the further away.
class CameraOrbitController : public Component {
public:
    static constexpr const char* kSavedZoom = "WorldCamera_lastZoom";

    void OnJoin() override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDestroy() override { SaveZoom(); }

    Engine::Camera& Camera() const { return *_camera; }
    float Distance() const { return _distance; }
    bool AtMaxZoom() const { return _distance >= settings.MaxDistance; }
    float PercentZoom() const { return FractionOf(_distance, settings); }
    float XDeg() const { return _xDeg; }

    // What it turns around, and the middle of the circle in which that can be dragged.
    Ref<Node> currentTarget;
    glm::vec3 orbitOrigin{0};
    CameraOrbitSettings settings = CameraOrbitPresets::kWorldView;

    void ChangeState(CameraOrbitStates state) { _state = state; }
    CameraOrbitStates State() const { return _state; }
    bool CanZoom() const;
    bool CanPan() const;
    bool CanRotate() const;
    void SetCameraMode(OrbitMode mode) { _mode = mode; }

    void SetMaxPanRadius(float radius);

    void SetXDeg(float angle) { _xDeg = angle; }
    void SetXDeg(float angle, float seconds);  // the short way round
    void ZoomBy(float factor);                 // above 1: further away
    // For the next game: only what the player has chosen on the map itself.
    void SaveZoom();
    // From where the player looks at the map; at first as near as the last game's zoom allows.
    float OwnDistance() const { return _ownDistance.value_or(SavedDistance()); }
    // That of the player's view, or of the totem's.
    float& DesiredDistance();

    // The compass turns it until a finger does.
    bool IsCompassFollowing() const { return _compassFollow; }
    void ToggleFollowCompass(bool on);
    void ToggleFollowCompass() { ToggleFollowCompass(!_compassFollow); }
    void StopFollowingCompass() { _compassFollow = false; }

private:
    float SavedDistance() const;
    static float FractionOf(float distance, const CameraOrbitSettings& view);
    void ClampPan();
    void Place(float seconds);

    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    Inject<Corvane::Platform::Mimeo::DeviceManager> _device;
    Inject<StoredSettings> _stored;
    Ref<Engine::Camera> _camera;
    CameraOrbitStates _state = CameraOrbitStates::ZoomAndRotateOnly;
    OrbitMode _mode = OrbitMode::InteractionMode;
    float _distance = 0, _desiredDistance = 0, _desiredTotemDistance = 0, _xDeg = 20, _defaultFov = 40;
    std::optional<float> _ownDistance;
    glm::vec3 _offset{0};
    bool _compassFollow = false;
    Tween _turn;
};

}  // namespace Orvex
