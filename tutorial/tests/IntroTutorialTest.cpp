/*
 * Plays the first building of the intro settlement and checks that it appears in the scene while
 * the player's real card stays unspent. The constructor gives the card, refreshes the client and
 * opens the intro by a signal, so a test begins with the build button in reach. The second test
 * reaches into the controller's state to skip ahead.
 */
#include "app/screens/ScreenHistoryManager.h"
#include "economy/cards/DevCardCollection.h"
#include "settlement/board/BoardRules.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"
#include "tutorial/intro/IntroTutorialController.h"

namespace Orvex::StandIns {
namespace {

class IntroTutorialTest : public PlayedSettlement {
protected:
    IntroTutorialTest() {
        game.With([&](Player& player) { player.GiveCard(kCard); });
        Refresh();
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"IntroTutorial"});
        game.WaitFor("buildButton");
        game.Run(2);
    }
    int Held() { return game.game.Scene().Get<DevCardCollection>().CountHeld(kCard); }

    static constexpr const char* kCard = "sawmill-card";
};

TEST_F(IntroTutorialTest, TheFirstCardIsPlayedOnThisDeviceAlone) {
    for (const char* other :
         {"exitButton", "growButton", "harvestDiceButton", "collapseButton", "mayorButton"})
        EXPECT_FALSE(game.ui.Visible(other)) << other;
    const HexVertIndex plot = BoardRules::TutorialPlot(Model().PlayerFaction());
    ASSERT_TRUE(Scene().GetPlot(plot));
    const int held = Held();

    game.ui.Press("buildButton");
    game.WaitFor("confirmButton");
    game.Run(1);
    EXPECT_EQ(game.ui.Read("confirmButton"), "Build");
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
    game.WaitFor("continueButton");
    // Fetches the inventory again before counting; without that, an unchanged number could simply
    // mean that the client hadn't heard of a spent card.
    Refresh();
    EXPECT_EQ(Held(), held);

    game.Run(1);
    game.ui.Press("continueButton");
    game.WaitUntil([&] { return !Model().IsOpen(); });
    game.WaitFor("profileButton");  // the map with all that belongs to it
    EXPECT_EQ(game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(), kWorldView);
}

TEST_F(IntroTutorialTest, NothingOpensAfterTheSecondBuilding) {
    auto& state = game.game.loop.FindAll<IntroTutorialController>().at(0)->State();
    const FactionColor own = Model().PlayerFaction();
    const int64_t points = Model().VictoryPoints(own);
    // State() gives a reference, so this changes the running intro. The offset is added to the
    // real points: 2 would be shown as 7.
    state.VpDisplayOffset = 5;
    EXPECT_EQ(Model().VictoryPoints(own), points + 5);

    // Stands for a second building already placed: the build button then leads nowhere, but going
    // back must still close the settlement.
    state.ConstructedSecondBuilding = true;
    game.ui.Press("buildButton");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("confirmButton"));
    game.ui.Back();
    game.WaitUntil([&] { return !Model().IsOpen(); });
}

}  // namespace
}  // namespace Orvex::StandIns
