/*
 * Plays settlements from the inside: buying tiles, building, harvesting, refusals by the server,
 * and the lessons for newcomers. Most tests use the experienced player of PlayedSettlement, for
 * whom no lesson gets in the way unless a step is taken back. The lesson tests have a fixture of
 * their own with a fresh player who has just joined a faction. In both, the server is changed
 * through game.With and the client sees it after a refresh, so the order is give, refresh, enter.
 * Results are read from the model and the scene as well as from the screen.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/ScreenSignals.h"
#include "economy/boosts/BoostBar.h"
#include "guide/Tutorial.h"
#include "guide/TutorialState.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/data/Layers.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/Spotlight.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using SettlementPlayTest = PlayedSettlement;

static constexpr const char* kTownCenterCard = "316623dd";

TEST_F(SettlementPlayTest, PlayersBuyTilesFromWhatTheyHold) {
    game.With([](Player& player) {
        // Runs through the numbers of the enum, from GRAIN to ORE, so that the tile can be paid
        // whichever of these it asks for.
        for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
            player.Give(Resource::ResourceType(type), 2000);
    });
    Enter();
    EXPECT_TRUE(game.ui.Visible("scores"));
    const size_t bought = Scene().Outlines().size();
    // The first outline is read next, so the test cannot go on without one.
    ASSERT_GT(bought, 0u);
    // A copy of the index, because the outline itself is gone once the tile has been bought.
    const HexFaceIndex face = Scene().Outlines()[0]->index;
    EXPECT_TRUE(Scene().GetOutline(face)->Host().Active()) << "what can be bought can be seen at any time";
    game.ui.Press("growButton");
    game.Run(1);
    game.ui.Tap(ToText(face));
    game.WaitFor("contributeButton");
    game.ui.Press("contributeButton");
    // A refresh in the middle of the dealing must not free the button early.
    Refresh();
    EXPECT_FALSE(game.ui.CanPress("contributeButton")) << "cards are being dealt";
    // One contribution may not be enough, so it is repeated as often as the button allows. The
    // limit of 20 rounds ends the test with a failure if the tile is never bought.
    for (int i = 0; i < 20 && !Model().Tile(face)->purchased(); ++i) {
        if (game.ui.CanPress("contributeButton")) game.ui.Press("contributeButton");
        game.Run(3);
    }
    EXPECT_TRUE(Model().Tile(face)->purchased());
    // A bought tile takes the place of its outline, so one must be there and the other not.
    EXPECT_TRUE(Scene().GetTile(face));
    EXPECT_FALSE(Scene().GetOutline(face));
    // The notice about the new tile comes first, then the way back out of growing, and only then
    // the exit.
    game.WaitFor("toasterGrow/closeButton");
    game.ui.Press("toasterGrow/closeButton");
    game.WaitFor("backButton");
    game.ui.Press("backButton");
    game.WaitFor("exitButton");
    game.ui.Press("exitButton");
    game.WaitUntil([&] { return !Scene().IsOpen(); });
    EXPECT_FALSE(Model().IsOpen());
}

TEST_F(SettlementPlayTest, AFingerWaitsUntilTheCameraHasArrived) {
    Enter();
    // Opening again sends the camera on its way once more, and after 0.1 it is still moving. The
    // pan and the zoom fall into that time and must have no effect.
    Scene().Open();
    BoardCamera& view = Scene().View();
    game.Run(0.1);
    view.Pan({500, 900}, {540, 900});
    view.Zoom(1.1f);
    game.Run(2);
    const BoardCamera::Pose arrived = view.Now();
    Scene().Open();
    game.Run(2);
    // The second approach was left undisturbed. Ending at the same place shows that the gestures
    // left no trace in the first.
    EXPECT_EQ(Scene().View().Now().place, arrived.place);
    // The same pan as before, now after the arrival, has to move the camera.
    Scene().View().Pan({500, 900}, {540, 900});
    EXPECT_NE(Scene().View().Now().place, arrived.place);
}

TEST_F(SettlementPlayTest, ATownKnowsTheBoostThatWasStartedThere) {
    game.With([&](Player& player) {
        for (int i = 0; i < 2; ++i) player.GiveCard(Known::Cards.DiceCooldown);
    });
    // The cards must have reached the client before its boosts are opened.
    Refresh();
    Enter();
    const auto& boosts = game.ui.Get<BoostBar>("SettlementViewUI/boosts");
    game.ui.Press("SettlementViewUI/addButton");
    game.WaitUntil([&] { return game.ui.CanPress("actionButton"); });
    game.ui.Press("actionButton");
    // Waits for the bar of the town to show the boost, not just for the card to be spent.
    game.WaitUntil([&] { return boosts.Runs(Modifier::SETTLEMENT_DICE_COOLDOWN); });
}

TEST_F(SettlementPlayTest, ATileMayHoldMoreThanItNeeds) {
    Enter();
    // First far more than a tile needs, then nothing. The scene gets time to draw each state.
    for (const int made : {99, 0}) {
        // A copy, since Store changes the model while the loop goes through the tiles. It is taken
        // anew in each round, so the second one starts from what the first has stored.
        const Rpc::SettlementProto town = Model().Record();
        for (const auto& entry : town.tiles()) {
            Rpc::HexTileProto tile = entry.value();
            if (!tile.purchased()) tile.set_contributed(made);
            Model().Store(tile);
        }
        game.Run(2);
    }
    // Too much contributed does not make a tile bought: that is for the server to say, so outlines
    // remain.
    EXPECT_FALSE(Scene().Outlines().empty());
}

TEST_F(SettlementPlayTest, WhoeverComesBackAtOnceFindsTheTown) {
    std::string card;
    game.With([&](Player& player) { card = player.GiveCard(Known::Cards.Hometown); });
    const auto placed = game.game.Scene().Get<PlayerApi>().PlacePersonalSettlement(card, 52.5, 13.4);
    game.WaitUntil([&] { return placed.Success(); });
    Refresh();
    Enter("GoldenSettlementViewUI");
    game.ui.Press("exitButton");
    auto& screens = game.game.Scene().Get<ScreenHistoryManager>();
    // Waits just until the screen counts as closed and enters again at once. Whatever is still
    // left to do from the first visit must not close the scene or the model of the second.
    game.WaitUntil([&] { return !screens.IsOpen("GoldenSettlementViewUI"); });
    Enter("GoldenSettlementViewUI");
    EXPECT_TRUE(Scene().IsOpen());
    EXPECT_TRUE(Model().IsOpen());
}

TEST_F(SettlementPlayTest, GrowingTheTownCentreIsExplainedUntilItHasGrown) {
    game.With([](Player& player) {
        player.GiveCard(kTownCenterCard);
        auto& steps = *player.Change<Inventory::PlayerStatsProto>().mutable_completed_tutorial_steps();
        // The experienced player has this step behind them, and taking it out makes the lesson due
        // again. The step must be in the list, because erasing at the end iterator is undefined.
        steps.erase(std::ranges::find(steps, "GROW_TOWNCENTER"));
    });
    Refresh();
    // Asks the client's inventory, so a step counts here only once the client knows of it.
    const auto knows = [this] {
        return game.game.Scene().Get<InventoryManager>().IsTutorialStepCompleted("GROW_TOWNCENTER");
    };
    Enter();
    game.ui.Press("growButton");
    game.Run(2);
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("The town center grows as well"));
    game.ui.Press("SettlementViewUI/backButton");  // not now
    game.Run(1);
    EXPECT_THAT(game.ui.Dump(), testing::Not(testing::HasSubstr("The town center grows as well")));
    // Leaving halfway hides the text but does not complete the step, so it is explained again next
    // time.
    EXPECT_FALSE(knows());
    game.ui.Press("growButton");
    game.Run(2);
    // The default face is the town centre, and tapping it leads to the cards that make it grow.
    Scene().TapFace({});
    game.WaitFor("confirmButton");
    game.Run(1);
    // Seeing the confirmation is not enough, as the step is completed by growing and not by
    // looking.
    EXPECT_FALSE(knows());
    game.ui.Press("confirmButton");
    // Presses at most one button per check, since each press can change which others are there.
    // Checking and pressing go on until the step is known.
    game.WaitUntil([&] {
        for (const char* button : {"continueButton", "SettlementViewUiBuildGrow/backButton"})
            if (game.ui.CanPress(button)) {
                game.ui.Press(button);
                break;
            }
        return knows();
    });
}

TEST_F(SettlementPlayTest, TheLandIsIntroducedOnce) {
    game.With([](Player& player) {
        auto& steps = *player.Change<Inventory::PlayerStatsProto>().mutable_completed_tutorial_steps();
        // Makes the introduction due again for a player who had already seen it. The step has to
        // be in the list for this.
        steps.erase(std::ranges::find(steps, "GROW_INTRO"));
    });
    Refresh();
    Enter();
    game.ui.Press("growButton");
    game.WaitFor("banner");
    std::string said;
    // Gathers the texts of all banners before checking them. Each one is read before the press
    // that replaces it.
    while (game.ui.Visible("banner")) {
        said += game.ui.Read("banner/text");
        game.ui.Press("continueButton");
        game.Run(0.5);
    }
    // Who has grown both before is sent on.
    EXPECT_THAT(said, testing::AllOf(testing::HasSubstr("This land"), testing::HasSubstr("Come back")));
    game.ui.Press("SettlementViewUI/backButton");
    game.Run(1);
    game.ui.Press("growButton");
    game.Run(2);
    // The second visit to the same place stays silent.
    EXPECT_FALSE(game.ui.Visible("banner"));
}

TEST_F(SettlementPlayTest, OwnSettlementsOpenAsWell) {
    std::string soloCard, homeCard;
    game.With([&](Player& player) {
        soloCard = player.GiveCard(Known::Cards.SoloSettlement);
        homeCard = player.GiveCard(Known::Cards.Hometown);
    });
    auto& players = game.game.Scene().Get<PlayerApi>();
    // Both are requested at the same time, and the test goes on only when both have been placed.
    const auto solo = players.PlaceSoloSettlement(soloCard, 52.5, 13.4, true);
    const auto home = players.PlacePersonalSettlement(homeCard, 52.5, 13.4);
    game.WaitUntil([&] { return solo.Success() && home.Success(); });
    const auto refresh = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refresh.Done(); });
    for (const char* screen : {"SoloSettlementViewUI", "GoldenSettlementViewUI"}) {
        Enter(screen);
        EXPECT_TRUE(Scene().IsOpen()) << screen;
        // An open scene could still be an empty one, so the model must offer plots as well.
        EXPECT_FALSE(BoardRules::BuildableVerts(Model()).empty()) << screen;
        if (Model().Type() == SettlementType::Golden) {
            game.ui.Tap("TownHall");  // leads to the cards, as everywhere but in the first town
            game.WaitFor("SettlementViewUiBuildGrow/backButton");
            game.ui.Press("SettlementViewUiBuildGrow/backButton");
            game.WaitFor("exitButton");
        }
        game.ui.Press("exitButton");
        // The next screen may open only after this settlement has closed, since both use the same
        // scene and model.
        game.WaitUntil([&] { return !Scene().IsOpen(); });
    }
}

TEST_F(SettlementPlayTest, BuildingsStandWhereTheyWereBuiltAndPay) {
    std::string card;
    game.With([&](Player& player) { card = player.GiveCard("windmill-card"); });
    Enter();
    auto& actions = game.game.Scene().Get<SettlementActions>();
    const HexVertIndex plot = BoardRules::BuildableVerts(Model())[0];
    // Both calls come within one frame with the same plot and card. The second is turned down at
    // once, so its result can be taken without waiting.
    Task<bool> built = actions.Build(plot, card), refused = actions.Build(plot, card);
    EXPECT_FALSE(refused.Take());  // one at a time
    game.WaitUntil([&] { return built.Done(); });
    EXPECT_TRUE(built.Take());
    // The building is tapped below, so the test stops here without it.
    ASSERT_TRUE(Scene().GetBuilding(plot));
    EXPECT_FALSE(Scene().GetPlot(plot));
    game.Run(2);

    auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
    // The balance before the tap, as the harvest is checked by its difference of 100.
    const int grain = inventory.Balances().grain();
    game.ui.Tap(Scene().GetBuilding(plot)->Host());
    game.WaitUntil([&] { return inventory.Balances().grain() == grain + 100; });

    Scene().Open();  // anew, within a frame
    game.Run(1);
    // Opening anew has to rebuild the pieces from the model, the new building among them.
    EXPECT_TRUE(Scene().GetTownHall());
    EXPECT_TRUE(Scene().GetBuilding(plot));

    // What the server refuses changes nothing, and the next action can begin.
    Task<bool> again = actions.Build(plot, card);
    // The plot is taken by now, so this attempt runs to its end and fails, unlike the one above
    // that never began.
    game.WaitUntil([&] { return again.Done(); });
    EXPECT_FALSE(again.Take());
    EXPECT_EQ(Model().Plot(plot)->building_id(), "windmill");
    EXPECT_FALSE(actions.Running());
}

TEST_F(SettlementPlayTest, WhatTheServerRefusesLeavesEverythingAsItWas) {
    std::string mill, hall;
    game.With([&](Player& player) {
        mill = player.GiveCard("windmill-card");
        hall = player.GiveCard(Known::Cards.TownCenter);
    });
    Refresh();
    Enter();
    auto& actions = game.game.Scene().Get<SettlementActions>();
    const HexVertIndex plot = BoardRules::BuildableVerts(Model())[0];
    const HexFaceIndex tile = BoardRules::PurchasableTiles(Model())[0];
    // Pairs each server method with the action that calls it. The actions hold references to the
    // cards, plot and tile above, and the spans view single card ids without copying them, so
    // those locals must outlive the loop.
    const struct {
        Method method;
        std::function<Task<bool>()> act;
    } kCases[] = {
        {Method::BUILD_SETTLEMENT_PLOT, [&] { return actions.Build(plot, mill); }},
        {Method::CONTRIBUTE_TO_BUILDING, [&] { return actions.Contribute(plot, std::span(&mill, 1)); }},
        {Method::CONTRIBUTE_TO_TOWN_HALL, [&] { return actions.ContributeToTownHall(std::span(&hall, 1)); }},
        {Method::PURCHASE_TILE, [&] { return actions.BuyTile(tile, 1); }},
    };
    const auto cards = [this] {
        return game.game.Scene().Get<PlayerInventoryUpdate>().Held().All<Inventory::CardItemProto>().size();
    };
    // Taken before the first action, because each round has to return to the same numbers.
    const size_t held = cards();
    const int contributed = Model().TownHall().contributed();
    for (const auto& [method, act] : kCases) {
        // Replaces the list, so that just this round's method is refused and the others answer as
        // usual.
        game.outside.server.refused = {int(method)};
        // The first call is under way when the second is made, so the second fails at once and
        // only the first reaches its refusal.
        Task<bool> done = act(), again = act();
        EXPECT_FALSE(again.Take()) << int(method);  // a second tap does nothing
        game.WaitUntil([&] { return done.Done(); });
        EXPECT_FALSE(done.Take()) << int(method);
        // An action that still counted as running would make the next round fail for the wrong
        // reason.
        EXPECT_FALSE(actions.Running()) << int(method);
        EXPECT_FALSE(Scene().GetBuilding(plot)) << int(method);
        EXPECT_EQ(Model().TownHall().contributed(), contributed) << int(method);
        EXPECT_FALSE(Scene().GetTile(tile)) << int(method);
        // Cards set aside for the action have to be back in the hand after the refusal.
        EXPECT_EQ(cards(), held) << int(method);
        game.Run(1);
        EXPECT_TRUE(game.ui.Visible("exitButton")) << int(method);
    }
}

TEST_F(SettlementPlayTest, AFullBagTakesNothingFromBuildings) {
    Enter();
    const HexVertIndex plot = BuildWindmill();
    // The bag is filled with ore while the windmill gives grain, so what is held of one kind
    // leaves no room for another.
    game.With([](Player& player) { player.Give(Resource::ORE, 1'000'000); });
    Refresh();
    game.Run(2);
    auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
    const int grain = inventory.Balances().grain();
    // There are two ways to harvest, the building itself and the button, and both have to stop at
    // the full bag.
    const std::function<void()> kWays[] = {[&] { game.ui.Tap(Scene().GetBuilding(plot)->Host()); },
                                           [&] { game.ui.Press("harvestBuildingButton"); }};
    for (const auto& harvest : kWays) {
        harvest();
        game.WaitFor("LimitNotification/okButton");
        EXPECT_EQ(inventory.Balances().grain(), grain);
        game.ui.Press("LimitNotification/okButton");
        // The next way may need the button, so it must have come back once the notice is closed.
        game.WaitUntil([&] { return game.ui.CanPress("harvestBuildingButton"); });
    }
    EXPECT_TRUE(Scene().GetBuilding(plot)->Yield().Harvestable());  // it waits
}

TEST_F(SettlementPlayTest, WhoIsLeavingCollectsNothingMore) {
    Enter();
    const HexVertIndex plot = BuildWindmill();
    game.WaitUntil([&] { return game.ui.CanPress("harvestBuildingButton"); });
    // The button may already be gone while the screen is closing, so it is pressed only if it
    // still can be.
    const std::function<void()> kWays[] = {[&] { game.ui.Tap(Scene().GetBuilding(plot)->Host()); },
                                           [&] {
                                               if (game.ui.CanPress("harvestBuildingButton"))
                                                   game.ui.Press("harvestBuildingButton");
                                           }};
    for (const auto& harvest : kWays) {
        game.ui.Press("exitButton");
        // Short enough that the settlement is still closing when the harvest is tried.
        game.Run(0.1);
        harvest();
        // Long enough for a show of rewards to appear over the map, if one had been started.
        game.Run(8);
        EXPECT_TRUE(game.ui.CanPress("shopButton")) << "the map lies free";
        Enter();
        // The windmill can still be harvested, so the attempt on the way out took nothing. It also
        // readies the next round.
        game.WaitUntil([&] { return game.ui.CanPress("harvestBuildingButton"); });
    }
}

TEST_F(SettlementPlayTest, AWildcardMakesATilePayWithEveryThrow) {
    game.With([&](Player& player) { player.GiveCard(Known::Cards.ChitWildcard); });
    Refresh();
    Enter();
    // Looks for a tile that is bought and belongs to the player's own faction.
    const auto own = std::ranges::find_if(Model().Tiles(), [&](const auto& entry) {
        return entry.second.purchased() && entry.second.faction() == Model().PlayerFaction();
    });
    ASSERT_NE(own, Model().Tiles().end());
    // Copies of the index and the names, because the refreshes below bring new tiles and the
    // iterator should not be used after them.
    const HexFaceIndex face = own->first;
    const std::string place = Model().PoiId(), key = ToText(face);
    game.With([&](Player& player) {  // as if it had been bought
        auto& town = *player.World.EditPlace(place)->mutable_object()->mutable_static_object();
        for (auto& entry : *town.mutable_settlement_info()->mutable_tiles())
            if (entry.key() == key) entry.mutable_value()->set_earn_method(Rpc::DICE_ROLL);
    });
    // Refreshes the town and not the inventory, since it is the server's place that was edited.
    const Task<> refresh = game.game.Scene().Get<SettlementActions>().Refresh();
    game.WaitUntil([&] { return refresh.Done(); });
    game.ui.Press("chitFlipperButton");
    game.WaitFor("ChitFlipperPlacementScreen/cancelButton");
    game.Run(1);
    // There is nothing to confirm until a tile has been chosen. The other buttons stay hidden for
    // as long as the choice lasts.
    EXPECT_FALSE(game.ui.CanPress("ChitFlipperPlacementScreen/confirmButton"));
    for (const char* other : {"exitButton", "fabledHarvest", "mayorButton"})
        EXPECT_FALSE(game.ui.Visible(other)) << other;
    game.ui.Tap(key);
    game.Run(0.5);
    game.ui.Press("ChitFlipperPlacementScreen/confirmButton");
    game.WaitUntil([&] { return Scene().IsWild(*Model().Tile(face)); });
    game.Run(2);
    EXPECT_TRUE(game.ui.Visible("exitButton"));
    // A second card is in hand now, but the first still lies on its tile, so the button stays
    // away.
    game.With([&](Player& player) { player.GiveCard(Known::Cards.ChitWildcard); });
    Refresh();
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("chitFlipperButton")) << "one card at a time";
    game.With([&](Player& player) {
        auto& town = *player.World.EditPlace(place)->mutable_object()->mutable_static_object();
        // Overwrites the first seat of the council, which must exist already. That seat makes the
        // player the mayor.
        town.mutable_settlement_info()->set_city_council_player_ids(0, player.Id);
    });
    const Task<> elected = game.game.Scene().Get<SettlementActions>().Refresh();
    game.WaitUntil([&] { return elected.Done(); });
    game.Run(1);
    EXPECT_TRUE(game.ui.CanPress("chitFlipperButton")) << "the mayor has one of their own";
}

// Newcomers, in the middle of the main story.
class SettlementLessonsTest : public testing::Test {
protected:
    SettlementLessonsTest() {
        game.LogIn();
        // Joining a faction and fetching the quests run side by side. The fixture waits until
        // neither is in progress, so tests start with both answered.
        const auto joined = Scope().Get<PlayerApi>().ChangeFaction(Faction::BLUE);
        const auto quests = Scope().Get<InventoryApi>().GetAllQuests();
        game.WaitUntil([&] { return !joined.InProgress() && !quests.InProgress(); });
    }
    Container& Scope() { return game.game.Scene(); }
    void Refresh() {
        const Task<bool> refresh = Scope().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    // Returns the id of this one card, which placing a settlement asks for, and not the id of its
    // kind.
    std::string GiveCard(const char* id) {
        std::string uid;
        game.With([&](Player& player) { uid = player.GiveCard(id); });
        return uid;
    }
    void Enter(const char* screen) {
        Scope().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{screen});
        game.WaitFor("exitButton");
        game.Run(2);
    }
    // Gives the card on the server, places the hometown with it and refreshes before entering, so
    // that the client knows the place when its screen opens.
    void EnterHometown() {
        const auto placed =
            Scope().Get<PlayerApi>().PlacePersonalSettlement(GiveCard(Known::Cards.Hometown), 52.5, 13.4);
        game.WaitUntil([&] { return placed.Success(); });
        Refresh();
        Enter("GoldenSettlementViewUI");
    }
    bool Knows(const char* step) { return Scope().Get<InventoryManager>().IsTutorialStepCompleted(step); }

    PlayedGame game;
};

TEST_F(SettlementLessonsTest, TheFirstVisitIsExplained) {
    Enter("SettlementViewUI");
    // While the town is being explained, the buttons are kept away.
    EXPECT_FALSE(game.ui.Visible("buttons"));
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("This is the town center."));
    EXPECT_TRUE(Knows(MainTutorialSteps::FIRST_COMMUNITY_SETTLEMENT));
}

TEST_F(SettlementLessonsTest, TheFirstDiceAreThrownAtHome) {
    const auto placed =
        Scope().Get<PlayerApi>().PlaceSoloSettlement(GiveCard(Known::Cards.SoloSettlement), 52.5, 13.4, true);
    game.WaitUntil([&] { return placed.Success(); });
    game.With([](Player& player) {  // that opens the dice and brings their quest
        player.FinishQuest(*player.World.Rule<Quest::QuestProto>("eb2fa385"));
    });
    Refresh();
    Enter("SoloSettlementViewUI");
    // Growing stays closed for now, so the dice are the way on.
    EXPECT_FALSE(game.ui.CanPress("growButton"));
    game.ui.Press("harvestDiceButton");
    game.WaitFor("throwArea");
    game.Run(1);
    game.ui.Drag("throwArea", {0, 500});
    // What the dice hit differs from throw to throw, so collecting gold is an optional stop on the
    // way to the explanation.
    game.WaitUntil([&] {
        if (game.ui.CanPress("collectButton")) game.ui.Press("collectButton");  // gold that they have hit
        return game.ui.Visible("continueButton");
    });
    EXPECT_THAT(game.ui.Read("rolledText"), testing::StartsWith("You rolled "));
    EXPECT_FALSE(game.ui.Visible("collectButton")) << "first it is explained";
    // Explanations and rewards can take turns, so either button is pressed when it can be, until
    // the step is known.
    game.WaitUntil([&] {
        if (game.ui.CanPress("continueButton")) game.ui.Press("continueButton");
        if (game.ui.CanPress("collectButton")) game.ui.Press("collectButton");
        return Knows(MainTutorialSteps::HARVEST_DICE);
    });
}

TEST_F(SettlementLessonsTest, AHometownExplainsWhatIsOpenedFirst) {
    EnterHometown();
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("Welcome home!"));
    // Waits for the first text and then presses on until no more follow. The run after each press
    // gives the next one time to appear.
    const auto listen = [&] {
        game.WaitFor("continueButton");
        while (game.ui.CanPress("continueButton")) {
            game.ui.Press("continueButton");
            game.Run(1);
        }
    };
    listen();
    // Building and growing have explanations of their own, each given when it is first opened.
    game.ui.Press("buildButton");
    listen();
    game.ui.Back();
    game.Run(1);
    game.ui.Press("growButton");
    game.Run(1);
    Scope().Get<SettlementScene>().TapFace(Scope().Get<SettlementScene>().Outlines().at(0)->index);
    game.Run(2);
    // Opening both parts is not the end of the lesson: a last banner waits on the way back.
    EXPECT_FALSE(Knows(MainTutorialSteps::GOLDEN_SETTLEMENT_INTERNAL));
    // Goes back screen by screen until that banner shows, however many screens the tap on the tile
    // has opened.
    while (!game.ui.Visible("banner")) {
        game.ui.Back();
        game.Run(1);
    }
    listen();
    EXPECT_TRUE(Knows(MainTutorialSteps::GOLDEN_SETTLEMENT_INTERNAL));
}

TEST_F(SettlementLessonsTest, WhoKnowsTheOldStoryIsWelcomedHomeAsWell) {
    // Changed only on the server, because EnterHometown refreshes before it opens the screen.
    game.With([](Player& player) { player.Learn("INTRO_TUTORIAL_V2"); });
    EnterHometown();
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("Welcome home!"));
}

// The leaving dice take no light from it.
TEST_F(SettlementLessonsTest, WhatTakesCardsStandsOutRightAfterTheFirstDice) {
    game.With([](Player& player) { player.Learn("INTRO_TUTORIAL_V2"); });
    Refresh();
    Enter("SettlementViewUI");
    // Plays the lesson by pressing the first button in the list that can be pressed, one per
    // check, and by throwing the dice when their area is open. It ends when the tutorial asks for
    // a building to be tapped.
    game.WaitUntil(
        [&] {
            for (const char* button :
                 {"continueButton", "collectButton", "confirmButton", "harvestDiceButton"})
                if (game.ui.CanPress(button)) {
                    game.ui.Press(button);
                    break;
                }
            if (game.ui.CanPress("throwArea")) {
                game.Run(1);
                // Asked again after the pause, as the area may have closed in the meantime.
                if (game.ui.CanPress("throwArea")) game.ui.Drag("throwArea", {0, 500});
            }
            return Tutorial::CurrentState() == TutorialState::Phase4eTapBuilding;
        },
        120);
    game.Run(2);
    EXPECT_TRUE(Scope().Get<SettlementScene>().Light().IsDark());
    // The plots have to be on the dice's layer while the rest is dark. The dice are leaving at
    // this point and must not take that away.
    EXPECT_EQ(Scope().Get<SettlementScene>().Plots().at(0)->Host().Layer(), Layers::SettlementViewDice);

    const auto ofBuildings = testing::HasSubstr("Every building takes your cards.");
    EXPECT_THAT(game.ui.Dump(), ofBuildings);
    // Another screen on top hides the text without ending the step. Going back has to restore both
    // the text and the darkness.
    Scope().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"DevCardInventory"});
    game.Run(2);
    EXPECT_THAT(game.ui.Dump(), testing::Not(ofBuildings)) << "the player looks at something else";
    game.ui.Back();
    game.Run(2);
    EXPECT_THAT(game.ui.Dump(), ofBuildings);
    EXPECT_TRUE(Scope().Get<SettlementScene>().Light().IsDark());
}

}  // namespace
}  // namespace Orvex::StandIns
