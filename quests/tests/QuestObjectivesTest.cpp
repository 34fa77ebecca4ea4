#include "quests/QuestObjectives.h"

#include <gtest/gtest.h>

#include "protocol/quests/Quest.pb.h"

namespace Orvex {
namespace {

TEST(QuestObjectivesTest, BuildingsHaveIconsByPlaceThenByWhatCounts) {
    Quest::QuestObjectiveProto objective;
    auto& start = *objective.mutable_start_buildings_objective();
    start.set_tier(2);
    EXPECT_EQ(IconOf(objective), "hammer");
    start.set_building_id("library");
    EXPECT_EQ(IconOf(objective), "townHall");
    start.set_poi_type(Quest::SOLO_SETTLEMENT_POI_TYPE);
    EXPECT_EQ(IconOf(objective), "house");
    objective.set_icon_override("scroll");
    EXPECT_EQ(IconOf(objective), "scroll");
}

}  // namespace
}  // namespace Orvex
