/*
 * Shows a ring that spreads and fades where it was created, then destroys its own node. The shader
 * works out the animation from the start time, so nothing has to be updated per frame.
 */
#include "world/camera/WorldTapIndicatorRenderer.h"

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "world/scene/TileLook.h"

namespace Orvex {

void WorldTapIndicatorRenderer::OnCreate() {
    // Mesh and shader are shared by all rings; the material isn't, since each has its own start
    // time.
    static const auto kMesh = std::make_shared<Mesh>(Shapes::Plane({12, 12}));
    static const auto kShader = std::make_shared<Shader>(R"(
        uniform float _TimeOffset;
        vec4 Surface(vec4 c) {
            float age = time.x - _TimeOffset, r = length(vUv.xy * 2.0 - 1.0);
            float ring = 1.0 - smoothstep(0.0, 0.12, abs(r - age * 0.85));
            return vec4(1.0, 1.0, 1.0, ring * (1.0 - age) * 0.9);
        })");
    auto& renderer = Host().Add<MeshRenderer>();
    renderer.mesh = kMesh;
    renderer.castsShadow = renderer.solid = false;
    const auto material = std::make_shared<Material>(kShader);
    material->blend = Material::Blend::Transparent;
    material->order = TileLook::kOnTop;
    material->Set("_TimeOffset", Loop().clock.GameTime());
    renderer.SetMaterial(material);
    // At an age of 1 the fade has reached 0, so the removal isn't seen.
    DelayedCall(*this, 1, [this] { Host().Destroy(); });
}

}  // namespace Orvex
