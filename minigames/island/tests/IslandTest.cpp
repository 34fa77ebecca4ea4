/*
 * Draws forty plans on each of two maps and checks what must hold whatever chance brings, since
 * each plan is drawn anew. One map has an even side, the other leaves room for the robber.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "minigames/island/IslandPlan.h"

namespace Orvex {
namespace {

TEST(IslandPlanTest, NeighboursKeepApartAndRoadsBeginAtHouses) {
    // Of an even width, too.
    const HexMap odd = HexMap::Parse(
                     "ZXZXZX"
                     "00001610000"
                     "00031214000"
                     "00115610000"
                     "00021316000"),
                 even = HexMap::Parse(std::string(40, '0') + std::string(144 - 40, '1'));
    // 40 zeros and 104 ones make 144 characters, the square of 12.
    ASSERT_EQ(even.side, 12);
    for (const HexMap* map : {&odd, &even})
        for (int game = 0; game < 40; ++game) {
            const IslandPlan plan = IslandPlan::Draw(*map, 3);
            ASSERT_GE(plan.houses.size(), 3u);
            for (size_t i = 0; i < plan.houses.size(); ++i)
                for (size_t j = 0; j < i; ++j)
                    EXPECT_GT(glm::distance(plan.houses[i].place, plan.houses[j].place), 12);
            for (const auto& road : plan.roads) {
                // More than 1 apart rules out the road itself, which is at distance 0; a team's
                // road must touch a house or another road of that team.
                const auto touches = [&](const IslandPlan::Piece& other) {
                    const float apart = glm::distance(other.place, road.place);
                    return other.team == road.team && apart > 1 && apart < 9;
                };
                EXPECT_TRUE(std::ranges::any_of(plan.houses, touches) ||
                            std::ranges::any_of(plan.roads, touches));
                // The road finds itself once, so a second road on the same spot would make it 2.
                EXPECT_EQ(std::ranges::count(plan.roads, road.place, &IslandPlan::Piece::place), 1);
            }
            EXPECT_EQ(plan.robber.has_value(), map == &odd) << "he sits in a desert";
        }
}

}  // namespace
}  // namespace Orvex
