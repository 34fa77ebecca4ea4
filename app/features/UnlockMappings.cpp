/*
 * Reads the two tables of unlocks.json into maps and binds each in the scope under its own type;
 * Files has to be bound before.
 */
#include "app/features/UnlockMappings.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "protocol/player/Feature.pb.h"

namespace Orvex {

// A field left out of the JSON keeps its default, so an entry without InStory gets false.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(UnlockMapping, Icon, Title, InStory)

void InstallUnlockMappings(Container& scope) {
    const auto tables = LoadJson(scope.Get<Files>().Shipped() / "unlocks.json");
    scope.Single<ClientUiUnlockMappings>(ClientUiUnlockMappings{
        tables.at("interface").get<InsertionMap<ClientUiFeatureFlags, UnlockMapping>>()});
    scope.Single<FeatureUnlockMappings>(
        FeatureUnlockMappings{tables.at("features").get<InsertionMap<Feature::Feature, UnlockMapping>>()});
}

}  // namespace Orvex
