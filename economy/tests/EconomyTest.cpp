#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "economy/cards/CardView.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/RpcSignals.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Inventory::CardItemProto;
using Inventory::CatalogCardProto;
using Inventory::PlayerStatsProto;

struct EconomyTest : testing::Test {
    StandIns::PlayedGame game;

    // As somebody who has got through everything.
    EconomyTest() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        const auto cards = The<CardApi>().GetAllCards();
        const auto store = The<PurchaseApi>().GetStoreItems();
        game.WaitUntil([&] { return !cards.InProgress() && !store.InProgress(); });
        Have([](StandIns::Player&) {});
    }
    // Prepares the account, and has the client learn of it.
    void Have(const std::function<void(StandIns::Player&)>& prepare) {
        game.With(prepare);
        auto refresh = The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    void Open(OpenScreenSignal signal) {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(signal);
        game.Run(1.5);
    }
    void Open(const char* screen, const char* card = "") { Open({.Screen = screen, .CardId = card}); }
    void Tap(const char* button, double seconds = 1.5) {
        game.ui.Press(button);
        game.Run(seconds);
    }
    template <class T>
    T& The() {
        return game.game.Scene().Get<T>();
    }
    // What the server has, whatever the client shows.
    Resource::CurrencyProto Balances() {
        Resource::CurrencyProto balances;
        game.With([&](StandIns::Player& player) { balances = player.Account.balances(); });
        return balances;
    }
    int CountHeld(const std::string& id) {
        int count = 0;
        game.With([&](StandIns::Player& player) {
            for (const auto* card : player.All<CardItemProto>()) count += card->id() == id;
        });
        return count;
    }
};

TEST_F(EconomyTest, ResearchedCardsAreCraftedAndSalvaged) {
    Have([](StandIns::Player& player) {
        player.Change<CatalogCardProto>("sawmill-card").set_unlocked(false);
        player.Change<PlayerStatsProto>().clear_unlockable_cards();
        player.Change<PlayerStatsProto>().add_unlockable_cards("sawmill-card");
        player.Change<PlayerStatsProto>().mutable_limits()->set_dev_card_limit(100);
    });
    const int research = Balances().research();
    Open("ResearchCardView", "sawmill-card");
    EXPECT_EQ(game.ui.Read("title"), "Sawmill");
    Tap("actionButton", 3);
    EXPECT_LT(Balances().research(), research);

    Open("CraftCardView", "sawmill-card");
    const int held = CountHeld("sawmill-card"), lumber = Balances().lumber();
    const int most = std::min(lumber, Balances().ore()) / 100;  // all that there is enough for
    EXPECT_EQ(game.ui.Read("actionButton"), "Craft " + std::to_string(most));
    Tap("lessButton", 0.3);
    game.ui.Press("actionButton");
    EXPECT_FALSE(game.ui.CanPress("actionButton"));
    game.Run(3);
    EXPECT_EQ(CountHeld("sawmill-card"), held + most - 1);
    EXPECT_EQ(Balances().lumber(), lumber - (most - 1) * 100);
    EXPECT_EQ(game.ui.Read("title"), "Sawmill");

    const int before = Balances().research();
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
    for (int i = 0; i < 2; ++i) {
        for (auto* view : game.game.loop.FindAll<CardView>())
            if (view->CardId() == "dice-lumber" && view->IsLive()) view->frame->Click();
        game.Run(0.1);
    }
    Tap("salvageButton", 3);
    EXPECT_EQ(CountHeld("dice-lumber"), held - 2);
    EXPECT_GT(Balances().research(), research);
}

}  // namespace
}  // namespace Orvex
