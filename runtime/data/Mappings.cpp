#include "runtime/data/Mappings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(BuildingMappingsEntry, SettlementTemplate, PreviewTemplate,
                                                RenderedSprite, AudioKey)

void InstallMappings(Container& scope) {
    auto tables = LoadJson(scope.Get<Files>().Shipped() / "mappings.json");
    scope.Single<BuildingMappings>(tables["buildings"].get<BuildingMappings>());
    scope.SingleWithId<MonumentMappings>("MonumentIcons", tables["monuments"].get<MonumentMappings>());
}

}  // namespace Orvex
