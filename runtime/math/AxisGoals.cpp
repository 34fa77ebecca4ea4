/*
 * Turns a physics body towards wanted axis directions, and merges one body's motion into another.
 * Goals can be built by From and thinned out by Without; TorqueDirection makes one axis of them,
 * which RotationTo applies as torque.
 */
#include "runtime/math/AxisGoals.h"

#include "engine/core/Node.h"
#include "engine/physics/RigidBody.h"
#include "runtime/math/MathExt.h"

namespace Orvex {

using glm::vec3;

AxisGoals AxisGoals::From(const glm::quat& rotation) {
    return {rotation * MathExt::kForward, rotation * MathExt::kUp, rotation * MathExt::kRight};
}

AxisGoals AxisGoals::Without(IgnoreAxis ignore) const {
    // Indexed by IgnoreAxis, so the order must follow that enum. The letters are the goals that
    // remain: X frees right and leaves "fu", XY leaves just "f".
    static constexpr std::string_view kAligned[] = {"fur", "fu", "fr", "ru", "f",  "r",
                                                    "u",   "r",  "u",  "f",  "fur"};
    std::string_view aligned = kAligned[int(ignore)];
    auto keep = [&](char axis, const std::optional<vec3>& goal) {
        return aligned.find(axis) == aligned.npos ? std::nullopt : goal;
    };
    return {keep('f', forward), keep('u', up), keep('r', right)};
}

vec3 AxisGoals::TorqueDirection(const glm::mat4& body) const {
    vec3 sum(0);
    auto add = [&](int column, const std::optional<vec3>& goal) {
        if (!goal) return;
        glm::quat turn = MathExt::RotationBetween(vec3(body[column]), *goal);
        // Axis times degrees, so of several goals the one further off weighs more.
        if (float angle = glm::degrees(glm::angle(turn)); angle > 0) sum += glm::axis(turn) * angle;
    };
    add(2, forward);
    add(1, up);
    add(0, right);
    return MathExt::Normalized(vec3(body * glm::vec4(sum, 1)));
}

void RotationTo(RigidBody& body, const AxisGoals& goals, ForceMode mode, float rotateToTorque,
                float dampenCurrentAngularVelocity) {
    // Works against the present spin. The turning torque below doesn't weaken as the remaining
    // angle shrinks, so this is what lets the body settle.
    body.AddTorque(-body.AngularVelocity() * dampenCurrentAngularVelocity, ForceMode::Acceleration);
    // With a step of 0.02, 50 becomes 1.
    if (mode != ForceMode::Acceleration) rotateToTorque *= body.Loop().clock.fixedStep;
    body.AddTorque(goals.TorqueDirection(body.Host().World()) * rotateToTorque, ForceMode::Acceleration);
}

void Merge(RigidBody& body, const RigidBody* other) {
    if (!other) return;
    // Masses 3 and 1 give 4 and a share of 0.25, so velocities 0 and 8 mix to 2, which keeps the
    // momentum.
    const float mass = body.Mass() + other->Mass(), share = other->Mass() / mass;
    const vec3 velocity = glm::mix(body.Velocity(), other->Velocity(), share);
    const vec3 spin = glm::mix(body.AngularVelocity(), other->AngularVelocity(), share);
    body.SetMass(mass);
    body.SetVelocity(velocity);
    body.SetAngularVelocity(spin);
    body.ResetCenterOfMass();
}

}  // namespace Orvex
