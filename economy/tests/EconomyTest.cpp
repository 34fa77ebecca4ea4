/*
 * Plays crafting, buying and salvaging through the screens and compares the server's balances and
 * cards before and after. The tests open a screen by signal, press its buttons and let game time
 * pass until the server has answered. Costs are checked as differences, so the starting balances
 * need only be high enough.
 */
#include "economy/cards/CardView.h"
#include "economy/tests/EconomyGame.h"
#include "guide/TutorialSignals.h"

namespace Orvex {
namespace {

using Inventory::CardItemProto;
using Inventory::CatalogCardProto;
using Inventory::PlayerStatsProto;

using EconomyTest = EconomyGame;

TEST_F(EconomyTest, ResearchedCardsAreCraftedAndSalvaged) {
    Have([](StandIns::Player& player) {
        // The card starts out locked and is the only one open to research. The limit of 100 is
        // there so that lumber and ore alone decide how many can be crafted.
        player.Change<CatalogCardProto>("sawmill-card").set_unlocked(false);
        player.Change<PlayerStatsProto>().clear_unlockable_cards();
        player.Change<PlayerStatsProto>().add_unlockable_cards("sawmill-card");
        player.Change<PlayerStatsProto>().mutable_limits()->set_dev_card_limit(100);
    });
    const int research = Balances().research();
    Open("ResearchCardView", "sawmill-card");
    EXPECT_EQ(game.ui.Read("title"), "Sawmill");
    The<PlayerInventoryUpdate>().Fire(TutorialSignals::ForceUnlockCard{});  // as if pressed
    game.Run(3);
    EXPECT_LT(Balances().research(), research);

    Open("CraftCardView", "sawmill-card");
    const int held = CountHeld("sawmill-card"), lumber = Balances().lumber();
    // A card costs 100 lumber and 100 ore, so the scarcer good decides, rounded down: 950 lumber
    // and 730 ore make 7 cards.
    const int most = std::min(lumber, Balances().ore()) / 100;  // all that there is enough for
    EXPECT_EQ(game.ui.Read("actionButton"), "Craft " + std::to_string(most));
    // The screen starts at the largest number, so one step down crafts most - 1 cards and leaves
    // some of both goods over.
    Tap("lessButton", 0.3);
    game.ui.Press("actionButton");
    // The button is blocked as soon as the craft is under way; the side button becoming usable
    // marks its end.
    EXPECT_FALSE(game.ui.CanPress("actionButton"));
    game.WaitUntil([&] { return game.ui.CanPress("sideButton"); });
    EXPECT_EQ(CountHeld("sawmill-card"), held + most - 1);
    EXPECT_EQ(Balances().lumber(), lumber - (most - 1) * 100);
    EXPECT_EQ(game.ui.Read("title"), "Sawmill");

    const int before = Balances().research();
    // The side button asks for the salvage and the primary button confirms it. One copy goes,
    // which turns held + most - 1 into held + most - 2.
    Tap("sideButton", 0.5);
    Tap("primaryButton", 3);
    EXPECT_EQ(CountHeld("sawmill-card"), held + most - 2);
    EXPECT_GT(Balances().research(), before);
}

TEST_F(EconomyTest, NothingIsPaidTwice) {
    Open("IapShopDetailView", "totems-5");
    const int gold = Balances().gold();
    const std::string shown = game.ui.Read("gold");
    game.ui.Press("actionButton");
    EXPECT_EQ(game.ui.Read("gold"), shown);  // nothing has been taken yet
    EXPECT_FALSE(game.ui.CanPress("actionButton"));
    game.Run(4);
    EXPECT_EQ(Balances().gold(), gold - 12);
    EXPECT_FALSE(game.ui.Visible("actionButton"));  // it has closed

    // The server sells, but its answer is lost.
    Open("IapShopDetailView", "totems-5");
    game.outside.plugin.Misbehave(StandIns::Fault::Late);
    game.ui.Press("actionButton");
    game.Run(60);
    // Two purchases at 12 gold each make 24. Had the late answer led to a second charge within the
    // 60 seconds, it would be 36.
    EXPECT_EQ(Balances().gold(), gold - 24);
}

TEST_F(EconomyTest, SalvageTakesTheCopiesThatWereChosen) {
    Have([](StandIns::Player& player) {
        player.Change<PlayerStatsProto>().mutable_limits()->set_minigame_card_limit(100);
        for (int i = 0; i < 3; ++i) player.GiveCard("dice-lumber");
    });
    const int held = CountHeld("dice-lumber"), research = Balances().research();
    Open("DevCardInventory", "games");
    game.ui.Press("chooseButton");
    game.Run(0.5);
    EXPECT_FALSE(game.ui.CanPress("salvageButton"));
    EXPECT_FALSE(game.ui.Visible("buildingsToggle"));
    game.ui.Drag("scroll", {400, 0});
    // Each round picks one more copy, so two rounds account for held - 2. The views are looked up
    // again each time because the list may have changed while the game ran.
    for (int i = 0; i < 2; ++i) {
        for (auto* view : game.game.loop.FindAll<CardView>())
            if (view->CardId() == "dice-lumber" && view->IsLive()) view->frame->Click();
        game.Run(0.1);
    }
    Tap("salvageButton", 3);
    EXPECT_EQ(CountHeld("dice-lumber"), held - 2);
    EXPECT_GT(Balances().research(), research);
    // A finished salvage also ends the choosing, which brings back the toggle that was hidden
    // meanwhile.
    EXPECT_FALSE(game.ui.Visible("salvageButton"));
    EXPECT_TRUE(game.ui.CanPress("buildingsToggle"));
}

}  // namespace
}  // namespace Orvex
