#include "runtime/data/Mappings.h"

#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/device/Files.h"
#include "engine/render/Sprite.h"
#include "protocol/gamemaster/HexFaction.pb.h"

using namespace Orvex;

TEST(MappingsTest, EveryPictureExists) {
    FrameLoop loop;
    Container scope{loop};
    scope.Single<Files>("build", "content");
    InstallMappings(scope);
    const auto& buildings = scope.Get<BuildingMappings>();
    EXPECT_TRUE(buildings.contains("house")) << "stands in for the others";
    for (const auto& [id, building] : buildings) EXPECT_TRUE(FindSprite(building.RenderedSprite)) << id;

    const auto& monuments = scope.Get<MonumentMappings>("MonumentIcons");
    for (auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
        EXPECT_TRUE(FindSprite(monuments.at(faction))) << faction;
    EXPECT_FALSE(scope.Find<MonumentMappings>());
}
