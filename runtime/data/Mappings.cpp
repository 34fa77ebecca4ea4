#include "runtime/data/Mappings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "engine/text/EnumNames.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(BuildingMappingsEntry, SettlementTemplate, PreviewTemplate,
                                                RenderedSprite, AudioKey)

void InstallMappings(Container& scope) {
    auto tables = LoadJson(scope.Get<Files>().Shipped() / "mappings.json");
    BuildingMappings buildings;
    for (const auto& [id, entry] : tables["buildings"].items()) buildings[id] = entry;
    scope.Single<BuildingMappings>(std::move(buildings));

    MonumentMappings monuments;
    for (const auto& [name, picture] : tables["monuments"].items())
        if (auto faction = ParseEnum<Faction::FactionColor>(name)) monuments[*faction] = picture;
    scope.SingleWithId<MonumentMappings>("MonumentIcons", std::move(monuments));
}

}  // namespace Orvex
