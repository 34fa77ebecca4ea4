#include <gtest/gtest.h>

#include "app/safety/WarningUiPacewell.h"
#include "engine/device/StoredSettings.h"
#include "rpc/calls/Platform.h"
#include "standins/PlayedGame.h"

namespace Orvex {
namespace {

struct WarningUiTest : testing::Test {
    WarningUi& Show(WarningType type) {
        WarningUi& shown = warnings.Create(type);
        // Lets the new warning start up before a test reads it or presses its buttons.
        game.Run(0.2);
        return shown;
    }
    std::string CurrentScreen() {
        return game.game.loop.FindAll<ScreenHistoryManager>().at(0)->CurrentScreenId();
    }

    StandIns::PlayedGame game;
    // Declared after game because members are initialized in that order, and SignIn needs a game
    // to log in to.
    WarningUi::Factory& warnings = SignIn();

private:
    WarningUi::Factory& SignIn() {
        game.LogIn();
        return game.game.Scene().Get<WarningUi::Factory>();
    }
};

TEST_F(WarningUiTest, NoticesWaitUntilTheyAreAccepted) {
    for (const auto type : {WarningType::GameLaunchDanger, WarningType::AccessDenied, WarningType::GpsSpoof,
                            WarningType::InternetConnection}) {
        int accepted = 0;
        Show(type).OkSelected.Add([&] { ++accepted; });
        EXPECT_EQ(game.ui.Visible("learnMoreButton"), type == WarningType::AccessDenied);
        // Only the GPS notice stops the clock. The check after OK makes sure that it runs again,
        // so the next round starts from 1.
        EXPECT_EQ(game.game.loop.clock.scale, type == WarningType::GpsSpoof ? 0 : 1);
        // The connection notice leaves the current screen as it was; the others count as a screen
        // of their own.
        EXPECT_EQ(CurrentScreen(), type == WarningType::InternetConnection ? "WorldView" : "WarningView");
        game.ui.Press("okButton");
        game.Run(0.5);
        EXPECT_EQ(accepted, 1);
        EXPECT_EQ(warnings.Find(type), nullptr);
        EXPECT_EQ(CurrentScreen(), "WorldView");
        EXPECT_EQ(game.game.loop.clock.scale, 1);
    }
}

TEST_F(WarningUiTest, NothingLeadsBackToANoticeThatIsGone) {
    Show(WarningType::GameLaunchDanger);
    // Settings opens while the notice is still up, so OK has to remove the notice from beneath it.
    // Going back must then skip the notice and end on the map.
    game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kSettings});
    game.Run(0.5);
    game.ui.Press("okButton");
    game.Run(0.5);
    EXPECT_EQ(CurrentScreen(), kSettings);
    game.ui.Back();
    game.Run(0.5);
    EXPECT_EQ(CurrentScreen(), "WorldView");
}

TEST_F(WarningUiTest, StrikesAreAcknowledgedToTheServer) {
    Show(WarningType::CheatAcknowledgement);
    EXPECT_NE(game.ui.Read("warningText").find("This is a strike against your account."), std::string::npos);
    EXPECT_FALSE(game.ui.Visible("error"));
    auto& refused = game.outside.server.refused;
    // The server turns down the acknowledgement, so the notice has to stay and show its error once
    // the server error is dismissed. After the refusal is lifted, a second OK gets through and the
    // notice goes.
    refused = {int(PlatformClientAction::ACKNOWLEDGE_WARNINGS)};
    game.ui.Press("okButton");
    game.WaitFor("ServerErrorUi/okButton");
    game.ui.Press("ServerErrorUi/okButton");
    game.Run(0.2);
    EXPECT_TRUE(game.ui.Visible("error"));
    refused.clear();
    game.ui.Press("WarningUiCheatAck/okButton");
    game.WaitUntil([&] { return !warnings.Find(WarningType::CheatAcknowledgement); });
}

TEST_F(WarningUiTest, StepsCountWhenThePlayerAgrees) {
    // Refusal comes first because both rounds share one storage: a 1 left by agreeing would fail
    // the check for 0.
    for (const bool agrees : {false, true}) {
        std::optional<bool> answer;
        static_cast<WarningUiPacewell&>(Show(WarningType::Pacewell))
            .OnWarningFinished.Add([&](bool accepted) { answer = accepted; });
        game.ui.Press(agrees ? "okButton" : "closeButton");
        game.Run(0.5);
        EXPECT_EQ(answer, agrees);
        EXPECT_EQ(game.game.device.Get<StoredSettings>().GetInt("Pacewell"), agrees);
        EXPECT_TRUE(
            warnings.Find(agrees ? WarningType::PacewellConfirmed : WarningType::PacewellPermissions));
        game.ui.Press("okButton");
        game.Run(0.5);
        // OK closes the confirmation, but only turns the page of the permission notice, which
        // hides the button as well. That is why the refusing round needs the settings button to
        // finish.
        EXPECT_FALSE(game.ui.Visible("okButton"));
        if (!agrees) game.ui.Press("settingsButton");
        game.Run(0.5);
        EXPECT_FALSE(game.ui.Visible("warningTitle"));
    }
}

}  // namespace
}  // namespace Orvex
