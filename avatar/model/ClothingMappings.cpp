/*
 * Sets up two tailors on one shared copy of the clothing rows, and loads a motion file when its
 * name is first asked for.
 */
#include "avatar/model/ClothingMappings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Json.h"

namespace Orvex {

ClothingMappings::ClothingMappings(const nlohmann::json& rows)
    : ClothingMappings(std::make_shared<const nlohmann::json>(rows)) {}

const Motions& ClothingMappings::MotionsOf(const std::string& clips) {
    auto found = _motions.find(clips);
    if (found == _motions.end()) {
        const auto file = _files->Shipped() / "clips/avatar" / (clips + ".json");
        // A map leaves its elements where they are when it grows, so the pointers that figures
        // keep stay good.
        found = _motions.emplace(clips, Motions(LoadJson(file))).first;
    }
    return found->second;
}

}  // namespace Orvex
