#pragma once

#include "dice/ThrowTargetSetter.h"
#include "engine/physics/RigidBody.h"

namespace Orvex {

// How something flies over an apex to its target.
struct ThrowData {
    glm::vec3 OriginPos{0};
    glm::quat StartingRotation{1, 0, 0, 0};
    TargetData Target;
    glm::vec3 InitialVelocity{0};
    float TimeToTarget = 0;
    Ref<RigidBody> Projectile;
};

// Throws what the player holds when the finger flicks it away: `throws.AddProjectile(body)` puts it into the
// hand. Its node also has the SwipeManager and the ThrowTargetSetter. From the first throw on things fall as
// fast as it says, until it goes.
class ThrowController : public Component {
public:
    HandlerList<const ThrowData&> OnThrowStarted, OnThrowCompleted;

    float torque = 50;                // radians per second about each axis
    float offsetLerpDuration = 0.4f;  // seconds that held ones take to their places
    float throwInterval = 0.15f;      // seconds between two of one flick
    bool handleProjectileOriginPos = false;
    bool tells = false;  // the log, what is in the hand and what isn't thrown
    void SetThrowHeight(float height) { _height = std::clamp(height, 0.f, 30.f); }  // above the hand
    void SetThrowGravity(float gravity) { _gravity = std::clamp(gravity, -200.f, -18.f); }
    float Gravity() const { return _gravity; }
    // Wherever the flick goes.
    void ForceTarget(const glm::vec3& position) { _forcedTarget = position; }

    SwipeManager& Swipes() const { return *_swipes; }
    ThrowTargetSetter& Targets() const { return *_targets; }
    Node& ThrowOrigin() const { return *_targets->throwOrigin; }

    // --- What is in the hand
    void AddProjectile(RigidBody& body);
    void SetProjectile(RigidBody* body);  // alone, or nothing
    void ClearProjectiles() { SetProjectile(nullptr); }
    // Where a held one goes in this step, the later ones beside the first.
    glm::vec3 GetOffsetPosition(const RigidBody& body, float lerpDuration, float lerpPerIndex,
                                float offsetPerIndex) const;

    // --- Throws
    ThrowData CalculateThrowData(RigidBody& body, const TargetData& target) const;
    void ThrowProjectile(const ThrowData& data);
    void RepeatLastThrow();
    void ResetThrow(const ThrowData& data);
    static void StopProjectile(RigidBody& body);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    Task<> ThrowProjectiles(TargetData target);
    void Tell(const std::string& text) const;

    Inject<Physics> _physics;
    Ref<SwipeManager> _swipes;
    Ref<ThrowTargetSetter> _targets;
    std::vector<Ref<RigidBody>> _projectiles;
    std::vector<ThrowData> _lastThrows;
    std::optional<glm::vec3> _forcedTarget, _gravityBefore;
    float _height = 1.4f, _gravity = -18;
    bool _isPreparing = false, _isThrowing = false;
};

}  // namespace Orvex
