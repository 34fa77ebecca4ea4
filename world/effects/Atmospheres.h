#pragma once

#include <map>

#include "engine/core/Scoped.h"
#include "engine/render/Material.h"
#include "engine/text/EnumNames.h"
#include "runtime/math/CelestialCoordinates.h"

namespace Orvex {

class AtmosphereSystem;

// What makes up the light of one time of day. Colours are as they are seen on the screen.
NAMED_ENUM(AtmosphereValue, int32_t, SunLightColor, SunLightIntensity, SunLightAmbientColor, SpotLightColor,
           SpotLightIntensity, SpotLightAmbientColor, SpotLightDistance, ScatterColor, DiffuseColor,
           OverheadColor, OverheadStrength, OverheadHeight, SunGlowPower, SunGlowStrength, RimLightStrength,
           HeatDistortionStrength, HeatDistortionFrequency, HeatDistortionSpeed, HeatDistortionHeight,
           FogScatterColorWhite, FogScatterColorBlack, FogScatterStrength, FogDiffuseColorWhite,
           FogDiffuseColorBlack, FogDiffuseStrength, FogStartHeight, FogHeight, FogDistInfluence,
           FogAddedAmount, FogInterpolatedAmount, Map_UXColorAdjustment, Map_UXCA_OutputRange,
           Map_UXCA_StartDist, Map_UXCA_EndDist, Map_UXCA_NearColor, Map_UXCA_PlacementBias, Map_UXCA_Radius,
           ReflectedLight, PillowLighting, kCount)

struct AtmosphereSettingsAsset {
    std::array<glm::vec4, size_t(AtmosphereValue::kCount)> values{};
    bool SetWorldPositionToZero = false;

    const glm::vec4& operator[](AtmosphereValue value) const { return values[size_t(value)]; }
    glm::vec4& operator[](AtmosphereValue value) { return values[size_t(value)]; }

    static AtmosphereSettingsAsset Lerp(const AtmosphereSettingsAsset& from,
                                        const AtmosphereSettingsAsset& to, float amount);
    // Under the names that shaders know.
    void ApplyTo(Properties& globals) const;
};

struct TimeOfDaySettings {
    float TimeOfDay = 0;  // from which on it looks that way
    AtmosphereSettingsAsset AtmosphereSettings;
    PlanetName celestialBodyFollowTarget = PlanetName::SUN;
    glm::vec4 opacities{0};  // of what the sky has by day, at dusk and dawn, at night, and of clouds
};

// How the world looks behind something else.
struct DimmingSettingsAsset {
    Color GlobalDimColor = kClear;
    float GlobalDimDesaturation = 0, GlobalDimFade = 0;
    void ApplyTo(Properties& globals) const;
};

// All looks that the light can have, from content/atmosphere.json, and who lights the world now.
class Atmospheres : public Service {
public:
    void OnCreate() override;

    std::vector<TimeOfDaySettings> timesOfDay;             // the first one holds until the second begins
    std::map<std::string, DimmingSettingsAsset> dimmings;  // by their uid

    size_t IndexAt(float timeOfDay) const;

    std::vector<AtmosphereSystem*> instances;  // the last one counts
};

}  // namespace Orvex
