/*
 * Hides a ship under a tap area and lets it sail once for each tap that finds it at rest. OnCreate
 * prepares everything; Sail shows the ship, moves, shrinks and fades it, and hides it again.
 */
#include "world/effects/VellumarEasterEgg.h"

#include "engine/core/Euler.h"
#include "engine/motion/Tween.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Gestures.h"
#include "world/effects/TokenModels.h"

namespace Orvex {

void VellumarEasterEgg::OnCreate() {
    auto& ship = Host().Create<MeshRenderer>();
    ship.mesh = Ship();
    ship.castsShadow = false;
    ship.SetMaterial(_paint = Material::Lit(kClear));
    _ship = ship.Host();
    _ship->SetActive(false);
    Host().Add<Collider>().SetBox({8, 8, 8}, {0, 4, 0});
    Host().Add<TapGesture>().Tapped.Add(*this, [this] {
        // A tap during the voyage is ignored, or the ship would jump back to its start.
        if (!_sailing.Running()) _sailing = Sail();
    });
}

Task<> VellumarEasterEgg::Sail() {
    _ship->SetActive(true);
    const glm::vec3 way = shipStop.place - shipStart.place;
    // Turns the bow along the way over the ground: (-26, 40) gives about -33 degrees.
    _ship->SetLocalRotation(FromEuler({0, glm::degrees(std::atan2(way.x, way.z)), 0}));
    co_await Animate(*this, animationDuration, [this, way](float t) {
        const float along = Evaluate(animationEase, t);
        _ship->SetLocalPosition(shipStart.place + way * along);
        _ship->SetLocalScale(glm::vec3(glm::mix(shipStart.size, shipStop.size, along)));
        // Stays solid for the first half, then fades: 0.5 at three quarters of the time.
        _paint->Set("_Color", Color(1, 1, 1, std::min(2 * (1 - t), 1.f)));
    });
    _ship->SetActive(false);
}

}  // namespace Orvex
