/*
 * Puts coloured primitives together into parts that stand on y 0, so that a caller can place each
 * with one At; a plain Box is the exception, being centred on its origin.
 */
#include "app/widgets/ModelShapes.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Shapes.h"

namespace Orvex::ModelShapes {

glm::mat4 At(float x, float y, float z, float turn) {
    return glm::rotate(glm::translate(glm::mat4(1), {x, y, z}), glm::radians(turn), glm::vec3(0, 1, 0));
}

Mesh Box(float x, float y, float z, uint32_t color) { return Shapes::Box({x, y, z}).Paint(Rgb(color)); }

Mesh Roof(float width, float depth, float height, uint32_t color) {
    const glm::vec2 gable[] = {{-depth / 2, 0}, {depth / 2, 0}, {0, height}};
    // The gable's first coordinate goes to z, its height to y and the thickness to x, starting at
    // -width / 2 so that the roof is centred. This cyclic swap of axes does not mirror, so faces
    // keep looking outwards.
    const glm::mat4 upright(glm::vec4(0, 0, 1, 0), glm::vec4(1, 0, 0, 0), glm::vec4(0, 1, 0, 0),
                            glm::vec4(-width / 2, 0, 0, 1));
    Mesh roof;
    roof.Add(Shapes::FromPolygon(gable, width).Paint(Rgb(color)), upright);
    return roof;
}

Mesh House(uint32_t roof, float size) {
    Mesh house;
    house.Add(Box(4, 3, 3.4f, kWall), At(0, 1.5f, 0));
    house.Add(Roof(4.8f, 4.4f, 2.1f, roof), At(0, 3, 0));
    house.Add(Box(0.8f, 1.7f, 0.2f, kDark), At(0.7f, 0.85f, -1.7f));
    house.Add(Box(0.9f, 0.9f, 0.2f, 0x6FC9DC), At(-0.9f, 1.7f, -1.7f));
    house.Add(Box(0.6f, 1.6f, 0.6f, kStone), At(-1.3f, 4.3f, 0.7f));
    Mesh all;
    // Scaling about the origin, which lies on the ground, keeps the house standing at y 0.
    all.Add(house, glm::scale(glm::mat4(1), glm::vec3(size)));
    return all;
}

Mesh Tree() {
    Mesh tree;
    tree.Add(Shapes::Cylinder(0.35f, 1.5f, 7).Paint(Rgb(0x8A6242)));
    tree.Add(Shapes::Cone(1.9f, 2.6f, 7, false).Paint(Rgb(0x3F9A62)), At(0, 1.2f, 0));
    tree.Add(Shapes::Cone(1.4f, 2.3f, 7, false).Paint(Rgb(0x4CAD6E)), At(0, 2.7f, 0, 25));
    return tree;
}

Mesh Robber() {
    const Color cloak = Rgb(0x3B3346), hat = Rgb(0x241F2C);
    constexpr glm::vec2 kCloak[] = {{3.2f, 0}, {3, 1}, {1.6f, 4}, {1.3f, 7}, {0, 7.4f}};
    Mesh robber = Shapes::Turned(kCloak, 24).Paint(cloak);
    robber.Add(Shapes::Sphere(1.9f).Paint(Rgb(0xE8B98F)), At(0, 8.4f, 0));
    robber.Add(Shapes::Cone(3.1f, 0.8f).Paint(hat), At(0, 9.2f, 0));
    robber.Add(Shapes::Cone(1.7f, 3.4f).Paint(hat), At(0, 9.4f, 0));
    return robber;
}

}  // namespace Orvex::ModelShapes
