/*
 * Tests two parts that tell the player how the connection fares. The first swaps the handler
 * behind Http and fires the signals about calls by hand; the second puts the text on a root of its
 * own and lets game time pass.
 */
#include <gtest/gtest.h>

#include "app/login/InternetConnectivityCheck.h"
#include "app/login/WaitingForServerText.h"
#include "engine/net/Http.h"
#include "rpc/RpcSignals.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

TEST(InternetConnectivityCheckTest, WarnsAsLongAsTheServerIsOutOfReach) {
    StandIns::PlayedGame game;
    game.LogIn();
    const auto& check = game.game.Scene().Get<InternetConnectivityCheck>();
    Http& http = game.game.device.Get<Http>();
    const auto reachable = http.standIn;
    const auto unreachable = [](const HttpRequest&) { return HttpReply{.error = "no route"}; };
    const auto tell = [&](const char* call, bool success) {
        game.game.device.SignalsFor<MimeoActionStatusSignal>().Fire(
            MimeoActionStatusSignal{StatusType::InternetServices, call, success});
        game.Run(0.3);
    };
    tell("position", false);
    tell("position", false);
    tell("position", false);
    EXPECT_TRUE(check.HasInternet()) << "the server answers, so the calls failed for other reasons";

    http.standIn = unreachable;
    // One failed call is not enough even when the server is out of reach; the failure of a second
    // call, "map", tips it.
    tell("position", false);
    EXPECT_TRUE(check.HasInternet());
    tell("map", false);
    EXPECT_FALSE(check.HasInternet());
    EXPECT_TRUE(game.ui.Visible("warningText"));
    tell("position", true);
    EXPECT_TRUE(check.HasInternet());
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("warningText"));
    http.standIn = reachable;
}

TEST(WaitingForServerTextTest, DotsPassByUntilItFails) {
    StandIns::PlayedGame game;
    game.Step();
    Own<Node> root = Node::MakeRoot(game.game.device, "test");
    auto& text = root->Create<Canvas>().Host().Create<WaitingForServerText>();
    game.Step();
    EXPECT_EQ(text.Text(), "WAITING FOR SERVER . . .");
    // Three patterns of 0.125 seconds end at 0.375 and the blank one lasts until 1.375, so 0.7
    // falls within it.
    game.Run(0.7);
    EXPECT_EQ(text.Text(), "WAITING FOR SERVER      ");
    text.Failed("No answer");
    // Longer than a whole round of 1.625 seconds, so a task that still ran would have replaced the
    // message.
    game.Run(2);
    EXPECT_EQ(text.Text(), "No answer");
    // No step follows, because Wait writes its first pattern before it first pauses.
    text.Reset();
    EXPECT_EQ(text.Text(), "WAITING FOR SERVER . . .");
}

}  // namespace
}  // namespace Orvex
