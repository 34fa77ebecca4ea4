/*
 * Checks how a player's dice are counted locally while the server's count lags behind. Dice go
 * through Add and Send, and then one of Answered, Lost or Refused settles what becomes of that
 * batch. Throughout, Total must neither drop dice nor count them twice. Each test gets a fresh
 * tally for the player "me", with a die worth 100.
 */
#include "services/minigames/HarvestTally.h"

#include <gtest/gtest.h>

#include "protocol/inventory/Resource.pb.h"

namespace Orvex::FabledHarvest {
namespace {

class HarvestTallyTest : public testing::Test {
protected:
    using Roll = HarvestTally::Roll;

    static Roll Of(std::initializer_list<Resource::ResourceType> types, bool isDouble = false) {
        Roll roll;
        for (const auto type : types) roll.add_resource_type(type);
        roll.set_dice_value(isDouble ? Roll::DOUBLE : Roll::SINGLE);
        return roll;
    }
    // What the server has counted of each.
    FabledHarvestStateProto State(int mine, int others = 0) {
        FabledHarvestStateProto state;
        (*(*state.mutable_player_states())["me"].mutable_resources_collected())[Resource::WOOL] = mine;
        (*(*state.mutable_player_states())["ben"].mutable_resources_collected())[Resource::ORE] = others;
        return state;
    }
    HarvestTally tally{"me", 100};
};

TEST_F(HarvestTallyTest, DiceCountAtOnceAndStayWhatTheyWereWorth) {
    tally.Add(Of({Resource::WOOL, Resource::GOLD}, true));
    // A double is worth twice the 100 of a single.
    EXPECT_EQ(tally.Total().wool(), 200);
    ASSERT_EQ(tally.Send()->size(), 1u);
    EXPECT_FALSE(tally.Send()) << "one batch at a time";
    tally.Add(Of({Resource::WOOL}));
    EXPECT_EQ(tally.Total().wool(), 300);
    tally.Answered(State(200));
    // The 200 now come from the server and the 100 added after sending are still local, so the
    // total stays 300.
    EXPECT_EQ(tally.Total().wool(), 300);
    EXPECT_EQ(tally.Send()->size(), 1u);
    tally.Answered(State(300));
    EXPECT_TRUE(tally.IsSettled());
    EXPECT_EQ(tally.Total().wool(), 300);
}

TEST_F(HarvestTallyTest, AfterALostAnswerTheServerIsAskedBeforeAnythingIsSentAgain) {
    for (const bool hadArrived : {true, false}) {
        HarvestTally room("me", 100);
        room.Answered(State(0));
        room.Add(Of({Resource::WOOL}));
        room.Send();
        room.Lost();
        room.Add(Of({Resource::WOOL}));
        EXPECT_EQ(room.Total().wool(), 200);
        // An empty batch, unlike no batch, is still sent: its answer shows whether the lost one
        // had arrived.
        EXPECT_TRUE(room.Send()->empty());
        room.Answered(State(hadArrived ? 100 : 0));
        EXPECT_EQ(room.Total().wool(), 200) << hadArrived;
        // A server count of 100 proves that the first die arrived, so just the second is left to
        // send. With 0, both go out.
        EXPECT_EQ(room.Send()->size(), hadArrived ? 1u : 2u);
    }
}

TEST_F(HarvestTallyTest, RefusedDiceAreKeptForTheNextBatch) {
    tally.Add(Of({Resource::WOOL}));
    tally.Send();
    tally.Refused();
    EXPECT_FALSE(tally.IsSettled());
    tally.Add(Of({Resource::ORE}));
    EXPECT_EQ(tally.Send()->size(), 2u);
}

TEST_F(HarvestTallyTest, GhostsAreWhatOthersHaveBroughtSinceTheLastTime) {
    tally.Answered(State(500, 250));
    // Ben's 250 make two whole dice of 100. The 500 of "me" make none, and reading the list
    // empties it.
    EXPECT_EQ(tally.Ghosts().size(), 2u);
    EXPECT_TRUE(tally.Ghosts().empty());
    tally.Answered(State(900, 400));
    const auto ghosts = tally.Ghosts();
    // The rise counts, not the new sum: 400 - 250 = 150 gives one die.
    ASSERT_EQ(ghosts.size(), 1u);
    EXPECT_EQ(ghosts[0].player, "ben");
    EXPECT_EQ(ghosts[0].resource, Resource::ORE);
}

}  // namespace
}  // namespace Orvex::FabledHarvest
