/*
 * Checks how collected rewards turn into counters on the screen and when their display counts as
 * complete. Rewards go in as signals on the device's bus, game time is run in measured steps, and
 * the counter labels and the number of completion signals are read in between. The delays matter:
 * shortening a run can move a check to the other side of the moment it tests.
 */
#include <gmock/gmock.h>

#include "economy/rewards/RewardsSpawner.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

struct RewardsTest : testing::Test {
    RewardsTest() {
        game.LogIn();
        bus.SignalsFor<RewardsScreenComplete>().Handlers<RewardsScreenComplete>().Add(
            [this](const auto&) { ++completed; });
    }
    // Builds the rewards from the two amounts and takes only the mode, callback and visuals from
    // the given signal; the rewards inside that signal are ignored.
    void Collect(int grain, int gold = 0, RewardsCollectedSignal signal = {None()}) {
        Inventory::RewardsProto rewards;
        rewards.mutable_currencies()->set_grain(grain);
        rewards.mutable_currencies()->set_gold(gold);
        RewardsCollectedSignal full{rewards, signal.Mode, signal.OnVisualsComplete, signal.TokenVisuals,
                                    signal.CardVisuals};
        bus.SignalsFor<RewardsCollectedSignal>().Fire(full);
    }
    static const Inventory::RewardsProto& None() { return Inventory::RewardsProto::default_instance(); }
    // From top to bottom.
    std::string Shown() {
        // Sorted by height with the greatest first, as y grows upwards. Two counters at exactly
        // the same height would share one entry, and only the later one would be read.
        std::map<float, std::string, std::greater<>> counts;
        for (auto* label : game.game.loop.FindAll<Label>())
            if (label->Host().Name() == "count" && label->IsLive() && label->Text().starts_with("+"))
                counts[label->Transform().WorldArea().y] = label->Text();
        std::string shown;
        for (const auto& [height, count] : counts) shown += count;
        return shown;
    }

    StandIns::PlayedGame game;
    // Must stay below game, since members are initialised in the order of declaration and this
    // refers into it.
    Container& bus = game.game.device;
    RewardsSpawner& Spawner() { return game.game.Scene().Get<RewardsSpawner>(); }
    int completed = 0;
};

TEST_F(RewardsTest, CountersAddUpAndTheLastOneEndsTheDisplay) {
    Collect(50);
    game.Run(1.4);
    EXPECT_EQ(Shown(), "");
    game.Run(0.6);
    EXPECT_EQ(Shown(), "+0.5");
    Collect(300, -2);  // what was lost is no reward
    game.Run(0.1);
    EXPECT_NE(Shown(), "+0.5");  // on its way already
    game.Run(0.5);
    // Grain is counted in hundredths: 50 and 300 make 350, shown as 3.5.
    EXPECT_EQ(Shown(), "+3.5");
    // This brings the time since the second rewards to 4.4 seconds, and completion falls within
    // the next 0.2. Both lots share one display and so one completion.
    game.Run(3.8);
    EXPECT_EQ(completed, 0);
    game.Run(0.2);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(Shown(), "");

    // It begins anew; gold stands above grain.
    Collect(100, 1200);
    game.Run(2);
    EXPECT_EQ(Shown(), "+1,200+1");
    game.Run(3);
    EXPECT_EQ(completed, 2);
}

TEST_F(RewardsTest, WhoeverWaitsGoesOnAlsoWithoutRewards) {
    Collect(0);
    EXPECT_EQ(completed, 0);
    // Completion comes with the next step and not within the call, so whoever fires the signal can
    // still begin to wait for it.
    game.Step();
    EXPECT_EQ(completed, 1);
    Task<> seen = Spawner().Show(None());
    EXPECT_TRUE(seen.Running());
    game.Run(0.1);
    EXPECT_TRUE(seen.Done());
}

struct Flock : Component, RewardVisuals {
    Task<> Fly(const RewardsCollectedSignal&) override { co_await Seconds(2); }
};

TEST_F(RewardsTest, RewardsCountWhenTheyHaveArrived) {
    Own<Node> place = Node::MakeRoot(bus, "place");
    Flock& tokens = place->Add<Flock>();
    int arrived = 0;
    const RewardsCollectedSignal flying{None(), RewardsCollectedSignal::WorldSpace, [&] { ++arrived; },
                                        &tokens};
    Collect(700, 0, flying);
    game.Run(1);
    Collect(100, 0, flying);
    EXPECT_TRUE(Spawner().IsShowingRewards());
    // The first flight started at 0 and lands at 2 seconds, the second started at 1 and would land
    // at 3. It is now 2.2, so just one has arrived.
    game.Run(1.2);
    EXPECT_EQ(arrived, 1);
    EXPECT_TRUE(Spawner().IsShowingRewards());
    // The place goes while something still comes from there.
    place.reset();
    game.Run(0.1);
    // Losing the place ends the second flight early, yet its callback still runs and its 100 grain
    // still count: 700 and 100 show as 8.
    EXPECT_EQ(arrived, 2);
    EXPECT_FALSE(Spawner().IsShowingRewards());
    game.Run(2);
    EXPECT_EQ(Shown(), "+8");
}

}  // namespace
}  // namespace Orvex
