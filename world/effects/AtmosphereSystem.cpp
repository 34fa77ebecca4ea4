/*
 * Lights the world by the height of the sun. Follow works out the time of day and the direction of
 * the light, RefreshLook picks the look for that time and goes over to it, and Show keeps the
 * present blend and hands it to the shaders and the sky. ApplySettings writes the blend again
 * before the world's camera draws. Several systems share the list in Atmospheres: enabling one
 * puts it last, and disabling one lets the last that remains start over.
 */
#include "world/effects/AtmosphereSystem.h"

#include "engine/core/Euler.h"
#include "engine/render/Light.h"
#include "engine/render/SceneRenderer.h"
#include "engine/text/DateTime.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/media/SoundManager.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/EnvironmentController.h"
#include "world/camera/WorldTargetController.h"
#include "world/effects/AtmosphereSky.h"
#include "world/scene/Map.h"

namespace Orvex {

static constexpr float kTransitionSeconds = 3, kSettleSeconds = 3, kLookEvery = 5;
// Follow replaces only the yaw, so the light keeps its slant of 52 degrees through the day.
static constexpr glm::vec3 kKeyLight{52, 40, 0};  // by default

float AtmosphereSystem::TimeOfDay(float sunAltitude) {
    // Falls evenly with the altitude: 45 degrees gives 1 - 135 / 180 = 0.25. Morning and afternoon
    // at the same height give the same value.
    return std::max(1 - (sunAltitude + 90) / 180, 0.001f);
}

void AtmosphereSystem::OnCreate() {
    _sky = Host().Create<AtmosphereSky>();
    _camera->Camera().beforeDraw.Add(*this, &AtmosphereSystem::ApplySettings);
}

// The list must not be empty here, as back() has nothing to return then.
bool AtmosphereSystem::IsInstance() const { return _atmospheres->instances.back() == this; }

void AtmosphereSystem::OnEnable() {
    _atmospheres->instances.push_back(this);
    Initialize();
}
void AtmosphereSystem::OnDisable() {
    auto& instances = _atmospheres->instances;
    // Removed by value, since it need not be the last one that goes.
    std::erase(instances, this);
    if (!instances.empty()) instances.back()->Initialize();
}

void AtmosphereSystem::Initialize() {
    // Set before RefreshLook, which takes a recent start as the reason to show the look without a
    // transition. Follow has to come before it too, as it works out the time of day.
    _initTimestamp = Loop().clock.gameTime;
    _latLng = _map->LatestPlayerLatLng();
    Follow();
    RefreshLook();
}

void AtmosphereSystem::OnUpdate() {
    const double now = Loop().clock.gameTime;
    // At first the map doesn't know yet where the player is.
    if (now >= _nextLook || now < _initTimestamp + kSettleSeconds || overrideTimeOfDay) Follow();
    // A running transition is left to finish. _lastTimeOfDay changes only in RefreshLook, so what
    // happened meanwhile is still seen as a difference afterwards.
    if (std::abs(_timeOfDay - _lastTimeOfDay) > 0.00001f && !_transition.Running()) RefreshLook();
}

// The light comes from where the sun stands in that place, or the moon.
void AtmosphereSystem::Follow() {
    _nextLook = Loop().clock.gameTime + kLookEvery;
    glm::vec3 keyLight = kKeyLight;
    _timeOfDay = 0.001f;
    if (_gameMaster->IsFeatureEnabled(FeatureFlags::SKY_V2_DAY_NIGHT)) {
        // In other views the last coordinates stay, so the light doesn't jump when the view
        // changes.
        if (_map->IsCurrent(MapViewMode::FollowPlayer)) _latLng = _map->LatestPlayerLatLng();
        if (_map->IsCurrent(MapViewMode::TotemView)) _latLng = _map->LatestTotemLatLng();
        using namespace CelestialCoordinates;
        const Time now{std::chrono::duration_cast<Time::duration>(DateTime::UtcNow().Reading)};
        const double longitude = _latLng.Longitude, latitude = _latLng.Latitude;
        const glm::vec3 sun =
            CalculateHorizontalCoordinatesPlanets(longitude, latitude, PlanetName::SUN, now);
        _timeOfDay = TimeOfDay(sun.x);
        // The body belongs to the look chosen last, so the direction follows a change of look at
        // the next call, not in this one.
        const PlanetName body = _atmospheres->timesOfDay[_index.value_or(0)].celestialBodyFollowTarget;
        const glm::vec3 followed =
            body == PlanetName::MOON ? CalculateHorizontalCoordinatesMoon(longitude, latitude, now)
                                     : CalculateHorizontalCoordinatesPlanets(longitude, latitude, body, now);
        // Light travels away from its body: one in the east, at 90, gives a yaw of 270 and shines
        // to the west.
        keyLight.y = followed.y + 180;
    }
    // Comes last and changes the time alone; the direction stays that of the real sky.
    if (overrideTimeOfDay) _timeOfDay = *overrideTimeOfDay;
    _sound->SetStateValue("Daytime", _timeOfDay > 0.5f ? "Night" : "Day");
    _environment->SetDefaultSunRotation(FromEuler(keyLight));
}

// At first it is there at once, later it comes slowly.
void AtmosphereSystem::RefreshLook() {
    _lastTimeOfDay = _timeOfDay;
    const bool atOnce = Loop().clock.gameTime < _initTimestamp + kSettleSeconds;
    const size_t index = _atmospheres->IndexAt(_timeOfDay), before = _index.value_or(index);
    // Right after the start the look is shown even if it is the same, because the shaders may
    // still hold that of another system.
    if (!atOnce && index == before) return;
    _index = index;
    _transition.Kill();
    const TimeOfDaySettings &from = _atmospheres->timesOfDay[before], &to = _atmospheres->timesOfDay[index];
    if (atOnce) return Show(to.AtmosphereSettings, to.opacities);
    // The tween keeps references into timesOfDay, so that list must not change while it runs.
    _transition = Animate(*this, kTransitionSeconds, [this, &from, &to](float t) {
        Show(AtmosphereSettingsAsset::Lerp(from.AtmosphereSettings, to.AtmosphereSettings, t),
             glm::mix(from.opacities, to.opacities, t));
    });
}

void AtmosphereSystem::Show(const AtmosphereSettingsAsset& look, const glm::vec4& opacities) {
    _settings = look;
    _settings.ApplyTo(_renderer->globals);  // others than the world's camera may draw first
    _sky->Show(opacities);
}

void AtmosphereSystem::ApplySettings() {
    if (!IsLive() || !IsInstance()) return;
    Properties& globals = _renderer->globals;
    _settings.ApplyTo(globals);
    // After ApplyTo, which may have set the same global to zero.
    if (const Node* followed = _targets->Followed())
        globals.Set("_AvatarWorldSpacePos", glm::vec4(followed->Position(), 0));

    using enum AtmosphereValue;
    const auto& now = _settings;
    Environment& environment = _renderer->environment;
    environment.skyTop = glm::mix(now[DiffuseColor], now[OverheadColor], now[OverheadStrength].x);
    environment.skyHorizon = now[DiffuseColor];
    environment.ambientSky = now[SunLightAmbientColor];
    environment.ambientGround = now[ReflectedLight];
    // Single numbers are kept in x. A scatter strength of 0.25 takes a quarter of the scatter
    // colour and three quarters of the scaled diffuse one. The alpha from this mix is replaced
    // just below by the amount of fog.
    environment.fogColor = glm::mix(now[FogDiffuseColorWhite] * now[FogDiffuseStrength].x,
                                    now[FogScatterColorWhite], now[FogScatterStrength].x);
    environment.fogColor.a = now[FogInterpolatedAmount].x;
    if (Light* sun = _renderer->Sun()) {
        sun->color = now[SunLightColor];
        sun->intensity = now[SunLightIntensity].x;
    }
}

}  // namespace Orvex
