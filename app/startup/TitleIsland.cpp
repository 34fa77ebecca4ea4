/*
 * Builds the title's backdrop in code: seven hexagonal tiles merged into one mesh, a wide disc of
 * sea, a light and a camera. They are all children of this component's node, so destroying it when
 * the world view opens removes the lot. Per frame only the island's rotation and the camera's
 * distance change.
 */
#include "app/startup/TitleIsland.h"

#include <glm/gtc/matrix_transform.hpp>

#include "app/screens/ScreenHistoryManager.h"
#include "app/widgets/ModelShapes.h"
#include "engine/core/Euler.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shapes.h"

namespace Orvex {

using namespace ModelShapes;

namespace {

Mesh Rock() {
    Mesh rock;
    rock.Add(Shapes::Cone(4.2f, 6.5f, 6, false).Paint(Rgb(0x9AA3AD)));
    // At a height of 4.4 the grey cone has narrowed to a radius of about 1.36, so the white one
    // with 1.4 just encloses its tip.
    rock.Add(Shapes::Cone(1.4f, 2.2f, 6, false).Paint(Rgb(0xF4F8FB)), At(0, 4.4f, 0));
    return rock;
}

Mesh Sheep() {
    Mesh sheep;
    sheep.Add(Shapes::Sphere(1.1f, 10).Paint(Rgb(0xFFFDF6)), At(0, 1.2f, 0));
    sheep.Add(Shapes::Sphere(0.55f, 8).Paint(Rgb(0x4A3F47)), At(1.1f, 1.5f, 0));
    return sheep;
}

// The whole island as one mesh: a village in the middle, fields, woods and hills around it.
Mesh Island() {
    // The values index kColors, so both have to keep the same order.
    enum Kind { Village, Field, Wood, Hill, Pasture };
    constexpr uint32_t kColors[] = {0x8CCB6B, 0xE9CC62, 0x5FB37A, 0xA9B4BE, 0xB9DA83};
    constexpr Kind kTiles[] = {Village, Field, Wood, Pasture, Hill, Field, Wood};
    const Mesh tree = Tree(), rock = Rock(), sheep = Sheep();
    const Mesh grain = Shapes::Cone(0.85f, 1.8f, 6, false).Paint(Rgb(0xE0AE32));
    Mesh island;
    for (int tile = 0; tile < 7; ++tile) {
        // Tile 0 is the middle; the others stand around it at 90, 150 and so on up to 390 degrees.
        // In steps of 60 degrees, neighbours on the ring are as far apart as each is from the
        // middle.
        const float angle = glm::radians(60.f * float(tile) + 30), far = tile ? 17.4f : 0;
        const glm::vec3 at(std::cos(angle) * far, 0, std::sin(angle) * far);
        const glm::mat4 place = At(at.x, 0, at.z);
        island.Add(Shapes::HexPrism(11.6f, 0.5f).Paint(Rgb(0x6FC9DC)), place);  // shallow water
        // Each layer is narrower and higher than the one before, so the lower ones show as rims.
        island.Add(Shapes::HexPrism(9.95f, 1.2f).Paint(Rgb(0xE9DDBD)), place);
        island.Add(Shapes::HexPrism(9.6f, 2).Paint(Rgb(kColors[kTiles[tile]])), place);
        const auto put = [&](const Mesh& mesh, float x, float z, float turn = 0) {
            // Coordinates are relative to the tile, and 2 is the height of its top layer.
            island.Add(mesh, place * At(x, 2, z, turn));
        };
        switch (kTiles[tile]) {
            case Village:
                put(House(0xBF3B3B), -3, 2.4f, 20), put(House(0x2F6FC4), 3.4f, 1.6f, -35),
                    put(House(0xE9A820), 0.4f, -4, 80);
                break;
            case Field:
                // Rows of 5, 6, 7, 6 and 5 sheaves fill the hexagon, with every other row shifted
                // by half a gap.
                for (int row = -2; row <= 2; ++row)
                    for (int sheaf = std::abs(row) - 6; sheaf <= 6 - std::abs(row); sheaf += 2)
                        put(grain, float(sheaf) * 1.1f, float(row) * 2.6f, float(sheaf) * 25);
                break;
            case Wood:
                // Steps of 2.4 radians, near the golden angle, with a radius growing from 1 to 6.6
                // spread the trees without visible lines.
                for (int i = 0; i < 8; ++i)
                    put(tree, std::cos(float(i) * 2.4f) * (1 + float(i) * 0.8f),
                        std::sin(float(i) * 2.4f) * (1 + float(i) * 0.8f), float(i) * 40);
                break;
            case Hill:
                put(rock, -1.5f, 1, 15);
                break;
            case Pasture:
                // Two by two, each sheep turned 130 degrees further than the last.
                for (int i = 0; i < 4; ++i)
                    put(sheep, float(i % 2) * 5 - 3, float(i / 2) * 4.5f - 2, float(i) * 130);
                break;
        }
    }
    return island;
}

}  // namespace

void TitleIsland::OnCreate() {
    On<OpenScreenSignal>([this](const OpenScreenSignal& signal) {
        if (signal.Screen == kWorldView) Host().Destroy();
    });
    auto& camera = Host().Create<Camera>();
    _camera = camera;
    camera.fieldOfView = 50;
    // Has to reach past the far edge of the sea, some 2100 units from the camera.
    camera.farClip = 4000;
    camera.Host().SetLocalPosition({0, 60, -98});
    camera.Host().LookAt({0, 6, 0});
    Host().Create<Light>().Host().SetLocalRotation(FromEuler({48, 40, 0}));

    const auto show = [this](Mesh mesh, Color color) -> MeshRenderer& {
        auto& renderer = Host().Create<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>(std::move(mesh));
        renderer.SetMaterial(Material::Lit(color));
        return renderer;
    };
    _island = &show(Island(), kWhite).Host();
    show(Shapes::Cylinder(2000, 0.4f, 48), Rgb(0x1E6E9A)).castsShadow = false;
}

void TitleIsland::OnUpdate() {
    // Narrow screens stand back, so that the island keeps its sides.
    constexpr float kNarrowest = 0.6f;
    // An aspect of 0.45 gives 1.33, which puts the camera at a height of 78 and a depth of -131.
    // From 0.6 upwards it stays at 60 and -98.
    const float back = std::max(kNarrowest / _camera->Aspect(), 1.f);
    // Scales the offset from the point that OnCreate looked at, so the camera moves along its line
    // of sight and its rotation stays right.
    _camera->Host().SetLocalPosition(glm::vec3(0, 6, 0) + back * glm::vec3(0, 54, -98));
    // Set from the clock, not added up, so no error gathers; a full turn takes about 79 seconds.
    _island->SetLocalRotation(glm::angleAxis(Loop().clock.GameTime() * 0.08f, glm::vec3(0, 1, 0)));
}

}  // namespace Orvex
