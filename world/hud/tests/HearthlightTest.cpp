/*
 * Plays through the way into Hearthlight: accepting its guidelines, and following its news. The
 * fixture itself stands in for the web view and notes the routes it is asked to open, so the tests
 * can tell from routes whether and where the player got in.
 */
#include <gmock/gmock.h>

#include "rpc/RpcSignals.h"
#include "services/SafetyApi.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/HearthlightController.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

using testing::ElementsAre;

struct HearthlightTest : PlayedWorld, ISocialWebView {
    std::vector<std::string> routes;

    // Reports at once that it has opened; the second callback is left unused.
    void OpenSocialWebview(std::function<void()> onOpenComplete, std::function<void()>,
                           std::string initialRoute) override {
        routes.push_back(std::move(initialRoute));
        onOpenComplete();
    }

    void SetUp() override {
        game.emplace();
        game->outside.server.World().WelcomeOldHand("zoe");
        game->outside.accounts.account = "zoe";
        // Put in place before LogIn, so that what the game opens from then on lands in routes.
        game->game.device.Instance<ISocialWebView>(*this);
        game->LogIn();
        game->WaitFor("hearthlightButton");
        game->Run(1);
    }
    void Answer(const char* button) {
        game->ui.Press("hearthlightButton");
        game->WaitFor(button);
        game->Run(0.5);
        game->ui.Press(button);
        game->Run(1);
    }
};

TEST_F(HearthlightTest, OnlyThoseWhoAcceptTheGuidelinesGetIn) {
    // The same kind of consent, but given in another place. It mustn't open the web view, neither
    // before an answer nor after declining.
    const MimeoActionStatusSignal elsewhere{.Type = StatusType::ChatTerms, .Success = true};
    Fire(elsewhere);
    Answer("declineButton");
    Fire(elsewhere);
    EXPECT_THAT(routes, ElementsAre());
    Answer("acceptButton");
    EXPECT_THAT(routes, ElementsAre(""));
}

TEST_F(HearthlightTest, NewsLeadToTheirPlaceInTheAppAndNowhereElse) {
    auto& scope = The<BottomLockupController>().Scope();
    // With the terms dealt with beforehand, a tap on the news leads straight in; the last check
    // wants no acceptButton.
    scope.Get<SafetyApi>().GetOrUpdateTermsOfService("", "1", "");
    game->Run(1);
    // "//elsewhere" begins with a slash like a path, yet names another host. It opens the web view
    // without being handed on as a route.
    for (const char* link : {"/rooms/7", "https://elsewhere", "//elsewhere"}) {
        Fire(HearthlightNews{"Maja has mentioned you", link});
        game->WaitFor("notificationText");
        game->Run(1);
        The<HearthlightNotificationPopout>().Host().Find("hearthlightButton")->Get<Button>()->Click();
        game->Run(4);
        EXPECT_FALSE(game->ui.Visible("notificationText"));
    }
    EXPECT_THAT(routes, ElementsAre("/rooms/7", "", ""));
    EXPECT_FALSE(game->ui.Visible("acceptButton"));
}

}  // namespace
}  // namespace Orvex
