#pragma once

#include "engine/core/Component.h"
#include "runtime/math/AxisGoals.h"

namespace Orvex {

// Keeps a floating body upright.
class BobbingEffect : public Component {
public:
    IgnoreAxis Ignore = IgnoreAxis::None;
    glm::vec3 CenterOfMass{0};
    float RotateToTorque = 0.2f, DampenCurrentAngularVelocity = 0.5f;
    std::optional<AxisGoals> Goals;  // as it stands at the first step
    void OnStart() override;
    void OnFixedUpdate() override;
};

}  // namespace Orvex
