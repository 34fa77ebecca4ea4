/*
 * Builds the sky once as four transparent layers, each with a mesh, shader and material of its
 * own, and later changes just their opacity and the placing of their common root. The root moves
 * with the camera and is scaled to its far clip, while AlignToSunMoon turns it towards the main
 * light. The rows of kGroups, the renderers in _groups and the components of the opacities belong
 * together by index.
 */
#include "world/effects/AtmosphereSky.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Shader.h"
#include "engine/render/Shapes.h"

namespace Orvex {

namespace {

// All of it lies on a sphere around the origin, seen from within, the light's body in the south.
constexpr float kFar = 1000;

// The size is applied first, in the shape's own axes, then the turn, then the push out to kFar.
// Azimuth 0 becomes a yaw of 180 and so lies at -Z. An altitude of 14 puts the sun about 242 above
// the horizon, which is 1000 * sin(14).
glm::mat4 At(float azimuth, float altitude, glm::vec3 size = glm::vec3(1)) {
    const glm::quat way = FromEuler({-altitude, azimuth + 180, 0});
    return glm::scale(glm::translate(glm::mat4(1), way * glm::vec3(0, 0, kFar)) * glm::mat4_cast(way), size);
}

Mesh Sun() {
    Mesh sun;
    sun.Add(Shapes::Quad({420, 420}), At(0, 14));
    return sun;
}
Mesh Glow() {
    // The band reaches a little below the horizon, so that no gap opens between it and the ground.
    const glm::vec2 band[] = {{kFar, -60}, {kFar, 300}};
    return Shapes::Turned(band, 48);
}
Mesh MoonAndStars() {
    Mesh sky;
    sky.Add(Shapes::Sphere(34, 20).Paint(Rgb(0xFFF6DC)), At(8, 15));
    // Multiples of fixed angles scatter the stars without chance, so the sky is the same each
    // time. Star 3 stands at 412.5 - 360 = 52.5 degrees and 3 + 21.9 = 24.9 high. One in nine is
    // larger.
    for (int i = 0; i < 130; ++i) {
        const float size = i % 9 ? 3.2f : 6;
        sky.Add(Shapes::Quad({size, size}).Paint(kWhite),
                At(std::fmod(float(i) * 137.5f, 360), 3 + std::fmod(float(i) * 7.3f, 60)));
    }
    return sky;
}
Mesh Clouds() {
    Mesh clouds;
    for (int i = 0; i < 14; ++i)
        for (int part = 0; part < 4; ++part) {
            // Four flattened balls, 3.2 degrees apart, make one cloud, with sizes 30, 46, 46, 30,
            // so it is thickest in the middle. Cloud 4 begins at 388 - 360 = 28 degrees.
            const float azimuth = std::fmod(float(i) * 97, 360) + 3.2f * float(part),
                        size = part % 3 ? 46 : 30;
            clouds.Add(Shapes::Sphere(size, 12).Paint(Rgb(part % 2 ? 0xFFFFFF : 0xEFF5F9)),
                       At(azimuth, 5 + std::fmod(float(i) * 5.7f, 14), {1.5f, 0.5f, 0.4f}));
        }
    return clouds;
}

// One layer. Its row decides which opacity it gets and how far back it is drawn, so a row can't be
// moved or added without changing Show's callers and the size of _groups.
struct Group {
    Mesh (*make)();
    const char* surface;
};
// In the order of their opacities.
constexpr Group kGroups[] = {{&Sun, R"(
        uniform vec4 _gAtmosphereScatterColor;
        uniform float _gAtmosphereSunGlowPower, _gAtmosphereSunGlowStrength;
        vec4 Surface(vec4 c) {
            isInFog = false;
            float near = max(1.0 - length(vUv.xy * 2.0 - 1.0), 0.0);
            float glow = pow(near, max(_gAtmosphereSunGlowPower, 1.0)) * _gAtmosphereSunGlowStrength;
            return vec4(mix(_gAtmosphereScatterColor.rgb, vec3(1.0), smoothstep(0.72, 0.76, near)),
                        c.a * max(glow, smoothstep(0.74, 0.76, near)));
        })"},
                             {&Glow, R"(
        uniform vec4 _gAtmosphereScatterColor;
        uniform float _gAtmosphereHeatDistortionStrength, _gAtmosphereHeatDistortionFrequency,
            _gAtmosphereHeatDistortionSpeed, _gAtmosphereHeatDistortionHeight;
        vec4 Surface(vec4 c) {
            isInFog = false;
            vec3 way = normalize(vPosition - cameraPosition.xyz), light = lightDirection.xyz;
            float shimmer = sin(atan(way.x, way.z) * _gAtmosphereHeatDistortionFrequency +
                                time.x * _gAtmosphereHeatDistortionSpeed);
            float height = way.y * 3.4 + shimmer * _gAtmosphereHeatDistortionStrength *
                                             step(way.y, _gAtmosphereHeatDistortionHeight);
            float side = dot(normalize(way.xz), normalize(light.xz + vec2(1e-4))) * 0.5 + 0.5;
            return vec4(_gAtmosphereScatterColor.rgb, c.a * side * side * clamp(1.0 - height, 0.0, 1.0));
        })"},
                             {&MoonAndStars, "vec4 Surface(vec4 c) { isInFog = false; return c; }"},
                             {&Clouds, R"(
        uniform vec4 _gAtmosphereDiffuseColor;
        vec4 Surface(vec4 c) {
            isInFog = false;
            return vec4(mix(_gAtmosphereDiffuseColor.rgb, c.rgb, 0.7), c.a);
        })"}};

}  // namespace

void AlignToSunMoon::OnLateUpdate() {
    const glm::vec4 light = Scope().Get<SceneRenderer>().globals.Vector("_MainLightPosition");
    // Without the height the root turns about the vertical alone and the horizon stays level. The
    // sign is flipped because the sun was built at -Z: with +Z looking away from the light, the
    // sun stands on its side.
    const glm::vec3 way(-light.x, 0, -light.z);
    // Normalizing a vector of almost no length would give nonsense, so the last rotation stays.
    if (glm::length(way) < 1e-4f) return;  // it stands overhead
    Host().SetRotation(glm::quatLookAtLH(glm::normalize(way), glm::vec3(0, 1, 0)) *
                       FromEuler(rotationOffset));
}

void AtmosphereSky::OnCreate() {
    _root = Host().AddChild("Features");
    _root->Add<AlignToSunMoon>();
    for (size_t i = 0; i < _groups.size(); ++i) {
        const auto material = std::make_shared<Material>(std::make_shared<Shader>(kGroups[i].surface));
        material->blend = Material::Blend::Transparent;
        material->twoSided = true;
        // From -127 for the sun to -124 for the clouds, which so come in front of the other layers
        // and still fit into int8_t.
        material->order = int8_t(int(i) - 127);  // behind everything
        _groups[i] = _root->Create<MeshRenderer>();
        _groups[i]->mesh = std::make_shared<Mesh>(kGroups[i].make());
        _groups[i]->castsShadow = _groups[i]->solid = false;
        _groups[i]->SetMaterial(material);
    }
}

void AtmosphereSky::Show(const glm::vec4& opacities) {
    for (size_t i = 0; i < _groups.size(); ++i) {
        const float opacity = opacities[int(i)];
        _groups[i]->SharedMaterial()->Set("_Opacity", opacity);
        // A layer of no opacity is switched off, so it costs no drawing.
        _groups[i]->SetEnabled(opacity > 0);
    }
}

// There only for a camera that sees the horizon.
void AtmosphereSky::OnLateUpdate() {
    const Camera* camera = Camera::Main(Scope());
    // The ray goes through the upper edge of the picture. If even that points more than about 3
    // degrees below the horizontal, no sky can be in view.
    const bool isSeen = camera && camera->ViewportRay({0, 1}).direction.y > -0.05f;
    _root->SetActive(isSeen);
    if (!isSeen) return;
    _root->SetPosition(camera->Host().Position());
    // The meshes are built at kFar. With a far clip of 2000 the scale is 1.8, which puts them at
    // 1800, just before they would be cut off.
    _root->SetLocalScale(glm::vec3(0.9f * camera->farClip / kFar));
}

}  // namespace Orvex
