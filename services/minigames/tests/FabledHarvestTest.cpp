/*
 * Checks the rules of a shared harvest game: when a room or an event begins and ends, whether
 * totem places are left, what was earned and whether it wins a reward. The messages are built from
 * protobuf text and the clock is passed in as plain seconds, so no test waits for real time. An
 * empty Settings stands for the defaults where a test needs them.
 */
#include "services/minigames/FabledHarvest.h"

#include <gtest/gtest.h>

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "services/tests/TextMessage.h"

namespace Orvex::FabledHarvest {

namespace {

const Settings& TestSettings() {
    static const auto kSettings = TextMessage<Settings>(R"(
        difficulty_rewards { key: 2 value { game_time_seconds: 100 } }
        spawn_properties { harvest_duration_s: 600 }
        game_end_grace_timer_seconds: 30
        max_totems_per_room: 2
        dice_batch_cooldown_seconds_map { key: 0 value: 9 }
        dice_batch_cooldown_seconds_map { key: 2 value: 2.5 }
        dice_batch_cooldown_seconds_map { key: 4 value: 4 })");
    return kSettings;
}

TEST(FabledHarvest, ARoomEndsAndThenPays) {
    auto reply = TextMessage<Rpc::FabledHarvestResponseProto>("difficulty: 2 room { start_time_s: 1000 }");
    struct Case {
        int64_t now;
        bool isOver, isReady;
    };
    // Both limits are exclusive. Play runs from 1000 to 1100, so the room is over at 1101; the 30
    // seconds of grace end at 1130, so rewards are ready at 1131.
    for (const Case& c :
         {Case{1100, false, false}, {1101, true, false}, {1130, true, false}, {1131, true, true}}) {
        EXPECT_EQ(IsGameOver(reply, TestSettings(), c.now), c.isOver) << c.now;
        EXPECT_EQ(ReadyToRedeemRewards(reply, TestSettings(), c.now), c.isReady) << c.now;
    }
    reply.set_difficulty(7);
    EXPECT_FALSE(IsGameOver(reply, TestSettings(), 9999)) << "no such difficulty";
    // The flag outranks the clock: even at time 0 and with an unknown difficulty the room is over,
    // and no grace period is waited for.
    reply.mutable_room()->set_game_complete(true);
    EXPECT_TRUE(IsGameOver(reply, TestSettings(), 0));
    EXPECT_TRUE(ReadyToRedeemRewards(reply, TestSettings(), 0));
    reply.clear_room();
    EXPECT_FALSE(ReadyToRedeemRewards(reply, TestSettings(), 9999)) << "a failed call has no room";
}

TEST(FabledHarvest, AnEventRunsFromItsFirstSecondToItsEnd) {
    const auto event = TextMessage<FabledHarvestEventProto>("start_time_s: 1000");
    EXPECT_FALSE(HasEventStarted(event, 999));
    EXPECT_TRUE(HasEventStarted(event, 1000));
    // Unlike a room's, this end is inclusive: 1000 + 600 = 1600 already counts as finished.
    EXPECT_FALSE(HasEventFinished(event, TestSettings(), 1599));
    EXPECT_TRUE(HasEventFinished(event, TestSettings(), 1600));
}

TEST(FabledHarvest, TotemsTakeLimitedPlaces) {
    auto room = TextMessage<FabledHarvestRoomProto>("players { is_totem: true } players {}");
    EXPECT_FALSE(IsTotemNumberFull(room, TestSettings()));
    EXPECT_TRUE(IsTotemNumberFull(room, Settings()));
    room.add_players()->set_is_totem(true);
    EXPECT_TRUE(IsTotemNumberFull(room, TestSettings()));
    // Zero totems against a limit of zero would pass a bare >= test, yet an empty room is not
    // full.
    EXPECT_FALSE(IsTotemNumberFull({}, Settings())) << "nobody there";
}

TEST(FabledHarvest, TicketsAreNotEarned) {
    const auto state = TextMessage<FabledHarvestStateProto>(R"(
        player_states { key: "a" value { resources_collected { key: 1 value: 5 }
                                         resources_collected { key: 7 value: 2 }
                                         resources_collected { key: 9 value: 1 }
                                         resources_collected { key: 12 value: 1 } } }
        player_states { key: "b" value { resources_collected { key: 1 value: 10 } } })");
    // Keys 1 and 7 are summed as grain (5 + 10) and gold (2); keys 9 and 12 are left out.
    EXPECT_EQ(TotalEarnedResources(state).ShortDebugString(), "grain: 15 gold: 2");
    EXPECT_EQ(GetEarnedResourcesForPlayer(state, "a").ShortDebugString(), "grain: 5 gold: 2");
    EXPECT_EQ(GetEarnedResourcesForPlayer(state, "c").ShortDebugString(), "");
}

TEST(FabledHarvest, CompletionIsTheShareOfAllResources) {
    const auto goal = TextMessage<Resource::CurrencyProto>("grain: 10 brick: 10 ore: 10 lumber: 10 wool: 10");
    auto completion = [&](const char* earned) {
        return PercentCompletion(TextMessage<Resource::CurrencyProto>(earned), goal);
    };
    EXPECT_EQ(completion("grain: 5 brick: 5 ore: 5 lumber: 5 wool: 5 gold: 99"), 0.5f);
    // Amounts are summed before dividing, so surplus grain makes up for the missing brick: 60 of
    // 50, cut to 1. A cap per resource would give 0.8.
    EXPECT_EQ(completion("grain: 30 ore: 10 lumber: 10 wool: 10"), 1.f);
    EXPECT_EQ(completion("grain: 10 brick: 10 ore: 10 lumber: 10 wool: 10"), 1.f);
    EXPECT_EQ(PercentCompletion({}, {}), 1.f);
}

TEST(FabledHarvest, ARewardIsWonFromTheFirstShareOn) {
    const auto settings = TextMessage<Settings>(R"(
        difficulty_rewards { key: 2 value { target_amount_per_resource { grain: 10 }
                                            rewards { min_percentage: 50 } rewards { min_percentage: -10000 } } })");
    auto room = TextMessage<FabledHarvestRoomProto>(
        R"(state { player_states { key: "a" value { resources_collected { key: 1 value: 4 } } } })");
    // 4 of 10 grain is 40%, short of the 50 that the first reward asks. Any amount would meet the
    // row with -10000, so that row must not count as a win.
    EXPECT_FALSE(HasWonRewards(room, settings, 2));
    (*(*room.mutable_state()->mutable_player_states())["b"].mutable_resources_collected())[1] = 1;
    // The sum of the room decides: 4 + 1 is exactly 50%, and that is enough.
    EXPECT_TRUE(HasWonRewards(room, settings, 2));
}

TEST(FabledHarvest, DiceAreSentMoreOftenTheFewerPlay) {
    // The row with the highest key not above the number of players applies: 1 uses key 0, 3 uses
    // key 2, 8 uses key 4.
    for (auto [players, seconds] : {std::pair{1, 9.f}, {2, 2.5f}, {3, 2.5f}, {4, 4.f}, {8, 4.f}})
        EXPECT_EQ(DiceBatchSeconds(TestSettings(), players), seconds) << players;
    EXPECT_EQ(DiceBatchSeconds(Settings(), 3), 5.f);
}

TEST(FabledHarvest, AFinishedGameStillHasItsRewards) {
    Inventory::JoinedFabledHarvestGameProto game;
    game.set_state(game.FINISHED);
    EXPECT_FALSE(HasRedeemed(game));
    game.set_state(game.REDEEMED);
    // REDEEMED is not yet the last state; FULLY_COMPLETE counts as both.
    EXPECT_TRUE(HasRedeemed(game) && !FullyCompleted(game));
    game.set_state(game.FULLY_COMPLETE);
    EXPECT_TRUE(HasRedeemed(game) && FullyCompleted(game));
}

}  // namespace

}  // namespace Orvex::FabledHarvest
