/*
 * Plays a harvest from the dice to the last reward, and checks the tables and the dice physics it
 * rests on. Most tests open a settlement, go to the dice tray, fix the faces or swipe, and then
 * press through the reward panels until the settlement's own button is back. Afterwards the
 * balances of server and client are compared, because rewards are shown one by one on the client
 * while the server has booked them already. Other tests break the course on purpose, with
 * refusals, lost replies, other screens or a town out of range, and expect the same clean end.
 */
#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "dice/DiceHelper.h"
#include "dice/DiceTray.h"
#include "engine/net/Http.h"
#include "engine/render/Image.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/math/Random.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/tests/TextMessage.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/FTUEHarvestUIModule.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/harvest/PlacePicture.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/scene/SettlementScene.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiRangeTracker.h"

namespace Orvex::StandIns {
namespace {

using Inventory::BuildingRewardsProto;

TEST(HarvestTables, SeveralRewardsOfABuildingAreOne) {
    const std::vector<BuildingRewardsProto> rewards{
        TextMessage<BuildingRewardsProto>(
            "loot_package { xp: 5 currencies { ore: 100 road: 1 } card_id: 'mill' }"),
        TextMessage<BuildingRewardsProto>(
            "loot_package { xp: 7 currencies { ore: 50 gold: 2 } card_id: 'game' }"),
        TextMessage<BuildingRewardsProto>("loot_package { currencies { ore: 1 } }"),
        TextMessage<BuildingRewardsProto>("loot_package { currencies { ore: 1 } }")};
    // Tells which cards are dice games. Such a card isn't part of the combined reward, so 'game'
    // is missing from each expected list.
    const auto isDiceGame = [](const std::string& id) { return id == "game"; };
    // The first case has four rewards for two effects, so the first two count: 100 + 50 ore and 5
    // + 7 xp. In the second, three rewards don't divide by two and all of them are added up,
    // giving 151.
    const struct {
        size_t count;
        int effects, ore, xp;
        std::vector<std::string> cards;
    } cases[] = {{4, 2, 150, 12, {"mill"}},  // two throws' worth: only the first counts
                 {3, 2, 151, 12, {"mill"}},  // no whole number of throws
                 {4, 0, 152, 12, {"mill"}},  // gives nothing by itself
                 {1, 2, 100, 5, {"mill"}}};
    for (const auto& one : cases) {
        const auto sum =
            Combined(std::span(rewards).first(one.count), one.effects, isDiceGame).loot_package();
        EXPECT_EQ(sum.currencies().ore(), one.ore) << one.count;
        EXPECT_EQ(sum.xp(), one.xp) << one.count;
        EXPECT_THAT(sum.card_id(), testing::ElementsAreArray(one.cards)) << one.count;
    }
}

TEST(HarvestTables, TwoTilesChargeTheBuildingBetweenThem) {
    const std::vector<BuildingRewardsProto> rewards{
        TextMessage<BuildingRewardsProto>("building_meter_update { meter: 1 limit: 5 }"),
        TextMessage<BuildingRewardsProto>("building_meter_update { meter: 2 limit: 5 }")};
    // A meter is a state and not an amount, so 1 and 2 give 2 and not 3.
    EXPECT_EQ(Combined(rewards, 1, [](const auto&) { return false; }).building_meter_update().meter(), 2);
}

class HarvestTest : public testing::Test {
protected:
    HarvestTest() {
        // The player has to exist in the server's world under the same name as the account, and
        // both have to be set before the login.
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
    }
    template <class T>
    T& The() {
        return game.game.Scene().Get<T>();
    }
    void OpenDice(const char* settlement = "SettlementViewUI") {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{settlement});
        ThrowDice();
    }
    // Goes as far as the tray with dice ready to be taken. The throw itself is left to the tests,
    // which swipe or set the faces.
    void ThrowDice() {
        game.WaitFor("harvestDiceButton");
        game.Run(2);
        game.ui.Press("harvestDiceButton");
        game.WaitFor("throwArea");
        game.Run(1);
    }
    // The first tray that the loop finds. Tests that add trays of their own keep references to
    // those instead.
    DiceTray& Tray() { return *game.game.loop.FindAll<DiceTray>().at(0); }
    // Takes everything, one after the other.
    int Collect() {
        // Counts the panels that were collected. The condition acts as it waits: it presses
        // whatever can be pressed and ends when there is nothing to collect and the settlement's
        // dice button is back. The step to the robber is confirmed but not counted.
        int panels = 0;
        game.WaitUntil([&] {
            if (game.ui.CanPress("confirmButton")) game.ui.Press("confirmButton");  // to the robber
            if (!game.ui.CanPress("collectButton")) return game.ui.Visible("harvestDiceButton");
            game.ui.Press("collectButton");
            ++panels;
            return false;
        });
        return panels;
    }
    // What has to hold after a harvest, however it ended: both sides have the same balances, plots
    // can be focused again, and gravity is back at its usual value. The second beforehand lets
    // late updates come in.
    void ExpectAgreement() {
        game.Run(1);
        game.With([&](Player& player) {
            const auto &server = player.Account.balances(), &client = The<PlayerInventoryUpdate>().Balances();
            EXPECT_EQ(server.SerializeAsString(), client.SerializeAsString());
        });
        EXPECT_TRUE(The<SettlementScene>().CanFocus);
        EXPECT_FLOAT_EQ(The<Physics>().gravity.y, -9.81f);
    }

    PlayedGame game;
};

TEST_F(HarvestTest, AThrowPaysWhatItsTilesGive) {
    OpenDice();
    // A short pull downwards is no throw, so the dice have to stay where they are. The long one
    // upwards releases them.
    game.ui.Drag("throwArea", {0, -20});
    game.Run(0.5);
    EXPECT_FALSE(Tray().IsThrown()) << "that was no throw";
    game.ui.Drag("throwArea", {0, 500});
    game.WaitUntil([&] { return Tray().IsSettled(); }, 5);
    // The clock may run faster while dice roll, and it has to be back at normal speed once they
    // lie still.
    EXPECT_EQ(game.game.loop.clock.scale, 1);
    // Some number that pays.
    const auto& tiles = The<SettlementModel>().Tiles();
    const auto faction = The<PlayerApi>().PlayerFaction();
    int chit = 0;
    // Looks for a bought tile with a resource that belongs to the player's side. Seven is left out
    // because it brings the robber instead of paying. If several fit, the last one is taken.
    for (const auto& [face, tile] : tiles)
        if (tile.purchased() && tile.resource() && tile.faction() == faction && tile.chit_value() != 7)
            chit = int(tile.chit_value());
    ASSERT_GT(chit, 1);
    // Splits the number into two valid faces: 9 becomes 4 and 5, 12 becomes 6 and 6. This replaces
    // what the throw showed, so the result doesn't hang on chance.
    Tray().SetFaces(chit / 2, chit - chit / 2);
    const auto before = The<PlayerInventoryUpdate>().Balances();
    EXPECT_GT(Collect(), 0);
    ExpectAgreement();
    EXPECT_GT(ResourceTotal(The<PlayerInventoryUpdate>().Balances()), ResourceTotal(before));
}

TEST_F(HarvestTest, WhatComesAfterTheFirstTileCanBeTakenAtOnce) {
    OpenDice();
    Tray().SetFaces(5, 5);
    const int before = ResourceTotal(The<PlayerInventoryUpdate>().Balances());
    // Single rewards are collected until the button for all the rest shows up, since it isn't
    // offered for the first one.
    game.WaitUntil([&] {
        const bool isThere = game.ui.CanPress("collectAllButton");
        if (!isThere && game.ui.CanPress("collectButton"))
            game.ui.Press("collectButton");  // gold, now and then
        return isThere;
    });
    game.ui.Press("collectAllButton");
    // One step lets the press take effect. Without it the first look below could still find the
    // old panel.
    game.Step();
    game.WaitUntil([&] {
        // Checked on every look during the wait, because no single panel may come up in between
        // once all was taken.
        EXPECT_FALSE(game.ui.CanPress("collectButton"));
        return game.ui.Visible("harvestDiceButton");
    });
    ExpectAgreement();
    EXPECT_GT(ResourceTotal(The<PlayerInventoryUpdate>().Balances()), before);
}

TEST_F(HarvestTest, ASevenBringsTheRobber) {
    OpenDice();
    // Three and four make seven, and Collect confirms the step to the robber on the way.
    Tray().SetFaces(3, 4);
    EXPECT_GE(Collect(), 1);
    ExpectAgreement();
}

// Their harvests pay as well when there is no more room for it.
TEST_F(HarvestTest, APlayersOwnTownsPayForASevenToo) {
    std::string solo, home;
    game.With([&](Player& player) {
        solo = player.GiveCard(Known::Cards.SoloSettlement);
        home = player.GiveCard(Known::Cards.Hometown);
        // A limit of one resource leaves no room at all.
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(1);
    });
    const auto first = The<PlayerApi>().PlaceSoloSettlement(solo, 52.5, 13.4, true);
    const auto second = The<PlayerApi>().PlacePersonalSettlement(home, 52.5, 13.4);
    game.WaitUntil([&] { return first.Success() && second.Success(); });
    const auto refresh = The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refresh.Done(); });
    int collected = 0;
    // The subscription belongs to this owner. It is declared after the counter and so goes first,
    // before the counter that the handler writes to.
    Owner ear;
    game.game.Scene().SignalsFor<DiceTossFinished>().Handlers<DiceTossFinished>().Add(
        ear, [&](const DiceTossFinished& signal) { collected += signal.RewardsCollected; });
    for (const char* town : {"GoldenSettlementViewUI", "SoloSettlementViewUI"}) {
        OpenDice(town);
        Tray().SetFaces(3, 4);
        EXPECT_GT(Collect(), 0) << town;
        ExpectAgreement();
        game.ui.Press("exitButton");
        // The first town has to be closed before the next one is opened in the same scene.
        game.WaitUntil([&] { return !The<SettlementScene>().IsOpen(); });
    }
    // One reward from each of the two towns.
    EXPECT_EQ(collected, 2);
}

TEST_F(HarvestTest, DiceInTheAirAreGoneWithTheTown) {
    constexpr const char* kTown = "oakbridge-0";
    auto& places = *game.game.loop.FindAll<MapObjects>().at(0);
    // True once the town is on the map and the player has come near enough to enter it. The null
    // check comes first because the map may not have loaded it yet.
    const auto isThere = [&] {
        const IPoiEnterable* town = places.FindEnterable(kTown);
        return town && town->InRange();
    };
    // The player has to walk there, as the town is opened from the map and closes again when it
    // gets out of range.
    game.outside.plugin.Walk(1.5, 3);
    game.WaitUntil(isThere);
    game.outside.plugin.Walk(0, 0);
    game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(kCommunityView.With(places.GetMapEntity(kTown)));
    ThrowDice();
    int aborted = 0;
    Owner ear;
    game.game.Scene().SignalsFor<DiceTossAborted>().Handlers<DiceTossAborted>().Add(ear, [&] { ++aborted; });
    game.ui.Drag("throwArea", {0, 500});
    game.WaitUntil([&] { return Tray().IsThrown(); }, 1);
    // Shows that the dice are caught in mid-roll: the clock is still sped up, and the abort has to
    // undo that.
    EXPECT_GT(game.game.loop.clock.scale, 1);
    auto& range = *places.Find(kTown)->GetInChildren<PoiRangeTracker>(true);
    // Puts the town far away instead of letting the player walk, so that it is out of range within
    // a single step.
    range.Host().SetPosition({1e5f, 0, 0});
    range.UpdateRange();
    game.Step();
    EXPECT_EQ(aborted, 1);
    EXPECT_EQ(game.game.loop.clock.scale, 1);
    ExpectAgreement();
}

TEST_F(HarvestTest, APhotoOfTheTownLiesInTheTray) {
    game.With([](Player& player) {
        auto& town = *player.World.EditPlace("oakbridge-0")->mutable_object()->mutable_static_object();
        town.set_image_url("https://example.com/town");
    });
    // Answers each request with a small picture, so the test needs no network. It has to be in
    // place before the dice are opened, as the tray asks for the photo then.
    game.game.device.Get<Http>().standIn = [](const HttpRequest&) {
        const auto png = Image(glm::ivec2(6, 2)).EncodePng();
        return std::optional(HttpReply{.status = 200, .body = {png.begin(), png.end()}});
    };
    OpenDice();
    PlacePicture& photo = *Tray().Host().GetInChildren<PlacePicture>();
    EXPECT_EQ(photo.Host().Children().size(), 1u);
    // An address that isn't on the web has to be ignored and the photo already there kept.
    photo.LoadImage("file:///etc/hostname");
    game.Run(1);
    EXPECT_EQ(photo.Host().Children().size(), 1u) << "only from the web";
}

TEST_F(HarvestTest, TheFirstRollIsSetAgainstAnother) {
    auto& canvas = game.game.Scene().Get<Node>().Create<Canvas>();
    auto& lesson = canvas.Host().Create<FTUEHarvestUIModule>();
    // Two and twelve are set against each other. For a seven the signs hold 1 and 2 while the text
    // still says 7, so sign and text aren't always the same number.
    const struct {
        int red, yellow, rolled, notRolled;
        const char* text;
    } cases[] = {{3, 4, 1, 2, "You rolled 7"}, {1, 1, 2, 12, "You rolled 2"}, {6, 6, 12, 2, "You rolled 12"}};
    for (const auto& one : cases) {
        // Also called before the first Init, so closing a lesson that was never opened has to do
        // nothing.
        lesson.Close();
        lesson.Init(one.red, one.yellow);
        game.Run(1.2);
        EXPECT_EQ(game.ui.Get<ChitUi>("rolled").Value(), one.rolled);
        EXPECT_EQ(game.ui.Get<ChitUi>("notRolled").Value(), one.notRolled);
        EXPECT_EQ(game.ui.Read("rolledText"), one.text);
    }
}

TEST_F(HarvestTest, ALostReplyIsToldAndEndsTheHarvest) {
    OpenDice();
    Tray().SetFaces(2, 3);
    game.WaitUntil([&] {
        // Set again on every look, so the fault is in force whenever the harvest request goes out.
        // It is lifted below, before the panel is closed, so that the way back works.
        game.outside.plugin.Misbehave(Fault::ServerError);
        return game.ui.CanPress("closeButton");
    });
    game.outside.plugin.Misbehave(Fault::None);
    EXPECT_EQ(game.ui.Read("errorDescriptionText"), "Server delay, try again shortly.");
    game.ui.Press("closeButton");
    game.WaitFor("harvestDiceButton");
    ExpectAgreement();
}

TEST_F(HarvestTest, AThrowPaysAlsoWhenTheAnswerGotLost) {
    int collected = 0;
    Owner ear;
    game.game.Scene().SignalsFor<DiceTossFinished>().Handlers<DiceTossFinished>().Add(
        ear, [&](const DiceTossFinished& signal) { collected += signal.RewardsCollected; });
    OpenDice();
    // Only the harvest is hit, and what is lost is its answer. The reward still has to be paid,
    // and paid once.
    game.outside.plugin.Misbehave(Fault::Unanswered, int32_t(Method::HARVEST_SETTLEMENT), 11);
    Tray().SetFaces(5, 5);
    Collect();
    ExpectAgreement();
    EXPECT_EQ(collected, 1);
}

TEST_F(HarvestTest, EveryWayOutLeadsToTheSettlement) {
    OpenDice();
    game.ui.Back();
    game.WaitFor("harvestDiceButton");
    ExpectAgreement();
    game.Run(1);
    game.ui.Press("harvestDiceButton");
    game.WaitFor("throwArea");
    game.Run(0.3);
    // Leaving this early has to work although there are no dice to put away yet.
    game.ui.Back();  // before the dice are there
    game.WaitFor("harvestDiceButton");
    game.Run(1);

    game.outside.server.refused = {int(Method::HARVEST_SETTLEMENT)};
    // The refusal is told in both rounds. In the second the player has opened the settings
    // meanwhile, so the message comes up over another screen, and one more step back is needed to
    // reach the settlement.
    for (const bool looksElsewhere : {false, true}) {
        game.Run(1);
        game.ui.Press("harvestDiceButton");
        game.WaitFor("throwArea");
        game.Run(1);
        Tray().SetFaces(2, 3);
        if (looksElsewhere)
            game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kSettings});
        game.WaitFor("okButton");
        game.ui.Press("okButton");
        game.Run(1);
        if (looksElsewhere) game.ui.Back();
        game.WaitFor("harvestDiceButton");
        ExpectAgreement();
    }

    // Both screens are asked for without a frame between them, so the settings lie over a harvest
    // that has barely begun. When that harvest then reports its end, going back still has to lead
    // to the settlement.
    for (const char* screen : {"SettlementSpecialBuildingHarvest", "Settings"})
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{screen});
    game.Run(1);
    game.game.Scene().SignalsFor<RewardsFinsihed>().Fire(RewardsFinsihed{});
    game.Run(1);
    game.ui.Back();
    game.WaitFor("harvestDiceButton");
}

// Many trays at once, each with its own swipe.
TEST_F(HarvestTest, DiceAreFairAndComeToRest) {
    // A fixed seed makes each run throw the same dice, so the limits below either hold or fail for
    // good.
    SharedRandom().seed(42);
    OpenDice();
    constexpr int kRounds = 10, kTrays = 50;
    std::array<int, 6> seen{};
    int slowRounds = 0;
    for (int round = 0; round < kRounds; ++round) {
        std::vector<DiceTray*> trays;
        for (int i = 0; i < kTrays; ++i) {
            Node& node = The<SettlementScene>().Board().AddChild("Tray");
            // Trays stand 100 apart and away from the settlement's own, so the dice of one don't
            // meet those of another.
            node.SetLocalPosition({100 * (i + 1), 300, 0});
            auto& tray = node.Add<DiceTray>();
            trays.push_back(&tray);
            tray.ShowDice();
        }
        game.Run(1);
        for (size_t i = 0; i < trays.size(); ++i) {
            auto& throws = trays[i]->Throws();
            // Spreads the swipes: sideways from -150 to 120 in steps of 30, and upwards from 200
            // for the first tray to 1180 for the fiftieth.
            const float side = float(i % 10) * 30 - 150, strength = 200 + 20 * float(i);
            const SwipeData swipe =
                throws.Swipes().Between({500, 500}, {500, 500}, {500 + side, 500 + strength}, {1080, 1920});
            // A ray straight down from above each die picks it up, as a finger moving over it
            // would. This has to happen before the swipe is completed, or there would be nothing
            // in hand to throw.
            for (size_t die : {0, 1}) {
                const glm::vec3 at = trays[i]->Die(die).Host().Position();
                trays[i]->Die(die).DraggedOverDice({at + glm::vec3(0, 9, 0), {0, -1, 0}});
            }
            throws.Swipes().OnSwipeCompleted.Run(swipe);
        }
        const double start = game.game.loop.clock.gameTime;
        game.WaitUntil([&] { return std::ranges::all_of(trays, &DiceTray::IsSettled); }, 6);
        // Adds one for each round whose slowest die took three seconds or more of game time.
        slowRounds += game.game.loop.clock.gameTime - start >= 3;
        for (DiceTray* tray : trays) {
            const DiceTray::Roll roll = tray->Read();
            ++seen[size_t(roll.First) - 1], ++seen[size_t(roll.Second) - 1];
            // Removed at once and not at the end of the frame, because the next round puts its
            // trays in the same places.
            tray->Host().DestroyNow();
        }
    }
    // Ten rounds of fifty trays with two dice are 1000 dice, so each face is expected about 166.7
    // times.
    constexpr float kExpected = float(2 * kRounds * kTrays) / 6;
    // Sums the squared deviations over the expected count, the usual chi-squared measure. Were
    // each face off by 10, it would be 6 * 100 / 166.7, about 3.6.
    float spread = 0;
    for (const int count : seen)
        spread += (float(count) - kExpected) * (float(count) - kExpected) / kExpected;
    EXPECT_LT(spread, 25) << "one of ten thousand fair series is that uneven";
    EXPECT_LE(slowRounds, 1) << "a die in a thousand may roll longer";
}

TEST_F(HarvestTest, DiceAreThrownOntoAnyFloorAsWell) {
    OpenDice();
    Node& node = The<SettlementScene>().Board().AddChild("Floor");
    // High above the settlement, so that its board and tray are out of the way of these dice.
    node.SetLocalPosition({0, 1000, 0});
    auto& floor = node.Add<DiceTray>(DiceGround::Floor);
    floor.ShowDice();
    game.Run(1);
    for (size_t die : {0, 1})
        floor.Die(die).DraggedOverDice({floor.Die(die).Host().Position() + glm::vec3(0, 9, 0), {0, -1, 0}});
    SwipeManager& swipes = floor.Throws().Swipes();
    swipes.OnSwipeCompleted.Run(swipes.Between({500, 500}, {500, 500}, {500, 1300}, {1080, 1920}));
    game.WaitUntil([&] { return floor.IsSettled(); }, 6);
    for (size_t die : {0, 1}) {
        const glm::vec3 at = floor.Die(die).Host().LocalPosition();
        // A die that lies flat has its centre half an edge above the floor. Positions are local to
        // the tray, so the height of the node doesn't matter.
        EXPECT_NEAR(at.y, Dice::kHalf, 1.5f);
        EXPECT_LT(std::hypot(at.x, at.z), 60) << "still in sight";
    }
    EXPECT_FALSE(floor.Read().HitGold);
}

TEST_F(HarvestTest, GoldCountsOnlyWhenADieComesToRestOnIt) {
    OpenDice();
    DiceTarget& coin = Tray().Coin();
    // Two dice may lie on the coin, so activations are counted. The first call comes with nothing
    // on it and must not go below zero: the count runs 0, 1, 2, 1. Had it begun at -1, it would
    // end at 0 and the coin would be off.
    coin.Deactivate();
    coin.Activate();
    coin.Activate();
    coin.Deactivate();
    EXPECT_TRUE(coin.IsActivated()) << "the other one still lies there";
    Tray().SetFaces(2, 3);
    game.Run(0.1);
    EXPECT_TRUE(Tray().Read().HitGold);
    game.WaitFor("amount");
    // The sign at the front marks the amount as a gain; the number behind it is left open.
    EXPECT_EQ(game.ui.Read("amount").at(0), '+');
    Collect();
    ExpectAgreement();
}

TEST(DiceHelper, ForcesOfASwipe) {
    using namespace DiceHelper;
    EXPECT_EQ(DeltaPositionToVelocity(-3, 1, false), 5000);
    // Lengths up to 1 give the least speed, 5000, and so do negative ones. Above that it grows
    // with the logarithm, so a length of e adds 4000.
    EXPECT_EQ(DeltaPositionToVelocity(1, 1, false), 5000);
    EXPECT_NEAR(DeltaPositionToVelocity(std::exp(1.f), 1, false), 9000, 0.01f);
    EXPECT_EQ(GetForceVector({-9, 0, 0}, 5000, true), glm::vec3(-5000, 5000, 5000));
    // Takes from each pair the part that is larger without its sign, but keeps the sign: -3 beats
    // 2, and -4 beats 2.
    EXPECT_EQ(AbsVectorMax({-3, 1, 2}, {2, 1, -4}), glm::vec3(-3, 1, -4));
    EXPECT_EQ(CalculateCameraOffsetPosition(1.5f), glm::vec3(0));
    EXPECT_EQ(CalculateCameraOffsetPosition(3), glm::vec3(0, 8, -8));
    // Dividing by zero gives 0 here, so a swipe that took no time doesn't end in infinite force.
    EXPECT_EQ(SaferDivision(4, 0), 0);
}

}  // namespace
}  // namespace Orvex::StandIns
