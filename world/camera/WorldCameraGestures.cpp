/*
 * Turns touches and the mouse wheel into changes of the orbit camera. One finger pans, rotates or,
 * after a double tap, zooms; two fingers pinch, which zooms, turns and shifts the target together.
 * Each handler asks the orbit controller whether its kind of movement is allowed, so several can
 * listen to the same gesture. Press and Release keep _doubleTapZoom and _lastPress, which switch
 * the one-finger drag between rotating and zooming.
 */
#include "world/camera/WorldCameraGestures.h"

#include "engine/core/Euler.h"
#include "engine/ui/CameraTouchLayer.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "runtime/data/Layers.h"
#include "runtime/math/MathExt.h"
#include "world/camera/WorldTapIndicatorRenderer.h"

namespace Orvex {

// Serves twice: as the longest gap between two presses of a double tap, and as the longest hold
// that Release still takes for a tap.
static constexpr double kDoubleTapSeconds = 0.35;

void WorldCameraGestures::OnCreate() {
    Node& camera = _orbit->Host();
    camera.Add<CameraTouchLayer>().layers = ~Physics::Mask(Layers::StreetColliders);
    camera.AddChild("FullScreenLayer").Add<TouchLayer>();  // finds the sky as well
    // What is touched in the world hears first; the camera follows all the same.
    Node& touched = *Host().Parent();
    // The finger limits keep the two apart: one finger belongs to _one, two or more to _two.
    _one = touched.Add<TransformGesture>();
    _one->maxFingers = 1;
    _two = touched.Add<TransformGesture>();
    _two->minFingers = 2;
    _press = touched.Add<PressGesture>();
    _release = touched.Add<ReleaseGesture>();
    _one->Changed.Add(*this, &WorldCameraGestures::Pan);
    _one->Changed.Add(*this, &WorldCameraGestures::Rotate);
    _one->Changed.Add(*this, &WorldCameraGestures::DragZoom);
    _two->Started.Add(*this, &WorldCameraGestures::StartPinch);
    _two->Changed.Add(*this, &WorldCameraGestures::Pinch);
    _two->Completed.Add(*this, [this] { _orbit->SaveZoom(); });
    _press->Pressed.Add(*this, &WorldCameraGestures::Press);
    _release->Released.Add(*this, &WorldCameraGestures::Release);
    Ui::In(Scope()).input->WheelTurned.Add(*this, [this](glm::vec2 delta) {
        // A factor below 1 brings the camera nearer: one step of the wheel gives 0.9, one step
        // back about 1.11.
        if (_orbit->CanZoom()) _orbit->ZoomBy(std::pow(0.9f, delta.y));
    });
}

void WorldCameraGestures::SetGesturesEnabled(bool enabled) {
    // Presses, releases and the wheel stay active, so taps still leave their ring.
    _one->SetEnabled(enabled);
    _two->SetEnabled(enabled);
}

void WorldCameraGestures::AllowDoubleTapZoom(bool allow) {
    _doubleTapAllowed = allow;
    // Forbidding it also ends a zoom that is under way.
    _doubleTapZoom &= allow;
}

float WorldCameraGestures::NearZoom() const { return 1 - _orbit->PercentZoom(); }

void WorldCameraGestures::Pan() {
    if (!_orbit->CanPan() || !_orbit->currentTarget) return;
    _orbit->StopFollowingCompass();
    // Stopped before the check below, so a new drag halts an earlier glide even in the farthest
    // fifth of the zoom, where panning is off.
    _panning.Kill();
    if (NearZoom() < 0.2f) return;
    const glm::vec2 moved = _one->NormalizedPosition() - _one->PreviousNormalizedPosition();
    const float far = _orbit->settings.PanSpeed * _orbit->Distance() / 2;
    const glm::quat yaw = FromEuler({0, _orbit->XDeg(), 0});
    // The target goes against the finger, so the ground seems to come along. With yaw 0, a
    // PanSpeed of 1 and a distance of 200, far is 100; a move of 0.1 to the right at aspect 0.5
    // shifts the target by -5 in x.
    const glm::vec3 by = yaw * glm::vec3(-moved.x * _orbit->Camera().Aspect(), 0, -moved.y) * far;
    _panning = MoveBy(*_orbit->currentTarget, by, 1);
}

void WorldCameraGestures::StartPinch() {
    if (!_orbit->CanPan()) return;
    const auto hit = _two->HitPoint();
    if (!hit) return;
    const glm::vec3 away = *hit - _orbit->orbitOrigin;
    // Stays 15 short of the pan radius: with a radius of 100, a point 120 away is drawn in to 85.
    const float most = _orbit->settings.MaxPanRadius - 15;
    _zoomTarget =
        _orbit->orbitOrigin + (glm::length(away) > most ? MathExt::SetVectorLength(away, most) : away);
    _zoomTarget.y = 0;
}

void WorldCameraGestures::Pinch() {
    if (!_orbit->CanZoom()) return;
    _orbit->StopFollowingCompass();
    if (_orbit->CanPan() && _orbit->currentTarget) {
        _pinching.Kill();
        // The nearer the camera, the closer the target gets to the pinched point: a quarter of the
        // way at 0.25, and back at the origin when fully zoomed out.
        const glm::vec3 to = glm::mix(_orbit->orbitOrigin, _zoomTarget, NearZoom());
        _pinching = MoveBy(*_orbit->currentTarget, to - _orbit->currentTarget->Position(), 1);
    }
    if (_doubleTapZoom) return;
    _orbit->SetXDeg(_orbit->XDeg() + _two->DeltaRotation());
    constexpr float kNearestStep = 0.5f;  // a finger that jumps doesn't throw the player to the ground
    // With a ZoomSpeed of 1, spreading by 1.25 gives 0.8; a jump to 4 would give 0.25 and is held
    // at 0.5. Zooming out has no such bound.
    _orbit->ZoomBy(std::max(std::pow(1 / _two->DeltaScale(), _orbit->settings.ZoomSpeed), kNearestStep));
}

// Around the target, as far as the finger goes around it on the screen.
void WorldCameraGestures::Rotate() {
    if (!_orbit->CanRotate() || _doubleTapZoom || !_orbit->currentTarget) return;
    _orbit->StopFollowingCompass();
    const glm::vec2 middle = _orbit->Camera().WorldToViewport(_orbit->currentTarget->Position());
    const auto angle = [&](glm::vec2 point) {
        const glm::vec2 away = point - middle;
        // The aspect brings both axes to the same unit, without which the angle would be skewed on
        // a screen that isn't square.
        return glm::degrees(std::atan2(away.x * _orbit->Camera().Aspect(), away.y));
    };
    const float turned =
        std::remainder(angle(_one->PreviousNormalizedPosition()) - angle(_one->NormalizedPosition()), 360.f);
    // At an XRotationSpeed of 200 the factor is 1 and the camera turns as far as the finger does.
    _orbit->SetXDeg(_orbit->XDeg() + turned * _orbit->settings.XRotationSpeed * 0.005f);
}

void WorldCameraGestures::Press() {
    const double now = Loop().clock.realTime;
    const bool single = _press->Touches().size() == 1;
    // _lastPress is -1 before the first press, which must not count as half of a double tap. A
    // press with several fingers ends the mode and leaves the time alone.
    _doubleTapZoom = single && _doubleTapAllowed && now - _lastPress < kDoubleTapSeconds && _lastPress >= 0;
    if (single) _lastPress = now;
}

void WorldCameraGestures::Release() {
    _doubleTapZoom = false;
    if (Loop().clock.realTime - _lastPress >= kDoubleTapSeconds) return;
    constexpr float kGround = 0.1f;
    const auto hit = _release->HitPoint();
    // Hits higher than the ground, such as on buildings, get no ring.
    if (hit && hit->y <= kGround) Host().Create<WorldTapIndicatorRenderer>().Host().SetPosition(*hit);
}

void WorldCameraGestures::DragZoom() {
    if (!_doubleTapZoom || !_orbit->CanZoom()) return;
    _orbit->StopFollowingCompass();
    constexpr float kSpeed = 3.5f;
    const float moved = _one->DeltaPosition().y / Ui::In(Scope()).ScreenSize().y;
    // The exponent makes equal drags multiply equally, so moving there and back restores the
    // distance; a fraction of the screen's height counts the same on every device.
    _orbit->ZoomBy(std::exp(moved * kSpeed * _orbit->settings.ZoomSpeed));
}

}  // namespace Orvex
