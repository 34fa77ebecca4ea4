/*
 * Measures SceneRenderer drawing a fixed grid of boxes into a texture of 1080 by 1920. Everything
 * hangs from one root node, so the second variant can change every position by moving only that
 * root. Meshes and materials are shared among the renderers.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shapes.h"
#include "engine/render/Texture.h"

using namespace Engine;

namespace {

// Culling, sorting and gathering of 2,000 meshes, most of them in view. Argument 1: all of them move.
void MeshRenderers(benchmark::State& state) {
    FrameLoop loop;
    Container scope(loop);
    Own<Node> root = Node::MakeRoot(scope, "root");
    root->Create<Light>();
    root->Create<Camera>().Host().SetLocalPosition({0, 0, -60});
    std::shared_ptr<Material> materials[8];
    std::shared_ptr<Mesh> meshes[16];
    for (auto& material : materials) material = Material::Lit(kWhite);
    for (auto& mesh : meshes) mesh = std::make_shared<Mesh>(Shapes::Box({1, 1, 1}));
    for (int i = 0; i < 2000; ++i) {
        auto& renderer = root->Create<MeshRenderer>();
        // 7 shares no factor with 16, nor 5 with 8, so neighbours differ in both mesh and
        // material. The pairs repeat every 16 renderers, which makes 16 pairs with 125 renderers
        // each.
        renderer.mesh = meshes[i * 7 % 16];
        renderer.SetMaterial(materials[i * 5 % 8]);
        renderer.Host().SetLocalPosition({i % 50 - 25, i / 50 - 20, i % 13});
    }
    auto screen = Texture::CreateTarget({1080, 1920});
    float x = 0;
    for (auto _ : state) {
        // The camera was created from the root too and moves along, so the view stays the same
        // while positions change.
        if (state.range(0)) root->SetLocalPosition({x += 0.001f, 0, 0});
        scope.GetOrAdd<SceneRenderer>().Draw(*screen);
    }
}
BENCHMARK(MeshRenderers)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
