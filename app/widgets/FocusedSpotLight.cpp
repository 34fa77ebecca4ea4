#include "app/widgets/FocusedSpotLight.h"

#include "engine/core/Node.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shapes.h"

namespace Orvex {

void FocusedSpotLight::Initialize(const Node& target, float yPosition) {
    const glm::vec3& at = target.LocalPosition();
    Host().SetLocalPosition({at.x, yPosition, at.z});
}

// A pool of light on the ground and, above it, air that shines less the higher it is: cones in one another,
// so that the edge is soft.
void FocusedSpotLight::OnStart() {
    constexpr int kShells = 6;
    const auto& [color, radius, height] = SpotLight;
    const glm::vec2 disc[] = {{radius, 0.05f}, {0, 0.06f}};
    Mesh beam = Shapes::Turned(disc, 32);
    for (const glm::vec3& vertex : beam.vertices)
        beam.colors.emplace_back(glm::vec3(color),
                                 0.6f * (1 - glm::length(glm::vec2(vertex.x, vertex.z)) / radius));
    for (int shell = 1; shell <= kShells; ++shell) {
        const float part = radius * float(shell) / kShells;
        const glm::vec2 profile[] = {{part, 0}, {part * 0.3f, height}};
        Mesh air = Shapes::Turned(profile, 32);
        for (const glm::vec3& vertex : air.vertices)
            air.colors.emplace_back(glm::vec3(color), 0.06f * (1 - vertex.y / height));
        beam.Add(air);
    }
    auto material = Material::Unlit(kWhite);
    material->blend = Material::Blend::Additive;
    material->twoSided = true;
    auto& light = Host().Create<MeshRenderer>();
    light.mesh = std::make_shared<Mesh>(std::move(beam));
    light.SetMaterial(std::move(material));
    light.castsShadow = light.solid = false;
}

}  // namespace Orvex
