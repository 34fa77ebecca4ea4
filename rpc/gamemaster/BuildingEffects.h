#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "protocol/Forward.h"

namespace Orvex {

// What descriptions take from the player's language.
struct IEffectTexts {
    virtual ~IEffectTexts() = default;
    // The key itself where there is no text.
    virtual std::string GetTextByKey(std::string_view key, std::string_view alternateKey = "") const = 0;
    virtual std::string GetResourceTypeString(Resource::ResourceType resourceType) const = 0;
    virtual std::string FormatTime(int64_t seconds) const = 0;
};

// The amount of an effect at a building's level. Victory points include what was earned by contributions to
// each level but the first and, if recursive, all levels below.
int32_t EffectAmount(const Building::BuildingEffect& effect, int32_t buildingLevel, bool recursive = false,
                     int32_t contributionVp = 0);

// The same as players read it: resources in cards.
std::string EffectAmountText(const Building::BuildingEffect& effect, int32_t buildingLevel,
                             bool recursive = false);

// The description of an effect with its numbers for a level.
std::string ConvertBuildingEffectText(std::string_view originalText, const Building::BuildingEffect& effect,
                                      int32_t buildingLevel, const IEffectTexts& texts);

}  // namespace Orvex
