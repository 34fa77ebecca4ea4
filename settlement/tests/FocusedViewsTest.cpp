/*
 * Drives the panel that opens on a single plot, where the player puts resource and building cards
 * into places to build, to upgrade or to craft a banner. The first fixture gives cards, builds on
 * a free plot and focuses it; its tests then press cards and compare the panel's texts with the
 * settlement model. The second fixture puts the card swiper on a canvas of its own and counts its
 * signals, so that costs and limits can be checked without a panel. In both, server and client are
 * changed separately, and some tests live from the two disagreeing.
 */
#include <gmock/gmock.h>

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/CardApi.h"
#include "services/player/PlayerApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/focus/BuildingContributionQuickSelect.h"
#include "settlement/focus/CardSwiperController.h"
#include "settlement/focus/CraftedBanner.h"
#include "settlement/focus/FocusedViewManager.h"
#include "settlement/map/OutpostSettlementPOI.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

class FocusedViewsTest : public PlayedSettlement {
protected:
    // The uid of the last card.
    std::string Give(const char* card, int count, int resources = 0) {
        // Overwritten with every card given, so the last one remains; with a count of zero it
        // stays empty.
        std::string uid;
        game.With([&](Player& player) {
            for (int i = 0; i < count; ++i) uid = player.GiveCard(card);
            // Walks the resource types by number from grain to ore, so each type between them gets
            // the same amount.
            for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                player.Give(Resource::ResourceType(type), resources);
        });
        Refresh();
        return uid;
    }
    // Changes the server alone. Without a refresh afterwards the client still believes that it
    // holds the cards, which is how a refusal is provoked.
    static void TakeAllCards(Player& player) {
        for (const auto* card : player.All<Inventory::CardItemProto>())
            player.Remove<Inventory::CardItemProto>(std::string(card->uid()));
    }
    // Uses the card on the first free plot and returns that plot. The wait ends when the task has
    // ended; its result isn't read, so callers check the model for what they rely on.
    HexVertIndex Build(const std::string& cardUid) {
        const HexVertIndex plot = BoardRules::BuildableVerts(Model()).at(0);
        const Task<bool> built = game.game.Scene().Get<SettlementActions>().Build(plot, cardUid);
        game.WaitUntil([&] { return built.Done(); });
        return plot;
    }
    void Focus(const HexVertIndex& plot) {
        game.game.Scene().Get<FocusedViewManager>().Focus(plot);
        WaitForPanel();
    }
    // The path names the panel because other panels have a close button as well. A button that can
    // be pressed also tells that the panel takes input.
    void WaitForPanel() {
        game.WaitUntil([&] { return game.ui.CanPress("SettlementViewUIFocused/closeButton"); });
    }
    // The town's own exit button is hidden while a plot is focused, so its return marks the end of
    // the panel.
    void WaitUntilClosed() {
        game.WaitUntil([&] { return game.ui.Visible("exitButton"); });
    }
    // Searches the whole tree, since the cards of the quick selection are told apart by their
    // title alone. Entries that hold no card yet are skipped. Finding no match does nothing here
    // and shows in the expectations that follow.
    void PressCard(const char* title) {
        for (auto* card : game.game.Scene().Get<Node>().Root().GetAllInChildren<ContributionBuildingCard>())
            if (card->Card() && card->Card()->title() == title)
                if (auto* frame = card->Host().GetInChildren<Button>()) frame->Click();
        game.Run(0.5);
    }
    // What the windmill's next card takes.
    void PutIn() {
        // One grain, two lumber and the building's own card make one contribution. The pause lets
        // each card arrive before the next press.
        for (const char* card : {"grainCard", "lumberCard", "lumberCard", "buildingCard"}) {
            game.ui.Press(card);
            game.Run(0.5);
        }
    }
};

TEST_F(FocusedViewsTest, ABuildingGrowsByWhatIsPutIntoItsPanel) {
    // Seven cards are just enough: one builds, one begins the upgrade, one goes in before the
    // panel is closed and four follow in the loop. The six after the first lead to level 2.
    const std::string first = Give("windmill-card", 7, 2000);
    Enter();
    const HexVertIndex plot = Build(first);
    Focus(plot);
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/title"), "Contribute to the building\nWindmill");
    PutIn();

    // That began the next level. More cards wait until the player leaves, or enough are there.
    game.WaitUntil([&] { return Model().Plot(plot)->is_upgrading(); });
    WaitForPanel();
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/title"), "Contribute to the upgrade\nWindmill");
    PutIn();
    WaitForPanel();
    // The second contribution shows in the panel but hasn't reached the model: there it is 1,
    // while the panel already says 2. Closing the panel sends it.
    EXPECT_EQ(Model().Plot(plot)->contributed(), 1);
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/contributions"), "2");
    game.ui.Press("SettlementViewUIFocused/closeButton");
    game.WaitUntil([&] { return Model().Plot(plot)->contributed() == 2; });
    WaitUntilClosed();

    Focus(plot);
    for (int i = 0; i < 4; ++i) {
        PutIn();
        // The fourth round completes the level and the panel goes away by itself, so waiting for
        // it again would never end well.
        if (i < 3) WaitForPanel();
    }
    game.WaitUntil([&] { return Model().Plot(plot)->level() == 2; });
    game.WaitFor("toasterFocus/message");
    EXPECT_EQ(game.ui.Read("toasterFocus/message"), "Windmill is finished!");
    WaitUntilClosed();
}

TEST_F(FocusedViewsTest, WhatTheServerRefusesClosesThePanel) {
    const std::string first = Give("windmill-card", 2, 2000);
    Enter();
    const HexVertIndex plot = Build(first);
    Focus(plot);
    // The client isn't told, so it lets the player put in a card that the server no longer knows.
    game.With(TakeAllCards);
    PutIn();
    WaitUntilClosed();
    // The building is as it was before the attempt: still level 1 and with no upgrade begun.
    EXPECT_FALSE(Model().Plot(plot)->is_upgrading());
    EXPECT_EQ(Model().Plot(plot)->level(), 1);
}

TEST_F(FocusedViewsTest, WhatCantGrowTakesNoCards) {
    const std::string first = Give("windmill-card", 2);
    Enter();
    const HexVertIndex plot = Build(first);
    game.Run(2);  // what the server tells afterwards has come
    // A copy of the plot is altered and stored in the client's model alone. This makes a full
    // building without paying for its levels.
    Rpc::BuildPlotProto full = *Model().Plot(plot);
    full.set_level(3);
    Model().Store(full);
    Focus(plot);
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/title"), "MAX LEVEL\nThis building is complete");
    EXPECT_FALSE(game.ui.Visible("buildingCard"));
    game.ui.Press("SettlementViewUIFocused/closeButton");
    WaitUntilClosed();

    full.set_level(1);
    // Gives the building to the other side, whichever the player is on. Level 1 could still grow,
    // so it is the faction alone that keeps the cards away.
    full.set_faction(full.faction() == Faction::RED ? Faction::BLUE : Faction::RED);
    Model().Store(full);
    Focus(plot);
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/title"), "Windmill");
    EXPECT_FALSE(game.ui.Visible("buildingCard"));
    EXPECT_FALSE(game.ui.Visible("contributions"));  // nothing of the player
}

TEST_F(FocusedViewsTest, APlotTakesACardFromTheHandOrFromTheQuickSelection) {
    Give("windmill-card", 1, 2000);
    Give("sawmill-card", 1);
    Enter();
    const std::vector<HexVertIndex> plots = BoardRules::BuildableVerts(Model());
    // The second plot is needed further down, and an index past the end must not be reached, so
    // the test stops here if there is just one.
    ASSERT_GT(plots.size(), 1u);
    Focus(plots[0]);
    const std::string first = game.ui.Read("SettlementViewUIFocused/title");
    game.ui.Press("navigateLeftButton");
    game.Run(0.5);
    // One step to the left has to show another title and one step back the first again, which
    // works for either card being in front.
    EXPECT_NE(game.ui.Read("SettlementViewUIFocused/title"), first);
    game.ui.Press("navigateRightButton");
    game.Run(0.5);
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/title"), first);
    game.ui.Press("SettlementViewUIFocused/closeButton");
    WaitUntilClosed();

    Focus(plots[1]);
    game.ui.Press("quickSelectButton");
    game.WaitFor("buildButton");
    game.Run(0.5);
    // Nothing has been chosen yet, so there is nothing to build.
    EXPECT_FALSE(game.ui.CanPress("BuildingContributionQuickSelect/buildButton"));
    // The second choice replaces the first, which is why the panel then builds the sawmill and not
    // the windmill.
    for (const char* name : {"Windmill", "Sawmill"}) PressCard(name);
    game.ui.Press("BuildingContributionQuickSelect/buildButton");
    WaitForPanel();
    EXPECT_EQ(game.ui.Read("SettlementViewUIFocused/title"), "Building\nSawmill");
    for (const char* card : {"lumberCard", "oreCard", "buildingCard"}) {
        game.ui.Press(card);
        game.Run(0.5);
    }
    // The building appears in the scene after the last card is in. Its message comes later still,
    // hence the two waits.
    game.WaitUntil([&] { return Scene().GetBuilding(plots[1]); });
    game.WaitFor("toasterFocus/message");
    game.ui.Back();  // it needn't be read to its end
    WaitUntilClosed();
    EXPECT_EQ(Model().Plot(plots[1])->building_id(), "sawmill");
}

TEST_F(FocusedViewsTest, AtHomeTheCardIsPaidForInGold) {
    std::string home;
    game.With([&](Player& player) {
        home = player.GiveCard(Known::Cards.Hometown);
        player.Give(Resource::GOLD, 5000);
    });
    // The hometown has to stand on the server before it can be entered, so the test waits for
    // success and not merely for an answer.
    const auto placed = game.game.Scene().Get<PlayerApi>().PlacePersonalSettlement(home, 52.5, 13.4);
    game.WaitUntil([&] { return placed.Success(); });
    // No resources are given here; the gold from above pays instead. One card builds and the other
    // upgrades, so at home a single contribution reaches level 2.
    const std::string first = Give("windmill-card", 2);
    Enter("GoldenSettlementViewUI");
    const HexVertIndex plot = Build(first);
    Focus(plot);
    // Gold pays for a card that is already in its place, so the button wakes up after the building
    // card was put in.
    EXPECT_FALSE(game.ui.CanPress("goldButton"));
    game.ui.Press("buildingCard");
    game.Run(0.5);
    game.ui.Press("goldButton");
    game.WaitUntil([&] { return Model().Plot(plot)->level() == 2; });
    WaitUntilClosed();

    Focus(plot);
    // Removing a building takes two steps, a request and a confirmation, and the plot is empty
    // only after the second.
    game.ui.Press("destroyButton");
    game.WaitFor("removeCardButton");
    game.Run(0.5);
    game.ui.Press("removeCardButton");
    game.WaitUntil([&] { return !Scene().GetBuilding(plot); });
    WaitUntilClosed();
}

TEST_F(FocusedViewsTest, FiveCardsMakeABanner) {
    // The card itself isn't used. The call is for the 500 of each resource, enough for the four
    // wool cards and the one ore card.
    Give("windmill-card", 1, 500);
    Enter();
    auto& outpost = Scene().Board().AddChild("Outpost").Add<OutpostSettlementPOI>();
    outpost.Rest({40, 0, 0});
    outpost.Show();
    outpost.Init(Faction::BLUE, false);
    game.Run(2);
    // Zooming first moves the camera away from where it stood on entering, so the comparison at
    // the end can't pass merely because the view went back to its start.
    Scene().View().Zoom(0.8f);
    const glm::vec3 before = Scene().View().Now().place;
    outpost.OnTapped();
    game.WaitFor("anyPlace");
    game.Run(1);
    // The banner is hung below the camera's lens and not below the outpost, so it is looked for
    // there.
    auto& banner = *Scene().View().Lens().Host().GetInChildren<CraftedBanner>();
    for (int i = 1; i <= 4; ++i) {
        game.ui.Press("woolCard");
        game.Run(0.5);
        // Each card moves the banner on by one, up to 4. The fifth card may be another resource,
        // and it finishes the outpost.
        EXPECT_EQ(banner.SequencePosition(), i);
    }
    game.ui.Press("oreCard");
    game.WaitUntil([&] { return outpost.IsConstructed(); });
    WaitUntilClosed();
    game.Run(2);
    EXPECT_LT(glm::distance(Scene().View().Now().place, before), 1) << "the player looks on from there";

    outpost.OnTapped();  // there is nothing left to do
    game.WaitFor("maxTitle");
    EXPECT_FALSE(game.ui.Visible("anyPlace"));
}

// --- Cards that the player puts into places

class CardSwiperTest : public FocusedViewsTest {
protected:
    // The canvas is named so that cards can be addressed as table/..., apart from those of any
    // other panel. The number submitted is read inside the signal, at the moment of completion, so
    // a later Reset can't change what the tests compare.
    CardSwiperTest() {
        Node& canvas = game.game.Scene().Get<Node>().AddChild("table");
        canvas.Add<Canvas>().SetOrder(500);
        swiper = canvas.Create<CardSwiperController>();
        swiper->Completed.Add(listener, [this] {
            ++completed;
            submitted = swiper->ResourcesSubmitted();
        });
        swiper->InvalidClick.Add(listener, [this] { ++refused; });
    }
    // The handlers hold this object and write to its counters, which are gone before the base
    // class ends the game. So they are cut off first.
    ~CardSwiperTest() override { listener.EndOwned(); }

    // Replaces the whole balance, so a resource that isn't named drops to zero, and then lets the
    // client know.
    void Hold(const Resource::CurrencyProto& balances) {
        game.With([&](Player& player) { player.Edit(&Account::mutable_balances) = balances; });
        Refresh();
    }
    static Resource::CurrencyProto Brick(int brick, int wool = 0, int gold = 0) {
        Resource::CurrencyProto amounts;
        amounts.set_brick(brick), amounts.set_wool(wool), amounts.set_gold(gold);
        return amounts;
    }
    void Tap(const char* card) {
        game.ui.Press(std::string("table/") + card);
        game.Run(0.5);
    }
    std::string Read(const char* part) { return game.ui.Read(std::string("table/") + part); }

    Owner listener;
    Ref<CardSwiperController> swiper;
    int completed = 0, refused = 0, submitted = 0;
};

TEST_F(CardSwiperTest, TakesWhatAContributionCosts) {
    Hold(Brick(550));
    // The price is two bricks and one wool, but there is no wool. The warning therefore stands
    // from the beginning, and a tap on wool is refused.
    swiper->Initialize(Brick(200, 100), nullptr);
    EXPECT_TRUE(swiper->WarningResourcesNotEnough());
    Tap("woolCard");
    EXPECT_EQ(refused, 1);
    Tap("brickCard");
    EXPECT_EQ(Read("brickPlace"), "1/2");
    // 550 bricks make five cards, since the odd 50 are no card; one is in its place, so four are
    // left.
    EXPECT_EQ(Read("brickCard"), "4");
    Tap("brickCard");
    // The bricks are complete with the second tap, but the wool is still missing.
    EXPECT_EQ(completed, 0);

    Hold(Brick(300));
    // The 3 allows three rounds of this price at once: three bricks complete it in one go and
    // count as 3 submitted.
    swiper->Initialize(Brick(100), nullptr, 3);
    EXPECT_FALSE(swiper->WarningResourcesNotEnough());
    for (int i = 0; i < 4; ++i) Tap("brickCard");
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(submitted, 3);
    EXPECT_EQ(refused, 1);  // what comes too late is passed over
    swiper->Reset();        // all is spent, though the server hasn't heard of it
    EXPECT_TRUE(swiper->WarningResourcesNotEnough());
}

TEST_F(CardSwiperTest, ASwipePutsInAllThatFits) {
    Hold(Brick(500, 0, 1000));
    swiper->Initialize(Brick(300), nullptr);
    // A drag upwards puts in as many cards as the place takes, here three of the five held.
    game.ui.Drag("table/brickCard", {0, 400});
    game.Run(1);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(submitted, 3);

    // Gold counts by the piece and not by the hundred. A tap moves a fifth of the price, 20 of
    // 100, but at least one, so a price of 3 goes up by 1.
    for (const int gold : {100, 3}) {  // in five steps, or one by one
        swiper->Initialize(Brick(0, 0, gold), nullptr);
        Tap("coinCard");
        EXPECT_EQ(Read("coinPlace"), gold == 3 ? "1/3" : "20/100");
        game.ui.Drag("table/coinCard", {0, 400});
        game.Run(1.5);
        EXPECT_EQ(submitted, gold);
    }
    EXPECT_EQ(completed, 3);
}

TEST_F(CardSwiperTest, AnyResourcesWillDo) {
    Hold(Brick(200, 1000));
    swiper->Initialize(5);
    EXPECT_EQ(Read("anyPlace"), "Any 0/5 Resources.");
    // Only two brick cards are held, so the third tap is refused. Three of the four wool taps then
    // fill the places, 2 + 3 = 5, and the last one is passed over without a refusal.
    for (int i = 0; i < 3; ++i) Tap("brickCard");
    EXPECT_EQ(refused, 1);
    for (int i = 0; i < 4; ++i) Tap("woolCard");
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(submitted, 5);
    Hold(Brick(0, 400));
    swiper->Initialize(5);
    // 400 wool are four cards, one short of five.
    EXPECT_TRUE(swiper->WarningResourcesNotEnough());
}

TEST_F(CardSwiperTest, ABuildingsCardBelongsToIt) {
    Hold(Brick(200));
    // The hand is emptied first so that exactly one windmill card is held. The refresh inside Give
    // tells the client of both changes.
    game.With(TakeAllCards);
    Give("windmill-card", 1);
    const auto* card = game.game.Scene().Get<CardApi>().GetCardProtoById("windmill-card");
    swiper->Initialize(Brick(100), card);
    Tap("brickCard");
    EXPECT_EQ(completed, 0);
    Tap("buildingCard");
    EXPECT_EQ(completed, 1);
    swiper->Reset();
    // One brick card would still be there, 200 less 100, so it is the building card that is
    // lacking.
    EXPECT_TRUE(swiper->WarningResourcesNotEnough());  // there is no second one
    swiper->SetEnabled(false);
    // A swiper that is turned off ignores the tap, and the place still reads 0 of 1.
    Tap("brickCard");
    EXPECT_EQ(Read("brickPlace"), "0/1");
}

}  // namespace
}  // namespace Orvex::StandIns
