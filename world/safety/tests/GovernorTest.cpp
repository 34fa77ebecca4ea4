#include <gmock/gmock.h>

#include "rpc/RpcSignals.h"
#include "standins/PlayedGame.h"
#include "world/WorldSignals.h"
#include "world/safety/Governor.h"
#include "world/safety/MovementTester.h"

namespace Orvex {
namespace {

using testing::ElementsAre;

// One metre to the north, as a degree of latitude spans 111194.9 metres on a sphere with a radius
// of 6371 km.
constexpr double kMetre = 1 / 111194.9;  // degrees of latitude

TEST(GovernorBufferTest, TellsTheSpeedOfTheLastSeconds) {
    GovernorBuffer buffer;
    EXPECT_EQ(buffer.CalcSpeed(10, 0), 0);
    const auto go = [&](double secs, double metres) {
        buffer.PushFront({.secs = secs, .location = {metres * kMetre, 0}}, secs);
    };
    go(0, 0);
    go(0.1, 1);
    EXPECT_EQ(buffer.Count(), 2u) << "the second one always counts";
    go(0.3, 2);
    EXPECT_EQ(buffer.Count(), 2u) << "too soon";
    // The 100 metres count over the 10 seconds asked for, not the 5 that have passed, so 10 comes
    // out rather than 20.
    go(5, 100);
    EXPECT_NEAR(buffer.CalcSpeed(10, 5), 10, 0.1) << "spread over the whole time";
    // Standing still adds no record but stretches the newest one, which now lasts from 0.1 to 8.
    go(6, 100), go(8, 100);
    EXPECT_EQ(buffer.Count(), 3u) << "stands still";
    EXPECT_NEAR(buffer[0].delta_time_s, 7.9, 1e-6);
    go(40, 420);
    EXPECT_NEAR(buffer.CalcSpeed(10, 40), 10, 0.1) << "since the one before it";
    // The newest record is 20 seconds old by then, outside the 10 asked for, and a negative number
    // stands in for a speed.
    EXPECT_EQ(buffer.CalcSpeed(10, 60), -3);
    for (int i = 0; i < 60; ++i) go(41 + i, 420 + i);
    EXPECT_EQ(buffer.Count(), GovernorBuffer::kMostRecords);
    go(2000, 0);
    EXPECT_EQ(buffer.Count(), 1u) << "all others are old";
}

struct GovernorTest : testing::Test {
    template <class Signal>
    void Note(const char* name) {
        game.game.device.SignalsFor<Signal>().template Handlers<Signal>().Add(
            [this, name] { heard.push_back(name); });
    }
    GovernorTest() {
        Note<OverSpeedLimitLow>("low"), Note<OverSpeedLimitLowEnd>("low end");
        Note<OverSpeedLimitMed>("middle"), Note<OverSpeedLimitMedEnd>("middle end");
        Note<OverSpeedLimitHi>("high"), Note<OverSpeedLimitHiEnd>("high end");
        Note<AreYouDriving>("driving"), Note<YouAreNotDriving>("not driving");
        Note<ServerOverspeedBegin>("server"), Note<ServerOverspeedEnd>("server end");
        Note<HideAllPOIs>("hide"), Note<ShowAllPOIs>("show");
    }
    // Empties the notes too, so that each check covers just what came since the one before.
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    Governor& TheGovernor() { return *game.game.loop.FindAll<Governor>().at(0); }

    StandIns::PlayedGame game;
    std::vector<std::string> heard;
};

TEST_F(GovernorTest, DriversAreAskedOnceAndSeeNoPlaces) {
    game.LogIn();
    game.Run(3);
    EXPECT_THAT(Heard(), ElementsAre());
    game.outside.plugin.Walk(60, 0);
    game.WaitFor("driverButton");
    game.Run(15);
    EXPECT_THAT(Heard(), ElementsAre("low", "driving", "middle", "hide", "high", "hide"));
    game.ui.Press("driverButton");
    game.Step();
    game.ui.Press("okButton");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("okButton"));

    game.outside.plugin.Walk(0.5, 0);
    game.Run(40);
    EXPECT_FALSE(TheGovernor().Driving());
    game.outside.plugin.Walk(12, 0);
    game.Run(20);
    EXPECT_TRUE(TheGovernor().Driving());
    EXPECT_FALSE(game.ui.Visible("driverButton")) << "not again";
    // SafetyController forgets that it has asked once the focus comes back; without this the
    // dialog would stay away below.
    game.game.loop.SetFocus(false);
    game.game.loop.SetFocus(true);
    game.outside.plugin.Walk(0.5, 0);
    game.Run(40);
    game.outside.plugin.Walk(12, 0);
    game.WaitFor("driverButton");
    game.outside.plugin.Walk(0.5, 0);
    game.Run(40);
    EXPECT_FALSE(game.ui.Visible("driverButton")) << "has slowed down";
}

TEST_F(GovernorTest, CanBeTriedWithoutWalking) {
    game.LogIn();
    auto& tester = game.game.Scene().Get<Node>().Find("World")->Create<MovementTester>();
    // 400 units in 20 seconds make 20 a second, and after 15 seconds the movement is still under
    // way.
    tester.testEndPos = {400, 0, 0};
    tester.testDuration = 20;
    tester.movementTest = true;
    game.Run(15);
    EXPECT_NEAR(tester.CurrSpeed(), 20, 0.1f);
    EXPECT_TRUE(TheGovernor().Overspeed2());
    EXPECT_FALSE(TheGovernor().Overspeed3());
}

TEST_F(GovernorTest, ServerHasASayUnlessItSleeps) {
    game.WaitFor("Login");
    const auto fire = [&](const auto& signal) {
        using Signal = std::decay_t<decltype(signal)>;
        game.game.device.SignalsFor<Signal>().Fire(signal);
    };
    fire(CheatStatusChange{true, ""});
    // A repeated status must not be announced again: a single "server" is expected.
    fire(CheatStatusChange{true, ""});
    EXPECT_TRUE(TheGovernor().ServerOverspeed());
    fire(CheatStatusChange{false, ""});
    EXPECT_THAT(Heard(), ElementsAre("server", "server end"));
    fire(SnoozeBegin{});
    // While asleep the state still follows the server but no signal goes out, and waking up does
    // not deliver it late.
    fire(CheatStatusChange{true, ""});
    EXPECT_THAT(Heard(), ElementsAre());
    EXPECT_TRUE(TheGovernor().ServerOverspeed());
    fire(SnoozeEnd{});
    fire(CheatStatusChange{false, ""});
    EXPECT_THAT(Heard(), ElementsAre("server end"));
}

}  // namespace
}  // namespace Orvex
