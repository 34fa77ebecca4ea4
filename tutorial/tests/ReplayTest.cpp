/*
 * Opens the tutorials by signal, as the game does, and checks what the player then sees: films
 * started from a list, and pages leafed through in a single window. Fire lets a second pass after
 * a signal, so that its effects can be looked at right away.
 */
#include <gtest/gtest.h>

#include "app/screens/ScreenSignals.h"
#include "engine/core/Node.h"
#include "engine/ui/Widgets.h"
#include "standins/PlayedGame.h"
#include "tutorial/replay/TutorialController.h"

namespace Orvex {
namespace {

struct ReplayTest : testing::Test {
    ReplayTest() { game.LogIn(); }
    template <class Signal>
    void Fire(const Signal& signal) {
        game.game.device.SignalsFor<Signal>().Fire(signal);
        game.Run(1);
    }
    StandIns::PlayedGame game;
};

TEST_F(ReplayTest, FilmsPlayOneAfterTheOther) {
    Fire(OpenScreenSignal{"Tutorials"});
    for (const auto& [name, title] :
         {std::pair("DailyDice", "Dice of the day"), std::pair("BankTrade", "Trade with a bank")}) {
        // The list is opened only once, so it must still be there for the second film when the
        // first has ended.
        game.ui.Press(name);
        game.WaitFor("endButton");
        game.Run(2.5);
        EXPECT_EQ(game.ui.Read("TutorialVideo/title"), title);
        EXPECT_TRUE(game.game.loop.FindAll<VideoPlayer>().at(0)->IsPlaying());
        game.ui.Press("endButton");
        game.Run(1);
        EXPECT_FALSE(game.ui.Visible("endButton"));
    }
}

TEST_F(ReplayTest, PagesAreLeafedThroughAndMayLookLikeAnything) {
    auto tutorial = std::make_shared<TutorialObject>();
    // The middle page builds its own content into the given place and returns the node; the text
    // of the ordinary pages has to make way for it.
    tutorial->TutorialPages = {{.Image = "dice1", .Title = "First", .Content = "One"},
                               {.TutorialTemplate = [](Node& place) -> Node& {
                                   auto& button = place.Create<Button>();
                                   button.Host().SetName("ownPage");
                                   return button.Host();
                               }},
                               {.Image = "dice3", .Title = "Last", .Content = "Three"}};
    Fire(ShowTutorialSignal{tutorial});
    EXPECT_EQ(game.ui.Read("txtTutorial"), "First");
    EXPECT_FALSE(game.ui.Visible("prevPageButton"));
    game.ui.Press("nextPageButton");
    game.Run(0.5);
    EXPECT_TRUE(game.ui.Visible("ownPage"));
    EXPECT_FALSE(game.ui.Visible("txtTutorial"));
    game.ui.Press("nextPageButton");
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("ownPage"));
    EXPECT_FALSE(game.ui.Visible("nextPageButton"));
    EXPECT_EQ(game.ui.Read("txtTutorial"), "Last");
    // The last page shows no button for this, so the controller is called directly: from the third
    // page it goes on to the first.
    game.game.loop.FindAll<TutorialController>().at(0)->Next();
    game.Run(0.1);
    EXPECT_EQ(game.ui.Read("txtTutorial"), "First") << "all around";

    // Shortening a copy leaves the object given to the open window with its three pages.
    tutorial = std::make_shared<TutorialObject>(*tutorial);
    tutorial->TutorialPages.resize(1);
    Fire(ShowTutorialSignal{tutorial});
    // The second signal came while the first window was open, and must not leave two of them.
    EXPECT_EQ(game.game.loop.FindAll<TutorialController>().size(), 1u) << "one at a time";
    EXPECT_FALSE(game.ui.Visible("nextPageButton"));
    game.ui.Press("closeButton");
    game.Run(1);
    EXPECT_TRUE(game.game.loop.FindAll<TutorialController>().empty());
}

}  // namespace
}  // namespace Orvex
