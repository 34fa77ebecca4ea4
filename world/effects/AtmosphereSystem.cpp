#include "world/effects/AtmosphereSystem.h"

#include "engine/core/Euler.h"
#include "engine/render/Light.h"
#include "engine/render/SceneRenderer.h"
#include "engine/text/DateTime.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/CelestialCoordinates.h"
#include "world/scene/EnvironmentController.h"
#include "world/scene/Map.h"

namespace Orvex {

namespace {

constexpr float kTransitionSeconds = 3, kLookEvery = 5;
constexpr glm::vec3 kKeyLight{52, 40, 0};  // by default

struct TimeOfDaySettings {
    float timeOfDay;
    AtmosphereSettings settings;
    bool followsMoon = false;
};
// Day, low sun, dusk and dawn, night. The map stays easy to read in all of them.
const TimeOfDaySettings kLooks[] = {
    {0, {Rgb(0x74BFEA), Rgb(0xE3F2F8), Rgb(0xA3AEC2), Rgb(0x77706E), Rgb(0xFFF3DC), 0.55f}},
    {0.47f, {Rgb(0x7FB6DD), Rgb(0xFBE6C4), Rgb(0xABA9B8), Rgb(0x7E6E68), Rgb(0xFFE0AE), 0.55f}},
    {0.505f, {Rgb(0x5A6FA8), Rgb(0xF0AE86), Rgb(0x9793B4), Rgb(0x6E6270), Rgb(0xFFC19A), 0.42f}},
    {0.54f, {Rgb(0x1D2C52), Rgb(0x43598C), Rgb(0x7D88B4), Rgb(0x555A78), Rgb(0xB9CCFF), 0.34f}, true},
};

}  // namespace

AtmosphereSettings AtmosphereSettings::Lerp(const AtmosphereSettings& from, const AtmosphereSettings& to,
                                            float amount) {
    const float t = glm::clamp(amount, 0.f, 1.f);
    return {glm::mix(from.skyTop, to.skyTop, t),         glm::mix(from.skyHorizon, to.skyHorizon, t),
            glm::mix(from.ambientSky, to.ambientSky, t), glm::mix(from.ambientGround, to.ambientGround, t),
            glm::mix(from.sunlight, to.sunlight, t),     glm::mix(from.intensity, to.intensity, t)};
}

float AtmosphereSystem::TimeOfDay(float sunAltitude) {
    return std::max(1 - (sunAltitude + 90) / 180, 0.001f);
}

size_t AtmosphereSystem::LookAt(float timeOfDay) {
    size_t look = 0;
    for (size_t i = 1; i < std::size(kLooks); ++i)
        if (kLooks[i].timeOfDay < timeOfDay) look = i;
    return look;
}
const AtmosphereSettings& AtmosphereSystem::Look(size_t index) { return kLooks[index].settings; }

void AtmosphereSystem::OnStart() {
    _shown = Look(0);
    Follow(true);
}

void AtmosphereSystem::OnUpdate() {
    if (Loop().clock.gameTime >= _nextLook) Follow(false);
}

void AtmosphereSystem::Follow(bool atOnce) {
    _nextLook = Loop().clock.gameTime + kLookEvery;
    size_t look = 0;
    glm::vec3 keyLight = kKeyLight;
    const LatLng place =
        _map->Mode() == MapViewMode::TotemView ? _map->LatestTotemLatLng() : _map->LatestPlayerLatLng();
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::SKY_V2_DAY_NIGHT)) {
        using namespace CelestialCoordinates;
        const Time now{std::chrono::duration_cast<Time::duration>(DateTime::UtcNow().Reading)};
        const double longitude = place.Longitude, latitude = place.Latitude;
        const glm::vec3 sun =
            CalculateHorizontalCoordinatesPlanets(longitude, latitude, PlanetName::SUN, now);
        look = LookAt(TimeOfDay(sun.x));
        const glm::vec3 moon = CalculateHorizontalCoordinatesMoon(longitude, latitude, now);
        keyLight.y = (kLooks[look].followsMoon ? moon.y : sun.y) + 180;
    }
    _environment->SetDefaultSunRotation(FromEuler(keyLight));
    if (!atOnce && (look == _look || _transition.Running())) return;
    _look = look;
    _transition.Kill();
    if (atOnce) return Apply(Look(look));
    _transition = Animate(*this, kTransitionSeconds, [this, from = _shown, &to = Look(look)](float t) {
        Apply(AtmosphereSettings::Lerp(from, to, t));
    });
}

void AtmosphereSystem::Apply(const AtmosphereSettings& settings) {
    _shown = settings;
    auto& scene = Scope().Get<SceneRenderer>();
    scene.environment.skyTop = settings.skyTop;
    scene.environment.skyHorizon = settings.skyHorizon;
    scene.environment.ambientSky = settings.ambientSky;
    scene.environment.ambientGround = settings.ambientGround;
    if (Light* sun = scene.Sun()) {
        sun->color = settings.sunlight;
        sun->intensity = settings.intensity;
    }
}

}  // namespace Orvex
