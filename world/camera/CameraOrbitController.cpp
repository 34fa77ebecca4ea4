/*
 * Keeps the world's camera on an orbit around currentTarget. Callers change only the wanted
 * distance, the angle and the settings; in InteractionMode each late update hands these to Place,
 * which turns them into rotation, position and field of view. The pitch follows from the zoom, so
 * a new distance also tilts the view. The distance chosen on the map itself is remembered apart
 * from the others and stored when the component is destroyed.
 */
#include "world/camera/CameraOrbitController.h"

#include "engine/core/Euler.h"
#include "engine/device/StoredSettings.h"
#include "platform/plugin/DeviceManager.h"
#include "runtime/math/MathExt.h"
#include "world/camera/WorldTargetController.h"
#include "world/scene/Map.h"

namespace Orvex {

void CameraOrbitController::OnJoin() {
    _camera = Host().GetOrAdd<Engine::Camera>();
    Host().tag = "MainCamera";
}

void CameraOrbitController::OnCreate() {
    _camera->fieldOfView = _defaultFov;
    _camera->nearClip = 5;
    _camera->farClip = 2000;
    On<TargetActivated>(
        [this](const TargetActivated& signal) { currentTarget = signal.Target->CameraTransform(); });
    // A target that became active before the subscription above sends no signal here, so it is
    // asked for directly.
    if (auto* target = _targets->ActiveTarget()) currentTarget = target->CameraTransform();
    _map->viewer = Host();
}

void CameraOrbitController::OnStart() {
    _desiredDistance = SavedDistance();
    _desiredTotemDistance = settings.MinDistance;
    // Place caps each easing share at 1, so a time this long makes the first placement jump to its
    // goal.
    constexpr float kAtOnce = 1e6f;
    Place(kAtOnce);
}

float CameraOrbitController::SavedDistance() const {
    constexpr CameraOrbitSettings kView = CameraOrbitPresets::kWorldView;
    const auto at = [&](float zoom) { return glm::mix(kView.MinDistance, kView.MaxDistance, zoom); };
    constexpr float kFarthestSaved = 350;
    if (_stored->HasKey(kSavedZoom) && at(_stored->GetFloat(kSavedZoom)) <= kFarthestSaved)
        return at(_stored->GetFloat(kSavedZoom));
    return at(0.25f);  // further away, what lies about would be hidden
}

void CameraOrbitController::SetMaxPanRadius(float radius) {
    settings.MaxPanRadius = radius;
    ClampPan();
}

void CameraOrbitController::ClampPan() {
    if (!currentTarget) return;
    const glm::vec3 away = currentTarget->Position() - orbitOrigin;
    if (glm::length(away) > settings.MaxPanRadius)
        currentTarget->SetPosition(orbitOrigin + MathExt::SetVectorLength(away, settings.MaxPanRadius));
}

bool CameraOrbitController::CanZoom() const {
    return _state == CameraOrbitStates::FullControl || _state == CameraOrbitStates::ZoomAndRotateOnly;
}
bool CameraOrbitController::CanPan() const {
    return _state == CameraOrbitStates::FullControl || _state == CameraOrbitStates::PanOnly;
}
bool CameraOrbitController::CanRotate() const {
    return _state != CameraOrbitStates::PanOnly && _state != CameraOrbitStates::NoControl;
}

// Returns a reference, so that ZoomBy and other callers change the distance of the current mode
// and leave the other one as it was.
float& CameraOrbitController::DesiredDistance() {
    return _map->Mode() == MapViewMode::TotemView ? _desiredTotemDistance : _desiredDistance;
}
// In the world view 720 gives (720 - 40) / 1360 = 0.5. MaxDistance must differ from MinDistance,
// or this divides by zero.
float CameraOrbitController::FractionOf(float distance, const CameraOrbitSettings& view) {
    return std::clamp((distance - view.MinDistance) / (view.MaxDistance - view.MinDistance), 0.f, 1.f);
}

void CameraOrbitController::ZoomBy(float factor) {
    float& distance = DesiredDistance();
    distance = std::clamp(distance * factor, settings.MinDistance, settings.MaxDistance);
    // Zooming in other modes or with closer presets must not replace the distance the player chose
    // for the map.
    if (_map->IsCurrent(MapViewMode::FollowPlayer) && settings == CameraOrbitPresets::kWorldView)
        _ownDistance = distance;
}

void CameraOrbitController::SaveZoom() {
    // Without a zoom of the player's own, the value stored earlier stays.
    if (!_ownDistance) return;
    _stored->SetFloat(kSavedZoom, FractionOf(*_ownDistance, CameraOrbitPresets::kWorldView));
    _stored->Save();
}

void CameraOrbitController::SetXDeg(float angle, float seconds) {
    _turn.Kill();
    if (seconds <= 0) return SetXDeg(angle);
    // From 350 to 10 the remainder of -340 is 20, so the angle runs on to 370, which OnUpdate
    // wraps to 10.
    const float from = _xDeg, way = std::remainder(angle - from, 360.f);
    _turn = Animate(*this, seconds, [this, from, way](float t) { _xDeg = from + way * t; });
}

void CameraOrbitController::ToggleFollowCompass(bool on) {
    _compassFollow = on;
    // StopFollowingCompass keeps the angle reached; switching off here goes back to 0.
    if (!on) _xDeg = 0;
}

void CameraOrbitController::OnUpdate() {
    if (_mode == OrbitMode::ComposeShotMode) return;
    if (_compassFollow) _xDeg = float(_device->CurrentHeading().HeadingDeg);
    // Wraps into 0 to 360 for negative angles too: -30 has the floor -1 and becomes 330.
    _xDeg -= std::floor(_xDeg / 360) * 360;
}

void CameraOrbitController::OnLateUpdate() {
    if (_mode == OrbitMode::InteractionMode) Place(Loop().clock.smoothDelta);
}

void CameraOrbitController::Place(float seconds) {
    if (_state == CameraOrbitStates::FullControl) ClampPan();
    // Has to come before PercentZoom, which reads _distance.
    _distance = DesiredDistance();
    const float zoom = PercentZoom();
    const float pitch = glm::mix(settings.YRotationMinLimit, settings.YRotationMaxLimit, zoom);
    // The part of the remaining way to cover now: 0.02 seconds at speed 8 give 0.16. The cap keeps
    // a long frame from overshooting.
    const auto share = [seconds](float speed) { return std::min(seconds * speed, 1.f); };
    const glm::quat rotation =
        glm::slerp(Host().Rotation(), FromEuler({pitch, _xDeg, 0}), share(settings.RotationDampening));
    Host().SetRotation(rotation);
    if (currentTarget) {
        // Points from the camera to the target, hence the subtraction below. TargetOffset is along
        // world axes, while the interpolated offset that may replace it turns with the camera and
        // grows with the distance.
        glm::vec3 back = rotation * glm::vec3(0, 0, 1) * _distance + settings.TargetOffset;
        if (settings.InterpolateOffset) {
            _offset = glm::mix(_offset, glm::mix(settings.MinTargetOffset, settings.MaxTargetOffset, zoom),
                               share(settings.ZoomDampening));
            back = rotation * _offset * _distance;
        }
        // Only the yaw turns this offset, so that a shift down or back stays vertical or level at
        // any pitch.
        const glm::quat yaw = FromEuler({0, MathExt::ToEuler(rotation).y, 0});
        Host().SetPosition(currentTarget->Position() - back + yaw * settings.RelativeRotationTargetOffset);
    }
    _camera->fieldOfView =
        settings.InterpolateFov ? glm::mix(settings.MinFov, settings.MaxFov, zoom) : _defaultFov;
}

}  // namespace Orvex
