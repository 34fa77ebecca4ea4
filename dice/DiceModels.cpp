/*
 * Builds the meshes of the die, its tray and the coin from simple solids in code. A die is a
 * bevelled cube from Body with flat cylinders for pips, laid out face by face along the directions
 * in kFaces. The same table tells Dice which side to turn up, so mesh and game logic depend on its
 * order.
 */
#include "dice/DiceModels.h"

#include <glm/geometric.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"

namespace Orvex::DiceModels {

// Index 0 is the face with one pip. Indices that add up to 5 are opposite, which makes opposite
// pips add up to seven.
const std::array<glm::vec3, 6> kFaces{{{0, 1, 0}, {0, 0, 1}, {1, 0, 0}, {-1, 0, 0}, {0, 0, -1}, {0, -1, 0}}};

// A cube whose edges and corners are cut off.
static Mesh Body() {
    constexpr float kOut = 1, kCut = 0.78f;
    Mesh body;
    const auto quad = [&body](std::array<glm::vec3, 4> corners) {
        glm::vec3 normal = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
        // The body is convex around the origin, so a normal pointing against the sum of the
        // corners points inwards. Swapping the second and fourth corner reverses the winding, and
        // callers need only list corners in order around the quad.
        if (glm::dot(normal, corners[0] + corners[1] + corners[2] + corners[3]) < 0) {
            std::swap(corners[1], corners[3]);
            normal = -normal;
        }
        // Vertices are not shared between quads; shared ones could not carry a separate normal for
        // each flat side.
        const auto first = uint32_t(body.vertices.size());
        for (const glm::vec3& corner : corners) {
            body.vertices.push_back(corner);
            body.normals.push_back(glm::normalize(normal));
        }
        for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) body.triangles.push_back(first + index);
    };
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.f, 1.f}) {
            const auto at = [&](float out, float u, float v) {
                glm::vec3 point;
                point[axis] = out * side, point[(axis + 1) % 3] = u, point[(axis + 2) % 3] = v;
                return point;
            };
            quad(
                {at(kOut, -kCut, -kCut), at(kOut, kCut, -kCut), at(kOut, kCut, kCut), at(kOut, -kCut, kCut)});
            // Bevels only towards the next axis. Three axes with two sides and two edges each give
            // the 12 edges of a cube once.
            for (const float edge : {-1.f, 1.f})
                quad({at(kOut, kCut * edge, -kCut), at(kOut, kCut * edge, kCut), at(kCut, kOut * edge, kCut),
                      at(kCut, kOut * edge, -kCut)});
        }
    for (int corner = 0; corner < 8; ++corner) {
        // The three bits of the number choose the signs: 5 is binary 101 and gives (1, -1, 1).
        const glm::vec3 sign(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        const glm::vec3 last = glm::vec3(kCut, kCut, kOut) * sign;
        // A triangle passed as a quad: the repeated point leaves one of the two triangles without
        // area. It has to come last, because the normal is taken from the first three corners.
        quad({glm::vec3(kOut, kCut, kCut) * sign, glm::vec3(kCut, kOut, kCut) * sign, last, last});
    }
    body.Paint(kWhite);
    return body;
}

Mesh Die() { return DieOf({1, 2, 3, 4, 5, 6}); }
Mesh DieOf(const std::array<int, 6>& pipsOfFaces) {
    Mesh die = Body();
    // Triangles added from here on form range 1, which Dice::SetColors paints as pips. The body
    // therefore has to be complete first.
    die.rangeStarts = {uint32_t(die.triangles.size())};
    for (size_t face = 0; face < kFaces.size(); ++face) {
        // Rotating the components of an axis vector gives one at right angles to it, and the cross
        // product gives the third: (0, 1, 0) yields u (1, 0, 0) and v (0, 0, -1).
        const glm::vec3 out = kFaces[face], u(out.y, out.z, out.x), v = glm::cross(out, u);
        const int count = pipsOfFaces[face];
        std::vector<glm::vec2> pips;
        // The patterns add up: 5 takes the middle and both diagonals, while 6 takes both diagonals
        // and the two places between them.
        if (count % 2) pips.push_back({0, 0});
        if (count > 1) pips.insert(pips.end(), {{-1, -1}, {1, 1}});
        if (count > 3) pips.insert(pips.end(), {{-1, 1}, {1, -1}});
        if (count == 6) pips.insert(pips.end(), {{-1, 0}, {1, 0}});
        for (const glm::vec2 pip : pips) {
            const glm::vec3 place = out * 0.99f + (u * pip.x + v * pip.y) * 0.46f;
            // Stands the cylinder's y axis along the face direction. The minus before v keeps the
            // matrix a pure rotation; a mirrored one would turn the triangles inside out.
            const glm::mat4 turned(glm::vec4(u, 0), glm::vec4(out, 0), glm::vec4(-v, 0), glm::vec4(place, 1));
            die.Add(Shapes::Cylinder(count == 1 ? 0.27f : 0.19f, 0.03f, 10).Paint(kWhite), turned);
        }
    }
    return die;
}

Mesh Tray() {
    Mesh tray;
    const auto put = [&tray](Mesh part, uint32_t color, glm::vec3 at, float turn = 0) {
        tray.Add(part.Paint(Rgb(color)),
                 glm::translate(glm::mat4(1), at) * glm::mat4_cast(FromEuler({0, turn, 0})));
    };
    // The heights join up: -1.8 plus 1.6 is -0.2, where the floor begins, and its 0.2 brings the
    // top to 0.
    put(Shapes::HexPrism(15.9f, 1.6f), 0x7A5235, {0, -1.8f, 0});
    put(Shapes::HexPrism(14, 0.2f), 0x3F8F78, {0, -0.2f, 0});
    for (int side = 0; side < 6; ++side) {
        const float turn = 60.f * float(side), angle = glm::radians(turn);
        // Placing and turning use the same angle, so the walls face the middle. Centred at 12.9
        // and 1.5 thick, they have their inner side at 12.15, close to kTrayRadius.
        put(Shapes::Box({15.4f, 2.8f, 1.5f}), side % 2 ? 0xA9764A : 0xB58153,
            glm::vec3(std::sin(angle), 0, std::cos(angle)) * 12.9f + glm::vec3(0, 0.3f, 0), turn);
    }
    return tray;
}

Mesh Coin() {
    Mesh coin = Shapes::Cylinder(2.6f, 0.3f, 32).Paint(Rgb(0xE0A020));
    // The narrower parts are thicker, so they stand out from the wider ones instead of sharing a
    // surface, which would flicker.
    coin.Add(Shapes::Cylinder(2.2f, 0.34f, 32).Paint(Rgb(0xF6CC4A)));
    coin.Add(Shapes::HexPrism(1.3f, 0.42f).Paint(Rgb(0xE0A020)));
    return coin;
}

}  // namespace Orvex::DiceModels
