/*
 * Sets up five materials for the flat map, painted from terrain up to outlines by the orders -60
 * to -56. Each shader is the shared kPaint text followed by a Surface function of its own. That
 * function picks a colour and, for all but the outlines, passes it through Paint, where it is
 * paled, graded and lit.
 */
#include "world/scene/TileLook.h"

#include "engine/render/Shader.h"

namespace Orvex {

// What all surfaces of the map have in common. On the strategy map they are pale; else they take on the
// colours of the time of day, and whoever the camera follows has a light at night.
static constexpr const char* kPaint = R"(
    uniform float _gRegionMap, _gAtmosphereSpotDistance;
    uniform vec4 _AvatarWorldSpacePos, _gAtmosphereSpotLightColor;
    uniform vec4 _Map_UXCA, _Map_UXCA_OutputRange, _Map_UXCA_Data, _Map_UXCA_NearColor;
    vec4 Paint(vec3 c) {
        float grey = dot(c, vec3(0.3, 0.59, 0.11)), away = distance(vPosition, _AvatarWorldSpacePos.xyz);
        c = mix(c, vec3(0.9) + 0.1 * (c - grey), _gRegionMap * 0.75);
        c = mix(vec3(grey), c, 1.0 + _Map_UXCA.y) * (1.0 + _Map_UXCA.z) + _Map_UXCA.x * vec3(1.0, 0.0, -1.0);
        c = mix(vec3(_Map_UXCA_OutputRange.x), vec3(_Map_UXCA_OutputRange.y), c);
        float near = 1.0 - clamp((away - _Map_UXCA_Data.y) / max(_Map_UXCA_Data.z - _Map_UXCA_Data.y, 1.0), 0.0, 1.0);
        c = mix(c, _Map_UXCA_NearColor.rgb, _Map_UXCA_NearColor.a * near);
        float lantern = max(1.0 - away / max(_gAtmosphereSpotDistance, 1.0), 0.0);
        return vec4(Light(c) + c * _gAtmosphereSpotLightColor.rgb * lantern * lantern, 1.0);
    }
)";

static std::shared_ptr<Material> Painted(int order, const char* surface) {
    auto material = std::make_shared<Material>(std::make_shared<Shader>(std::string(kPaint) + surface));
    material->blend = Material::Blend::Transparent;
    material->order = int8_t(order);
    return material;
}

TileLook::TileLook() {
    // Later steps paint over earlier ones, so id.g wins over id.b, and id.b over id.r. With r 0.8,
    // g 0.4 and b 0.6 all steps but the last apply, and the darker green (0.50, 0.73, 0.47)
    // remains.
    terrain = Painted(-60, R"(vec4 Surface(vec4 id) {
        vec3 c = vec3(0.925, 0.89, 0.80);
        c = mix(c, vec3(0.90, 0.85, 0.77), step(0.3, id.r));
        c = mix(c, vec3(0.86, 0.79, 0.70), step(0.7, id.r));
        c = mix(c, vec3(0.84, 0.69, 0.58), step(0.5, id.b));
        c = mix(c, vec3(0.50, 0.73, 0.47), step(0.3, id.g));
        c = mix(c, vec3(0.70, 0.84, 0.52), step(0.7, id.g));
        return Paint(c); })");
    water = Painted(-59, R"(vec4 Surface(vec4 id) {
        float wave = sin(vPosition.x * 0.35 + time.x) * sin(vPosition.z * 0.5 - time.x * 0.7);
        return Paint(vec3(0.42, 0.68, 0.78) + 0.01 * wave); })");
    roadRims = Painted(-58, "vec4 Surface(vec4 id) { return Paint(vec3(0.80, 0.74, 0.66)); }");
    roads = Painted(-57, R"(vec4 Surface(vec4 id) {
        return Paint(mix(vec3(1.0, 0.985, 0.95), vec3(1.0, 0.87, 0.58), id.g)); })");
    // The colour comes out as it went in, so neither the pale look nor the light from Paint
    // touches it.
    outlines = Painted(-56, "vec4 Surface(vec4 c) { return c; }");
}

}  // namespace Orvex
