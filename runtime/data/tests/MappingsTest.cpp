#include "runtime/data/Mappings.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Files.h"
#include "engine/paint/Sprite.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"

using namespace Orvex;

TEST(MappingsTest, EveryBuildingHasAPicture) {
    FrameLoop loop;
    Container scope{loop};
    // Must come first, since InstallMappings asks the container for it.
    scope.Single<Files>("build", "content");
    InstallMappings(scope);
    const auto& buildings = scope.Get<BuildingMappings>();
    EXPECT_TRUE(buildings.contains("house")) << "stands in for the others";
    for (const auto& [id, building] : buildings) EXPECT_FALSE(building.RenderedSprite.empty()) << id;

    const auto& monuments = scope.Get<MonumentMappings>("MonumentIcons");
    for (auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
        EXPECT_FALSE(monuments.at(faction).empty()) << faction;
    // Bound under its id only, so a search by type alone must come back empty.
    EXPECT_FALSE(scope.Find<MonumentMappings>());
}

TEST(MappingsTest, EffectsScoresAndBadgesHaveTheirIcons) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Files>("build", "content");
    InstallMappings(scope);
    for (const auto& [id, badge] : scope.Get<BadgeSpriteMappings>())
        EXPECT_TRUE(FindSprite(badge.UISprite)) << id;
    // Goes through the scores that are not enabled as well.
    for (const auto& [kind, score] : scope.Get<ScoreTypeMappings>())
        EXPECT_TRUE(FindSprite(score.Icon)) << kind;
    for (const auto& [id, banner] : scope.Get<BannerCustomizationMappings>())
        EXPECT_TRUE(FindSprite(banner.blue) && FindSprite(banner.red) && FindSprite(banner.yellow)) << id;
    EXPECT_TRUE(scope.Get<BannerCustomizationMappings>().contains("BANNERDEFAULT"));
    const auto& effects = scope.Get<BuildingEffectMappings>();
    for (const auto& [kind, effect] : effects) EXPECT_TRUE(FindSprite(effect.EffectIcon)) << kind;
    // Reading drops unknown effect names silently, so a misspelt one shows up only here, as a
    // count below the number of cases in the message's first oneof.
    EXPECT_EQ(effects.size(), size_t(Building::BuildingEffect::descriptor()->oneof_decl(0)->field_count()));
}
