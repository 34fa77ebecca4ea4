/*
 * Builds a small die in a team's colour, lets physics carry it, and removes it once it rests or
 * has been about too long. The first collision marks its target as selected, and Vanish takes that
 * mark away.
 */
#include "minigames/fabledharvest/GhostDie.h"

#include <glm/geometric.hpp>

#include "dice/DiceModels.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/render/TrailRenderer.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "settlement/scene/BoardKit.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

void GhostDie::OnCreate() {
    // Sets both the model's scale, 2, and the box, 4, so the two change together.
    constexpr float kHalf = 2;
    auto& model = _kit->Show(Host(), _kit->Model("mini die", [] {
        return DiceModels::DieOf({2, 1, 1, 1, 1, 1});
    }));
    model.SetMaterial(_kit->Plain(TeamColor(_faction)));
    model.SetMaterial(_kit->Plain(kWhite), 1);
    model.Host().SetLocalScale(glm::vec3(kHalf));
    auto& box = Host().Add<Collider>();
    box.SetBox(glm::vec3(2 * kHalf));
    box.SetMaterial(0.5f, 0.35f);
    _body = Host().Add<RigidBody>();
    _body->collisionEntered.Add(*this, [this](Collider&) {
        // Only the first hit counts. The added drag then brings the die to rest.
        if (std::exchange(_hasHit, true)) return;
        _body->drag = 1.5f;
        _body->angularDrag = 1;
        if (_onto) _onto->GhostSelect(true);
    });
    auto& trail = Host().Create<TrailRenderer>();
    trail.startWidth = 3, trail.endWidth = 0;
    trail.seconds = 0.5f;
    trail.startColor = TeamColor(_faction);
    trail.startColor.a = 0.6f;
}

void GhostDie::OnFixedUpdate() {
    constexpr float kLongest = 5;  // wherever it has gone
    _since += Loop().clock.fixedStep;
    // Before a hit, a slow die doesn't count as resting.
    const bool rests = _hasHit && glm::length(_body->Velocity()) < 0.5f;
    // Steps go on during the half second of shrinking, so _isDone keeps Vanish from starting
    // again.
    if ((rests || _since > kLongest) && !std::exchange(_isDone, true)) Vanish();
}

Task<> GhostDie::Vanish() {
    co_await Scale(Host(), glm::vec3(0.01f), 0.5f);
    if (_onto) _onto->GhostSelect(false);
    Host().Destroy();
}

}  // namespace Orvex
