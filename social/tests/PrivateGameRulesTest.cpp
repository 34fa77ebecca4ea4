/*
 * Checks the rules of private games as plain functions, without a running game: the phase at a
 * given time, who leads, who has which place, and the days on which a game may start and end.
 * GameOf makes the small games that the first two tests ask about.
 */
#include <gmock/gmock.h>

#include "protocol/quests/Event.pb.h"
#include "social/games/PrivateGameRules.h"

namespace Orvex {
namespace {

using std::chrono::days;

// Runs from 100 to 200. The records stay in the order given, which is the order of the places.
Event::PrivateGameClientProto GameOf(std::vector<std::pair<const char*, int>> roads) {
    Event::PrivateGameClientProto game;
    game.set_start_time(100);
    game.set_end_time(200);
    for (const auto& [id, built] : roads) {
        game.add_sorted_player_records()->set_player_id(id);
        game.mutable_sorted_player_records()->rbegin()->set_roads_built(built);
    }
    return game;
}

TEST(PrivateGameRulesTest, AGameGoesThroughItsPhases) {
    using enum GamePhase;
    const auto game = GameOf({});
    // The start belongs to the game and the end doesn't: 100 runs, 200 has ended. An invitation
    // goes before pending and running, but not before ended.
    for (const auto& [now, isInvited, phase] : {std::tuple{99, false, Pending},
                                                {100, false, Running},
                                                {199, false, Running},
                                                {200, false, Ended},
                                                {99, true, Invited},
                                                {150, true, Invited},
                                                {200, true, Ended}})
        EXPECT_EQ(PhaseOf(game, isInvited, now), phase) << now;
}

TEST(PrivateGameRulesTest, TheBetterPlacedLeadsAmongEquals) {
    const auto leads = [](const auto& game) { return LeaderIn(game, kMilestones[0])->player_id(); };
    // Bob and cleo have 5 roads each, and bob comes first in the records.
    EXPECT_EQ(leads(GameOf({{"ada", 2}, {"bob", 5}, {"cleo", 5}})), "bob");
    EXPECT_EQ(leads(GameOf({{"ada", 0}, {"bob", 0}})), "ada");
    EXPECT_EQ(LeaderIn(GameOf({}), kMilestones[0]), nullptr);
    // Places count from 0 and follow the records, even with equal roads; -1 is for somebody who
    // isn't in the game.
    EXPECT_EQ(PlaceOf(GameOf({{"ada", 0}, {"bob", 0}}), "bob"), 1);
    EXPECT_EQ(PlaceOf(GameOf({{"ada", 0}}), "bob"), -1);
}

TEST(PrivateGameRulesTest, GamesEndBeforeTheSeason) {
    const auto day = [](int number) { return DateTime::FromDate(2027, 3, number); };
    // Two days before the season's end is the 28th at 8:00, so the 27th is the last whole day.
    // Less the 3 days a game takes at least, the 24th is the last start.
    const GameCalendar calendar{
        .minDays = 3, .maxDays = 7, .daysBeforeSeasonEnd = 2, .seasonEnd = day(30) + std::chrono::hours(8)};
    const DateRange starts = calendar.Starts(day(10) + std::chrono::hours(15));
    EXPECT_EQ(starts.first, day(10));
    EXPECT_EQ(starts.last, day(24));
    EXPECT_TRUE(calendar.Starts(day(25)).IsEmpty());
    EXPECT_EQ(calendar.Ends(day(10)).first, day(13));
    EXPECT_EQ(calendar.Ends(day(10)).last, day(17));
    // Seven days would reach the 31st, so the end is cut to the 27th.
    EXPECT_EQ(calendar.Ends(day(24)).last, day(27));
}

}  // namespace
}  // namespace Orvex
