/*
 * Moves the camera of the dice games between three kinds of motion: tweens that fly it in, damped
 * following in the fixed step, and tweens back to rest. They all write to the same camera node, so
 * TrackDie stops the tweens before following begins, and Return ends the following before it
 * starts new ones. Tracking works in world space, whereas the rest pose is local to the camera's
 * parent. Pivot stands apart and moves the board instead of the camera.
 */
#include "dice/DiceMinigameCameraController.h"

#include "engine/core/Euler.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/motion/Smooth.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Tweens.h"
#include "runtime/math/MathExt.h"
#include "runtime/media/CommonSkipButton.h"

namespace Orvex {

void DiceMinigameCameraController::OnStart() {
    // These two modes fly in by themselves; the Fabled Harvest flight needs a player count and has
    // to be called for.
    if (mode == Mode::DiceTossMinigame || mode == Mode::DailyDice) CommonStartAnimation();
}

void DiceMinigameCameraController::CommonStartAnimation() {
    Node& node = camera->Host();
    node.SetLocalPosition(restPosition + glm::vec3(0, 47.5f, 143));
    node.SetLocalRotation(restRotation * FromEuler({33, 0, 0}));
    _skip->AllowSkipping();
    MoveLocal(node, restPosition, 2).SetEase(Ease::InOutQuad);
    // Both tweens last 2 seconds, so the end of the turn stands for the end of the whole flight.
    RotateLocal(node, restRotation, 2).SetEase(Ease::InOutQuad).OnComplete([this] { EndStartAnimation(); });
}

void DiceMinigameCameraController::FabledHarvestStartAnimation(int playerCount) {
    // The crowd share is full from 20 players on. Ten give 0.5: a flight of 6 seconds from z
    // -232.5 relative to rest, tilted by 11.25 degrees, with a field of view that goes from 67.5
    // to 60.
    const float crowd = std::clamp(float(playerCount) / 20, 0.f, 1.f), seconds = 4 + 4 * crowd;
    Node& node = camera->Host();
    if (curtain) Fade(*curtain, 0, 0.5f).SetDelay(0.5f);
    node.SetLocalPosition(restPosition + glm::vec3(0, 0, -155 - 155 * crowd));
    node.SetLocalRotation(restRotation * FromEuler({7.5f + 7.5f * crowd, 0, 0}));
    camera->fieldOfView = 45 + 45 * crowd;
    _skip->AllowSkipping();
    const auto start = [seconds](Tween tween) { tween.SetEase(Ease::OutQuad).SetDelay(0.5f); };
    start(MoveLocal(node, restPosition, seconds));
    start(Animate(*camera, camera->fieldOfView, 60.f, seconds,
                  [this](float angle) { camera->fieldOfView = angle; }));
    start(RotateLocal(node, restRotation, seconds).OnComplete([this] { EndStartAnimation(); }));
}

void DiceMinigameCameraController::EndStartAnimation() {
    _skip->StopSkipping();
    if (StartAnimFinished) StartAnimFinished();
}

void DiceMinigameCameraController::Pivot(float amount) {
    if (mode == Mode::DailyDice || mode == Mode::HarvestDice || !worldPivot) return;
    const float now = MathExt::ToEuler(worldPivot->LocalRotation()).y;
    // The remainder brings the angle into -180 to 180, so that 350 counts as -10 and the clamp
    // below works on the short side. An amount of 1 at speed 45 turns 22.5 degrees a second.
    float angle = std::remainder(now, 360.f) + Loop().clock.delta * amount * pivotSpeed * 0.5f;
    if (mode == Mode::FabledHarvest) {
        const float turn = glm::radians(angle), half = pivotOffsetDistance / 2;
        // Shifts the pivot along a curve while it turns: with a distance of 100, 90 degrees place
        // it at (-50, 0, 50) and 180 degrees at (0, 0, 100).
        worldPivot->SetLocalPosition({-50 * std::sin(turn), 0, half - half * std::cos(turn)});
    } else if (mode == Mode::DiceTossMinigame) {
        angle = std::clamp(angle, -maxPivotAngle, maxPivotAngle);
        worldPivot->SetLocalPosition({-50 * angle / maxPivotAngle, 0, 0});
    }
    worldPivot->SetLocalRotation(FromEuler({0, angle, 0}));
}

// --- Following

void DiceMinigameCameraController::TrackDie(Node* die, bool tracking) {
    _reset.Stop();
    KillTweensOf(&camera->Host());
    // The angles are read from the camera only when following begins. A change from one target to
    // another keeps the damped angles and their velocity, so the view does not jerk.
    if (!_die && !_isTracking) _angles = MathExt::ToEuler(camera->Host().Rotation());
    _die = die;
    _isTracking = tracking;
}
void DiceMinigameCameraController::TrackPosition(const glm::vec3& position) {
    _position = position;
    TrackDie(nullptr, true);
}

void DiceMinigameCameraController::OnFixedUpdate() {
    if (mode == Mode::FabledHarvest || (!_isTracking && !_die)) return;
    const float delta = Loop().clock.fixedStep, height = Host().Position().y;
    Node& node = camera->Host();
    const glm::vec3 at = _die ? _die->Position() : _position;
    // Looks between the target and the height of this node rather than straight at the target: a
    // die at height 0 under a node at 40 is viewed at 20 with the ratio 0.5.
    const glm::vec3 point(at.x, (at.y + height) * (_die ? trackYRatio : 0.5f), at.z);
    const glm::vec3 way = point - node.Position();
    // Looking down is a positive pitch, hence the minus: a way of (0, -10, 10) asks for 45 degrees
    // of pitch and no yaw. Roll aims at 0.
    const glm::vec3 wanted(glm::degrees(std::atan2(-way.y, glm::length(glm::vec2(way.x, way.z)))),
                           glm::degrees(std::atan2(way.x, way.z)), 0);
    for (int axis = 0; axis < 3; ++axis)
        _angles[axis] = SmoothDampAngle(_angles[axis], wanted[axis], _angularVelocity[axis],
                                        dampSpeed / trackSpeed, delta);
    if (_die) {
        // The share of the remaining way covered in this step, 0.04 for a step of 0.02 with the
        // defaults. The cap at 1 keeps the camera from shooting past its place. For a mere
        // position the camera turns but stays where it is.
        const float part = std::min(delta * trackSpeed / _lerpTime, 1.f);
        node.SetPosition(glm::mix(node.Position(), at + Host().Rotation() * trackOffset, part));
    }
    node.SetRotation(FromEuler(_angles));
}

void DiceMinigameCameraController::ResetTracking() {
    _isTracking = false;
    _die = nullptr;
    _lerpTime = 0.5f;
    // Otherwise the next target would begin with the swing left over from this one.
    _angularVelocity = glm::vec3(0);
}

void DiceMinigameCameraController::ResetPosition(float delay) {
    // A return that is still waiting is dropped, so the latest delay counts.
    _reset.Stop();
    _reset = Return(delay);
}
Task<> DiceMinigameCameraController::Return(float delay) {
    if (delay > 0) co_await Seconds(delay);
    // The die is followed throughout the delay. Tracking must end before the tweens start, or the
    // fixed step would overwrite them.
    ResetTracking();
    MoveLocal(camera->Host(), restPosition, 1).SetEase(Ease::InOutQuad);
    RotateLocal(camera->Host(), restRotation, 1).SetEase(Ease::InOutQuad);
}

}  // namespace Orvex
