/*
 * Builds a chest from simple solids in two meshes, the filled body and the lid. The lid is
 * modelled with its back edge at the origin, so it can be turned there; it belongs at kChestHinge,
 * the top of the body's back edge. Both are put together from overlapping parts.
 */
#include "app/widgets/ChestModel.h"

#include "app/widgets/ModelShapes.h"
#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"

namespace Orvex::ModelShapes {

static constexpr uint32_t kWood = 0x9A6B43, kGold = 0xF2BC3C;

Mesh Chest() {
    Mesh chest;
    chest.Add(Box(0.66f, 0.3f, 0.42f, kWood), At(0, 0.16f, 0));
    for (const float x : {-0.22f, 0.22f}) chest.Add(Box(0.07f, 0.32f, 0.44f, kGold), At(x, 0.16f, 0));
    chest.Add(Box(0.68f, 0.04f, 0.44f, kGold), At(0, 0.32f, 0));
    // Nothing is hollowed out: this dark slab, smaller than the rim, passes for the inside.
    chest.Add(Box(0.58f, 0.02f, 0.34f, 0x5A3A22), At(0, 0.335f, 0));
    // Four columns by four rows of coins. Heights and tilts come from remainders, so the heap
    // looks loose yet is the same each time: coin 1 tilts by 37 - 20 = 17 and 3 - 25 = -22
    // degrees.
    for (int i = 0; i < 16; ++i)
        chest.Add(Shapes::Cylinder(0.055f, 0.02f, 10).Paint(Rgb(i % 3 ? kGold : 0xFFD76A)),
                  At(-0.22f + 0.145f * float(i % 4), 0.335f + 0.012f * float(i % 5),
                     -0.12f + 0.08f * float(i / 4)) *
                      glm::mat4_cast(FromEuler({float(i * 37 % 40) - 20, 0, float(i * 53 % 50) - 25})));
    chest.Add(Box(0.12f, 0.14f, 0.04f, kGold), At(0, 0.27f, -0.22f));
    return chest;
}

Mesh ChestLid() {
    const glm::vec2 arch[] = {{-0.21f, 0},    {0.21f, 0},      {0.195f, 0.1f},
                              {0.12f, 0.17f}, {-0.12f, 0.17f}, {-0.195f, 0.1f}};
    const auto lying = [&](float width, float x, float grow, uint32_t color) {
        std::vector<glm::vec2> outline(std::begin(arch), std::end(arch));
        for (glm::vec2& point : outline) point *= grow;
        Mesh part;
        // The columns turn local x into z, y into x and z into y, so the outline is drawn out
        // along the chest's width. Moving it by -0.21 brings the back edge to the hinge.
        part.Add(Shapes::FromPolygon(outline, width).Paint(Rgb(color)),
                 glm::mat4(glm::vec4(0, 0, 1, 0), glm::vec4(1, 0, 0, 0), glm::vec4(0, 1, 0, 0),
                           glm::vec4(x - width / 2, grow > 1 ? -0.006f : 0, -0.21f, 1)));
        return part;
    };
    Mesh lid = lying(0.66f, 0, 1, 0xB27E50);
    // Grown by 1.05, the bands stand out from the wood instead of sharing its surface.
    for (const float x : {-0.22f, 0.22f}) lid.Add(lying(0.07f, x, 1.05f, kGold));
    return lid;
}

}  // namespace Orvex::ModelShapes
