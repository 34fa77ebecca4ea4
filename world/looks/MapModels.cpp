/*
 * Builds the models of the map in code, from simple shapes that are painted, placed and merged
 * into one mesh. A Builder gathers the parts with fixed colours apart from those in a faction's
 * colour, and Done joins the two so that the faction's triangles come last, as range 1. Resources
 * take a second path: PieceOf shapes one piece, HeapOf says where the pieces lie, and Center,
 * Bundle and ParkTile reuse them. Fronts such as doors, eyes and beaks look towards negative z.
 * The functions keep nothing between calls, so they can be called in any order.
 */
#include "world/looks/MapModels.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Shapes.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex::MapModels {

using namespace Resource;

namespace {

constexpr uint32_t kSand = 0xE9DDBD, kGrass = 0x9CD07C, kWall = 0xF6E7CF, kWood = 0x8A6242, kDark = 0x5E4636,
                   kStone = 0xB9BFC6, kCloud = 0xF7FAFC, kGold = 0xF2B632, kPaper = 0xF7E6BE, kRed = 0xC8453F,
                   kSea = 0x2C86B4, kCream = 0xFFF6E3;

glm::mat4 At(glm::vec3 at, glm::vec3 turn = glm::vec3(0), glm::vec3 size = glm::vec3(1)) {
    // Read from the right: the part is scaled along its own axes, then turned (in degrees), then
    // moved. In another order a stretched part would shear, or swing around the origin.
    return glm::scale(glm::translate(glm::mat4(1), at) * glm::mat4_cast(FromEuler(turn)), size);
}

// Collects one model. Put and Team return the builder so that calls can be chained, and Done ends
// it.
struct Builder {
    Mesh own, team;
    Builder& Put(Mesh part, uint32_t color, glm::vec3 at = glm::vec3(0), glm::vec3 turn = glm::vec3(0),
                 glm::vec3 size = glm::vec3(1)) {
        own.Add(part.Paint(Rgb(color)), At(at, turn, size));
        return *this;
    }
    // Paints in grey instead of a colour, as the tint comes from the faction's material. A shade
    // below 1, such as 0.86, sets a part off from its neighbours.
    Builder& Team(Mesh part, glm::vec3 at = glm::vec3(0), glm::vec3 turn = glm::vec3(0), float shade = 1,
                  glm::vec3 size = glm::vec3(1)) {
        team.Add(part.Paint(Color(glm::vec3(shade), 1)), At(at, turn, size));
        return *this;
    }
    Mesh Done() {
        if (!team.triangles.empty()) {
            // Must be noted before the team's triangles are added, since the old end of the list
            // is where range 1 starts. A model without team parts skips this and stays a single
            // range.
            own.rangeStarts = {uint32_t(own.triangles.size())};
            own.Add(team);
        }
        // Moves the mesh out, so a builder is finished after this call.
        return std::move(own);
    }
};

// Each point of the profile is a radius and a height, from the bottom up. A last radius of 0
// closes the shape in a tip.
Mesh Turned(std::initializer_list<glm::vec2> profile, int sides, bool round = false) {
    return Shapes::Turned(std::vector<glm::vec2>(profile), sides, round);
}
// A flat outline standing upright, its face to the south.
Mesh Plate(std::initializer_list<glm::vec2> outline, float thick) {
    Mesh plate;
    // The polygon is made lying down. The turn raises its second coordinate to be the height, and
    // the shift by half the thickness centres it on z = 0: a plate 0.2 thick reaches from -0.1 to
    // 0.1.
    plate.Add(Shapes::FromPolygon(std::vector<glm::vec2>(outline), thick),
              At({0, 0, thick / 2}, {-90, 0, 0}));
    return plate;
}
Mesh HexPlate(float radius, float thick) {  // on a corner
    Mesh plate;
    // The turn by 30 degrees stands on the right and so comes first, while the prism still lies
    // flat and turns about its own axis.
    plate.Add(Shapes::HexPrism(radius, thick),
              At({0, 0, thick / 2}, {-90, 0, 0}) * At(glm::vec3(0), {0, 30, 0}));
    return plate;
}
// A triangular plate as thick as the house is long, so the ridge runs along z. Its lower edge is
// at y = 0, ready to be set on top of the walls.
Mesh Roof(float width, float length, float height) {
    return Plate({{-width / 2, 0}, {width / 2, 0}, {0, height}}, length);
}
// The size is that of the walls, and the roof's height comes on top of it. The door is on the
// negative z side before the turn. Walls of 7 by 4.4 get a roof of about 8.7 by 5.2, so that it
// juts out all around.
void House(Builder& b, glm::vec3 at, float turn, glm::vec3 size, float roof) {
    const glm::mat4 place = At(at, {0, turn, 0});
    // Places a part within the house first and then the house on the map, which Builder::Put can't
    // do with its single place and turn.
    const auto put = [&](Mesh part, uint32_t color, glm::vec3 p) {
        b.own.Add(part.Paint(Rgb(color)), place * At(p));
    };
    put(Shapes::Box(size), kWall, {0, size.y / 2, 0});
    put(Shapes::Box({size.x * 0.24f, size.y * 0.6f, 0.2f}), kDark, {0, size.y * 0.3f, -size.z / 2});
    b.team.Add(Roof(size.x * 1.24f, size.z * 1.18f, roof).Paint(kWhite), place * At({0, size.y, 0}));
}
// The heights of the crowns are scaled along with the parts, or a small tree would come apart: at
// size 0.85 the lower crown starts at 0.765 instead of 0.9.
void Tree(Builder& b, glm::vec3 at, float size) {
    b.Put(Shapes::Cylinder(0.3f, 1.2f, 6), kWood, at, {}, glm::vec3(size));
    b.Put(Shapes::Cone(1.5f, 2.3f, 7, false), 0x3F9A62, at + glm::vec3(0, 0.9f, 0) * size, {},
          glm::vec3(size));
    b.Put(Shapes::Cone(1.1f, 2, 7, false), 0x4CAD6E, at + glm::vec3(0, 2.2f, 0) * size, {0, 25, 0},
          glm::vec3(size));
}
void Flag(Builder& b, glm::vec3 at, float height, float size = 1) {
    b.Put(Shapes::Cylinder(0.16f, height, 6), kDark, at);
    // Only the cloth is scaled, not the pole. The cloth is 1.9 high, so this offset keeps its top
    // level with the pole's: with height 3.2 and size 0.8 it reaches from 1.68 to 3.2.
    b.Team(Plate({{0, 0}, {2.8f, 0.9f}, {0, 1.9f}}, 0.18f), at + glm::vec3(0, height - 1.9f * size, 0), {}, 1,
           glm::vec3(size));
}

}  // namespace

Mesh Tile(uint32_t top, float radius) {
    Builder b;
    // The sand is wider but 0.5 lower than the top, so it shows as a shore around it.
    b.Put(Shapes::HexPrism(radius + 0.4f, 1), kSand).Put(Shapes::HexPrism(radius, kTileHeight), top);
    return b.Done();
}
Mesh Step(float radius) {
    Builder b;
    b.Put(Shapes::HexPrism(radius + 1.3f, kStepHeight), kCream);
    return b.Done();
}
// A flat ring of six pieces. It begins at radius + 1.3, where the step ends, and goes out to
// radius + 2.5: from 8.3 to 9.5 for a common place. It is left unpainted, as the rim's material
// ignores the mesh's colours.
Mesh Rim(float radius) {
    Mesh rim;
    for (int i = 0; i < 6; ++i) {
        const float a = glm::radians(60.f * float(i)), b = glm::radians(60.f * float(i + 1));
        const glm::vec2 from(std::cos(a), std::sin(a)), to(std::cos(b), std::sin(b));
        // Outer edge forwards, then inner edge backwards, so that the outline doesn't cross
        // itself.
        const glm::vec2 outline[] = {from * (radius + 2.5f), to * (radius + 2.5f), to * (radius + 1.3f),
                                     from * (radius + 1.3f)};
        rim.Add(Shapes::FromPolygon(outline, 0.7f));
    }
    return rim;
}

uint32_t GroundOf(ResourceType resource) {
    // Indexed by the resource's number, so the order must follow the enum and the number must lie
    // between 0 and 5.
    constexpr uint32_t kTop[] = {kGrass, 0xE9CC62, 0x5FB37A, 0xB6D98A, 0xDE9A70, 0xA9B4BE};
    return kTop[resource];
}
// A piece lies around the origin, so that it turns about its middle and HeapOf can give middles. A
// resource without a piece yields an empty mesh.
Mesh PieceOf(ResourceType resource) {
    Builder b;
    switch (resource) {
        case LUMBER:
            // A cylinder grows from its foot, so turning it by -90 degrees at x = -3.5 lays the
            // log from -3.5 to 3.5.
            b.Put(Shapes::Cylinder(1.05f, 7, 9), kWood, {-3.5f, 0, 0}, {0, 0, -90});
            // The pale discs are 0.1 thick and reach from 3.47 to 3.57 on either side. They stick
            // out by 0.07, which keeps them from flickering against the ends of the log.
            for (float x : {-3.52f, 3.52f})
                b.Put(Shapes::Cylinder(0.86f, 0.1f, 9), 0xE3BE8C, {x - 0.05f, 0, 0}, {0, 0, -90});
            break;
        case GRAIN:
            b.Put(Turned({{1.15f, 0}, {0.62f, 1.6f}, {0.75f, 2}, {1.5f, 3.6f}, {1.25f, 4.6f}, {0, 5}}, 8),
                  0xE7B637, {0, -2.5f, 0});
            // The band goes around the narrow waist of the sheaf, 1.5 to 2 above its foot.
            b.Put(Turned({{0.8f, 0}, {0.84f, 0.5f}}, 8), kRed, {0, -1, 0});
            break;
        case WOOL:
            b.Put(Shapes::Sphere(1.5f, 9), 0xFFFDF6);
            b.Put(Turned({{1.52f, 0}, {1.56f, 0.25f}, {1.52f, 0.5f}}, 9), 0x7D6A9C, {0, -0.25f, 0});
            break;
        case BRICK:
            b.Put(Shapes::Box({3.4f, 1.35f, 1.7f}), 0xC4553A);
            // Slightly raised: its top is at 0.71, that of the brick at 0.675.
            b.Put(Shapes::Box({2.4f, 0.1f, 0.9f}), 0xA9432C, {0, 0.66f, 0});
            break;
        case ORE:
            b.Put(Turned({{0, -1.5f}, {1.5f, -0.7f}, {1.75f, 0.3f}, {0.9f, 1.4f}, {0, 1.6f}}, 6), 0x87929E);
            b.Put(Turned({{0.55f, 0}, {0.5f, 1.3f}, {0, 1.9f}}, 5), 0x8FD3EA, {0.5f, 0.7f, -0.4f},
                  {-24, 0, -18});
            break;
        default:
            break;
    }
    return b.Done();
}
glm::vec3 PieceSize(ResourceType resource) {
    // In the order of the enum, like the table in GroundOf. These are rough measures in the pose
    // PieceOf gives, so the log's 7 is along x. They have to be kept in step with the shapes by
    // hand.
    constexpr glm::vec3 kSizes[] = {{1, 1, 1}, {2.6f, 5, 2.6f},     {7, 2, 2},
                                    {3, 3, 3}, {3.4f, 1.35f, 1.7f}, {3.3f, 3, 3.3f}};
    return kSizes[resource];
}
// Gives the middles of the pieces above the ground, from the bottom row up. The distances are
// fitted to the shapes in PieceOf, so a piece that changes its size needs new numbers here.
std::vector<Piece> HeapOf(ResourceType resource) {
    std::vector<Piece> heap;
    switch (resource) {
        case LUMBER:
            // Rows of 4, 3 and 2 logs, each centred. Row 0 lies at z = -3.18, -1.06, 1.06 and
            // 3.18, row 1 at -2.12, 0 and 2.12, above the gaps. The first height is a log's
            // radius, and 1.8 is less than its thickness because the logs settle between those
            // below.
            for (int row = 0; row < 3; ++row)
                for (int i = 0; i < 4 - row; ++i)
                    heap.push_back({{0, 1.05f + 1.8f * float(row), (float(i) - float(3 - row) / 2) * 2.12f}});
            break;
        case GRAIN:
            heap.push_back({{0, 2.5f, 0}});
            // Six around the first one. The different turns keep the ring from looking like
            // copies.
            for (int i = 0; i < 6; ++i) {
                const float a = glm::radians(60.f * float(i));
                heap.push_back({{std::cos(a) * 3.3f, 2.5f, std::sin(a) * 3.3f}, {0, 40.f * float(i), 0}});
            }
            break;
        case WOOL:
            // Six in a ring and the seventh in the middle. On a ring of six, neighbours are as far
            // apart as the radius, so 3.05 just leaves room for balls 3 wide.
            for (int i = 0; i < 7; ++i) {
                const float a = glm::radians(60.f * float(i));
                heap.push_back({i < 6 ? glm::vec3(std::cos(a) * 3.05f, 1.5f, std::sin(a) * 3.05f)
                                      : glm::vec3(0, 1.5f, 0),
                                {0, 0, 30.f * float(i)}});
            }
            // The second layer is shifted by 30 degrees, so that its three balls lie over gaps of
            // the ring. One more goes on top, which makes 11.
            for (int i = 0; i < 3; ++i) {
                const float a = glm::radians(120.f * float(i) + 30);
                heap.push_back({{std::cos(a) * 1.75f, 3.95f, std::sin(a) * 1.75f}, {0, 0, 50.f * float(i)}});
            }
            heap.push_back({{0, 6.4f, 0}});
            break;
        case BRICK:
            // Whole-number division gives 3, 3, 2, 2 and 1 bricks in a row, each twice in depth:
            // 22 in all. Odd rows move by 0.9 so that the joints don't line up, and the top pair
            // sits a little closer together.
            for (int row = 0; row < 5; ++row)
                for (int i = 0; i < 3 - row / 2; ++i)
                    for (float z : {-0.95f, 0.95f})
                        heap.push_back({{(float(i) - float(2 - row / 2) / 2) * 3.55f + (row % 2 ? 0.9f : 0),
                                         0.68f + 1.38f * float(row), z * (row < 4 ? 1 : 0.98f)}});
            break;
        case ORE:
            for (int i = 0; i < 9; ++i) {
                // Five stones below, three above them and one on top, with n counting within the
                // row. For i = 6 that is row 1 and n = 1: at 160 degrees, 1.8 from the middle and
                // 3.8 high.
                const int row = i < 5 ? 0 : i < 8 ? 1 : 2, n = i < 5 ? i : i < 8 ? i - 5 : 0;
                const float a = glm::radians((row ? 120.f : 72.f) * float(n) + 40.f * float(row)),
                            far = row == 2 ? 0
                                  : row    ? 1.8f
                                           : 3.1f;
                heap.push_back({{std::cos(a) * far, 1.5f + 2.3f * float(row), std::sin(a) * far},
                                {0, 67.f * float(i), 0}});
            }
            break;
        default:
            break;
    }
    return heap;
}
Mesh Center(ResourceType resource) {
    const Mesh piece = PieceOf(resource);
    Mesh heap;
    // The piece brings its own colours, so it is added without being painted. A resource without a
    // heap gives an empty mesh.
    for (const Piece& one : HeapOf(resource)) heap.Add(piece, At(one.at, one.turn));
    return heap;
}
Mesh Sign() {
    Builder b;
    // The cream plate reaches z = -0.6 and the wooden one only -0.3, so the face stands out to the
    // south. At the back the wood, at 0.7, covers it. What is laid on the face has to be in front
    // of -0.6.
    b.Put(Shapes::Box({0.7f, 3.4f, 0.7f}), kWood, {0, 1.7f, 0.5f})
        .Put(HexPlate(3.9f, 1), kWood, {0, kSignHeight, 0.2f})
        .Put(HexPlate(3.4f, 1.2f), kCream, {0, kSignHeight, 0});
    return b.Done();
}

Mesh Fog() {
    Builder b;
    b.Put(Shapes::HexPrism(kPlaceRadius, 0.8f), 0xB9CBD6);
    // Eleven steps of 0.571 are almost exactly a full turn. The balls alternate between an outer
    // and an inner ring, and every third is bigger, which hides the pattern.
    for (int i = 0; i < 11; ++i) {
        const float a = float(i) * 0.571f, far = i % 2 ? 6.1f : 4.2f, size = i % 3 ? 2.1f : 2.9f;
        b.Put(Shapes::Sphere(size, 8), i % 2 ? kCloud : 0xE6EEF3,
              {std::cos(a) * far, 1 + size * 0.25f, std::sin(a) * far}, {}, {1, 0.72f, 1});
    }
    return b.Done();
}
Mesh Pin(bool settlement) {
    Builder b;
    b.Put(Turned({{0, 0}, {0.9f, 2.6f}, {0, 2.6f}}, 6), kSea, {0, 2.2f, 0});
    b.Put(HexPlate(4.3f, 1.2f), kCream, {0, 8.2f, 0}).Put(HexPlate(3.7f, 1.6f), kSea, {0, 8.2f, 0});
    for (float side : {-1.f, 1.f}) {  // to be read from both sides
        // The blue plate ends at 0.8 on both sides, and a drawing 0.2 thick around 0.95 starts
        // just in front of it. Both drawings are symmetric, so the back needs no mirroring.
        const glm::vec3 at(0, 8.2f, side * 0.95f);
        if (settlement)
            b.Put(Plate({{-1.5f, -1.9f},
                         {1.5f, -1.9f},
                         {1.5f, 0.2f},
                         {2.2f, 0.2f},
                         {0, 2.3f},
                         {-2.2f, 0.2f},
                         {-1.5f, 0.2f}},
                        0.2f),
                  kCream, at);
        else
            for (int i = 0; i < 3; ++i) {  // a heap
                // Two discs side by side at x = -1.1 and 1.1, the third above them in the middle.
                // The -0.1 takes back half of the thickness, as a cylinder grows from its foot.
                b.Put(Shapes::Cylinder(1, 0.2f, 12), kCream,
                      at + glm::vec3(i == 2 ? 0 : float(i) * 2.2f - 1.1f, i == 2 ? 1.1f : -0.9f, -0.1f),
                      {90, 0, 0});
            }
    }
    return b.Done();
}
Mesh Lock() {
    Builder b;
    b.Put(Shapes::Box({4.2f, 3.4f, 1.6f}), 0x8D97A3, {0, 4.4f, 0});
    b.Put(Shapes::Box({0.6f, 2.2f, 0.6f}), 0x6D7783, {-1.3f, 6.9f, 0})
        .Put(Shapes::Box({0.6f, 2.2f, 0.6f}), 0x6D7783, {1.3f, 6.9f, 0});
    // The bar is as wide as both posts with their thickness, 2 * 1.3 + 0.6 = 3.2. The keyhole is
    // 0.1 deeper than the body, so it shows on both sides.
    b.Put(Shapes::Box({3.2f, 0.6f, 0.6f}), 0x6D7783, {0, 8, 0})
        .Put(Shapes::Box({0.7f, 1.3f, 1.7f}), kDark, {0, 4.3f, 0});
    return b.Done();
}

Mesh Community(int level) {
    Builder b;
    // The tower grows by 1 with each level. What sits on it moves up by the whole amount, but the
    // box by half, as it is placed by its middle.
    const float up = float(level - 1);
    b.Put(Shapes::Box({3.6f, 5 + up, 3.6f}), kWall, {0, 2.5f + up / 2, 0});
    b.Put(Shapes::Box({1.2f, 2.2f, 0.2f}), kDark, {0, 1.1f, -1.82f})
        .Put(Shapes::Cylinder(0.75f, 0.2f, 10), kGold, {0, 4.1f + up, -1.95f}, {90, 0, 0});
    // Turned by 45 degrees so that the edges of the four-sided cone meet the corners of the square
    // tower.
    b.Team(Shapes::Cone(3.1f, 3.4f, 4, false), {0, 5 + up, 0}, {0, 45, 0});
    Flag(b, {0, 8 + up, 0}, 3.2f, 0.8f);
    // From 3 houses at level 1 to 6 at level 4. Level 5 stays at 6 and differs only by its higher
    // tower.
    const int houses = std::min(2 + level, 6);
    for (int i = 0; i < houses; ++i) {
        const float turn = 360.f / float(houses) * float(i) + 30, a = glm::radians(turn);
        // The half turn makes the doors look outwards, away from the tower.
        House(b, {std::sin(a) * 5.1f, 0, std::cos(a) * 5.1f}, turn + 180, {2.7f, 1.9f, 2.2f}, 1.6f);
    }
    return b.Done();
}
Mesh HomeTown() {
    Builder b;
    House(b, {0, 0, 0.6f}, 0, {7, 3.4f, 4.4f}, 3.4f);
    b.Put(Shapes::Box({1, 3, 1}), 0xB07A62, {2.2f, 5.6f, 1.4f});
    for (float x : {-2.3f, 2.3f}) b.Put(Shapes::Box({1.1f, 1.1f, 0.2f}), 0x8CCBE6, {x, 1.9f, -1.65f});
    Tree(b, {-5.6f, 0, -1.6f}, 0.85f);
    // Five triangles, 72 degrees apart, point away from a common middle. They start 0.5 from it,
    // and the disc below fills the hole.
    for (int i = 0; i < 5; ++i)  // a star above the door
        b.Put(Plate({{-0.42f, 0.5f}, {0.42f, 0.5f}, {0, 1.8f}}, 0.4f), kGold, {0, 9, 0.6f},
              {0, 0, 72.f * float(i)});
    b.Put(Shapes::Cylinder(0.62f, 0.4f, 10), kGold, {0, 9, 0.4f}, {90, 0, 0})
        .Put(Shapes::Cylinder(0.14f, 1.6f, 6), kDark, {0, 6.6f, 0.6f});
    return b.Done();
}
Mesh Camp() {
    Builder b;
    b.Team(Shapes::Cone(3.7f, 5.4f, 6, false), {-1.2f, 0, 0.8f});
    b.Put(Plate({{-1, 0}, {1, 0}, {0, 3}}, 0.3f), kDark, {-1.2f, 0, -2.2f}, {16, 0, 0})
        .Put(Shapes::Sphere(0.45f, 7), kCream, {-1.2f, 5.5f, 0.8f});
    // The logs share one foot and differ only in their turn, with the flame rising from that
    // point.
    for (int i = 0; i < 3; ++i)
        b.Put(Shapes::Cylinder(0.3f, 2.4f, 6), kWood, {3.6f, 0.3f, -2.2f}, {90, 60.f * float(i), 0},
              {1, 1, 1});
    b.Put(Shapes::Cone(0.9f, 2, 6, false), 0xF08A3C, {3.6f, 0.4f, -2.2f});
    Flag(b, {3.8f, 0, 3.2f}, 7.5f);
    return b.Done();
}

Mesh Shrub() {
    Builder b;
    // Place of each ball in x, y and z, with its radius in w.
    constexpr glm::vec4 kLeaves[] = {{0, 1.7f, 0, 2.1f},
                                     {1.7f, 1.3f, 0.5f, 1.5f},
                                     {-1.6f, 1.2f, 0.7f, 1.5f},
                                     {0.2f, 1.2f, -1.6f, 1.5f},
                                     {0.3f, 3.1f, 0.2f, 1.3f}};
    for (int i = 0; i < 5; ++i)
        b.Put(Shapes::Sphere(kLeaves[i].w, 7), i % 2 ? 0x57A85C : 0x469A55, glm::vec3(kLeaves[i]),
              {0, 40.f * float(i), 0});
    for (int i = 0; i < 7; ++i) {
        // The angle of 0.9 doesn't divide the circle evenly, and the height runs through 1.2, 2
        // and 2.8, so the berries look scattered.
        const float a = float(i) * 0.9f;
        b.Put(Shapes::Sphere(0.34f, 6), 0xF0596B,
              {std::cos(a) * 2.3f, 1.2f + float(i % 3) * 0.8f, std::sin(a) * 2.2f - 0.3f});
    }
    return b.Done();
}
Mesh Bundle(ResourceType resource, int level) {
    Builder b;
    b.Put(Shapes::HexPrism(2.7f, 2.2f), 0xB27E50)
        .Put(Shapes::HexPrism(2.85f, 0.4f), kWood, {0, 0.3f, 0})
        .Put(Shapes::HexPrism(2.85f, 0.4f), kWood, {0, 1.6f, 0});
    const Mesh piece = PieceOf(resource);
    const float size = resource == LUMBER ? 0.62f : 0.72f;
    // The first 1 + level pieces form a ring in the box, and the last, where i > level, goes on
    // top in the middle. Level 1 has two at 0 and 180 degrees and one above; level 3 has four and
    // one.
    for (int i = 0; i < 2 + level; ++i) {
        const float a = glm::radians(360.f / float(1 + level) * float(i)), far = i > level ? 0 : 1.25f;
        const glm::vec3 turn = resource == LUMBER  ? glm::vec3(0, 20 * i, 70)
                               : resource == BRICK ? glm::vec3(0, 50 * i, 12)
                                                   : glm::vec3(0, 60 * i, 14 - 14 * (i > level));
        // Added directly, because Put would paint over the piece's own colours.
        b.own.Add(piece, At({std::cos(a) * far, (i > level ? 4.1f : 2.9f), std::sin(a) * far}, turn,
                            glm::vec3(size)));
    }
    return b.Done();
}
Mesh Scroll() {
    Builder b;
    b.Put(Shapes::Cylinder(1.05f, 5, 10), kPaper, {0, 0.6f, 0})
        .Put(Turned({{1.1f, 0}, {1.18f, 0.5f}, {1.1f, 1}}, 10), 0x3F77C8, {0, 2.6f, 0});
    b.Put(Shapes::Sphere(0.6f, 7), kGold, {0, 3.1f, -1.2f});
    // The lower rod has its knob below it, the upper one above. The y in the condition only tells
    // the two ends apart.
    for (float y : {0.f, 5.6f})
        b.Put(Shapes::Cylinder(0.5f, 0.6f, 8), kWood, {0, y, 0})
            .Put(Shapes::Sphere(0.62f, 7), kGold, {0, y ? 6.4f : -0.1f, 0});
    return b.Done();
}
Mesh TreasureMap() {
    Builder b;
    b.Put(Shapes::Box({6.4f, 4.6f, 0.24f}), kPaper, {0, 2.9f, 0});
    for (float x : {-3.3f, 3.3f}) b.Put(Shapes::Cylinder(0.45f, 4.9f, 8), 0xE2C78C, {x, 0.45f, 0});
    // Two crossed bars. They and the dashes are moved to negative z and stick out of the paper
    // there, so the map is drawn on its front only.
    for (float turn : {45.f, -45.f})
        b.Put(Shapes::Box({0.5f, 2.1f, 0.2f}), kRed, {1.4f, 3.5f, -0.2f}, {0, 0, turn});
    for (int i = 0; i < 4; ++i)
        b.Put(Shapes::Box({0.55f, 0.26f, 0.2f}), kDark,
              {-2.5f + float(i) * 0.85f, 1.6f + float(i) * 0.36f, -0.2f}, {0, 0, 24});
    return b.Done();
}
Mesh Card() {
    Builder b;
    // Each inner part is smaller but thicker than the one around it, so it shows on the front and
    // the back alike.
    b.Put(Shapes::Box({3.9f, 5.6f, 0.3f}), kCream, {0, 3, 0})
        .Put(Shapes::Box({3.2f, 4.9f, 0.4f}), kSea, {0, 3, 0});
    b.Put(HexPlate(1.2f, 0.7f), kGold, {0, 3, 0});
    return b.Done();
}

Mesh Cards(int count) {
    Mesh fan;
    for (int i = 0; i < count; ++i) {
        // Counted from the middle of the fan: -1, 0 and 1 for three cards, -0.5 and 0.5 for two.
        // The outer cards lean outwards and sit lower, and 0.45 in depth keeps cards 0.4 thick
        // apart. A single card stands straight, and a count of 0 gives an empty mesh.
        const float side = float(i) - float(count - 1) / 2;
        fan.Add(Card(), At({side * 1.6f, -std::abs(side) * 0.3f, side * 0.45f}, {0, 0, side * -12}));
    }
    return fan;
}

// Returns the open builder, so that a caller can put something on the tile before Done.
static Builder ParkTile(uint32_t rim, uint32_t face) {
    Builder b;
    b.Put(Shapes::HexPrism(kParkTileRadius, 0.7f), rim)
        .Put(Shapes::HexPrism(kParkTileRadius - 0.5f, 0.9f), face);
    return b;
}
Mesh HarvestedParkTile() { return ParkTile(0xA9C48E, 0xCFE3B4).Done(); }
Mesh ParkTile(ResourceType resource) {
    constexpr uint32_t kFaces[] = {0xFBE7B2, 0xF0D77C, 0x86C894, 0xE4F0CF, 0xEBAF8C, 0xBAC4CD};
    // Anything outside of this range gets the first colour and the footsteps, so the table is
    // never read past its end.
    const bool known = resource >= GRAIN && resource <= ORE;
    Builder b = ParkTile(0x7FB765, kFaces[known ? resource : 0]);
    if (known) {
        // Half of the scale 0.68 is 0.34, so a factor of 1 rests the piece on the face at 0.9.
        // Grain is lifted by about 0.5 to hover, and lumber sinks in a little.
        const float lies = resource == GRAIN ? 1.3f : resource == LUMBER ? 0.8f : 1;
        b.own.Add(PieceOf(resource),
                  At({0, 0.9f + PieceSize(resource).y * 0.34f * lies, 0}, {0, 25, 0}, glm::vec3(0.68f)));
    } else {
        // Left and right in turn, from z = -2.4 to 2.4, each stretched along the way.
        for (int i = 0; i < 4; ++i)
            b.Put(Shapes::Cylinder(0.62f, 0.12f, 9), 0xB98542,
                  {i % 2 ? 1 : -1, 0.9f, -2.4f + float(i) * 1.6f}, {0, 0, 0}, {0.8f, 1, 1.35f});
    }
    return b.Done();
}

Mesh Disc() {
    Builder b;
    // The faction's disc is narrower but higher, which leaves a cream ring 0.5 wide around it.
    b.Put(Shapes::Cylinder(3.1f, 0.7f, 20), kCream).Team(Shapes::Cylinder(2.6f, 0.95f, 20));
    return b.Done();
}
Mesh Bird() {
    Builder b;
    b.Put(Shapes::Sphere(1, 9), 0xF4F1EA, {}, {}, {0.8f, 0.75f, 1.6f});
    b.Put(Shapes::Sphere(0.75f, 8), 0xF4F1EA, {0, 0.5f, -1.6f});
    b.Put(Shapes::Cone(0.25f, 0.8f, 5, false), 0xE8862E, {0, 0.4f, -2.2f}, {-90, 0, 0});
    b.Put(Shapes::Box({0.9f, 0.15f, 1.4f}), 0x6C7A89, {0, 0.1f, 2});
    for (float side : {-1.f, 1.f}) b.Put(Shapes::Sphere(0.14f, 6), 0x2B2430, {side * 0.45f, 0.75f, -2.1f});
    return b.Done();
}
Mesh Wing() {
    Builder b;
    // Both parts lie on the positive x side, from 0.5 to 4, so turning the node about z makes the
    // wing flap.
    b.Put(Shapes::Box({2.2f, 0.2f, 1.5f}), 0xF4F1EA, {1.6f, 0.2f, 0});
    b.Put(Shapes::Box({1.4f, 0.16f, 1.1f}), 0x6C7A89, {3.3f, 0.2f, 0.15f});
    return b.Done();
}
Mesh Dream() { return std::move(Shapes::Sphere(0.5f, 8).Paint(Rgb(0xFFFFFF))); }
// The three animals look towards negative z and are mostly team parts; cream, dark and orange
// details keep their colours under each faction. A shade below 1 sets limbs and tails off from the
// body.
Mesh Totem(Animal animal) {
    Builder b;
    const auto eyes = [&](float x, float y, float z) {
        for (float side : {-1.f, 1.f}) b.Put(Shapes::Sphere(0.34f, 7), 0x2B2430, {side * x, y, z});
    };
    switch (animal) {
        case Wolf:  // sits upright, ears and nose pointed
            b.Team(Turned({{1.9f, 0}, {2, 1.2f}, {1.35f, 4.2f}, {1.1f, 4.8f}}, 8), {0, 0, 0.3f});
            b.Put(Plate({{-1.05f, 0}, {1.05f, 0}, {0.5f, 2.7f}, {-0.5f, 2.7f}}, 0.5f), kCream,
                  {0, 1.4f, -1.35f}, {12, 0, 0});
            b.Team(Shapes::Box({2.9f, 2.4f, 2.5f}), {0, 5.9f, -0.2f});
            b.Put(Turned({{0.95f, 0}, {0.45f, 1.8f}, {0, 1.9f}}, 6), kCream, {0, 5.4f, -1.3f}, {-90, 0, 0})
                .Put(Shapes::Sphere(0.4f, 7), 0x2B2430, {0, 5.6f, -3.2f});
            // The side goes into both the place and the lean, so one line makes a mirrored pair.
            for (float side : {-1.f, 1.f}) {
                b.Team(Shapes::Cone(0.8f, 2.1f, 4, false), {side * 0.95f, 6.9f, 0.1f}, {0, 45, side * -8});
                b.Team(Shapes::Box({0.9f, 2.6f, 0.9f}), {side * 0.95f, 1.3f, -1.5f}, {}, 0.86f);
            }
            b.Team(Turned({{0.3f, 0}, {0.75f, 1.6f}, {0, 3.2f}}, 6), {0, 0.6f, 1.8f}, {42, 0, 0}, 0.86f);
            eyes(0.75f, 6.2f, -1.45f);
            break;
        case Bear:  // broad and round
            b.Team(Turned({{2.3f, 0}, {2.7f, 1.6f}, {2.2f, 4}, {1.4f, 5}}, 9), {0, 0, 0.2f});
            b.Put(Shapes::Sphere(1.8f, 9), kCream, {0, 2.5f, -1.1f}, {}, {0.9f, 1.05f, 0.75f});
            b.Team(Shapes::Sphere(2.05f, 9), {0, 6.2f, -0.2f});
            b.Put(Shapes::Sphere(0.95f, 8), kCream, {0, 5.7f, -1.9f})
                .Put(Shapes::Sphere(0.38f, 7), 0x2B2430, {0, 6.05f, -2.75f});
            for (float side : {-1.f, 1.f}) {
                b.Team(Shapes::Sphere(0.8f, 8), {side * 1.5f, 7.7f, 0}, {}, 0.9f);
                b.Team(Shapes::Sphere(0.95f, 8), {side * 2.4f, 3.3f, -0.9f}, {0, 0, side * 24}, 0.88f,
                       {0.85f, 1.6f, 0.85f});
                b.Team(Shapes::Sphere(1, 8), {side * 1.5f, 0.7f, -1.7f}, {}, 0.88f);
            }
            eyes(0.85f, 6.6f, -1.9f);
            break;
        case Eagle:  // wings spread
            b.Team(Turned({{0.9f, 0}, {1.7f, 1.8f}, {1.4f, 4}, {1, 4.9f}}, 8), {0, 0.6f, 0});
            // At -90 degrees the beak would point straight ahead; the 22 more bend it downwards.
            b.Put(Shapes::Sphere(1.45f, 9), kCream, {0, 6.2f, -0.1f})
                .Put(Turned({{0.65f, 0}, {0.4f, 0.9f}, {0, 1.5f}}, 5), 0xE8862E, {0, 6.1f, -1.2f},
                     {-112, 0, 0});
            for (float side : {-1.f, 1.f}) {
                // Each feather further out is 1.1 shorter and 0.75 higher: the first is 5.2 long
                // at x = 1.7, the last 3 long at x = 4. The middle one is darker, so that the
                // three can be told apart.
                for (int i = 0; i < 3; ++i)
                    b.Team(Shapes::Box({1.25f, 5.2f - 1.1f * float(i), 0.5f}),
                           {side * (1.7f + 1.15f * float(i)), 4.2f + 0.75f * float(i), 0.5f},
                           {0, 0, side * -16}, i % 2 ? 0.82f : 0.95f);
                b.Put(Shapes::Box({0.5f, 0.9f, 0.9f}), 0xE8862E, {side * 0.7f, 0.4f, -0.4f});
            }
            b.Team(Shapes::Box({1.9f, 2.2f, 0.4f}), {0, 1.1f, 1.3f}, {35, 0, 0}, 0.8f);
            eyes(0.72f, 6.5f, -1.25f);
            break;
    }
    return b.Done();
}

Mesh Rainbow() {
    constexpr uint32_t kColors[] = {0xE0554B, 0xF2B632, 0x4FA6D8};
    Mesh bow;
    for (int band = 0; band < 3; ++band)
        for (int i = 0; i < 12; ++i) {
            // Twelve boxes of 15 degrees make the half circle, and 7.5 moves each to the middle of
            // its share. The bands are 1 wide at radius 9, 8 and 7, so they touch.
            const float angle = glm::radians(15.f * float(i) + 7.5f), far = 9 - float(band);
            const glm::vec3 at(std::cos(angle) * far, std::sin(angle) * far, 0);
            const auto turn = glm::mat4_cast(FromEuler({0, 0, glm::degrees(angle)}));
            // A share of 15 degrees is about 0.262 of the radius long. With 0.27 the boxes overlap
            // slightly, so that no gaps show along the bow.
            bow.Add(Shapes::Box({1, far * 0.27f, 0.7f}).Paint(Rgb(kColors[band])),
                    glm::translate(glm::mat4(1), at) * turn);
        }
    return bow;
}

}  // namespace Orvex::MapModels
