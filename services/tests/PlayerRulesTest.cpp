/*
 * Checks small rules that work on plain values and messages: daily reset times, quest and
 * achievement progress, season rewards, leading factions and road prices. No server or scope is
 * needed, and most tests walk a table of inputs chosen around the limits where the answer changes.
 * Messages are written as protobuf text and parsed by TextMessage.
 */
#include <gtest/gtest.h>

#include "engine/text/Culture.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/player/DailyReset.h"
#include "services/quests/ObjectiveProgress.h"
#include "services/season/SeasonRewards.h"
#include "services/settlements/SettlementRules.h"
#include "services/tests/TextMessage.h"

namespace Orvex {

namespace {

using namespace std::chrono_literals;

TEST(DailyReset, ComesOncePerLocalDay) {
    auto at = [](int day, std::chrono::minutes time) {
        return DateTime::FromDate(2023, 5, day, time, DateTime::Kind::Local);
    };
    EXPECT_EQ(NextDailyReset(at(3, 8h + 30min), 9), at(3, 9h));
    // At the very hour of the reset the next one is a day away, so a reset never answers with
    // itself.
    EXPECT_EQ(NextDailyReset(at(3, 9h), 9), at(4, 9h));
    EXPECT_EQ(NextDailyReset(at(31, 23h), 0), DateTime::FromDate(2023, 6, 1, 0h, DateTime::Kind::Local));
    // A UTC time is turned to local before the hour is compared, and the answer is local too.
    EXPECT_EQ(NextDailyReset(at(3, 8h).ToUtc(), 9), at(3, 9h));
}

TEST(DailyReset, IsShownAsThePlayerReadsClocks) {
    // The two odd hours of a twelve hour clock are covered: 0 reads as 12am and 12 as 12pm.
    for (auto [hour, text] : {std::pair{0, "12am"}, {5, "5am"}, {12, "12pm"}, {15, "3pm"}})
        EXPECT_EQ(DailyResetText(hour), text);
    Culture::SetCurrent(*Culture::OfLanguage("German"));
    EXPECT_EQ(DailyResetText(15), "15:00");
    // The current culture is shared by the whole process, so English is put back for the tests
    // that run later.
    Culture::SetCurrent(*Culture::OfLanguage("English"));
}

TEST(ObjectiveProgress, ReadsTheCountersOfEveryKind) {
    struct Case {
        const char* objective;
        ObjectiveProgress progress;
    };
    // Progress is written as current, then goal. Repeated guilds count each time, so a, b, a gives
    // 3. Friendship counts the characters, not the level. Fractions are cut off, 3.5 of 12.9
    // becoming 3 of 12. The last two cases have no counter to show and give an empty progress.
    for (const Case& c : std::initializer_list<Case>{
             {"walk_objective { paces_goal: 10 paces_current: 7 }", {7, 10}},
             {"join_guilds_objective { joined_guilds_goal: 5 joined_guilds_current: ['a', 'b', 'a'] }",
              {3, 5}},
             {"reach_friendship_level_with_npcs_objective { friendship_level: 3 npcs_goal: 2"
              " npc_ids_goal: 'x' npc_ids_current: 'x' }",
              {1, 2}},
             {"complete_tutorial_objective { completed_tutorials_goal: ['a', 'b'] }", {0, 2}},
             {"earn_personal_victory_points_objective { earned_personal_victory_points_goal: 12.9"
              " earned_personal_victory_points_current: 3.5 }",
              {3, 12}},
             {"win_season_objective { win_season_goal: 2 goal_min: 8 goal_max: 9 }", {0, 2}},
             {"level_up_objective { level_up_goal: 2 }", {}},
             {"goal_reached: true", {}}})
        EXPECT_EQ(ProgressOf(TextMessage<Quest::QuestObjectiveProto>(c.objective)), c.progress)
            << c.objective;
}

TEST(ObjectiveProgress, AchievementsStayOnTheirLastLevel) {
    auto status = TextMessage<Inventory::AchievementStatusProto>(R"(achievement {
        max_level: 2
        achievement_level { key: 0 value { walk_objective { paces_goal: 100 paces_current: 250 } } }
        achievement_level { key: 1 value { walk_objective { paces_goal: 500 paces_current: 250 } } }
        reward_level { key: 0 value { loot_package_id: "first" } }
        reward_level { key: 1 value { loot_package_id: "second" } } })");
    struct Case {
        uint32_t reached;
        ObjectiveProgress progress;
        float fraction;
        const char* reward;
    };
    // Progress comes from the level being worked on, the reward from the last one reached. With 0
    // reached, 250 of 100 paces is capped to 100 of 100. With 1 reached it is 250 of 500, still
    // with the first reward. With 2, the maximum, there is no entry at key 2, so progress stays on
    // key 1 and the reward becomes the second.
    for (const Case& c :
         {Case{0, {100, 100}, 1, "first"}, {1, {250, 500}, 0.5f, "first"}, {2, {250, 500}, 0.5f, "second"}}) {
        status.set_level_reached(c.reached);
        EXPECT_EQ(ProgressOf(status), c.progress) << c.reached;
        EXPECT_EQ(ProgressOf(status).Fraction(), c.fraction) << c.reached;
        ASSERT_TRUE(ShownReward(status));
        EXPECT_EQ(ShownReward(status)->loot_package_id(), c.reward) << c.reached;
    }
    // A status without levels gives a fraction of 0, although its goal is 0 too, and no reward.
    EXPECT_EQ(ProgressOf(Inventory::AchievementStatusProto()).Fraction(), 0);
    EXPECT_FALSE(ShownReward({}));
}

TEST(SeasonRewards, TheLastHoursPayMore) {
    const auto settings = TextMessage<Gmt::SeasonEndSettings>(R"(
        countdown_minigame_multiplier { key: 72 value: 1.5 }
        countdown_minigame_multiplier { key: 24 value: 2 })");
    // A key applies while fewer hours than it remain, and the smallest such key wins: 10 hours
    // give 2, exactly 24 already give 1.5, and from 72 on the multiplier is 1.
    for (auto [hours, multiplier] : {std::pair{10., 2.f}, {24., 1.5f}, {50., 1.5f}, {72., 1.f}, {100., 1.f}})
        EXPECT_EQ(CountdownMinigameMultiplier(settings, hours), multiplier) << hours;
}

TEST(SeasonRewards, TheNarrowestBandCounts) {
    const auto settings = TextMessage<Gmt::SeasonEndSettings>(R"(
        season_stat_thresholds { min_percentile: 50 loot_id: "c" }
        season_stat_thresholds { min_percentile: 10 loot_id: "a" }
        season_stat_thresholds { min_percentile: 10 loot_id: "b" })");
    // A band of 10 covers percentiles from 100 - 10 = 90 up, one of 50 those from 50 up. So 90
    // gets the narrower band and 89.9 the wider. Of two equal bands the first listed wins, hence
    // "a" and not "b".
    for (auto [percentile, loot] :
         {std::pair{93.9, "a"}, {100., "a"}, {90., "a"}, {89.9, "c"}, {40., ""}, {0., ""}}) {
        const auto* threshold = FindSeasonStatThreshold(settings, percentile);
        EXPECT_EQ(threshold ? threshold->loot_id() : "", loot) << percentile;
    }
}

TEST(SettlementRules, OnlyOneFactionCanLead) {
    auto leader = [](int red, int blue, int yellow) {
        Rpc::SettlementProto settlement;
        auto& vp = *settlement.mutable_faction_vp_amounts();
        // Zero amounts are left out of the map, so a missing faction has to count as having none.
        if (red) vp[Faction::RED] = red;
        if (blue) vp[Faction::BLUE] = blue;
        if (yellow) vp[Faction::YELLOW] = yellow;
        return LeadingFaction(vp);
    };
    EXPECT_EQ(leader(0, 0, 0), Faction::UNSET_FACTION);
    EXPECT_EQ(leader(5, 5, 2), Faction::UNSET_FACTION);
    EXPECT_EQ(leader(2, 5, 5), Faction::UNSET_FACTION);
    EXPECT_EQ(leader(5, 5, 6), Faction::YELLOW);
    EXPECT_EQ(leader(0, 3, 0), Faction::BLUE);
}

TEST(SettlementRules, RoadsCostByLength) {
    // Whole lengths of 100 paces are paid, at least 1 and at most 5: 250 gives 2, 50 gives 1, 2000
    // is cut from 20 to 5. A distance of 0 costs the maximum.
    for (auto [paces, cost] : {std::pair{250, 2u}, {50, 1u}, {2000, 5u}, {0, 5u}})
        EXPECT_EQ(RoadCost(paces, 100, 5), cost) << paces;
    // A length of 0 per step must not be divided by; the cost is then 1.
    EXPECT_EQ(RoadCost(250, 0, 5), 1u);
}

}  // namespace

}  // namespace Orvex
