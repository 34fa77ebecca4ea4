/*
 * Builds a glaring billboard and a few particles below its node, and trades them for a burst in
 * the end. Sizes follow from the radius, while the glare's mesh and material are shared by all
 * instances.
 */
#include "world/effects/JuiceVacuum.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"
#include "runtime/math/Billboard.h"
#include "world/effects/Celebrations.h"
#include "world/effects/FollowMotions.h"

namespace Orvex {

// Soft rays around the middle.
static std::shared_ptr<Material> Glare() {
    // From the middle, p runs to 1 at the sides. The cosine makes eight rays between 0.4 and 1 in
    // strength, and the rim falls to 0 at distance 1, so the quad's edges don't show.
    const auto glare = std::make_shared<Material>(std::make_shared<Shader>(R"(
        vec4 Surface(vec4 c) {
            vec2 p = vUv.xy * 2.0 - 1.0;
            float rays = 0.7 + 0.3 * cos(atan(p.y, p.x) * 8.0), rim = max(1.0 - length(p), 0.0);
            return vec4(1.0, 0.86, 0.36, 0.8 * rim * rays);
        })"));
    glare->blend = Material::Blend::Transparent;
    return glare;
}

void JuiceVacuum::OnCreate() {
    static const auto kGlare = Glare();
    static const auto kPicture = std::make_shared<Mesh>(Shapes::Quad({2, 2}));
    Node& facing = Host().AddChild("Glare");
    facing.Add<CameraFacingBillboard>();
    facing.SetLocalScale(glm::vec3(_radius));
    auto& glare = facing.Create<MeshRenderer>();
    glare.mesh = kPicture;
    glare.castsShadow = glare.solid = false;
    glare.SetMaterial(kGlare);
    // The motion overwrites its node's local transform. One node higher it would undo the scale by
    // the radius and fight the billboard.
    glare.Host().Add<VacuumMotion>().ShakeMultiplier = 0.05f;

    constexpr float kSeconds = 1.1f;
    auto& sparkles = Host().Create<Particles>();
    sparkles.Host().Add<ParticleRenderer>();
    sparkles.maxParticles = 12;
    // About 8 x 1.1 = 8.8 live at a time, which stays below the maximum of 12.
    sparkles.rate = 8;
    sparkles.shape = {.form = Particles::Form::Sphere, .radius = _radius * 1.3f};
    // Negative, so they fly inwards, by one radius in a lifetime: with radius 5, one from the rim
    // at 6.5 ends at 1.5 from the middle.
    sparkles.startSpeed = -_radius / kSeconds;
    sparkles.startLifetime = kSeconds;
    sparkles.startSize = {_radius * 0.05f, _radius * 0.09f};
    sparkles.startColor = Gradient({{Rgb(0xFFD65C), 0.5f}, {kWhite, 1}}, {{1, 0}}, true);
    sparkles.sizeOverLife = Curve({{0, 0}, {0.4f, 1}, {1, 0}});
}

void JuiceVacuum::Burst() {
    JuiceVFX burst{.at = Host().Position(), .size = _radius / 8};
    // The burst runs on the stage and has its own copy of the place, so it goes on without this
    // node. Destroying comes last, as it takes this component along.
    Play(*_effects, std::move(burst));
    Host().Destroy();
}

}  // namespace Orvex
