/*
 * Three motions that write the transform of their own node in each frame and share no state. One
 * lets a point trail the node and leans the node by the lag, one turns towards a target and then
 * moves ahead, one plays looping curves.
 */
#include "world/effects/FollowMotions.h"

#include <glm/gtc/noise.hpp>

#include "engine/core/Euler.h"

namespace Orvex {

constexpr glm::vec3 kUp{0, 1, 0};

void FloatingObjectDragMotion::OnUpdate() {
    const glm::vec3 place = Host().Position();
    // The share is capped at 1, so that a long frame lands on the place instead of beyond it. At
    // speed 8 and 0.02 s the point closes 16% of the gap.
    _followPoint = glm::mix(_followPoint, place, std::min(FollowSpeed * Loop().clock.smoothDelta, 1.f));
    glm::vec3 lag = _followPoint - place;
    const float length = std::min(glm::length(lag), MaxFollowLength);
    if (length < 1e-4f) return Host().SetRotation(glm::quat(1, 0, 0, 0));
    lag = glm::normalize(lag);
    // Pulls the point back within MaxFollowLength: after a jump of 20 it trails by 6 and the curve
    // is read at its end, 1.
    _followPoint = place + lag * length;
    const glm::vec3 axis = glm::cross(lag, kUp);
    if (glm::length(axis) < 1e-3f) return;  // straight up or down it doesn't lean
    const float tilt = TiltAtLength(length / MaxFollowLength) * MaxTilt;
    Host().SetRotation(glm::angleAxis(glm::radians(tilt), glm::normalize(axis)));
}

void FollowTargetAgent::OnUpdate() {
    const float delta = Loop().clock.delta;
    const glm::vec3 way = Target - Host().Position();
    const glm::quat now = Host().Rotation();
    glm::quat wanted(1, 0, 0, 0);
    if (glm::length(way) > 1e-4f) {
        const glm::vec3 forward = glm::normalize(way);
        const bool isSteep = std::abs(forward.y) > 0.999f;
        wanted = glm::quatLookAtLH(forward, isSteep ? glm::vec3(0, 0, 1) : kUp);
    }
    // A quaternion and its negative are the same rotation, hence the abs. The min keeps rounding
    // from pushing acos out of its domain.
    const float angle = glm::degrees(2 * std::acos(std::min(std::abs(glm::dot(now, wanted)), 1.f)));
    // The angle counts in the share as well: with 0.02 s and speed 4, 90 degrees off turns by 4%,
    // 3.6 degrees, but 45 off by 2%, 0.9 degrees.
    Host().SetRotation(glm::slerp(now, wanted, std::min(delta * angle / 180 * TurningSpeed, 1.f)));
    Host().SetPosition(Host().Position() + Host().Forward() * delta * FollowSpeed);
}

void VacuumMotion::OnUpdate() {
    const double now = UseUnscaledTime ? Loop().clock.realTime : Loop().clock.gameTime;
    // Wrapped while still double, as a float of a clock that has run for long would be too coarse.
    // Duration must not be 0.
    const float phase = float(std::fmod(now, Duration) / Duration),
                at = float(std::fmod(now * ShakeSpeed, 1000));
    const float shake = ShakeStrength(phase) * ShakeMultiplier;
    // The three curves replace the local transform instead of adding to it, so the node can't hold
    // a placement of its own.
    Host().SetLocalScale(glm::vec3(1 + ScaleMotion(phase) * ScaleMultiplier));
    Host().SetLocalRotation(FromEuler({0, 0, RotationMotion(phase) * RotationMultiplier}));
    Host().SetLocalPosition(
        {shake * glm::perlin(glm::vec2(at, 0)), shake * glm::perlin(glm::vec2(0, at)), 0});
}
void VacuumMotion::OnDisable() {
    Host().SetLocalScale(glm::vec3(1));
    Host().SetLocalRotation(glm::quat(1, 0, 0, 0));
    Host().SetLocalPosition(glm::vec3(0));
}

}  // namespace Orvex
