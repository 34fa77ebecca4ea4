/*
 * Makes the shared materials of the map once, in the constructor: one for each pair of use and
 * faction, one for the rim and one for the dial. Put then shows a model with those that fit its
 * state and owner.
 */
#include "world/looks/MapLook.h"

#include "engine/render/Shader.h"
#include "world/looks/TeamColor.h"

namespace Orvex {

static std::shared_ptr<Material> Painted(const char* surface) {
    return std::make_shared<Material>(std::make_shared<Shader>(surface));
}

MapLook::MapLook() {
    // In the order of Use: Now, Away, Resting.
    constexpr float kPale[] = {0, 0.4f, 0.66f};
    const auto paper = Painted(R"(
        uniform float _Pale;
        vec4 Surface(vec4 c) {
            vec3 grey = vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))) * 0.45 + vec3(0.50, 0.48, 0.44);
            return vec4(Light(mix(c.rgb, grey, _Pale)), 1.0);
        })");
    for (Use use : {Use::Now, Use::Away, Use::Resting})
        for (int faction = 0; faction < 4; ++faction) {
            auto& material = _made[int(use)][faction] = paper->Copy();
            material->Set("_Pale", kPale[int(use)] * (faction ? 0.6f : 1));  // whose it is stays clear
            if (faction) material->Set("_Color", TeamColor(Faction::FactionColor(faction)));
        }
    rim = Painted("vec4 Surface(vec4 c) { return vec4(1.0, 0.8 + 0.04 * sin(time.x * 3.0), 0.22, 1.0); }");
    // The angle starts at the top and grows towards positive x, so a progress of 0.25 fills the
    // first quarter turn. Beyond radius 0.86 alpha is 0, hence the transparent blend.
    dial = Painted(R"(
        uniform float _Progress;
        vec4 Surface(vec4 c) {
            vec2 p = vUv.xy * 2.0 - 1.0;
            float turn = fract(atan(p.x, p.y) / 6.2832 + 1.0);
            vec3 face = turn < _Progress ? vec3(0.93, 0.66, 0.13) : vec3(0.93, 0.88, 0.78);
            float hand = step(abs(p.x), 0.07) * step(-0.05, p.y) * step(p.y, 0.62);
            return vec4(mix(face, vec3(0.35, 0.26, 0.2), max(hand, step(length(p), 0.12))),
                        step(length(p), 0.86));
        })");
    dial->blend = Material::Blend::Transparent;
}

Node& MapLook::Put(Node& node, std::shared_ptr<Mesh> model, Use use, int faction) const {
    auto& renderer = node.Create<MeshRenderer>();
    renderer.mesh = std::move(model);
    renderer.SetMaterial(Of(use));
    // Asks the renderer's mesh, as model has been moved from. Without team parts there is no
    // second range to give a material to.
    if (renderer.mesh->RangeCount() > 1) renderer.SetMaterial(Of(use, faction), 1);
    return renderer.Host();
}

}  // namespace Orvex
