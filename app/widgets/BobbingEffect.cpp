/*
 * Turns a floating body back towards the rotation it had, one physics step at a time.
 */
#include "app/widgets/BobbingEffect.h"

#include "engine/core/Node.h"
#include "engine/physics/RigidBody.h"

namespace Orvex {

void BobbingEffect::OnStart() {
    if (auto* body = Host().Get<RigidBody>()) body->SetCenterOfMass(CenterOfMass);
}

void BobbingEffect::OnFixedUpdate() {
    auto* body = Host().Get<RigidBody>();
    if (!body || body->IsKinematic() || body->IsFrozen() || body->IsSleeping() || Ignore == IgnoreAxis::All)
        return;
    // Taken only when no goals were set beforehand, and only once the body moves freely, so one
    // held at first keeps the rotation it has on release.
    if (!Goals) Goals = AxisGoals::From(Host().Rotation());
    RotationTo(*body, Goals->Without(Ignore), ForceMode::Acceleration, RotateToTorque,
               DampenCurrentAngularVelocity);
}

}  // namespace Orvex
