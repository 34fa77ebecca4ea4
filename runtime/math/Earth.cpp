/*
 * Finds a latitude and longitude on a globe, turns the globe to bring that place towards the sun,
 * and sets markers at the place before and after.
 */
#include "runtime/math/Earth.h"

#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "runtime/math/MathExt.h"

namespace Orvex {

using namespace MathExt;

void Earth::OnEnable() {
    if (!sun)
        if (Camera* camera = Camera::Main(Scope())) sun = camera->Host();
    Calculate();
}

float Earth::CalcRadius() const {
    // The search starts at the globe itself, so the nearest sphere wins.
    for (const Node* node = &Host(); node; node = node->Parent())
        for (Component* component : node->Components())
            if (const auto* collider = dynamic_cast<Collider*>(component);
                collider && collider->SphereRadius())
                return *collider->SphereRadius();
    return Host().WorldScale().x / 2;
}

void Earth::Calculate() {
    Node& globe = Host();
    // If no turn follows, marker2 lands on the same point as marker.
    globe.SetRotation({1, 0, 0, 0});
    glm::vec3 center = globe.Position();
    const float radius = CalcRadius();
    glm::vec3 place = FromEuler({-(latitude + LatOffset), -(longitude + LngOffset), 0}) * kForward * radius;
    // Read from the right: the inverse brings the place to forward, then the other rotation brings
    // forward to the sun.
    if (rotate && sun)
        globe.SetRotation(LookRotation(sun->Position() - center) * glm::inverse(LookRotation(place)));
    if (marker) marker->SetPosition(center + place);
    if (marker2) marker2->SetPosition(center + globe.Rotation() * place);
}

}  // namespace Orvex
