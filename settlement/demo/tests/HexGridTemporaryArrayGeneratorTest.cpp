/*
 * Checks the demo board generators. The first test builds boards from twenty fixed seeds and
 * compares how the resource land is spread over three factions. The second loads the one stored
 * board and checks its size, its centre and that a second load hands out the same object.
 */
#include "settlement/demo/HexGridTemporaryArrayGenerator.h"

#include <gtest/gtest.h>

#include "engine/device/Files.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"

namespace Orvex {
namespace {

TEST(HexGridTemporaryArrayGenerator, BoardsAreFair) {
    for (uint32_t seed = 0; seed < 20; ++seed) {
        std::mt19937 random(seed);
        const HexTileTable tiles = HexGridTemporaryArrayGenerator::GenerateHexData(random);
        ASSERT_EQ(tiles.size(), 169u);
        std::map<FactionColor, std::map<int, int>> lands;
        for (const auto& [face, tile] : tiles) {
            EXPECT_NE(tile.ChitValue, 7);
            // A distance below 2 means the centre and its six neighbours, so just that inner ring
            // starts as purchased.
            EXPECT_EQ(tile.Purchased, OrvexMath::CubeDistance(face, {}) < 2);
            if (tile.EarnMethod == Rpc::DICE_ROLL) ++lands[tile.Faction][tile.Resource];
        }
        EXPECT_EQ(tiles.at({}).EarnMethod, Rpc::TOWN_HALL);
        EXPECT_EQ(lands[Faction::RED], lands[Faction::BLUE]);  // nobody has better land
        EXPECT_EQ(lands[Faction::RED], lands[Faction::YELLOW]);
    }
}

TEST(HexGridTemporaryArrayGenerator, OneBoardIsAlwaysTheSame) {
    const auto& tiles = LoadHexTileDataFromJson(Engine::Files());
    EXPECT_EQ(tiles.size(), 37u);
    EXPECT_EQ(tiles.at({}).EarnMethod, Rpc::TOWN_HALL);
    // Compares addresses, not contents: a second call must return the table that already exists.
    EXPECT_EQ(&LoadHexTileDataFromJson(Engine::Files()), &tiles);
}

}  // namespace
}  // namespace Orvex
