/*
 * Loads one JSON file and binds each of its tables in the container, from where the rest of the
 * program looks them up by type, or by type and id. The macros below supply the conversions that
 * the get calls in InstallMappings rely on. Files must be bound before InstallMappings runs.
 */
#include "runtime/data/Mappings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/progression/Leaderboard.pb.h"

namespace Orvex {

// With WITH_DEFAULT, a member that the JSON lacks keeps its initial value; the banner sprites go
// without it, so a pattern that lacks one of its three colours throws.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(BuildingMappingsEntry, SettlementTemplate, PreviewTemplate,
                                                RenderedSprite, AudioKey)

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(BadgeMappingsEntry, HintName, UISprite)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(BuildingEffectDescriptor, EffectIcon, Title, Description,
                                                ShortDesc, ShortDescWithTitle, IsResearchedCard)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(ScoreTypeMappingDescriptor, Enabled, Title, TitleLocKey,
                                                Measure, MeasureLocKey, Icon, MedalPts, PerActions)

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(BannerCustomizationSprite, blue, red, yellow)

// Effects go by the names of their fields.
static BuildingEffectMappings ReadEffects(const nlohmann::json& table) {
    BuildingEffectMappings effects;
    // A name that the message does not know is skipped without an error. The field's number serves
    // as key because a oneof's case has the same value as the number of the field that is set.
    for (const auto& [name, effect] : table.items())
        if (const auto* field = Building::BuildingEffect::descriptor()->FindFieldByName(name))
            effects[field->number()] = effect.get<BuildingEffectDescriptor>();
    return effects;
}

void InstallMappings(Container& scope) {
    auto tables = LoadJson(scope.Get<Files>().Shipped() / "mappings.json");
    scope.Single<BuildingMappings>(tables["buildings"].get<BuildingMappings>());
    // This type is a mere alias of a map, so the id is what tells the table from another map of
    // the same kind. The tables bound without an id below have structs of their own, built around
    // the map that was read.
    scope.SingleWithId<MonumentMappings>("MonumentIcons", tables["monuments"].get<MonumentMappings>());
    scope.Single<BadgeSpriteMappings>(
        BadgeSpriteMappings{tables["badges"].get<InsertionMap<std::string, BadgeMappingsEntry>>()});
    scope.Single<BannerCustomizationMappings>(BannerCustomizationMappings{
        tables["banners"].get<InsertionMap<std::string, BannerCustomizationSprite>>()});
    scope.Single<BuildingEffectMappings>(ReadEffects(tables["effects"]));
    scope.SingleWithId<InsertionMap<std::string, std::string>>(
        "EffectIcons", tables["effectIcons"].get<InsertionMap<std::string, std::string>>());
    scope.Single<ScoreTypeMappings>(ScoreTypeMappings{
        tables["scores"].get<InsertionMap<Leaderboard::ScoreType, ScoreTypeMappingDescriptor>>()});
}

}  // namespace Orvex
