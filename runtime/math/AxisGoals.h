#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <optional>

namespace Engine {
class RigidBody;
enum class ForceMode : uint8_t;
}  // namespace Engine

namespace Orvex {

// The axes of a body that stay free when it is turned; the others are aligned.
enum class IgnoreAxis { None, X, Y, Z, XY, ZY, XZ, YZ, ZX, YX, All };

// Where a body's own axes are to point, as directions of the world. An axis without a goal is free.
struct AxisGoals {
    std::optional<glm::vec3> forward, up, right;

    static AxisGoals From(const glm::quat& rotation);
    // None and All keep all three.
    AxisGoals Without(IgnoreAxis ignore) const;
    // The axis to turn the body about, of length 1 or 0. It also depends on where the body stands.
    glm::vec3 TorqueDirection(const glm::mat4& body) const;
};

// Called in every physics step, makes the body swing towards its goals and settle there. The torque is always
// an acceleration; every mode but that one scales it by the length of a step.
void RotationTo(Engine::RigidBody& body, const AxisGoals& goals, Engine::ForceMode mode, float rotateToTorque,
                float dampenCurrentAngularVelocity);

// Gives a body the mass and the motion of another as well. The other keeps its own; without one nothing
// happens.
void Merge(Engine::RigidBody& body, const Engine::RigidBody* other);

}  // namespace Orvex
