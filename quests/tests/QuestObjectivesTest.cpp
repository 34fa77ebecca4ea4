/*
 * Checks which icon IconOf() picks for an objective and how CountText() writes its progress,
 * changing one objective step by step.
 */
#include "quests/QuestObjectives.h"

#include <gtest/gtest.h>

#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/Quest.pb.h"

namespace Orvex {
namespace {

TEST(QuestObjectivesTest, BuildingsHaveIconsByPlaceThenByWhatCounts) {
    Quest::QuestObjectiveProto objective;
    auto& start = *objective.mutable_start_buildings_objective();
    // From the weakest to the strongest: the tier alone gives "hammer", then the building, the
    // kind of place and the override each win over what was set before, which stays set.
    start.set_tier(2);
    EXPECT_EQ(IconOf(objective), "hammer");
    start.set_building_id("library");
    EXPECT_EQ(IconOf(objective), "townHall");
    start.set_poi_type(Quest::SOLO_SETTLEMENT_POI_TYPE);
    EXPECT_EQ(IconOf(objective), "house");
    objective.set_icon_override("scroll");
    EXPECT_EQ(IconOf(objective), "scroll");
}

TEST(QuestObjectivesTest, ResourcesAreCountedInCardsToTheLastPiece) {
    Quest::QuestObjectiveProto objective;
    auto& collect = *objective.mutable_resources_collected_objective();
    // Grain and ore are divided by 100, gold is not. What exceeds the goal is cut to it: 700 of
    // 500 reads "5/5".
    const std::tuple<Resource::ResourceType, int, int, const char*> cases[] = {
        {Resource::GRAIN, 60, 500, "0.6/5"},
        {Resource::GRAIN, 700, 500, "5/5"},
        {Resource::ORE, 0, 50, "0/0.5"},
        {Resource::GOLD, 60, 500, "60/500"}};
    for (const auto& [type, current, goal, text] : cases) {
        collect.set_resource_type(type);
        collect.set_collected_resources_current(current);
        collect.set_collected_resources_goal(goal);
        EXPECT_EQ(CountText(objective), text);
    }
}

}  // namespace
}  // namespace Orvex
