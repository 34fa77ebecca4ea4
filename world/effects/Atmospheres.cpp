/*
 * Reads the looks of the light and the dimmings from a JSON file when the service is created, then
 * serves them from memory. IndexAt tells which look holds at a time of day, Lerp blends two looks
 * and ApplyTo writes one into the shader globals. Colours, numbers and lists are all kept as four
 * floats, so the same loops can blend and write them without knowing what they mean.
 */
#include "world/effects/Atmospheres.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"

namespace Orvex {

// The file has to spell a body in one of these ways to be understood by ReadTimeOfDay.
ENUM_NAMES(PlanetName, SUN, MERCURY, VENUS, MARS, JUPITER, SATURN, URANUS, NEPTUNE, PLUTO, MOON)

using enum AtmosphereValue;

AtmosphereSettingsAsset AtmosphereSettingsAsset::Lerp(const AtmosphereSettingsAsset& from,
                                                      const AtmosphereSettingsAsset& to, float amount) {
    // At the ends the asset itself is returned, so an amount outside 0 to 1 can't overshoot.
    if (amount <= 0) return from;
    if (amount >= 1) return to;
    AtmosphereSettingsAsset between;
    for (size_t i = 0; i < between.values.size(); ++i)
        between.values[i] = glm::mix(from.values[i], to.values[i], amount);
    return between;
}

void AtmosphereSettingsAsset::ApplyTo(Properties& globals) const {
    // One global and the value that goes into it. A factor of kCount means that there is none.
    struct Row {
        PropertyId global;
        AtmosphereValue value, factor = kCount;
    };
    static constexpr Row kRows[] = {{"_gAtmosphereSunLightColor", SunLightColor, SunLightIntensity},
                                    {"_PerCameraAmbientLight", SunLightAmbientColor},
                                    {"_gAtmosphereSpotLightColor", SpotLightColor, SpotLightIntensity},
                                    {"_gAtmosphereSpotAmbientColor", SpotLightAmbientColor},
                                    {"_gAtmosphereSpotDistance", SpotLightDistance},
                                    {"_gAtmosphereScatterColor", ScatterColor},
                                    {"_gAtmosphereDiffuseColor", DiffuseColor},
                                    {"_gAtmosphereOverheadColor", OverheadColor},
                                    {"_gAtmosphereOverheadStrength", OverheadStrength},
                                    {"_gAtmosphereOverheadHeight", OverheadHeight},
                                    {"_gAtmosphereSunGlowPower", SunGlowPower},
                                    {"_gAtmosphereSunGlowStrength", SunGlowStrength},
                                    {"_gAtmosphereRimLightStrength", RimLightStrength},
                                    {"_gAtmosphereHeatDistortionStrength", HeatDistortionStrength},
                                    {"_gAtmosphereHeatDistortionFrequency", HeatDistortionFrequency},
                                    {"_gAtmosphereHeatDistortionSpeed", HeatDistortionSpeed},
                                    {"_gAtmosphereHeatDistortionHeight", HeatDistortionHeight},
                                    {"_gFogScatterColorBlack", FogScatterColorBlack},
                                    {"_gFogScatterColorWhite", FogScatterColorWhite},
                                    {"_gFogScatterStrength", FogScatterStrength},
                                    {"_gFogDiffuseColorBlack", FogDiffuseColorBlack},
                                    {"_gFogDiffuseColorWhite", FogDiffuseColorWhite},
                                    {"_gFogDiffuseStrength", FogDiffuseStrength},
                                    {"_gFogStartHeight", FogStartHeight},
                                    {"_gFogHeight", FogHeight},
                                    {"_gFogDistInfluence", FogDistInfluence},
                                    {"_gFogAddedAmount", FogAddedAmount},
                                    {"_gFogInterpolatedAmount", FogInterpolatedAmount},
                                    {"_Map_UXCA", Map_UXColorAdjustment},
                                    {"_Map_UXCA_OutputRange", Map_UXCA_OutputRange},
                                    {"_Map_UXCA_NearColor", Map_UXCA_NearColor},
                                    {"_PerCameraReflectedLightMultiplier", ReflectedLight},
                                    {"_PerCameraPillowLighting", PillowLighting}};
    const AtmosphereSettingsAsset& own = *this;
    // A factor scales all four components by its x: the colour (1, 0.5, 0, 1) with an intensity of
    // 2 arrives as (2, 1, 0, 2).
    for (const Row& row : kRows)
        globals.Set(row.global, row.factor == kCount ? own[row.value] : own[row.value] * own[row.factor].x);
    // Four single numbers share one global: bias, start, end and radius in x, y, z and w.
    globals.Set("_Map_UXCA_Data", glm::vec4(own[Map_UXCA_PlacementBias].x, own[Map_UXCA_StartDist].x,
                                            own[Map_UXCA_EndDist].x, own[Map_UXCA_Radius].x));
    // Whoever wants a real position there has to set it after this call, as AtmosphereSystem does.
    if (SetWorldPositionToZero) globals.Set("_AvatarWorldSpacePos", glm::vec4(0));
}

void DimmingSettingsAsset::ApplyTo(Properties& globals) const {
    globals.Set("_GlobalDimDesaturation", GlobalDimDesaturation);
    globals.Set("_GlobalDimColor", GlobalDimColor);
    globals.Set("_GlobalDimFade", GlobalDimFade);
}

// --- From the file

// A colour, a number or several.
static glm::vec4 ReadValue(const nlohmann::json& value) {
    // Text that is no colour becomes clear. The number 0.4 becomes (0.4, 0, 0, 0), which is why
    // numbers are read from x elsewhere. The list [1, 2] becomes (1, 2, 0, 0), and entries after
    // the fourth are left out.
    if (value.is_string()) return ParseColor(value.get<std::string>()).value_or(kClear);
    if (value.is_number()) return {value.get<float>(), 0, 0, 0};
    glm::vec4 all(0);
    for (int i = 0; i < std::min(int(value.size()), 4); ++i) all[i] = value[size_t(i)].get<float>();
    return all;
}

static TimeOfDaySettings ReadTimeOfDay(const nlohmann::json& row) {
    TimeOfDaySettings look;
    // at() throws if a key is missing, so these keys have to be in the first row of the file;
    // later rows can inherit them.
    look.TimeOfDay = row.at("TimeOfDay");
    // A name that isn't known falls back to the sun instead of stopping the load.
    look.celestialBodyFollowTarget =
        ParseEnum<PlanetName>(row.at("CelestialBodyFollowTarget").get<std::string>())
            .value_or(PlanetName::SUN);
    // The order is that of the sky's layers: sun, glow, moon and stars, clouds.
    look.opacities = {row.at("DayOpacity"), row.at("DuskDawnOpacity"), row.at("NightOpacity"),
                      row.at("CloudOpacity")};
    // Names that aren't known are passed over and values that aren't mentioned stay zero. The end
    // marker kCount has a name as well but no place in the array, so it is kept out here.
    for (const auto& [name, value] : row.at("AtmosphereSettings").items())
        if (const auto known = ParseEnum<AtmosphereValue>(name); known && *known < kCount)
            look.AtmosphereSettings[*known] = ReadValue(value);
    return look;
}

void Atmospheres::OnCreate() {
    const nlohmann::json file = LoadJson(Scope().Get<Files>().Shipped() / "atmosphere.json");
    nlohmann::json row;  // each has what the one before has, but for what it says itself
    for (const auto& changes : file.at("timesOfDay")) {
        // A merge patch goes into nested objects: a row with a new TimeOfDay and one changed fog
        // value keeps all other settings of the row before. Lists are replaced as a whole, and
        // null removes a key.
        row.merge_patch(changes);
        timesOfDay.push_back(ReadTimeOfDay(row));
    }
    // The fade isn't taken from the file and starts at 0.
    for (const auto& [uid, look] : file.at("dimmings").items())
        dimmings[uid] = {ReadValue(look.at("GlobalDimColor")), look.at("GlobalDimDesaturation"), 0};
}

size_t Atmospheres::IndexAt(float timeOfDay) const {
    // The last row that begins before the given time wins, so the rows have to be in rising order.
    // With starts at 0, 0.45 and 0.6, a time of 0.5 gives 1, while exactly 0.45 still gives 0. An
    // empty list gives 0 too, so the index is of use only if there are looks.
    size_t index = 0;
    for (size_t i = 1; i < timesOfDay.size(); ++i)
        if (timesOfDay[i].TimeOfDay < timeOfDay) index = i;
    return index;
}

}  // namespace Orvex
