/*
 * Builds the meshes of the board in code, out of boxes, cones and other plain shapes, with y up.
 * Tiles, platforms and buildings go through a Builder, which keeps parts in their own colours
 * apart from parts in the faction's and joins them as two ranges at the end. Two tables choose
 * what to build: kLands by resource and kBuildings by name, and both fall back on their first row.
 * Scatter comes from Noise and not from a random generator, so the same arguments give the same
 * mesh again. The wall, the tarp and the small markers are put together directly, without a
 * Builder.
 */
#include "settlement/scene/BoardModels.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Shapes.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "settlement/board/Hex.h"
#include "world/looks/TeamColor.h"

namespace Orvex::BoardModels {

namespace {

constexpr uint32_t kWall = 0xF6E7CF, kWood = 0x7A5235, kPlank = 0xC99A63, kStone = 0xB9BFC6, kSand = 0xE9DDBD,
                   kWater = 0x6FC9DC, kWhiteWall = 0xFFFDF6, kGold = 0xFFD75E, kGlass = 0x9CCBE0,
                   kGrass = 0x8CCB6B, kBrick = 0xB44C31, kSheepHead = 0x4A3F47;

// Scales first, then turns about the vertical, then moves. The offset itself is therefore not
// scaled, which is why Tree multiplies its own offsets by the size.
glm::mat4 At(const glm::vec3& at, float turn = 0, float scale = 1) {
    return glm::scale(glm::rotate(glm::translate(glm::mat4(1), at), glm::radians(turn), glm::vec3(0, 1, 0)),
                      glm::vec3(scale));
}
// The tilt is applied in the part's own axes, before the turn and the move in at, so it pivots on
// the part's origin.
glm::mat4 Leaning(const glm::mat4& at, float degrees, const glm::vec3& axis) {
    return glm::rotate(at, glm::radians(degrees), axis);
}
// Degrees run from +x towards +z. A turn in At runs the other way, so a part that has to follow
// this angle needs the negative turn, as in Stalls.
glm::vec3 Around(float degrees, float distance, float height = 0) {
    const float angle = glm::radians(degrees);
    return {std::cos(angle) * distance, height, std::sin(angle) * distance};
}
// From 0 to 1, always the same for the same two numbers.
float Noise(int a, int b) {
    // Unsigned arithmetic wraps, so negative numbers, such as the columns in Grain, are fine here.
    uint32_t hash = uint32_t(a) * 0x9E3779B1u ^ uint32_t(b) * 0x85EBCA77u;
    hash ^= hash >> 15;
    hash *= 0x2C1B3C6Du;
    hash ^= hash >> 12;
    return float(hash & 0xFFFF) / 65535.f;
}

struct Builder {
    // What keeps its own colour, and what takes the faction's. The second is painted white, so
    // that the material laid over its range decides the colour.
    Mesh own, team;

    void Put(Mesh part, uint32_t color, const glm::mat4& at) { own.Add(part.Paint(Rgb(color)), at); }
    void Put(Mesh part, uint32_t color, const glm::vec3& at = {}, float turn = 0, float scale = 1) {
        Put(std::move(part), color, At(at, turn, scale));
    }
    void Team(Mesh part, const glm::mat4& at) { team.Add(part.Paint(kWhite), at); }
    void Team(Mesh part, const glm::vec3& at = {}, float turn = 0) { Team(std::move(part), At(at, turn)); }
    Mesh Done() {
        // The start of the second range is the length before the team's parts are added, so this
        // line has to come before Add. Done moves the mesh out, and the Builder is spent
        // afterwards.
        own.rangeStarts = {uint32_t(own.triangles.size())};
        return std::move(own.Add(team));
    }
};

// Its ridge runs along z.
Mesh Gable(float width, float length, float height) {
    const glm::vec2 outline[] = {{-width / 2, 0}, {width / 2, 0}, {0, height}};
    // FromPolygon gives a flat outline with its thickness going up. This lays the thickness along
    // z, centred on 0, and raises the outline's second coordinate to y, so the eaves are at y = 0
    // and the ridge at height.
    const glm::mat4 upright(glm::vec4(1, 0, 0, 0), glm::vec4(0, 0, -1, 0), glm::vec4(0, 1, 0, 0),
                            glm::vec4(0, 0, length / 2, 1));
    Mesh roof;
    roof.Add(Shapes::FromPolygon(outline, length), upright);
    return roof;
}
// A cone's radius reaches to its corners, and half the diagonal of a square is 0.7071 of its side:
// a side of 3.4 gives a radius of 2.4. Callers turn it by 45 degrees to set its edges along the
// walls.
Mesh Pyramid(float side, float height) { return Shapes::Cone(side * 0.7071f, height, 4, false); }

// Stands on the origin of at, with door and window on the -z side. The size is that of the walls
// alone: the roof comes on top and juts out 0.45 at each side and 0.35 at each end. Walls 2.1 high
// with a roof of 1.8 reach 3.9.
void House(Builder& b, const glm::mat4& at, const glm::vec3& size, float roof, bool hasChimney = false,
           uint32_t wall = kWall) {
    b.Put(Shapes::Box(size), wall, at * At({0, size.y / 2, 0}));
    b.Put(Shapes::Box({0.9f, 1.5f, 0.2f}), kWood, at * At({size.x * 0.12f, 0.75f, -size.z / 2}));
    b.Put(Shapes::Box({0.7f, 0.7f, 0.2f}), kGlass, at * At({-size.x * 0.24f, size.y * 0.6f, -size.z / 2}));
    b.Team(Gable(size.x + 0.9f, size.z + 0.7f, roof), at * At({0, size.y, 0}));
    if (hasChimney)
        b.Put(Shapes::Box({0.6f, 1.8f, 0.6f}), 0xB07A62,
              at * At({size.x * 0.25f, size.y + roof * 0.6f, size.z * 0.2f}));
}
void Tree(Builder& b, const glm::vec3& at, float size, float turn) {
    b.Put(Shapes::Cylinder(0.28f, 1.2f, 6), 0x8A6242, at, 0, size);
    b.Put(Shapes::Cone(1.5f, 2.1f, 7, false), 0x3F9A62, at + glm::vec3(0, 0.9f, 0) * size, turn, size);
    b.Put(Shapes::Cone(1.1f, 1.9f, 7, false), 0x4CAD6E, at + glm::vec3(0, 2.1f, 0) * size, turn + 25, size);
}
void Sheep(Builder& b, const glm::vec3& at, float turn) {
    b.Put(Shapes::Sphere(0.95f, 9), kWhiteWall, at + glm::vec3(0, 1, 0));
    b.Put(Shapes::Sphere(0.5f, 7), kSheepHead, at + Around(turn, 0.9f, 1.25f));
}
void Mountain(Builder& b, const glm::vec3& at, float height, float turn) {
    b.Put(Shapes::Cone(1.9f, height, 6, false), 0x8C96A1, at, turn);
    if (height > 3.6f)
        b.Put(Shapes::Cone(0.72f, height * 0.37f, 6, false), 0xF4F8FB, at + glm::vec3(0, height * 0.64f, 0),
              turn);
}
void Bricks(Builder& b, const glm::vec3& at, float turn) {
    // Each layer is 0.35 shorter than the one below: 1.5, 1.15 and 0.8.
    for (int i = 0; i < 3; ++i)
        b.Put(Shapes::Box({1.5f - 0.35f * float(i), 0.5f, 0.9f}), i % 2 ? 0xC2573A : kBrick,
              at + glm::vec3(0, 0.25f + 0.5f * float(i), 0), turn);
}
void Kiln(Builder& b, const glm::vec3& at) {
    b.Put(Shapes::Cylinder(1.25f, 0.9f, 8), 0xC27A4E, at);
    b.Put(Shapes::Cone(1.25f, 1.1f, 8, false), 0xB4683F, at + glm::vec3(0, 0.9f, 0));
    b.Put(Shapes::Cylinder(0.35f, 1.9f, 6), 0x8E5233, at);
}
void Log(Builder& b, const glm::vec3& at, uint32_t color) {
    // Tipped about its end and not its middle, so a log reaches from at 2.4 towards -z.
    b.Put(Shapes::Cylinder(0.3f, 2.4f, 7), color, Leaning(At(at), -90, {1, 0, 0}));
}

void Ground(Builder& b, uint32_t color) {
    // The sand is 0.35 wider than the land on it, which leaves a rim showing.
    b.Put(Shapes::HexPrism(9.55f, 1.3f), kSand);
    b.Put(Shapes::HexPrism(9.2f, kTileTop), color);
}

void Grain(Builder& b) {
    for (int row = -4; row <= 4; ++row)
        for (int i = -5; i <= 5; ++i) {
            // Odd rows are shifted by 0.6 so that the stalks don't stand in straight files. The
            // test for odd also holds for negative rows.
            const glm::vec3 at(float(i) * 1.35f + (row & 1 ? 0.6f : 0), kTileTop, float(row) * 1.5f);
            const float far = std::hypot(at.x, at.z);
            // Keeps to a ring: the middle of the tile stays free, and nothing stands too near the
            // rim.
            if (far < 3.5f || far > 6.9f) continue;
            b.Put(Shapes::Cone(0.55f, 1.35f + Noise(row + 20, i) * 0.4f, 5, false),
                  (i + row) & 1 ? 0xE0AE32 : 0xD79F27, at);
        }
}

// What one of the twelve places around the middle of a tile holds.
struct Spot {
    // From 0 to 11 around the tile. The lands use its remainder to share out what they hold, so
    // each tile gets fixed amounts whatever its noise.
    int number;
    glm::vec3 at;
    // The turn is in degrees up to 360, the noise from 0 to 1.
    float turn, noise;
};
using Decorate = void (*)(Builder&, const Spot&);
// The resource's number is the index, so the rows have to keep the order of ResourceType. A
// resource beyond the last row gets the first one.
constexpr struct {
    uint32_t top;
    Decorate decorate;
} kLands[] = {
    {kGrass, [](Builder&, const Spot&) {}},
    {0xE9CC62, [](Builder&, const Spot&) {}},  // its rows of grain are no spots
    {0x5FB37A, [](Builder& b, const Spot& s) { Tree(b, s.at, 0.75f + s.noise * 0.4f, s.turn); }},
    {0xA9CE74,
     [](Builder& b, const Spot& s) {
         // Four sheep on spots 0, 3, 6 and 9, four bushes on 1, 4, 7 and 10; the other four stay
         // empty.
         if (s.number % 3 == 0) Sheep(b, s.at, s.turn);
         if (s.number % 3 == 1) b.Put(Shapes::Sphere(0.55f, 6), 0x8FBF5C, s.at);
     }},
    {0xD98D60,
     [](Builder& b, const Spot& s) {
         // Kilns on 0, 4 and 8, bricks on the six odd spots, nothing on 2, 6 and 10.
         if (s.number % 4 == 0)
             Kiln(b, s.at);
         else if (s.number % 2)
             Bricks(b, s.at, s.turn);
     }},
    {0xA9B4BE,
     [](Builder& b, const Spot& s) {
         // Mountains are 2.4 to 5 high, so those with a noise above about 0.46 pass 3.6 and get a
         // white cap. The small rocks between them move 15 percent inwards; their height on the
         // tile is left alone.
         if (s.number % 2 == 0)
             Mountain(b, s.at, 2.4f + s.noise * 2.6f, s.turn);
         else
             b.Put(Shapes::Cone(0.8f, 0.9f, 5, false), 0xC7CED6, s.at * glm::vec3(0.85f, 1, 0.85f), s.turn);
     }},
};

void Tower(Builder& b, float height, uint32_t wall) {
    // The profile starts and ends on the axis, which closes the foot and the top. The platform
    // above is 0.5 thick, so what stands on it starts at height + 0.5.
    const glm::vec2 body[] = {{0, 0}, {1.7f, 0}, {1.2f, height}, {0, height}};
    b.Put(Shapes::Turned(body, 8, false), wall);
    b.Put(Shapes::Cylinder(1.75f, 0.5f, 8), 0x9AA3AD, {0, height, 0});
}
void Columns(Builder& b, float height) {
    b.Put(Shapes::Box({4, 0.4f, 3.3f}), kStone, {0, 0.2f, 0});
    // The walls start at 0.35, a little inside the base, whose top is at 0.4. The columns stand on
    // that top and end at height + 0.4, where the roof begins.
    b.Put(Shapes::Box({3.2f, height, 2.3f}), kWall, {0, height / 2 + 0.35f, 0.2f});
    for (int i = 0; i < 4; ++i)
        b.Put(Shapes::Cylinder(0.22f, height, 6), kWhiteWall, {-1.4f + 0.93f * float(i), 0.4f, -1.3f});
    b.Team(Gable(3.9f, 3.5f, 1.3f), {0, height + 0.4f, 0});
}
void Stalls(Builder& b) {
    for (int i = 0; i < 3; ++i) {
        const float turn = 120.f * float(i) + 30;
        const glm::vec3 at = Around(turn, 1.55f);
        // The negative turn points the long side of the table away from the middle, as At turns
        // against Around.
        b.Put(Shapes::Box({1.7f, 0.8f, 1.2f}), kPlank, at + glm::vec3(0, 0.4f, 0), -turn);
        b.Put(Shapes::Cylinder(0.1f, 2.4f, 5), kWood, at);
        if (i == 1)
            b.Put(Shapes::Cone(1.35f, 1.1f, 6, false), kWhiteWall, at + glm::vec3(0, 2, 0));
        else
            b.Team(Shapes::Cone(1.35f, 1.1f, 6, false), at + glm::vec3(0, 2, 0));
    }
}
void Flag(Builder& b, const glm::vec3& at, float height) {
    b.Put(Shapes::Cylinder(0.09f, height, 5), kWood, at);
    b.Team(Shapes::Box({1.1f, 0.7f, 0.1f}), at + glm::vec3(0.6f, height - 0.4f, 0));
}

// Each row builds around the origin with its foot at y = 0. Building looks them up by name and
// takes the first row for a name it doesn't find, so the house has to stay first. It passes a
// level of at least 1; many rows don't use it and look the same at every level.
constexpr struct {
    std::string_view name;
    void (*build)(Builder&, int level);
} kBuildings[] = {
    {"house",
     [](Builder& b, int level) {
         House(b, At({}, 10), {2.9f, 1.85f + 0.25f * float(level), 2.6f}, 1.8f, true);
         // From level 2 on a small annex stands beside it, turned a quarter further than the
         // house.
         if (level > 1) House(b, At({1.7f, 0, 1.1f}, 100), {1.9f, 1.5f, 1.8f}, 1.1f);
     }},
    {"windmill",
     [](Builder& b, int level) {
         const float height = 4.75f + 0.25f * float(level);
         const glm::vec2 body[] = {{0, 0}, {2, 0}, {1.25f, height}, {0, height}};
         b.Put(Shapes::Turned(body, 8, false), kWall);
         b.Team(Shapes::Cone(1.7f, 1.8f, 8, false), {0, height, 0});
         b.Put(Shapes::Box({0.9f, 1.5f, 0.3f}), kWood, {0, 0.75f, -1.9f});
         for (int i = 0; i < 4; ++i) {
             // The hub is at the top of the body, in front of it. The sail's parts are placed
             // after the lean, so they go round with it. A sail is 4 long, and the hub at level 1
             // is at 5, so the tips stay about 1 above the ground.
             const glm::mat4 sail = Leaning(At({0, height, -1.75f}), 90.f * float(i) + 20, {0, 0, 1});
             b.Put(Shapes::Box({0.95f, 3.4f, 0.12f}), 0xFFFBF0, sail * At({0.35f, 2.1f, 0}));
             b.Put(Shapes::Box({0.16f, 4, 0.2f}), kWood, sail * At({0, 2, 0}));
         }
     }},
    {"watchtower",
     [](Builder& b, int level) {
         const float height = 4.9f + 0.4f * float(level);
         Tower(b, height, kStone);
         // The posts reach from height + 0.45 to height + 1.45, so they sink slightly into the
         // platform below and the roof above, and no gap shows.
         for (int i = 0; i < 4; ++i)
             b.Put(Shapes::Box({0.25f, 1, 0.25f}), kWood, Around(90.f * float(i), 1.2f, height + 0.95f));
         b.Team(Shapes::Cone(1.7f, 1.9f, 8, false), {0, height + 1.4f, 0});
     }},
    {"lighthouse",
     [](Builder& b, int level) {
         const float height = 7 + 0.4f * float(level);
         const glm::vec2 band[] = {{1.54f, 0}, {1.4f, 1.6f}};
         Tower(b, height, kWhiteWall);
         b.Team(Shapes::Turned(band, 8, false), {0, 2.6f, 0});
         // The lamp fills the space between the platform, which ends at height + 0.5, and the roof
         // at height + 1.7. These offsets have to change together.
         b.Put(Shapes::Cylinder(0.9f, 1.2f, 8), 0xFFE27A, {0, height + 0.5f, 0});
         b.Team(Shapes::Cone(1.7f, 1.9f, 8, false), {0, height + 1.7f, 0});
     }},
    {"market", [](Builder& b, int) { Stalls(b); }},
    {"fairground",
     [](Builder& b, int) {
         Stalls(b);
         Flag(b, {}, 4.6f);
     }},
    {"monument",
     [](Builder& b, int level) {
         const float height = 4.1f + 0.4f * float(level);
         // Set on the block, whose top is at 1.8, the spire ends at height + 1.8. The ball, with
         // its centre at height + 2 and a radius of 0.42, hides the tip.
         const glm::vec2 spire[] = {{0, 0}, {0.75f, 0}, {0.45f, height - 0.9f}, {0, height}};
         b.Put(Shapes::Cylinder(1.9f, 0.5f, 8), kStone);
         b.Put(Shapes::Box({1.7f, 1.3f, 1.7f}), 0xCDD3D9, {0, 1.15f, 0});
         b.Team(Shapes::Turned(spire, 4, false), {0, 1.8f, 0}, 45);
         b.Put(Shapes::Sphere(0.42f, 8), kGold, {0, height + 2, 0});
     }},
    {"sawmill",
     [](Builder& b, int) {
         House(b, At({-0.6f, 0, 0.3f}, 15), {2.7f, 1.9f, 2.5f}, 1.5f);
         // Three logs lie below at x = 1.5, 1.95 and 2.4; the last two lie on them at 1.7 and
         // 2.15, near the gaps.
         for (int i = 0; i < 5; ++i)
             Log(b, {1.5f + 0.45f * float(i % 3) + (i > 2 ? 0.2f : 0), i > 2 ? 0.85f : 0.35f, 1.1f},
                 i & 1 ? 0xB07A42 : 0x9C6A3A);
     }},
    {"brickyard",
     [](Builder& b, int) {
         const glm::vec2 oven[] = {{0, 0}, {1.2f, 0}, {1.1f, 1.4f}, {0.4f, 2.3f}, {0.4f, 3.4f}, {0, 3.4f}};
         House(b, At({0.8f, 0, 0.2f}, -20), {2.4f, 1.7f, 2.2f}, 1.3f);
         b.Put(Shapes::Turned(oven, 8, false), 0xC2694A, {-1.35f, 0, 0.5f});
         Bricks(b, {-0.9f, 0, -1.6f}, 20);
     }},
    {"library", [](Builder& b, int level) { Columns(b, 2.1f + 0.3f * float(level)); }},
    {"school",
     [](Builder& b, int) {
         Columns(b, 2.4f);
         // Sunk into the roof, which runs from 2.8 to 4.1: this box goes from 3.2 to 4.8, where
         // its own roof starts.
         b.Put(Shapes::Box({0.8f, 1.6f, 0.8f}), kWall, {0, 4, 0.6f});
         b.Team(Pyramid(1.3f, 1.2f), {0, 4.8f, 0.6f}, 45);
     }},
    {"storehouse",
     [](Builder& b, int level) {
         b.Put(Shapes::Box({3.4f, 2.1f, 2.9f}), kPlank, {0, 1.05f, 0});
         b.Put(Shapes::Box({1.5f, 1.6f, 0.2f}), kWood, {0, 0.8f, -1.45f});
         b.Team(Gable(4.1f, 3.5f, 1.6f + 0.2f * float(level)), {0, 2.1f, 0});
         b.Put(Shapes::Box({0.8f, 0.8f, 0.8f}), 0xB07A42, {1.9f, 0.4f, -1.6f}, 20);
         b.Put(Shapes::Cylinder(0.4f, 0.9f, 8), 0x9C6A3A, {-2, 0, -1.4f});
     }},
    {"guesthouse",
     [](Builder& b, int level) {
         House(b, At({}), {3.2f, 3 + 0.4f * float(level), 2.6f}, 1.5f, true);
         b.Team(Shapes::Box({2.2f, 0.15f, 1}), {0, 1.9f, -1.7f});
     }},
    {"hall",
     [](Builder& b, int) {
         House(b, At({}, 90), {2.8f, 2.2f, 4.2f}, 2.2f);
         Flag(b, {-1.7f, 0, -1.5f}, 4.4f);
     }},
    {"sheepfold",
     [](Builder& b, int) {
         House(b, At({0.9f, 0, 1}, -15), {2.3f, 1.5f, 1.8f}, 1.2f);
         Sheep(b, {-1.2f, 0, -0.3f}, 200);
         // The posts stand from 130 to 280 degrees and curve round the sheep, which is at about
         // 194 degrees.
         for (int i = 0; i < 7; ++i)
             b.Put(Shapes::Box({0.2f, 0.9f, 0.2f}), kWood, Around(130 + 25.f * float(i), 2.4f, 0.45f));
     }},
    {"quarry",
     [](Builder& b, int) {
         // At 4.2 it is above 3.6 and so gets the white cap.
         Mountain(b, {-0.7f, 0, 0.7f}, 4.2f, 20);
         House(b, At({1.2f, 0, -0.7f}, 25), {1.8f, 1.4f, 1.6f}, 1);
         b.Put(Shapes::Box({0.9f, 0.7f, 0.9f}), kStone, {-1.2f, 0.35f, -1.5f}, 30);
     }},
    {"bakery",
     [](Builder& b, int) {
         House(b, At({-0.3f, 0, 0}), {2.9f, 1.9f, 2.5f}, 1.6f, false, 0xEBC79A);
         b.Put(Shapes::Cylinder(0.65f, 4.6f, 8), kBrick, {1.5f, 0, 0.6f});
     }},
    {"observatory",
     [](Builder& b, int) {
         b.Put(Shapes::Cylinder(1.9f, 2.8f, 10), kWall);
         // The centre is at the top of the wall and the radius a little smaller than the wall's,
         // so only the upper half shows, as a dome.
         b.Team(Shapes::Sphere(1.85f, 12), {0, 2.8f, 0});
         b.Put(Shapes::Cylinder(0.4f, 2.6f, 8), kGold, Leaning(At({0, 3.4f, 0}), -40, {1, 0, 0}));
     }},
    {"harbour",
     [](Builder& b, int) {
         const glm::vec2 hull[] = {{-0.6f, -1.2f}, {0.6f, -1.2f}, {0.6f, 0.6f}, {0, 1.5f}, {-0.6f, 0.6f}};
         House(b, At({0.8f, 0, 0.6f}, -20), {2, 1.6f, 1.8f}, 1.1f);
         b.Put(Shapes::FromPolygon(hull, 0.7f), kWood, {-1.3f, 0, -0.6f}, 15);
         b.Put(Shapes::Cylinder(0.1f, 3.2f, 5), kWood, {-1.3f, 0, -0.6f});
         // A gable only 0.1 long is a thin upright triangle: the sail. It has the same turn as the
         // hull and has to keep it.
         b.Team(Gable(1.5f, 0.1f, 2), {-1.3f, 0.9f, -0.6f}, 15);
     }},
    {"crane",
     [](Builder& b, int level) {
         const float height = 5 + 0.4f * float(level);
         House(b, At({1.7f, 0, 0.5f}, -25), {1.8f, 1.3f, 1.6f}, 1);
         b.Put(Shapes::Box({0.8f, height, 0.8f}), kWood, {0, height / 2, 0});
         b.Put(Shapes::Cylinder(1.2f, 0.5f, 12), kPlank, Leaning(At({0, 1.3f, -0.4f}), -90, {1, 0, 0}));
         // The lean lifts the end at -x, from which the load hangs.
         b.Put(Shapes::Box({4.4f, 0.45f, 0.45f}), kWood, Leaning(At({-0.4f, height, 0}), -20, {0, 0, 1}));
         // Starts at 2.4 inside the load and ends at height + 0.5, inside the raised arm, so it
         // joins the two at every level.
         b.Put(Shapes::Cylinder(0.09f, height - 1.9f, 5), kStone, {-2.1f, 2.4f, 0});
         b.Team(Shapes::Box({1.2f, 0.9f, 1.2f}), {-2.1f, 2, 0});
     }},
    {"treasury",
     [](Builder& b, int) {
         b.Put(Shapes::Box({3.6f, 0.5f, 3.4f}), 0x9AA3AD, {0, 0.25f, 0});
         b.Put(Shapes::Box({3, 2.5f, 2.8f}), kStone, {0, 1.7f, 0});
         b.Put(Shapes::Box({1.2f, 1.7f, 0.3f}), kGold, {0, 1.3f, -1.4f});
         b.Team(Pyramid(3.7f, 1.7f), {0, 2.95f, 0}, 45);
         b.Put(Shapes::Sphere(0.4f, 8), kGold, {0, 4.8f, 0});
     }},
    {"titheBarn",
     [](Builder& b, int level) {
         const float length = 3.4f + 0.4f * float(level);
         b.Put(Shapes::Box({2.5f, 1.5f, length}), kWall, At({0, 0.75f, 0}, 65));
         // The roof has the same turn as the walls and is 0.5 longer, so it juts out at both ends
         // however long the level makes them.
         b.Team(Gable(3.4f, length + 0.5f, 2.6f), {0, 1.5f, 0}, 65);
         for (int i = 0; i < 3; ++i)
             b.Put(Shapes::Sphere(0.5f, 7), 0xE0AE32, Around(235 + 25.f * float(i), 2.2f, 0.4f));
     }},
};

}  // namespace

Mesh Tile(Resource::ResourceType resource, int variant) {
    // A negative number becomes huge as size_t, so it ends at the first land as well.
    const auto& land = kLands[size_t(resource) < std::size(kLands) ? resource : 0];
    Builder b;
    Ground(b, land.top);
    for (int i = 0; i < 12; ++i) {
        // The noise adds up to 14 degrees to steps of 30, so neighbours stay at least 16 degrees
        // apart. Each variant also turns the whole ring by 11 degrees.
        const float angle = float(i) * 30 + Noise(i, variant) * 14 + float(variant) * 11;
        // Distances run from 4.1 to 6.7, which leaves the middle free. The number added to the
        // variant differs for each value, so that angle, distance, turn and noise of a spot don't
        // follow one another.
        land.decorate(b, {i, Around(angle, 4.1f + Noise(i, variant + 9) * 2.6f, kTileTop),
                          Noise(i, variant + 5) * 360, Noise(i, variant + 3)});
    }
    if (resource == Resource::GRAIN) Grain(b);
    return b.Done();
}

Mesh Platform(bool isOpen) {
    Builder b;
    b.Put(Shapes::Cylinder(3.3f, 2.5f, 12), 0xD9CDB2);
    b.Put(Shapes::Cylinder(2.9f, 0.25f, 12), isOpen ? 0xF7F0DE : 0xCBBE9F, {0, 2.5f, 0});
    if (isOpen) {  // a plus in a ring
        const glm::vec2 ring[] = {{1.5f, 0}, {2.4f, 0}, {2.4f, 0.25f}, {1.5f, 0.25f}};
        b.Team(Shapes::Turned(ring, 12), {0, kPlatformTop, 0});
        // The plus is 0.3 thick around 2.9, so it rests on the lid, whose top is at 2.5 + 0.25 =
        // 2.75.
        b.Put(Shapes::Box({1.5f, 0.3f, 0.42f}), 0x7A8B4F, {0, 2.9f, 0});
        b.Put(Shapes::Box({0.42f, 0.3f, 1.5f}), 0x7A8B4F, {0, 2.9f, 0});
    }
    return b.Done();
}

// Lies to the +z side of the platform's axis, so whoever shows it has to turn it towards the side
// it should hold.
Mesh Beam() {
    Builder b;
    b.Put(Shapes::Box({1.8f, 3.4f, 1}), 0xC9BD9F, Leaning(At({0, 0.5f, 3.2f}), -28, {1, 0, 0}));
    b.Put(Shapes::Box({2.4f, 0.7f, 1.6f}), 0xBBAE8F, {0, 0, 4});
    return b.Done();
}
// Begins at x = 0 and not around it, so scaling along x makes it grow from one end.
Mesh Bar() {
    Mesh bar;
    bar.Add(Shapes::Box({kBarLength, 0.9f, 0.1f}).Paint(kWhite), At({kBarLength / 2, 0, 0}));
    return bar;
}

Mesh Building(std::string_view name, int level) {
    const auto found = std::ranges::find(kBuildings, name, [](const auto& row) { return row.name; });
    Builder b;
    (found == std::end(kBuildings) ? kBuildings[0] : *found).build(b, std::max(level, 1));
    // A level of 0, before the first is finished, is built as level 1.
    return b.Done();
}

Mesh TownHall(int level) {
    Builder b;
    Ground(b, kGrass);
    b.Put(Shapes::Cylinder(7.2f, 0.35f, 18), 0xE3D6B6, {0, kTileTop, 0});
    // Both grow with the level, the tower faster: level 1 gives 4 and 8.3, level 2 gives 4.8 and
    // 9.8. The tower therefore stays above the hall's roof, which ends 2.9 above the hall's
    // height.
    const float hall = 3.2f + 0.8f * float(level), tower = hall + 3.6f + 0.7f * float(level);
    // Heights below count from the top of the paving, which lies 0.35 above the tile.
    const auto at = [](float x, float y, float z) { return glm::vec3(x, y + kTileTop + 0.35f, z); };
    b.Put(Shapes::Box({6.2f, 0.6f, 4.8f}), kStone, at(0, 0.3f, 0.6f));
    b.Put(Shapes::Box({5.4f, hall, 4}), kWall, at(0, hall / 2 + 0.5f, 0.6f));
    b.Team(Gable(6.5f, 4.9f, 2.4f), at(0, hall + 0.5f, 0.6f));
    for (float side : {-1.9f, 1.9f}) b.Put(Shapes::Box({0.9f, 1.1f, 0.2f}), kGlass, at(side, 2.2f, -1.42f));

    b.Put(Shapes::Box({2.4f, tower, 2.4f}), 0xFFF4DF, at(0, tower / 2, -1.6f));
    b.Put(Shapes::Box({1.3f, 2, 0.25f}), kWood, at(0, 1, -2.85f));
    b.Team(Pyramid(3.4f, 3.4f), at(0, tower, -1.6f), 45);
    b.Put(Shapes::Sphere(0.35f, 8), kGold, at(0, tower + 3.4f, -1.6f));
    // Laid over so that the disc's axis points out of the tower's front. In its axes y now leads
    // outwards and z up, so the first hand points up and the second sideways.
    const glm::mat4 clock = Leaning(At(at(0, tower - 1.5f, -2.8f)), -90, {1, 0, 0});
    b.Put(Shapes::Cylinder(0.8f, 0.15f, 12), kWhiteWall, clock);
    b.Put(Shapes::Box({0.14f, 0.2f, 0.6f}), 0x3A3330, clock * At({0, 0.15f, 0.25f}));
    b.Put(Shapes::Box({0.45f, 0.2f, 0.14f}), 0x3A3330, clock * At({0.18f, 0.15f, 0}));

    // Level 1 has no wing and each further one adds one, up to four at level 5. They go to
    // alternate sides, the second pair 2.6 behind the first.
    for (int wing = 0; wing < std::min(level, 5) - 1; ++wing) {
        const float side = wing % 2 ? -4 : 4, back = 0.6f + float(wing / 2) * 2.6f;
        b.Put(Shapes::Box({2.5f, 2.4f, 2.6f}), kWall, at(side, 1.2f, back));
        b.Team(Pyramid(3, 1.7f), at(side, 2.4f, back), 45);
    }
    // The trees stand from 160 to 380 degrees and leave the back open, where the later wings go.
    for (int i = 0; i < 5; ++i)
        Tree(b, Around(float(i) * 55 + 160, 7, kTileTop) + glm::vec3(0, 0, 0.4f), 0.7f, float(i) * 31);
    return b.Done();
}

// The radius counts the ring of water: 3 gives plates up to distance 2 and water at 3.
Mesh Plates(int radius) {
    Builder b;
    for (const HexFaceIndex& face : OrvexMath::TilesInRange({}, radius)) {
        const glm::vec3 at = ToWorldPosition(face);
        if (OrvexMath::CubeDistance(face, {}) == radius) {
            b.Put(Shapes::HexPrism(10.6f, 0.5f), kWater, at - glm::vec3(0, 1.35f, 0));
        } else {
            b.Put(Shapes::HexPrism(10.25f, 0.9f), 0xD9CCAA, at - glm::vec3(0, 1.2f, 0));
            // From -0.4 to 0, so its top is the board's ground. The wider plate below ends at -0.3
            // and shows as a step around it.
            b.Put(Shapes::HexPrism(9.75f, 0.4f), 0xEDE4CC, at - glm::vec3(0, 0.4f, 0));
        }
    }
    return b.Done();
}

// The wall runs along the outside of the ring at this radius, and a tower stands at each of its
// corners. The radius has to be at least 1, as each tower is moved outwards along the line from
// the middle.
Mesh Wall(int radius) {
    Mesh wall;
    const auto put = [&](Mesh part, const Color& color, const glm::vec3& at, float turn = 0) {
        wall.Add(part.Paint(color), At(at, turn));
    };
    for (const HexFaceIndex& face : OrvexMath::CubeRing({}, radius))
        for (const HexFaceIndex& next : Neighbors(face)) {
            // Only an edge towards a tile farther out gets a piece; edges between two tiles of the
            // ring don't.
            if (OrvexMath::CubeDistance(next, {}) <= radius) continue;
            const glm::vec3 from = ToWorldPosition(face), to = ToWorldPosition(next);
            const glm::vec3 middle = (from + to) / 2.f, way = glm::normalize(to - from);
            // The wall's own x after the turn below, so the battlements follow its length. They
            // sit at -4.1 to 4.1, inside the half length of 5.1.
            const glm::vec3 along(way.z, 0, -way.x);
            const float turn = glm::degrees(std::atan2(way.x, way.z));
            put(Shapes::Box({10.2f, 2.2f, 1}), Rgb(0xC9C3B4), middle + glm::vec3(0, 1.1f, 0), turn);
            for (int i = -2; i <= 2; ++i)
                put(Shapes::Box({1.1f, 0.7f, 1.1f}), Rgb(0xDAD4C6),
                    middle + glm::vec3(0, 2.5f, 0) + along * float(i) * 2.05f, turn);
        }
    for (const HexFaceIndex& way : HexGrid::Directions) {
        const HexFaceIndex corner = way * radius;
        const glm::vec3 at = ToWorldPosition(corner), foot = at + glm::normalize(at) * 9.2f;
        put(Shapes::Cylinder(2.1f, 4.6f, 8), Rgb(0xD6D0C1), foot);
        put(Shapes::Cylinder(2.5f, 0.7f, 8), Rgb(0xC2BBAA), foot + glm::vec3(0, 4.6f, 0));
        // Painted in the faction's colour at once, since the faction is looked up for each corner
        // and one mesh holds them all.
        put(Shapes::Cone(2.4f, 2.6f, 8, false), TeamColor(HexGrid::CubeIndexToFaction(corner)),
            foot + glm::vec3(0, 5.3f, 0));
    }
    return wall;
}

// Its first corner is on the x axis. Without a height it is a flat sheet.
static Mesh Hexagon(float radius, float height = 0) {
    std::array<glm::vec2, 6> outline;
    for (int i = 0; i < 6; ++i) {
        const glm::vec3 corner = Around(60.f * float(i), radius);
        outline[i] = {corner.x, corner.z};
    }
    return std::move(Shapes::FromPolygon(outline, height).Paint(kWhite));
}

Mesh Tarp(Faction::FactionColor faction, int radius) {
    const Mesh cell = Hexagon(9.6f);
    Mesh tarp;
    for (const HexFaceIndex& face : OrvexMath::CubeSpiralReorder({}, radius))
        if (HexGrid::CubeIndexToFaction(face) == faction)
            tarp.Add(cell, At(ToWorldPosition(face) + glm::vec3(0, 0.06f, 0)));
    return tarp;
}

Mesh OutlinePiece() {
    const glm::vec2 outline[] = {{-4.5f, 8.05f}, {4.5f, 8.05f}, {3.75f, 6.7f}, {-3.75f, 6.7f}};
    return std::move(Shapes::FromPolygon(outline, 1.1f).Paint(kWhite));
}
Mesh OutlineGround() { return Hexagon(8.8f, 0.3f); }
Mesh Chevron() {
    const glm::vec2 outline[] = {{-2.6f, 0.8f}, {0, -1.6f}, {2.6f, 0.8f},
                                 {2.6f, 2.8f},  {0, 0.4f},  {-2.6f, 2.8f}};
    // The notch at corner 4 makes the outline concave, and a plain fan from the first corner would
    // fill it. These are two triangles for each arm; they have to change with the outline.
    const uint32_t face[] = {0, 1, 4, 0, 4, 5, 1, 2, 3, 1, 3, 4};
    // Stands it up as in Gable, with the tip down at y = -1.6. The shift is half the thickness of
    // 0.8 and centres it.
    const glm::mat4 upright(glm::vec4(1, 0, 0, 0), glm::vec4(0, 0, -1, 0), glm::vec4(0, 1, 0, 0),
                            glm::vec4(0, 0, 0.4f, 1));
    Mesh flat = Shapes::FromPolygon(outline, 0.8f, face), chevron;
    chevron.Add(flat.Paint(kWhite), upright);
    return chevron;
}
Mesh Chit() {
    Mesh chit = std::move(Shapes::Cylinder(2.35f, 0.55f, 20).Paint(Rgb(0xE8D9B8)));
    chit.Add(Shapes::Cylinder(2.05f, 0.1f, 20).Paint(Rgb(0xFFF7E4)), At({0, 0.55f, 0}));
    return chit;
}
// Its corners are 2.83 from the middle, beyond the light disc's 2.05, so a picture on it has to
// leave them clear.
Mesh ChitFace() { return std::move(Shapes::Plane({4, 4}).Paint(kWhite)); }

}  // namespace Orvex::BoardModels
