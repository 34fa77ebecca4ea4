/*
 * Builds a balloon as one mesh: two outlines turned around the upright axis, then a basket and
 * four ropes below. The origin lies at the lower rim, so a longer rope moves only the basket down.
 */
#include "minigames/fabledharvest/map/BalloonModel.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Shapes.h"

namespace Orvex {

Mesh BalloonModel(const Color& belt, float ropes) {
    constexpr int kGores = 12;
    constexpr glm::vec2 kProfile[] = {{0.8f, 0}, {2.6f, 2}, {3.4f, 4}, {3, 6}, {1.6f, 7.2f}, {0, 7.6f}};
    // Slightly wider than the envelope so that it isn't hidden inside: 3.55 against 3.4 at height
    // 4.
    constexpr glm::vec2 kBelt[] = {{3.1f, 2.8f}, {3.55f, 4}, {3.2f, 5.2f}};
    Mesh mesh = Shapes::Turned(kProfile, kGores, false).Paint(Rgb(0xFFF3D6));
    mesh.Add(Shapes::Turned(kBelt, kGores, false).Paint(belt));
    constexpr float kBasket = 0.9f;
    const auto down = [](float x, float y, float z) { return glm::translate(glm::mat4(1), {x, y, z}); };
    mesh.Add(Shapes::Cylinder(kBasket, 0.8f, 8).Paint(Rgb(0x9A6A3A)), down(0, -ropes - 0.8f, 0));
    for (const float x : {-0.6f, 0.6f})
        for (const float z : {-0.6f, 0.6f})
            mesh.Add(Shapes::Box({0.08f, ropes, 0.08f}).Paint(Rgb(0x6B4A2A)), down(x, -ropes / 2, z));
    return mesh;
}

}  // namespace Orvex
