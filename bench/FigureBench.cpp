/*
 * Dresses 50 figures from the game's own content, places them before a camera and times drawing
 * them into a texture together with a step of the loop. The paths are relative, so it has to be
 * started in the directory that holds the content.
 */
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "avatar/model/Figure.h"
#include "engine/core/Node.h"
#include "engine/device/Json.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"

using namespace Orvex;

namespace {

// A frame of 50 people in a town: they are posed, and collected for the camera.
void Figures(benchmark::State& state) {
    FrameLoop loop;
    Container scope(loop);
    scope.Single<Files>("data", "content");
    scope.Single<ClipLibrary>();
    scope.Single<ClothingMappings>(LoadJson("content/wardrobe.json")["clothes"]);
    Own<Node> root = Node::MakeRoot(scope, "root");
    root->Create<Camera>().Host().SetLocalPosition({0, 0, -120});
    for (int i = 0; i < 50; ++i) {
        auto& figure = root->Create<Figure>();
        // Hair changes with every second figure and the head with every third, which gives six
        // different looks in turn.
        figure.Wear(Tailor::Hair, i % 2 ? "ClothingItem_HairBob" : "ClothingItem_HairShort");
        figure.Wear(Tailor::Head, i % 3 ? "ClothingItem_HeadA" : "ClothingItem_HeadStraw");
        figure.Wear(Tailor::Upper, "ClothingItem_UpperA");
        figure.Wear(Tailor::Lower, "ClothingItem_LowerA");
        // The divisions are between whole numbers: figure 23 stands at x -9 and y -5. The rows run
        // from x -27 to 27 and from y -25 to 15.
        figure.Host().SetLocalPosition({i % 10 * 6 - 27, i / 10 * 10 - 25, 0});
    }
    auto screen = Texture::CreateTarget({1080, 1920});
    for (auto _ : state) {
        // The renderer is added by the first draw and found again by later ones, so the first
        // iteration also pays for making it.
        scope.GetOrAdd<SceneRenderer>().Draw(*screen);
        loop.Step(1 / 60.0);
    }
}
BENCHMARK(Figures)->Unit(benchmark::kMicrosecond);

}  // namespace
