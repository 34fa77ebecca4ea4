#include <gmock/gmock.h>

#include "rpc/RpcSignals.h"
#include "services/SafetyApi.h"
#include "world/hud/BottomLockupController.h"
#include "world/hud/HearthlightController.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

using testing::ElementsAre;

struct HearthlightTest : PlayedWorld, ISocialWebView, IChatGuidelinesPrompt {
    std::vector<std::string> routes;
    std::vector<bool> questions;

    void OpenSocialWebview(std::function<void()> onOpenComplete, std::function<void()>,
                           std::string initialRoute) override {
        routes.push_back(std::move(initialRoute));
        onOpenComplete();
    }
    void Ask(bool haveChanged) override { questions.push_back(haveChanged); }

    void SetUp() override {
        game.emplace();
        game->outside.server.World().WelcomeOldHand("zoe");
        game->outside.accounts.account = "zoe";
        game->game.device.Instance<ISocialWebView>(*this);
        game->game.device.Instance<IChatGuidelinesPrompt>(*this);
        game->LogIn();
        game->WaitFor("hearthlightButton");
        game->Run(1);
    }
    void Answer(bool accepts) {
        Fire(MimeoActionStatusSignal{.Type = StatusType::ChatTerms, .Success = accepts});
    }
};

TEST_F(HearthlightTest, OnlyThoseWhoAcceptTheGuidelinesGetIn) {
    Answer(true);  // somewhere else
    EXPECT_THAT(routes, ElementsAre());
    game->ui.Press("hearthlightButton");
    game->Run(1);
    EXPECT_THAT(questions, ElementsAre(false));
    Answer(false);
    Answer(true);
    EXPECT_THAT(routes, ElementsAre());
    game->ui.Press("hearthlightButton");
    game->Run(1);
    Answer(true);
    EXPECT_THAT(routes, ElementsAre(""));
}

TEST_F(HearthlightTest, NewsLeadToTheirPlaceInTheAppAndNowhereElse) {
    auto& scope = The<BottomLockupController>().Scope();
    scope.Get<SafetyApi>().GetOrUpdateTermsOfService("", "1", "");
    game->Run(1);
    for (const char* link : {"/rooms/7", "https://elsewhere", "//elsewhere"}) {
        Fire(HearthlightNews{"Maja has mentioned you", link});
        game->WaitFor("notificationText");
        game->Run(1);
        The<HearthlightNotificationPopout>().Host().Find("hearthlightButton")->Get<Button>()->Click();
        game->Run(4);
        EXPECT_FALSE(game->ui.Visible("notificationText"));
    }
    EXPECT_THAT(routes, ElementsAre("/rooms/7", "", ""));
    EXPECT_THAT(questions, ElementsAre());
}

}  // namespace
}  // namespace Orvex
