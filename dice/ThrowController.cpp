/*
 * Throws the bodies in the hand so that each flies over an apex to a target. The start of a swipe
 * stops them, a target from the ThrowTargetSetter launches them one after another, and then the
 * hand is emptied. The arc is worked out for one gravity, which is therefore set for the whole
 * physics world at each throw and put back when the controller goes.
 */
#include "dice/ThrowController.h"

#include <glm/geometric.hpp>

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/text/Format.h"

namespace Orvex {

void ThrowController::OnCreate() {
    // The target setter asks the same node for its SwipeManager, so both listen to one.
    _swipes = Host().GetOrAdd<SwipeManager>();
    _targets = Host().GetOrAdd<ThrowTargetSetter>();
    _swipes->OnSwipeStarted.Add(*this, [this](const SwipeData&) {
        for (const auto& body : _projectiles)
            if (body) StopProjectile(*body);
        _isPreparing = !_projectiles.empty();
    });
    _targets->OnTargetSet.Add(*this, [this](const TargetData& target) {
        if (_projectiles.empty()) Tell("ThrowController - no projectiles in list. Not calculating throw.");
        // A target that comes while a series is still being thrown is dropped.
        if (_projectiles.empty() || _isThrowing) return;
        ThrowProjectiles(_forcedTarget ? TargetData{.Position = *_forcedTarget} : target);
    });
}

void ThrowController::OnDestroy() {
    if (_gravityBefore) _physics->gravity = *_gravityBefore;
}

void ThrowController::Tell(const std::string& text) const {
    if (tells) Log::Warning(text);
}

void ThrowController::SetProjectile(RigidBody* body) {
    _projectiles.clear();
    if (body) _projectiles.emplace_back(*body);
    Tell(body ? body->Host().Name() + " set as current projectile." : "Current projectile set to null.");
}
void ThrowController::AddProjectile(RigidBody& body) {
    _projectiles.emplace_back(body);
    Tell(Format("{0} added to projectile list. List count: {1}", body.Host().Name(), _projectiles.size()));
}

void ThrowController::OnUpdate() {
    if (!_isPreparing || !handleProjectileOriginPos) return;
    for (const auto& body : _projectiles)
        if (body) body->Host().SetPosition(GetOffsetPosition(*body, offsetLerpDuration, 0.1f, 0.25f));
}

// The first body heads for the origin itself, later ones stop short of it on their own side: index
// 2 at 0.25 each stays 0.5 away and is given 0.4 + 2 * 0.1 = 0.6 seconds. Each step covers a share
// of what is left, so the move slows down towards the end. A body that isn't in the hand gets the
// zero point.
glm::vec3 ThrowController::GetOffsetPosition(const RigidBody& body, float lerpDuration, float lerpPerIndex,
                                             float offsetPerIndex) const {
    const auto place = std::ranges::find(_projectiles, &body, &Ref<RigidBody>::Get);
    if (place == _projectiles.end()) return glm::vec3(0);
    const auto index = float(place - _projectiles.begin());
    const glm::vec3 at = body.Host().Position(), origin = ThrowOrigin().Position(), away = at - origin;
    const float length = glm::length(away);
    const glm::vec3 goal = length > 0 ? origin + away * (offsetPerIndex * index / length) : origin;
    const float seconds = std::clamp(index * lerpPerIndex + lerpDuration, 0.01f, 10.f);
    return glm::mix(at, goal, std::clamp(Loop().clock.delta / seconds, 0.f, 1.f));
}

// The target is taken by value, since the task outlives the event that brought it.
Task<> ThrowController::ThrowProjectiles(TargetData target) {
    _isThrowing = true;
    // A copy, because the hand may change during the waits. A body may also be gone by its turn,
    // hence the check in the loop.
    const std::vector<Ref<RigidBody>> bodies = _projectiles;
    for (const auto& body : bodies) {
        if (!body) continue;
        ThrowProjectile(CalculateThrowData(*body, target));
        co_await RealSeconds(throwInterval);
    }
    _isThrowing = false;
    ClearProjectiles();
}

// Time up and time down give the horizontal speed. With height 4, gravity -60 and a target 5 lower
// and 10 away, that is 0.365 + 0.548 = 0.913 seconds, so about 11 sideways and 21.9 upwards.
ThrowData ThrowController::CalculateThrowData(RigidBody& body, const TargetData& target) const {
    const Node& node = body.Host();
    const glm::vec3 from = node.Position(), to = target.Position;
    const float up = std::sqrt(-2 * _height / _gravity);
    // What lies higher than the apex is flown at from above as well as that goes.
    const float down = std::sqrt(2 * std::min(to.y - from.y - _height, 0.f) / _gravity);
    // Without the lower bound, a height of 0 and a target on the same level would divide by zero.
    glm::vec3 speed = glm::vec3(to.x - from.x, 0, to.z - from.z) / std::max(up + down, 0.01f);
    speed.y = std::sqrt(-2 * _gravity * _height);
    return {from, node.Rotation(), target, speed, up + down, body};
}

void ThrowController::ThrowProjectile(const ThrowData& data) {
    if (!data.Projectile) return;
    RigidBody& body = *data.Projectile;
    Tell("Throwing projectile: " + body.Host().Name());
    OnThrowStarted.Run(data);
    _isPreparing = false;
    // Kept once only; a later throw would otherwise store the gravity of throws as the one to
    // restore.
    if (!_gravityBefore) _gravityBefore = _physics->gravity;
    _physics->gravity = {0, _gravity, 0};
    body.useGravity = true;
    // A velocity change doesn't depend on mass, so heavy and light bodies spin alike.
    body.AddTorque(glm::vec3(torque), ForceMode::VelocityChange);
    body.SetVelocity(data.InitialVelocity);
    _lastThrows.push_back(data);
    OnThrowCompleted.Run(data);
}

void ThrowController::RepeatLastThrow() {
    if (_lastThrows.empty()) Tell("No previous throws, not able to repeat.");
    // The list is taken out first, since ThrowProjectile adds to it again while the loop runs.
    // That also allows the next repeat.
    for (const ThrowData& data : std::exchange(_lastThrows, {})) {
        ResetThrow(data);
        ThrowProjectile(data);
    }
}
void ThrowController::ResetThrow(const ThrowData& data) {
    if (!data.Projectile) return;
    StopProjectile(*data.Projectile);
    data.Projectile->Host().SetPosition(data.OriginPos);
    data.Projectile->Host().SetRotation(data.StartingRotation);
}
// Without gravity the body hangs where it is until ThrowProjectile turns it on again.
void ThrowController::StopProjectile(RigidBody& body) {
    body.SetVelocity(glm::vec3(0));
    body.SetAngularVelocity(glm::vec3(0));
    body.useGravity = false;
}

}  // namespace Orvex
