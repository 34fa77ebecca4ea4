/*
 * Keeps a flat, see-through disc beneath a die that flies over a board. The disc is made once and
 * hidden; each late update asks the parent's ThrownDie for its state, and only in flight looks for
 * the ground below.
 */
#include "dice/DieShadow.h"

#include "dice/ThrownDie.h"
#include "engine/core/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/ModelKit.h"
#include "engine/render/Shapes.h"

namespace Orvex {

void DieShadow::OnCreate() {
    constexpr float kRadius = 1.2f * ThrownDie::kHalf;
    auto& spot = _kit->Show(Host(), _kit->Model("die shadow", [] {
        return std::move(Shapes::Cylinder(kRadius, 0.02f, 16).Paint(kWhite));
    }));
    auto material = Material::Unlit({0.05f, 0.1f, 0.2f, 0.28f});
    material->blend = Material::Blend::Transparent;
    spot.SetMaterial(material);
    spot.castsShadow = spot.solid = false;
    _spot = spot.Host();
    _spot->SetActive(false);
}

// Nothing stands up in the sea: there it lies as high as the board.
void DieShadow::OnLateUpdate() {
    constexpr float kDeepest = 1000, kAbove = 0.15f;
    const Node& die = *Host().Parent();
    const auto* thrown = die.Get<ThrownDie>();
    const bool isFlying = thrown && thrown->board && thrown->Now() == ThrownDie::State::Flying;
    _spot->SetActive(isFlying);
    if (!isFlying) return;
    const glm::vec3 at = die.Position();
    float ground = thrown->board->Position().y;
    // The ray starts within the die, so hits on its own colliders are left out, and the highest of
    // the others wins. With the board at 0 and a hit at 2, the disc lies at 2.15.
    for (const CastHit& hit : _physics->RaycastAll(at, {0, -1, 0}, kDeepest, Physics::kAllLayers, false))
        if (!hit.collider->Host().IsBelow(die)) ground = std::max(ground, hit.point.y);
    Host().SetPosition({at.x, ground + kAbove, at.z});
    // Set in the world, so the disc stays level while its parent tumbles.
    Host().SetRotation(glm::quat(1, 0, 0, 0));
}

}  // namespace Orvex
