/*
 * Tests how TelemetryUtility turns the state of the player into events. The test plays the rest of
 * the game: it answers the question Asked with the state in player, reports updates through the
 * On… methods, and steps the loop to let time pass. The player's attributes are recorded at
 * intervals, and along with them an event for each thing that has just become full.
 */
#include "telemetry/game/TelemetryUtility.h"

#include "telemetry/tests/RecordedEvents.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

struct TelemetryUtilityTest : RecordingTest {
    TelemetryUtilityTest() {
        _scope.Single<TelemetryUtility>();
        Utility().Asked.Add([this](PlayerState& asked) {
            // The level and the friends are known to the utility and come in with the question.
            // They are copied first, because the assignment below replaces the whole state and
            // would wipe them out.
            player.Level = asked.Level;
            player.KnownFriends = asked.KnownFriends;
            asked = player;
        });
    }
    TelemetryUtility& Utility() { return _scope.Get<TelemetryUtility>(); }
    PlayerState player;
};

TEST_F(TelemetryUtilityTest, ValuesNeverLookLikeNothing) {
    const auto poor = AttributesOf({});
    // A known zero is told as -1, and a false as -1 against 1 for true, so that neither looks like
    // a field left unset.
    EXPECT_EQ(poor.coins_count(), -1);
    EXPECT_EQ(poor.percent_next_level(), -1);
    EXPECT_EQ(poor.has_sent_gift(), -1);
    EXPECT_EQ(poor.buildable_building(), "null");
    EXPECT_EQ(poor.current_friend_count(), 0);  // not known at all
    const auto rich =
        AttributesOf({.NextLevelProgress = 0.999f, .Gold = 7, .KnownFriends = PlayerState::Friends{0, true}});
    // Rounded down: 0.999 is 99.9 percent and becomes 99, so a level not yet finished does not
    // show 100.
    EXPECT_EQ(rich.percent_next_level(), 99);
    EXPECT_EQ(rich.coins_count(), 7);
    EXPECT_EQ(rich.current_friend_count(), -1);
    EXPECT_EQ(rich.has_unopened_gift(), 1);
}

TEST_F(TelemetryUtilityTest, RecordsOnceAllIsKnownAndThenEverySevenSeconds) {
    _loop.Step(1);
    Utility().OnInventoryUpdated();
    Utility().OnCurrencyUpdated();
    Utility().OnPlayerStatsUpdated(3);
    Utility().OnFriendListUpdated({});
    EXPECT_THAT(Recorded(), IsEmpty());
    // All four updates have come by now, but the friend list, which was the last, did not record
    // anything itself.
    Utility().OnCurrencyUpdated();
    EXPECT_THAT(Recorded(), ElementsAre(StartsWith("UserAttributesProto player_level: 3")));
    // The first record was made at second 1. The one at 2 goes through, the one at 3 is held back,
    // and the one at 9 is seven seconds after the last and goes through again.
    for (const size_t records : {1, 0}) {  // the second is never held back
        _loop.Step(1);
        Utility().OnInventoryUpdated();
        EXPECT_EQ(Recorded().size(), records);
    }
    _loop.Step(6);
    Utility().OnCurrencyUpdated();
    EXPECT_EQ(Recorded().size(), 1u);
}

TEST_F(TelemetryUtilityTest, TellsWhenSomethingBecomesFull) {
    player.DevCardsFull = true;  // from the beginning
    Utility().OnFriendListUpdated({});
    Utility().OnPlayerStatsUpdated(1);
    Utility().OnInventoryUpdated();
    Utility().OnCurrencyUpdated();
    Recorded();
    const auto next = [&] {
        // Seven seconds, so that the attributes are recorded for sure; the erase below needs at
        // least one event.
        _loop.Step(7);
        Utility().OnInventoryUpdated();
        auto events = Recorded();
        events.erase(events.begin());  // the attributes
        return events;
    };
    player.ResourceCardsFull = player.HasExceededDailyGoldEarning = player.HasCompletedQuests = true;
    EXPECT_THAT(next(), ElementsAre("CompletedFirstQuestTelemetryProto current_level: 1",
                                    "ReachedResourceCardCapTelemetryProto current_level: 1",
                                    "ReachedGoldCapTelemetryProto current_level: 1"));
    // Still full is no news. An event needs a change from not full to full, which is why the
    // development cards, full from the beginning, are told only after they have been false once.
    EXPECT_THAT(next(), IsEmpty());
    player.DevCardsFull = false;
    EXPECT_THAT(next(), IsEmpty());
    player.DevCardsFull = true;
    EXPECT_THAT(next(), ElementsAre("ReachedDevCardCapTelemetryProto current_level: 1"));
}

}  // namespace
}  // namespace Orvex
