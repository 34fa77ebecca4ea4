/*
 * Shows a turning, see-through cone of light above a platform. OnCreate builds it hidden and at
 * zero size; showing wakes the node, turns it and lets it grow, and hiding shrinks it first. The
 * flag _isShown makes a repeated call do nothing.
 */
#include "settlement/scene/BuildPlotParticleSystem.h"

#include "engine/core/Node.h"
#include "engine/render/Shapes.h"

namespace Orvex {

// One unit high: bright stripes around a slender cup, which fade upwards.
static Mesh Rays() {
    constexpr int kSides = 36;
    constexpr float kStripes = 7, kFoot = 0.16f, kTop = 0.26f;
    Mesh rays = Shapes::Turned({{{kFoot, 0}, {kTop, 1}}}, kSides);
    for (const glm::vec3& corner : rays.vertices) {
        // The sine runs through seven whole waves around the circle, so the pattern closes without
        // a seam. At the foot the opacity goes from 0.15 between stripes to 0.75 on them.
        const float stripe = 0.5f + 0.5f * std::sin(kStripes * std::atan2(corner.z, corner.x));
        rays.colors.push_back(Color(1, 0.93f, 0.66f, (1 - corner.y) * glm::mix(0.15f, 0.75f, stripe)));
    }
    return rays;
}

static std::shared_ptr<Material> Light() {
    auto light = Material::Unlit(kWhite);
    light->blend = Material::Blend::Transparent;
    light->twoSided = true;
    return light;
}

void BuildPlotParticleSystem::OnCreate() {
    static const auto kLight = Light();
    auto& rays = _kit->Show(Host(), _kit->Model("rays", Rays));
    rays.SetMaterial(kLight);
    rays.castsShadow = rays.solid = false;
    _rays = rays.Host();
    _rays->SetLocalPosition({0, BoardModels::kPlatformTop, 0});
    _rays->SetLocalScale(glm::vec3(0));
    _rays->SetActive(false);
}

void BuildPlotParticleSystem::ShowParticles() {
    constexpr float kSize = 15, kTurnSeconds = 12;
    if (std::exchange(_isShown, true)) return;
    _rays->SetActive(true);
    _turn = RotateLocalBy(*_rays, {0, 360, 0}, kTurnSeconds).SetLoops(-1);
    Grow(kSize);
}
void BuildPlotParticleSystem::HideParticles() {
    if (!std::exchange(_isShown, false)) return;
    Grow(0);
    // Turning and visibility last until the shrinking is done, otherwise the rays would vanish at
    // once.
    _size.OnComplete([this] {
        _turn.Kill();
        _rays->SetActive(false);
    });
}

void BuildPlotParticleSystem::Grow(float size) {
    _size.Kill();
    _size = Scale(*_rays, glm::vec3(size), 0.2f);
}

}  // namespace Orvex
