/*
 * Reads the colours of people from JSON: three gradients and a cloth colour for each faction
 * listed.
 */
#include "avatar/UniversalAvatarSettings.h"

#include <nlohmann/json.hpp>

#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

static Color ReadColor(const nlohmann::json& code) {
    return Rgb(uint32_t(std::stoul(code.get<std::string>(), nullptr, 16)));
}

static Gradient ReadGradient(const nlohmann::json& codes) {
    std::vector<Gradient::ColorKey> keys;
    // Spreads the codes evenly: three of them sit at 0, 0.5 and 1. size() is read before the key
    // is added.
    for (const auto& code : codes)
        keys.push_back({glm::vec3(ReadColor(code)), float(keys.size()) / float(codes.size() - 1)});
    return Gradient(keys);
}

UniversalAvatarSettings::UniversalAvatarSettings(const nlohmann::json& colors)
    : SkinColors(ReadGradient(colors.at("skin"))),
      HairColors(ReadGradient(colors.at("hair"))),
      EyeColors(ReadGradient(colors.at("eyes"))) {
    // value() throws for a name that is no faction.
    for (const auto& [faction, code] : colors.at("factions").items())
        _factionColors[ParseEnum<Faction::FactionColor>(faction).value()] = ReadColor(code);
}

Color UniversalAvatarSettings::FindFactionColor(Faction::FactionColor faction) const {
    const auto found = _factionColors.find(faction);
    // at() throws if the colours lack UNSET_FACTION, so the JSON has to name it.
    return found != _factionColors.end() ? found->second : _factionColors.at(Faction::UNSET_FACTION);
}

}  // namespace Orvex
