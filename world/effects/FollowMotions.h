#pragma once

#include "engine/core/Node.h"
#include "engine/data/Curve.h"

namespace Orvex {

// What is dragged lags behind and leans like something that hangs.
class FloatingObjectDragMotion : public Component {
public:
    float FollowSpeed = 8, MaxFollowLength = 6, MaxTilt = 35;  // degrees
    Curve TiltAtLength = Curve::Linear(0, 0, 1, 1);

    void OnEnable() override { _followPoint = Host().Position(); }
    void OnUpdate() override;
    void OnDisable() override { Host().SetRotation(glm::quat(1, 0, 0, 0)); }

private:
    glm::vec3 _followPoint{0};
};

// Flies towards a point, always forwards; the further it has to turn, the faster it does.
class FollowTargetAgent : public Component {
public:
    glm::vec3 Target{0};
    float FollowSpeed = 10, TurningSpeed = 4;
    void OnUpdate() override;
};

// Swells, tilts and shakes again and again, as if drawn to something.
class VacuumMotion : public Component {
public:
    float Duration = 1.2f, ScaleMultiplier = 0.12f, RotationMultiplier = 8, ShakeMultiplier = 4,
          ShakeSpeed = 9;
    Curve ScaleMotion{{{0, 0}, {0.5f, 1}, {1, 0}}}, RotationMotion{{{0, 0}, {0.25f, 1}, {0.75f, -1}, {1, 0}}},
        ShakeStrength{{{0, 0}, {0.7f, 1}, {1, 0}}};
    bool UseUnscaledTime = false;
    void OnUpdate() override;
    void OnDisable() override;
};

// Stands upright and looks north, however those above it turn.
class ZeroRotation : public Component {
public:
    void OnLateUpdate() override { Host().SetRotation(glm::quat(1, 0, 0, 0)); }
};

}  // namespace Orvex
