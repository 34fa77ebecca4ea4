/*
 * Builds small models out of coloured primitives and turns them into pictures. kModels maps each
 * name to a function that makes its mesh, and Pictures registers an empty sprite for every name
 * when the first ModelPictures is constructed. ModelPictures::OnUpdate then fills the asked ones,
 * one a frame: Stand puts the mesh into a ModelStudio, and the drawing is read out. TurningModel
 * uses the same meshes and Stand, but keeps a studio of its own and redraws it at a changing
 * angle. Both wait until there is a GPU context.
 */
#include "app/widgets/ModelPictures.h"

#include <functional>

#include <glm/gtc/matrix_transform.hpp>

#include "app/widgets/ModelShapes.h"
#include "app/widgets/ModelStudio.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Node.h"
#include "engine/paint/Sprite.h"
#include "engine/render/GpuHandle.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"

namespace Orvex {

using namespace ModelShapes;

namespace {

// glm::rotate multiplies from the right, so a shape is first leaned about its own origin and then
// placed by `at`. About x, a positive angle tips the top towards +z, a negative one towards -z.
glm::mat4 Leaning(const glm::mat4& at, float degrees, glm::vec3 axis) {
    return glm::rotate(at, glm::radians(degrees), axis);
}
constexpr uint32_t kWood = 0x9A6B43, kRed = 0xC8443F, kBlue = 0x2F6FC4, kYellow = 0xF0AE2B, kGrass = 0x8CCB6B,
                   kSand = 0xE9DDBD, kGold = 0xF2BC3C, kSea = 0x5FA9CF;

// The sand prism is 0.4 wider and 0.7 lower than the coloured one, which leaves a rim. The top
// lies at y 2, so a box, which is placed by its centre, goes to 2 plus half its height: 2.6 high
// gives 3.3.
Mesh Tile(uint32_t color) {
    Mesh tile = Shapes::HexPrism(9.9f, 1.3f).Paint(Rgb(kSand));
    tile.Add(Shapes::HexPrism(9.5f, 2).Paint(Rgb(color)));
    return tile;
}
Mesh Flag(uint32_t color, float height = 3) {
    Mesh flag;
    flag.Add(Shapes::Cylinder(0.14f, height, 6).Paint(Rgb(kDark)));
    flag.Add(Box(1.7f, 1, 0.12f, color), At(0.95f, height - 0.6f, 0));
    return flag;
}
Mesh Log(float length) {
    Mesh log;
    log.Add(Shapes::Cylinder(0.75f, length, 8).Paint(Rgb(kWood)));
    log.Add(Shapes::Cylinder(0.6f, length + 0.06f, 8).Paint(Rgb(0xE2B984)));
    Mesh lying;
    // Turning by 90 degrees about x lays the upright cylinder along +z. Starting at -length / 2
    // centres it, and y 0.75, its radius, rests it on the ground.
    lying.Add(log, Leaning(At(0, 0.75f, -length / 2), 90, {1, 0, 0}));
    return lying;
}
Mesh Person(uint32_t color, uint32_t hair, uint32_t skin) {
    Mesh person;
    const glm::vec2 coat[] = {{3.4f, 0}, {3.1f, 1.6f}, {1.5f, 3.4f}, {0.9f, 3.8f}};
    person.Add(Shapes::Turned(coat, 9, false).Paint(Rgb(color)));
    person.Add(Shapes::Turned(std::array<glm::vec2, 4>{{{1.5f, 3.2f}, {1.9f, 3.6f}, {1.2f, 4.2f}, {0, 4.3f}}},
                              9, false)
                   .Paint(Rgb(0xF6E7CF)));
    person.Add(Shapes::Sphere(2.1f, 12).Paint(Rgb(skin)), At(0, 5.9f, 0));
    const glm::vec2 cap[] = {{2.35f, 0}, {2.45f, 0.7f}, {1.7f, 2}, {0, 2.5f}};
    person.Add(Shapes::Turned(cap, 8, false).Paint(Rgb(hair)), Leaning(At(0, 6.5f, 0.25f), 14, {1, 0, 0}));
    // The eyes' centres are sqrt(0.8 * 0.8 + 1.95 * 1.95), about 2.11, from the head's centre, so
    // on a head of radius 2.1 about half of each shows.
    for (float side : {-1.f, 1.f})
        person.Add(Shapes::Sphere(0.27f, 8).Paint(Rgb(0x2B2430)), At(side * 0.8f, 5.9f, -1.95f));
    return person;
}
Mesh Coins(int piles, int height) {
    Mesh coins;
    const Mesh coin = Shapes::Cylinder(2.1f, 0.75f, 14).Paint(Rgb(kGold)),
               rim = Shapes::Cylinder(2.25f, 0.22f, 14).Paint(Rgb(0xC98A16));
    // Pile 0 stands in the middle; the others spiral out in steps of 2.4 radians, near the golden
    // angle, which spreads them round. Heights repeat in threes: with height 5 the piles hold 5,
    // 4, 3 and then 5 coins again. With a height of 2, pile 2 would be empty.
    for (int pile = 0; pile < piles; ++pile)
        for (int i = 0; i < height - pile % 3; ++i) {
            float angle = float(pile) * 2.4f, far = pile ? 2.4f + float(pile) * 0.55f : 0;
            // A coin takes 0.97, its rim's 0.22 plus 0.75, so the pile has no gaps.
            glm::vec3 at(std::cos(angle) * far + 0.15f * float(i % 2), float(i) * 0.97f,
                         std::sin(angle) * far);
            coins.Add(rim, At(at.x, at.y, at.z));
            coins.Add(coin, At(at.x, at.y + 0.22f, at.z));
        }
    return coins;
}
Mesh Monument(uint32_t color) {
    Mesh monument = Tile(0xE9DDBD);
    monument.Add(Shapes::Cylinder(4.6f, 1, 8).Paint(Rgb(kStone)), At(0, 2, 0));
    monument.Add(Box(4.2f, 2.6f, 4.2f, 0xE2DFD8), At(0, 4.3f, 0));
    const glm::vec2 spire[] = {{1.7f, 0}, {1, 7}, {0, 8.6f}};
    monument.Add(Shapes::Turned(spire, 4, false).Paint(Rgb(color)), At(0, 5.6f, 0, 45));
    monument.Add(Shapes::Sphere(0.9f, 10).Paint(Rgb(kGold)), At(0, 14.4f, 0));
    return monument;
}

// A tile to grow.
Mesh Land(uint32_t color) {
    Mesh land;
    land.Add(Tile(color), At(0, 3, 0));
    land.Add(Box(7, 0.6f, 2, 0xFFFDF6), At(0, 5.3f, 0));
    land.Add(Box(2, 0.6f, 7, 0xFFFDF6), At(0, 5.3f, 0));
    return land;
}

Mesh Hall(uint32_t color) {
    Mesh hall = Tile(kGrass);
    // Heights build on one another: walls and columns go from 2.8 to 6.8, where the roof begins,
    // and the small tower starts at 8.2, below the roof's surface, so no gap opens under it.
    // Changing one height means moving what stands above it.
    hall.Add(Box(9.6f, 0.9f, 7, 0xE2DFD8), At(0, 2.4f, 0));
    hall.Add(Box(8, 4, 5, kWall), At(0, 4.8f, 0.4f));
    for (float x : {-3.6f, -1.2f, 1.2f, 3.6f})
        hall.Add(Shapes::Cylinder(0.45f, 4, 8).Paint(Rgb(0xFFFDF6)), At(x, 2.8f, -2.8f));
    hall.Add(Roof(9.4f, 7.6f, 2.6f, color), At(0, 6.8f, 0));
    hall.Add(Box(2, 2.4f, 2, kWall), At(0, 9.4f, 0));
    hall.Add(Shapes::Cone(1.9f, 2, 4, false).Paint(Rgb(color)), At(0, 10.6f, 0, 45));
    hall.Add(Box(1.3f, 2.4f, 0.2f, kDark), At(0, 4, -2.2f));
    return hall;
}

Mesh Cottage(uint32_t color) {
    Mesh cottage = Tile(kGrass);
    cottage.Add(House(color, 1.9f), At(0, 2, 0, 28));
    cottage.Add(Tree(), At(-6, 2, 2.5f));
    return cottage;
}

// One to five, lying like the pips of a die.
Mesh Dice(int count) {
    Mesh dice, die = Shapes::Box(glm::vec3(5)).Paint(Rgb(0xFFFDF6));
    const Mesh pip = Shapes::Cylinder(0.62f, 0.12f, 10).Paint(Rgb(kRed));
    // Pips start on a face, 2.5 from the die's centre, and stand out by 0.12. The top gets three,
    // the front at -z four and the side at +x two.
    for (glm::vec2 at : {glm::vec2(-1.3f), glm::vec2(0), glm::vec2(1.3f)}) die.Add(pip, At(at.x, 2.5f, at.y));
    for (float x : {-1.3f, 1.3f})
        for (float y : {-1.3f, 1.3f}) die.Add(pip, Leaning(At(x, y, -2.5f), -90, {1, 0, 0}));
    for (float y : {-1.3f, 1.3f}) die.Add(pip, Leaning(At(2.5f, y, y), -90, {0, 0, 1}));
    // And how each is turned.
    static const std::vector<glm::vec3> kPlaces[] = {
        {{0, 0, 24}},
        {{-2.9f, 0, 24}, {3.6f, 1.6f, 62}},
        {{-3.3f, -1.8f, 24}, {3.4f, -1.6f, 62}, {0, 4, 10}},
        {{-3.4f, -3.2f, 24}, {3.4f, -3, 62}, {-3.2f, 3.6f, 10}, {3.6f, 3.6f, 40}},
        {{-4.2f, -4, 24}, {4.2f, -3.8f, 62}, {0, 0.4f, 12}, {-4.4f, 4.6f, 10}, {4.4f, 4.6f, 40}}};
    // `count` must be 1 to 5, since it picks the row unchecked. A place holds x, z and a turn in
    // degrees. The turns bring the +x face round towards the camera at -z: at 24 degrees it points
    // to about (0.91, 0, -0.41).
    for (const glm::vec3& place : kPlaces[count - 1]) dice.Add(die, At(place.x, 2.5f, place.y, place.z));
    return dice;
}

// The key is both the sprite's name and what Turn takes. A function runs only when its model is
// put into a studio, so the table itself holds no meshes. Pictures registers a new entry by
// itself, but one made by Person has to be in kPeople as well.
const std::map<std::string, std::function<Mesh()>> kModels = {
    {"robber", &Robber},
    {"cottage", [] { return Cottage(kRed); }},
    {"cottageBlue", [] { return Cottage(kBlue); }},
    {"cottageYellow", [] { return Cottage(kYellow); }},
    {"mill",
     [] {
         Mesh m = Tile(0xE9CC62);
         const glm::vec2 body[] = {{3, 0}, {2.1f, 7}, {2.1f, 7.2f}};
         m.Add(Shapes::Turned(body, 8, false).Paint(Rgb(kWall)), At(0, 2, 0));
         m.Add(Shapes::Cone(2.9f, 3, 8, false).Paint(Rgb(kRed)), At(0, 9.1f, 0));
         m.Add(Box(1.2f, 2.2f, 0.3f, kDark), At(0, 3, -2.9f));
         // The four sails are 90 degrees apart, the first at 28. `turned` has its origin at the
         // hub, so the matrix on its right places things along the sail: an arm of 5.6 centred at
         // 2.8 runs from the hub to its tip.
         for (int i = 0; i < 4; ++i) {
             glm::mat4 turned = Leaning(At(0, 9, -3.1f), 90.f * float(i) + 28, {0, 0, 1});
             m.Add(Box(0.3f, 5.6f, 0.25f, kDark), turned * At(0, 2.8f, 0));
             m.Add(Box(1.3f, 4, 0.12f, 0xFFFDF6), turned * At(0.75f, 3.4f, 0));
         }
         for (int i = 0; i < 5; ++i)
             m.Add(Shapes::Cone(0.85f, 1.8f, 6, false).Paint(Rgb(0xE0AE32)),
                   At(-6.5f + float(i % 2) * 1.8f, 2, -3 + float(i) * 1.5f));
         return m;
     }},
    {"tower",
     [] {
         Mesh m = Tile(0xA9B4BE);
         m.Add(Shapes::Cylinder(3, 7.4f, 8).Paint(Rgb(kStone)), At(0, 2, 0));
         m.Add(Shapes::Cylinder(3.7f, 1, 8).Paint(Rgb(0xE2DFD8)), At(0, 9.2f, 0));
         // The right-hand matrix moves a block out by 3, then the left-hand one turns it about the
         // tower's axis, which makes a ring. Swapped, the eight would turn on one spot.
         for (int i = 0; i < 8; ++i)
             m.Add(Box(1.3f, 1.3f, 1, 0xE2DFD8), At(0, 0, 0, 45.f * float(i)) * At(0, 10.8f, 3));
         m.Add(Flag(kBlue, 4.5f), At(0, 10, 0));
         m.Add(Box(1.5f, 2.6f, 0.6f, kDark), At(0, 3.3f, -2.7f));
         return m;
     }},
    {"hall", [] { return Hall(kBlue); }},
    {"hallRed", [] { return Hall(kRed); }},
    {"hallYellow", [] { return Hall(kYellow); }},
    {"land", [] { return Land(kBlue); }},
    {"landRed", [] { return Land(kRed); }},
    {"landYellow", [] { return Land(kYellow); }},
    {"sawmill",
     [] {
         Mesh m = Tile(0x5FB37A);
         m.Add(House(kYellow, 1.35f), At(3, 2, 2, -30));
         for (int i = 0; i < 3; ++i) m.Add(Log(5), At(-5.4f + float(i) * 1.55f, 2, -3, 0));
         for (int i = 0; i < 2; ++i) m.Add(Log(5), At(-4.6f + float(i) * 1.55f, 3.3f, -3, 0));
         m.Add(Tree(), At(-4, 2, 4.5f));
         m.Add(Tree(), At(-1, 2, 6));
         return m;
     }},
    {"pasture",
     [] {
         Mesh m = Tile(0xB9DA83), sheep;
         sheep.Add(Shapes::Sphere(1.5f, 8).Paint(Rgb(0xFFFDF6)), At(0, 1.8f, 0));
         sheep.Add(Shapes::Sphere(1.3f, 8).Paint(Rgb(0xFFFDF6)), At(-1, 1.9f, 0.2f));
         sheep.Add(Shapes::Sphere(0.75f, 8).Paint(Rgb(0x4A3F47)), At(1.5f, 2.2f, 0));
         for (float x : {-1.f, 0.7f}) sheep.Add(Box(0.35f, 1, 0.35f, 0x4A3F47), At(x, 0.4f, -0.6f));
         for (int i = 0; i < 3; ++i)
             m.Add(sheep, At(-3.4f + float(i) * 3.6f, 2, i == 1 ? -3.4f : 2.2f, float(i) * 150 + 20));
         return m;
     }},
    {"quarry",
     [] {
         Mesh m = Tile(0xA9B4BE);
         m.Add(Shapes::Cone(5, 8, 6, false).Paint(Rgb(0x9AA3AD)), At(1, 2, 1.6f, 10));
         // The mountain's tip is at 10, so at 7.35 its radius is 5 * 2.65 / 8, about 1.66. The
         // cap's 1.7 just covers that, and it needs the same turn of 10 for the six sides to
         // match.
         m.Add(Shapes::Cone(1.7f, 2.7f, 6, false).Paint(Rgb(0xF4F8FB)), At(1, 7.35f, 1.6f, 10));
         m.Add(Shapes::Cone(2.8f, 4, 5, false).Paint(Rgb(0xB4BCC5)), At(-4.6f, 2, -0.5f));
         return m;
     }},
    {"claypit",
     [] {
         Mesh m = Tile(0xE0A07C);
         // Layers of 4, 3, 2 and 1 blocks. Each shifts by 1.6, half the spacing of 3.2, so a block
         // stands over a joint: layer 1 starts at -3.2, midway between -4.8 and -1.6.
         for (int layer = 0; layer < 4; ++layer)
             for (int i = 0; i < 4 - layer; ++i)
                 m.Add(Box(3, 1.3f, 2, layer % 2 ? 0xD9694A : 0xC5573A),
                       At(-4.8f + float(i) * 3.2f + float(layer) * 1.6f, 2.7f + float(layer) * 1.4f, 0));
         return m;
     }},
    {"market",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(8, 2.6f, 3, kWood), At(0, 3.3f, 0));
         for (float x : {-3.8f, 3.8f})
             for (float z : {-1.6f, 2.2f}) m.Add(Box(0.4f, 6.6f, 0.4f, kDark), At(x, 5.3f, z));
         for (int i = 0; i < 6; ++i)
             m.Add(Box(1.5f, 0.35f, 5.4f, i % 2 ? 0xFFFDF6 : kRed),
                   Leaning(At(-3.75f + float(i) * 1.5f, 8.8f, 0), 14, {-1, 0, 0}));
         for (int i = 0; i < 4; ++i)
             m.Add(Shapes::Sphere(0.8f, 8).Paint(Rgb(i % 2 ? kRed : kYellow)),
                   At(-2.7f + float(i) * 1.8f, 5, -0.6f));
         return m;
     }},
    {"monumentRed", [] { return Monument(kRed); }},
    {"monumentBlue", [] { return Monument(kBlue); }},
    {"monumentYellow", [] { return Monument(kYellow); }},
    {"storehouse",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(7.6f, 4.4f, 5.6f, 0xC99A63), At(0, 4.2f, 1));
         m.Add(Roof(8.8f, 7, 3.6f, kRed), At(0, 6.4f, 1));
         m.Add(Box(3, 3.2f, 0.3f, kDark), At(0, 3.6f, -1.9f));
         for (glm::vec3 at : {glm::vec3(5.2f, 3, -3), glm::vec3(3.4f, 3, -4.4f), glm::vec3(4.4f, 5, -3.6f)})
             m.Add(Box(1.9f, 1.9f, 1.9f, kWood), At(at.x, at.y, at.z, at.y * 9));
         return m;
     }},
    {"school",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(8.4f, 4, 4.8f, kWall), At(0, 4, 1.2f));
         m.Add(Roof(9.6f, 6.2f, 2.8f, kYellow), At(0, 6, 1.2f));
         m.Add(Box(2.4f, 8, 2.4f, kWall), At(0, 6, -1.4f));
         m.Add(Shapes::Cone(2.2f, 2.6f, 4, false).Paint(Rgb(kYellow)), At(0, 10, -1.4f, 45));
         m.Add(Shapes::Sphere(0.6f, 8).Paint(Rgb(kGold)), At(0, 8.6f, -2.7f));
         for (float x : {-3.f, 3.f}) m.Add(Box(1.4f, 1.6f, 0.3f, 0x6FC9DC), At(x, 4.2f, -1.3f));
         return m;
     }},
    {"library",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(9.4f, 0.9f, 7, 0xE2DFD8), At(0, 2.4f, 0));
         m.Add(Box(8, 4.4f, 4.6f, 0xD98D60), At(0, 5, 0.8f));
         for (float x : {-3.4f, -1.1f, 1.1f, 3.4f})
             m.Add(Shapes::Cylinder(0.45f, 4.4f, 8).Paint(Rgb(0xFFFDF6)), At(x, 2.8f, -2.6f));
         m.Add(Roof(9.4f, 7.4f, 2.4f, 0x6A4FA0), At(0, 7.2f, 0));
         for (int i = 0; i < 3; ++i)
             m.Add(Box(2.4f - 0.3f * float(i), 0.6f, 1.7f, i == 1 ? kBlue : kRed),
                   At(-5.6f, 2.4f + 0.6f * float(i), -3.4f, float(i) * 14));
         return m;
     }},
    {"guesthouse",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(7.2f, 6.4f, 5.2f, kWall), At(0, 5.2f, 1.2f));
         m.Add(Roof(8.6f, 6.8f, 2.8f, kBlue), At(0, 8.4f, 1.2f));
         m.Add(Box(1.2f, 2.8f, 1.2f, kStone), At(-2.2f, 10.6f, 2.2f));
         m.Add(Box(1.6f, 2.6f, 0.3f, kDark), At(0, 3.3f, -1.5f));
         for (float x : {-2.4f, 0.f, 2.4f}) m.Add(Box(1.4f, 1.4f, 0.3f, 0x6FC9DC), At(x, 6.9f, -1.5f));
         m.Add(Box(5.4f, 0.4f, 2.6f, kBlue), Leaning(At(0, 5.2f, -2.7f), -10, {1, 0, 0}));
         for (float x : {-2.4f, 2.4f}) {
             m.Add(Box(1.4f, 1.4f, 0.3f, 0x6FC9DC), At(x, 3.6f, -1.5f));
             m.Add(Box(0.3f, 3, 0.3f, kWood), At(x, 3.4f, -3.8f));
         }
         m.Add(Tree(), At(-6, 2, 1));
         return m;
     }},
    {"fairground",
     [] {
         Mesh m = Tile(0xE9CC62);
         m.Add(Shapes::Cylinder(4.4f, 0.8f, 10).Paint(Rgb(kWood)), At(0, 2, 0));
         m.Add(Shapes::Cylinder(0.5f, 6, 8).Paint(Rgb(kGold)), At(0, 2.6f, 0));
         for (int i = 0; i < 5; ++i)
             m.Add(Box(1.6f, 1.3f, 0.8f, i % 2 ? kBlue : kRed),
                   At(0, 0, 0, 72.f * float(i)) * At(0, 4.6f, 3.2f));
         m.Add(Shapes::Cone(5.6f, 3.4f, 10, false).Paint(Rgb(0xFFFDF6)), At(0, 8, 0));
         m.Add(Shapes::Cone(3.2f, 2.3f, 10, false).Paint(Rgb(kRed)), At(0, 9.6f, 0));
         m.Add(Flag(kYellow, 2.4f), At(0, 11.4f, 0));
         return m;
     }},
    {"lighthouse",
     [] {
         Mesh m = Tile(kSea);
         m.Add(Shapes::Cone(5.4f, 2.6f, 7, false).Paint(Rgb(kStone)), At(0, 1.9f, 0));
         for (int i = 0; i < 4; ++i)
             m.Add(Shapes::Cylinder(2.3f - 0.25f * float(i), 2.2f, 10).Paint(Rgb(i % 2 ? kRed : 0xFFFDF6)),
                   At(0, 3.4f + 2.2f * float(i), 0));
         m.Add(Shapes::Cylinder(1.1f, 1.6f, 8).Paint(Rgb(0xFFE27A)), At(0, 12.2f, 0));
         m.Add(Shapes::Cone(1.8f, 1.6f, 8, false).Paint(Rgb(kRed)), At(0, 13.8f, 0));
         return m;
     }},
    {"harvestHall",
     [] {
         Mesh m = Tile(0xE9CC62);
         m.Add(Box(8.6f, 4.6f, 5.4f, kWood), At(0, 4.3f, 0.6f));
         m.Add(Roof(10, 7.4f, 4.4f, kGold), At(0, 6.6f, 0.6f));
         m.Add(Box(2.6f, 3.4f, 0.3f, kDark), At(0, 3.7f, -2.2f));
         for (float x : {-5.6f, 5.6f})
             m.Add(Shapes::Cone(1.3f, 3.2f, 7, false).Paint(Rgb(0xE0AE32)), At(x, 2, -3));
         return m;
     }},
    {"bakery",
     [] {
         Mesh m = Tile(0xE9CC62);
         m.Add(Box(7.4f, 4.2f, 5.4f, 0xC8663F), At(0, 4.1f, 1));
         m.Add(Roof(8.6f, 6.8f, 3, 0x7A4A32), At(0, 6.2f, 1));
         m.Add(Box(1.5f, 5, 1.5f, kStone), At(2.4f, 8, 1.6f));
         m.Add(Shapes::Sphere(1.1f, 8).Paint(Rgb(0xFFFDF6)), At(2.9f, 11.8f, 1.6f));
         m.Add(Box(6, 0.5f, 1.6f, kWood), At(0, 3.4f, -3.4f));
         for (float x : {-2.f, 0.f, 2.f})
             m.Add(Shapes::Sphere(0.85f, 8).Paint(Rgb(0xE2A24C)), At(x, 4.1f, -3.4f));
         return m;
     }},
    {"observatory",
     [] {
         Mesh m = Tile(0xA9B4BE);
         m.Add(Shapes::Cylinder(4.2f, 4.6f, 12).Paint(Rgb(kWall)), At(0, 2, 0));
         const glm::vec2 dome[] = {{4.5f, 0}, {4.2f, 1.8f}, {2.9f, 3.5f}, {0, 4.4f}};
         m.Add(Shapes::Turned(dome, 12, false).Paint(Rgb(0x4A5FA8)), At(0, 6.6f, 0));
         m.Add(Shapes::Cylinder(0.8f, 6, 10).Paint(Rgb(kGold)), Leaning(At(0, 8, -1.4f), -48, {1, 0, 0}));
         m.Add(Box(1.8f, 2.8f, 0.4f, kDark), At(0, 3.4f, -4.1f));
         return m;
     }},
    {"harbour",
     [] {
         Mesh m = Tile(kSea);
         m.Add(Box(4, 0.7f, 11, kWood), At(-3.2f, 3, 0));
         for (float z : {-4.6f, 0.f, 4.6f}) m.Add(Box(0.8f, 2.6f, 0.8f, kDark), At(-5.2f, 2.9f, z));
         m.Add(Box(3, 3, 3, kRed), At(-3.2f, 4.8f, 3));
         m.Add(Shapes::Sphere(2.2f, 8).Paint(Rgb(0x8A5636)),
               glm::scale(At(3.4f, 2.4f, -0.6f), {0.8f, 0.6f, 1.7f}));
         m.Add(Shapes::Cylinder(0.2f, 8, 6).Paint(Rgb(kDark)), At(3.4f, 3, -0.6f));
         m.Add(Box(0.15f, 5, 3.8f, 0xFFFDF6), At(3.4f, 7.6f, -0.6f, 62));
         return m;
     }},
    {"crane",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(1.1f, 10.4f, 1.1f, kWood), At(1.6f, 7, 0));
         m.Add(Shapes::Cylinder(2.5f, 1.1f, 14).Paint(Rgb(0xE2B984)),
               Leaning(At(1.6f, 4.8f, -0.6f), -90, {1, 0, 0}));
         // The lean makes the beam rise towards -x. At x -4.4 its underside is at about 12.7, and
         // the rope reaches 12.9, so it ends inside the beam; a different lean needs a different
         // rope.
         m.Add(Box(9.4f, 0.8f, 0.8f, kWood), Leaning(At(-0.6f, 12, 0), -16, {0, 0, 1}));
         m.Add(Box(0.2f, 5, 0.2f, kDark), At(-4.4f, 10.4f, 0));
         m.Add(Box(2.8f, 2, 2.4f, kRed), At(-4.4f, 7, 0));
         for (float x : {-5.6f, -3.2f}) m.Add(Box(2.1f, 1.6f, 2, kStone), At(x, 2.8f, 0));
         return m;
     }},
    {"treasury",
     [] {
         Mesh m = Tile(0xA9B4BE);
         m.Add(Box(8, 5.4f, 6, kStone), At(0, 4.7f, 1));
         m.Add(Shapes::Cone(6.8f, 3.4f, 4, false).Paint(Rgb(kBlue)), At(0, 7.4f, 1, 45));
         m.Add(Box(2.8f, 3.8f, 0.5f, kGold), At(0, 3.9f, -2.2f));
         m.Add(Box(0.7f, 0.9f, 0.3f, kDark), At(0, 4, -2.6f));
         m.Add(Coins(3, 3), At(-4.8f, 2, -4, 0));
         return m;
     }},
    {"titheBarn",
     [] {
         Mesh m = Tile(0xE9CC62);
         m.Add(Box(10.4f, 3, 5, kWall), At(0, 3.5f, 1.4f));
         m.Add(Roof(11.6f, 7.2f, 5, 0x8A5636), At(0, 5, 1.4f));
         m.Add(Box(3, 2.8f, 0.3f, kDark), At(0, 3.4f, -1.2f));
         for (float x : {-5.2f, -3.2f, 3.4f})
             m.Add(Shapes::Sphere(1.2f, 8).Paint(Rgb(0xE2B984)), At(x, 2.9f, -3.4f));
         return m;
     }},
    {"treasure",
     [] {
         Mesh m;
         m.Add(Box(10, 5, 6.6f, kWood), At(0, 2.5f, 0));
         const glm::vec2 lid[] = {{-3.3f, 0},   {3.3f, 0},     {3.1f, 1.6f},
                                  {1.9f, 2.7f}, {-1.9f, 2.7f}, {-3.1f, 1.6f}};
         // The columns send the outline's first coordinate to z, its thickness to x and its second
         // coordinate to y. So the lid runs from x -5 to 5 with its flat side at 5.2, hidden by
         // the gold edge.
         const glm::mat4 upright(glm::vec4(0, 0, 1, 0), glm::vec4(1, 0, 0, 0), glm::vec4(0, 1, 0, 0),
                                 glm::vec4(-5, 5.2f, 0, 1));
         m.Add(Shapes::FromPolygon(lid, 10).Paint(Rgb(0xB27E50)), upright);
         for (float x : {-3.4f, 3.4f}) {
             m.Add(Box(1, 5.1f, 6.9f, kGold), At(x, 2.5f, 0));
             m.Add(Box(1, 2.6f, 4.6f, kGold), At(x, 6.7f, 0));
         }
         m.Add(Box(10.2f, 0.6f, 6.8f, kGold), At(0, 5.1f, 0));
         m.Add(Box(1.8f, 2.2f, 0.6f, kGold), At(0, 4.9f, -3.4f));
         return m;
     }},
    {"die", [] { return Dice(1); }},
    {"dice", [] { return Dice(2); }},
    {"threeDice", [] { return Dice(3); }},
    {"fourDice", [] { return Dice(4); }},
    {"fiveDice", [] { return Dice(5); }},
    {"coinsSmall", [] { return Coins(2, 3); }},
    {"coinsMedium", [] { return Coins(4, 5); }},
    {"coinsLarge", [] { return Coins(7, 7); }},
    {"totemPole",
     [] {
         Mesh m = Tile(kGrass);
         m.Add(Box(3.2f, 3.2f, 3, 0x2FA08C), At(0, 3.6f, 0));
         m.Add(Box(3.6f, 3, 3.3f, kYellow), At(0, 6.7f, 0));
         m.Add(Box(3.2f, 3.2f, 3, kRed), At(0, 9.8f, 0));
         for (float s : {-1.f, 1.f}) {
             m.Add(Box(3.6f, 1.5f, 0.7f, 0x2FA08C), Leaning(At(s * 3.2f, 7.4f, 0), s * 18, {0, 0, 1}));
             for (float y : {4.f, 7.f, 10.2f}) m.Add(Box(0.7f, 0.7f, 0.4f, 0xFFFDF6), At(s * 0.8f, y, -1.6f));
         }
         m.Add(Shapes::Cone(0.6f, 1.4f, 4, false).Paint(Rgb(kYellow)),
               Leaning(At(0, 9.4f, -1.4f), -90, {1, 0, 0}));
         return m;
     }},
    {"ann", [] { return Person(kBlue, 0xC8553A, 0xF1C6A0); }},
    {"ben", [] { return Person(kRed, 0x3A2A22, 0xB97A50); }},
    {"cleo", [] { return Person(kYellow, 0x2E2A45, 0x8A5636); }},
    {"dan", [] { return Person(kBlue, 0xE8B64A, 0xF6D2B0); }},
    {"eva", [] { return Person(kRed, 0x8A4FA0, 0xE0A97C); }},
};

// Stand looks at these almost level and from a fixed distance. A Person model left out here would
// be framed by its size, like a prop.
const std::set<std::string> kPeople = {"ann", "ben", "cleo", "dan", "eva"};

}  // namespace

// Empty ones at first, so that layouts find them.
static const std::vector<std::pair<std::string, const Sprite*>>& Pictures() {
    static const auto pictures = [] {
        std::vector<std::pair<std::string, const Sprite*>> made;
        // OnUpdate adds the sprite again with a texture and checks `texture` through the pointer
        // kept here, so a name has to keep its one Sprite for the whole run.
        for (auto& [name, make] : kModels) made.emplace_back(name, &AddSprite(name, {}));
        return made;
    }();
    return pictures;
}

static constexpr int kPixels = 512;

static void Stand(ModelStudio& studio, const std::string& name) {
    // `at` throws for an unknown name; both callers pass names taken from kModels or checked
    // against it.
    const auto model = std::make_shared<Mesh>(kModels.at(name)());
    const glm::vec3 size = model->GetBounds().Size();
    // Width alone decides: a tile, with its radius of 9.9, is wider than 15, and anything else
    // that wide is framed like one too. Tile models share one middle and distance, so they appear
    // at the same scale.
    const bool onTile = size.x > 15, isPerson = kPeople.contains(name);
    // The camera stands at -z and a little towards +x, which is why the models have their doors
    // and faces at -z.
    const glm::vec3 from = isPerson ? glm::vec3(0.25f, 0.12f, -1) : glm::vec3(0.25f, 0.62f, -1);
    const glm::vec3 middle(0, onTile ? 4.6f : isPerson ? 4.3f : size.y * 0.4f, 0);
    // A prop is seen from 2.9 times its larger side: 6 wide and 10 high gives 29, looking at
    // height 4. The studio's view of 26 degrees shows about 13.4 there, so the prop fills three
    // quarters of it.
    studio.Look(middle, from, onTile ? 46 : isPerson ? 22 : std::max(size.x, size.y) * 2.9f);
    auto& shown = studio.Stand().GetOrAdd<MeshRenderer>();
    shown.mesh = model;
    shown.SetMaterial(Material::Lit(kWhite));
}

ModelPictures::ModelPictures() { Pictures(); }
// Defaulted here, where ModelStudio is complete: the header only declares it, and unique_ptr needs
// the whole type to delete it.
ModelPictures::~ModelPictures() = default;

void ModelPictures::OnUpdate() {
    for (auto& [name, picture] : Pictures()) {
        // Without a context nothing is marked as done, so an asked picture is simply tried again
        // in the next frame.
        if (!picture->asked || picture->texture || !GpuHandle::HasContext()) continue;
        if (!_studio) _studio = std::make_unique<ModelStudio>(Loop(), kPixels);
        Stand(*_studio, name);
        // The studio draws each model into the same canvas, so the result is read out into a
        // texture of its own before the next one overwrites it.
        AddSprite(name, {.texture = std::make_shared<Texture>(_studio->Draw()->Read())});
        return;
    }
}

TurningModel::TurningModel() = default;
TurningModel::~TurningModel() = default;

bool TurningModel::Turn(const std::string& model) {
    // Without a studio the next OnUpdate makes a new one, with the new model, an age of 0 and
    // another canvas. An unknown name empties _model, and OnUpdate then does nothing.
    _studio.reset();
    _model = kModels.contains(model) ? model : "";
    return !_model.empty();
}

void TurningModel::OnUpdate() {
    if (_model.empty() || !GpuHandle::HasContext()) return;
    const bool isNew = !_studio;
    if (isNew) {
        _studio = std::make_unique<ModelStudio>(Loop(), kPixels);
        Stand(*_studio, _model);
    }
    constexpr double kTurnSeconds = 12;
    // At 15 seconds the quotient is 1.25, fmod leaves 0.25 and the angle is 90. Wrapping in double
    // before the cast to float keeps the turning smooth however long it runs.
    const auto& picture = _studio->Draw(float(std::fmod(_studio->Age() / kTurnSeconds, 1) * 360));
    // Later calls of Draw render into this same texture, so setting it once is enough.
    if (isNew) SetTexture(picture);
}

// _model stays, so the next OnUpdate builds the studio again and the turn starts from 0 degrees.
void TurningModel::OnDisable() { _studio.reset(); }

}  // namespace Orvex
