/*
 * Turns touches on a joystick area into movement signals. Touches set the axes, release clears
 * them, and each update with the stick off centre fires one signal, turned by the main camera's
 * heading if there is one.
 */
#include "runtime/media/MovementInputController.h"

#include "engine/render/Camera.h"

namespace Orvex {

void MovementInputController::OnCreate() {
    _devJoystick->Pressed.Add(*this, &MovementInputController::Follow);
    _devJoystick->Dragged.Add(*this, &MovementInputController::Follow);
    _devJoystick->Released.Add(*this, [this](const Touch&) { _axes = {0, 0}; });
}

void MovementInputController::Follow(const Touch& touch) {
    const Rect area = _devJoystick->Transform().WorldArea();
    _axes = (touch.position - area.Center()) / (area.width / 2);
    // The divisor is at least 1: (3, 4) becomes (0.6, 0.8), while (0.3, 0.4) stays as it is.
    _axes /= std::max(glm::length(_axes), 1.f);
}

void MovementInputController::OnUpdate() {
    const float length = glm::length(_axes);
    if (length == 0) return;
    const Camera* camera = Camera::Main(Scope());
    const glm::vec3 ahead = camera ? camera->Host().LocalRotation() * glm::vec3(0, 0, 1) : glm::vec3(0, 0, 1);
    const float angle = glm::degrees(std::atan2(_axes.y, _axes.x));
    const float yaw = glm::degrees(std::atan2(ahead.x, ahead.z));
    // Axes of (0, 1) have angle 90 and give the camera's yaw; (1, 0) gives 90 degrees more.
    Fire(JoystickMovedSignal{
        angle, length * MoveSpeed * Loop().clock.delta, {0, 90 - angle + yaw, 0}, MoveSpeed});
}

}  // namespace Orvex
