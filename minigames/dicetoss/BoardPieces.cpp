/*
 * Lets the robber stand still until a die knocks him over, then reports his falls and his splash
 * as signals. He starts out kinematic, so collisions can't push him; a hit by a die hands him over
 * to physics, and from then on his impacts are reported with his speed.
 */
#include "minigames/dicetoss/BoardPieces.h"

#include "dice/DiceMinigameAudioController.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"

namespace Orvex {

using namespace DiceSounds;

void DiceMinigameRobber::OnCreate() {
    Host().Add<Collider>().SetBox({3, 7, 3}, {0, 3.5f, 0});
    _body = Host().Add<RigidBody>();
    _body->SetKinematic(true);
    _body->collisionEntered.Add(*this, [this](Collider& other) { OnHit(other); });
    _body->triggerExited.Add(*this, [this](Collider& other) {
        // The splash is reported once, and just from below the local ground level, not when he
        // leaves the water's trigger upwards.
        if (_isInWater || Host().LocalPosition().y >= 0 || !other.Host().Get<DiceMinigameWater>()) return;
        _isInWater = true;
        Fire(RobberImpactWaterSignal{glm::length(_body->Velocity())});
    });
}

void DiceMinigameRobber::OnHit(const Collider& other) {
    const Node& hit = other.Host();
    if (const auto* die = hit.GetInParents<DiceMinigameDiceController>(); die && _body->IsKinematic()) {
        _body->SetKinematic(false);
        // Six tenths of the die's velocity plus a fixed lift: a die moving at (10, 0, 0) sends him
        // off at (6, 8, 0).
        _body->SetVelocity(0.6f * die->Body().Velocity() + glm::vec3(0, 8, 0));
    }
    if (_body->IsKinematic()) return;  // he stands where he stood
    const float speed = glm::length(_body->Velocity());
    if (hit.GetInParents<DiceMinigameOrvex>()) Fire(RobberFallSignal{speed});
    if (hit.GetInParents<DiceMinigameRoad>()) Fire(RobberFallSignal{speed});
    if (hit.GetInParents<DiceMinigameHouse>()) Fire(RobberFallSignal{speed});
    if (hit.GetInParents<DiceMinigameRobber>()) Fire(RobberFallSignal{speed});
}

}  // namespace Orvex
