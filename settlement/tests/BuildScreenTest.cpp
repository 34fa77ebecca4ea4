/*
 * Plays the build screen from start to end against a simulated server, pressing widgets by name
 * and reading their texts. A test usually changes the server's player directly, refreshes the
 * client, enters a settlement, chooses a plot and then waits for either the offer or the
 * celebration. Game time passes only as the tests run it, by a number of seconds or until a
 * condition holds. One fixture plays in a prepared settlement, the other with a newcomer for whom
 * lessons are still due. Two tests check the wording of benefits on hand-made buildings without
 * opening a screen.
 */
#include <gmock/gmock.h>

#include "app/widgets/Carousel.h"
#include "economy/cards/BuildingBenefits.h"
#include "engine/audio/Audio.h"
#include "guide/TutorialSignals.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryManager.h"
#include "services/player/PlayerApi.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/construction/DeckListView.h"
#include "settlement/construction/PersonalSettlementViewBuffer.h"
#include "settlement/scene/ProgressText.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

class BuildScreenTest : public PlayedSettlement {
protected:
    // The uid of the last one.
    std::string GiveCards(const char* id, int count) {
        // Stays empty if the count is 0, as no card is given then.
        std::string uid;
        game.With([&](Player& player) {
            for (int i = 0; i < count; ++i) uid = player.GiveCard(id);
        });
        // The cards were put straight into the server's player, so the client has to fetch them
        // before it can offer them.
        Refresh();
        return uid;
    }
    // With a finger on a free plot.
    HexVertIndex OpenAt(const char* card) {
        // Throws if the board has no free plot, which ends the test here and not at some later
        // wait.
        const HexVertIndex plot = BoardRules::BuildableVerts(Model()).at(0);
        // The signal is fired directly, so the test doesn't depend on where the camera shows the
        // plot.
        game.game.Scene().SignalsFor<HexVertSelectedSignal>().Fire(
            HexVertSelectedSignal{.Vertex = plot, .SuggestedCardId = card, .IsIndexEmpty = true});
        game.Run(0.4);
        EXPECT_FALSE(game.ui.CanPress("confirmButton")) << "by a finger that hasn't paused";
        WaitForOffer();
        return plot;
    }
    // Being visible isn't enough for a press, so another second lets the panel settle.
    void WaitForOffer() {
        game.WaitUntil([&] { return game.ui.Visible("confirmButton"); });
        game.Run(1);
    }
    // Leaves the celebration and returns once the next offer stands, so a test can read or press
    // confirmButton straight away.
    void Continue() {
        game.WaitFor("continueButton");
        game.Run(1);
        game.ui.Press("continueButton");
        WaitForOffer();
    }
};

TEST_F(BuildScreenTest, CardsBecomeBuildingsAndRaiseThem) {
    // One card builds the mill and the other six are exactly what level 2 asks for.
    GiveCards("windmill-card", 7);
    Enter();
    const HexVertIndex plot = OpenAt("windmill-card");
    EXPECT_EQ(game.ui.Read("confirmButton"), "Build");
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
    game.WaitFor("continueButton");
    EXPECT_EQ(game.ui.Read("name"), "Windmill");
    Continue();

    // Some of the cards bring it closer, the rest makes the next level.
    EXPECT_EQ(game.ui.Read("confirmButton"), "Play 6");
    // One card fewer, so five of six are played. That stays short of the level, which is why the
    // offer is awaited next and not a celebration.
    game.ui.Press("subtractButton");
    game.Run(0.5);
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Model().Plot(plot)->contributed() == 5; });
    WaitForOffer();
    EXPECT_EQ(game.ui.Read("panel/count"), "5 of 6");
    // The last card makes it six of six and raises the mill to level 2.
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Model().Plot(plot)->level() == 2; });
    game.WaitFor("continueButton");
    EXPECT_EQ(game.ui.Read("title"), "Level 2");
    Continue();
    // The path picks the build screen's back button, as the settlement's own screen has a
    // backButton too.
    game.ui.Press("SettlementViewUiBuildGrow/backButton");
    game.WaitFor("exitButton");
}

TEST_F(BuildScreenTest, NothingElseCanBePressedWhileACardIsBuilt) {
    GiveCards("windmill-card", 1);
    Enter();
    const HexVertIndex plot = OpenAt("windmill-card");
    // Throws if the game has no such buffer, so the dereference needs no check of its own.
    auto& buffer = *game.game.loop.FindAll<PersonalSettlementViewBuffer>().at(0);
    std::vector<bool> completed;
    buffer.OnCompleteLoading.Add(buffer, [&](bool isComplete) { completed.push_back(isComplete); });
    game.ui.Press("confirmButton");
    game.Run(0.5);
    EXPECT_FALSE(game.ui.CanPress("SettlementViewUiBuildGrow/backButton"));
    // A single false after half a second: the buffer has started loading and hasn't finished.
    EXPECT_EQ(completed, std::vector{false});
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
    game.Run(0.5);
    // Comparing the whole list also proves that loading began and ended once, in this order.
    EXPECT_EQ(completed, (std::vector{false, true}));
}

TEST_F(BuildScreenTest, PlotsShineWhileOneIsChosenAndFireworksGreetTheBuilding) {
    const auto shining = [this] {
        return std::ranges::count_if(Scene().Plots(), [](auto* plot) { return plot->Rays().IsShown(); });
    };
    // The count of matching events serves as a truth value: 0 means that the sound is not among
    // the last posted.
    const auto isHeard = [this](const char* sound) {
        return std::ranges::count(game.game.Scene().Get<Audio>().LastPosted(), sound, &Audio::Posted::event);
    };
    GiveCards("windmill-card", 1);
    Enter();
    EXPECT_EQ(shining(), 0);
    const HexVertIndex plot = OpenAt("windmill-card");
    // A count of one together with the check of the chosen plot shows that no other plot shines.
    EXPECT_EQ(shining(), 1);
    EXPECT_TRUE(Scene().GetPlot(plot)->Rays().IsShown());
    // Checked before building too, so that the same sound found later must come from the
    // celebration.
    EXPECT_FALSE(isHeard("play_stg_confetti"));
    game.ui.Press("confirmButton");
    game.WaitFor("continueButton");
    EXPECT_TRUE(isHeard("play_gn_success_confetti"));
    EXPECT_TRUE(isHeard("play_stg_confetti"));
    EXPECT_EQ(shining(), 0);
}

TEST_F(BuildScreenTest, AFingerChoosesThePlace) {
    GiveCards("windmill-card", 1);
    Enter();
    game.ui.Press("buildButton");
    game.Run(0.4);
    game.ui.Press("confirmButton");  // at once: first it asks for the place
    game.Run(2);
    // The last plot in the scene's list, whereas OpenAt takes the first buildable one. The place
    // has to come from the tap.
    const HexVertIndex plot = Scene().Plots().back()->index;
    game.ui.Tap(Scene().GetPlot(plot)->Host());
    // Nothing presses confirmButton again: the earlier press still counts, and the tap on the plot
    // starts the building.
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
}

TEST_F(BuildScreenTest, WaitingTextsCountUpToThreeDots) {
    auto& label = game.game.Scene().Get<Node>().Create<Label>();
    label.SetText("Wait..");
    label.Host().Add<ProgressText>();
    // Texts change every half second. Starting a quarter second in puts each reading midway
    // between two changes, at 0.25, 0.75, 1.25, 1.75 and 2.25 seconds.
    game.Run(0.25);
    // The count goes on from the two dots already in the label, and after three it returns to
    // none.
    for (const char* text : {"Wait..", "Wait...", "Wait", "Wait.", "Wait.."}) {
        EXPECT_EQ(label.Text(), text);
        game.Run(0.5);
    }
}

TEST_F(BuildScreenTest, WhatTheServerRefusesIsNotCelebrated) {
    const std::string last = GiveCards("brickyard-card", 1);
    Enter();
    const HexVertIndex plot = OpenAt("brickyard-card");
    // Taken away on the server without a refresh, so the client still offers a card that the
    // server will refuse.
    game.With([&](Player& player) { player.Remove<Inventory::CardItemProto>(last); });
    game.ui.Press("confirmButton");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("confirmButton"));  // the server works
    // After the refusal the offer returns by itself, with no celebration to dismiss.
    WaitForOffer();
    EXPECT_FALSE(game.ui.Visible("continueButton"));
    EXPECT_FALSE(Scene().GetBuilding(plot));
}

TEST_F(BuildScreenTest, HometownsGrowForGoldAndGiveCardsBack) {
    std::string home;
    game.With([&](Player& player) {
        home = player.GiveCard(Known::Cards.Hometown);
        player.Give(Resource::GOLD, 5000);
    });
    // The placement runs as a request, so its handle is kept and watched until it succeeds; there
    // is no hometown to enter before that.
    const auto placed = game.game.Scene().Get<PlayerApi>().PlacePersonalSettlement(home, 52.5, 13.4);
    game.WaitUntil([&] { return placed.Success(); });
    // One card builds the mill and the other raises it. The refresh inside also brings the client
    // up to date after the gold was given.
    GiveCards("windmill-card", 2);
    Enter("GoldenSettlementViewUI");
    const HexVertIndex plot = OpenAt("windmill-card");
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
    Continue();
    // Only the end is compared, because in a hometown a price stands before the word.
    EXPECT_THAT(game.ui.Read("confirmButton"), testing::EndsWith("Build"));
    EXPECT_EQ(game.ui.Read("panel/count"), "0 of 1");
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Model().Plot(plot)->level() == 2; });
    Continue();

    // Taking a building down needs two presses: this one brings up removeCardButton, which does
    // the removing.
    game.ui.Press("removeButton");
    game.WaitFor("removeCardButton");
    game.Run(1);
    game.ui.Press("removeCardButton");
    game.WaitUntil([&] { return !Scene().GetBuilding(plot); });
    EXPECT_TRUE(game.ui.Visible("refund"));
    WaitForOffer();
    // The plot is free again in the scene, not just without its building.
    EXPECT_TRUE(Scene().GetPlot(plot));
    // The word is Build and not Craft, which a player without the card would read, so a card has
    // come back.
    EXPECT_EQ(game.ui.Read("confirmButton"), "5 Build");
}

TEST_F(BuildScreenTest, TheFirstSettlementIsBuiltAlike) {
    std::string solo;
    game.With([&](Player& player) { solo = player.GiveCard(Known::Cards.SoloSettlement); });
    const auto placed = game.game.Scene().Get<PlayerApi>().PlaceSoloSettlement(solo, 52.5, 13.4, true);
    game.WaitUntil([&] { return placed.Success(); });
    GiveCards("sawmill-card", 1);
    Enter("SoloSettlementViewUI");
    const HexVertIndex plot = OpenAt("sawmill-card");
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
    Continue();
    // The second press goes towards the next level: the plot counts one contributed card, and no
    // celebration comes in between.
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Model().Plot(plot)->contributed() == 1; });
    WaitForOffer();
    // The number needed is left open, so the test doesn't depend on this building's costs.
    EXPECT_THAT(game.ui.Read("panel/count"), testing::StartsWith("1 of "));
}

TEST_F(BuildScreenTest, TheTownCentreRises) {
    GiveCards(Known::Cards.TownCenter, 40);
    Enter();
    const int level = Model().TownHall().level();
    // The default face index stands for the town centre, which has no plot of its own to choose.
    game.game.Scene().SignalsFor<HexFaceSelectedSignal>().Fire(HexFaceSelectedSignal{.Face = {}});
    WaitForOffer();
    // One press may not reach the next level, so it keeps pressing until the celebration shows.
    // The limit of 20 rounds of 4 seconds ends the loop after 80 seconds at most, and the level
    // check then fails if nothing rose.
    for (int i = 0; i < 20 && !game.ui.Visible("continueButton"); ++i) {
        // The button is hidden while the server works, and in such a round the loop just waits.
        if (game.ui.Visible("confirmButton")) game.ui.Press("confirmButton");
        game.Run(4);
    }
    // Exactly one level, as the loop stops at the first celebration.
    EXPECT_EQ(Model().TownHall().level(), level + 1);
    EXPECT_EQ(game.ui.Read("title"), "It is now level " + std::to_string(level + 1) + "!");
    Continue();
    EXPECT_THAT(game.ui.Read("panel/title"), testing::HasSubstr("Level " + std::to_string(level + 1)));
}

TEST_F(BuildScreenTest, BuildingSitesAreFollowedUntilThePlayerHasSeenEnough) {
    GiveCards("windmill-card", 1);
    Enter();
    const HexVertIndex plot = OpenAt("windmill-card");
    game.ui.Press("confirmButton");
    game.WaitUntil([&] { return Scene().GetBuilding(plot); });
    Continue();
    const auto open = [this] {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"BuildingTracker"});
        game.WaitFor("closeButton");
        game.Run(2);
    };
    open();
    // None of the six cards for level 2 has been played, since the one card given was used for
    // building.
    EXPECT_EQ(game.ui.Read("contributions"), "0/6");
    // The first press starts editing and the second, after the building is no longer tracked, ends
    // it.
    game.ui.Press("editDoneButton");
    game.Run(1);
    game.ui.Press("track");
    game.Run(1);
    game.ui.Press("editDoneButton");
    game.Run(1);
    EXPECT_TRUE(game.ui.Visible("noTracking"));
    game.ui.Press("closeButton");
    game.Run(1);
    // Opening the tracker afresh shows that the choice outlasts the screen on which it was made.
    open();
    EXPECT_TRUE(game.ui.Visible("noTracking"));
}

TEST_F(BuildScreenTest, TheListLeadsToACard) {
    Enter();
    game.ui.Press("buildButton");
    WaitForOffer();
    game.ui.Press("filterButton");
    game.WaitFor("okayButton");
    game.Run(1);
    // The dump holds the texts of the whole interface, so the search needs no row number.
    const std::string all = game.ui.Dump();
    EXPECT_THAT(all, testing::HasSubstr("Harbour"));  // one that the player doesn't hold
    game.ui.Press("showCardsOnly");
    game.Run(1);
    EXPECT_THAT(game.ui.Dump(), testing::Not(testing::HasSubstr("Harbour")));
    // Index 2 is the third row, so the filtered list needs at least three cards, which the
    // prepared player holds without being given more. The cast to a reference throws if the row is
    // of another type.
    auto& third = dynamic_cast<DeckListContent&>(*game.ui.Get<ListSection>("cards").ViewOf(2));
    const std::string title = third.title->Text();
    // Runs the handlers directly, so the row needn't be in reach of a finger.
    third.face->Clicked.Run();
    WaitForOffer();
    EXPECT_EQ(game.ui.Read("panel/title"), title);
}

TEST_F(BuildScreenTest, ALessonAboutSwipingLeavesOnlyTheCards) {
    GiveCards("windmill-card", 1);
    Enter();
    OpenAt("windmill-card");
    game.game.Scene().SignalsFor<TutorialSignals::InvokeSwipeTutorial>().Fire(
        TutorialSignals::InvokeSwipeTutorial{});
    EXPECT_FALSE(game.ui.CanPress("confirmButton"));
    EXPECT_FALSE(game.ui.CanPress("filterButton"));
    auto& cards = game.ui.Get<Carousel>("carousel");
    // Glides to whichever of the first two cards isn't current: from 0 to 1, and the second call
    // goes back to 0. Both calls are therefore real moves.
    cards.GlideTo(cards.Current() ? 0 : 1);
    game.Run(1);
    cards.GlideTo(cards.Current() ? 0 : 1);
    game.Run(1);
    // After two swipes the card can be built, while the filter stays locked. The check doesn't
    // tell whether one swipe would do.
    EXPECT_TRUE(game.ui.CanPress("confirmButton"));
    EXPECT_FALSE(game.ui.CanPress("filterButton"));
}

TEST_F(BuildScreenTest, ACardTellsWhatItsBuildingDoes) {
    GiveCards("windmill-card", 1);
    Enter();
    OpenAt("windmill-card");
    game.ui.Press("CardView/frame");
    // The detail panel has a confirmButton of its own, so the path is needed to tell it from the
    // one on the build screen.
    game.WaitFor("DetailViewPanel/confirmButton");
    EXPECT_EQ(game.ui.Read("header"), "When you tap it");
    game.Run(1);
    game.ui.Press("DetailViewPanel/confirmButton");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("DetailViewPanel"));
    // With the panel gone, the plain name means the build screen's button again, and the offer is
    // unchanged.
    EXPECT_EQ(game.ui.Read("confirmButton"), "Build");
}

TEST_F(BuildScreenTest, WhatIsPromisedIsGiven) {
    GiveCards(Known::Cards.Monument, 1);
    Enter();
    OpenAt(Known::Cards.Monument);
    // The same figure has to appear in the offer and, below, in the celebration.
    EXPECT_EQ(game.ui.Read("benefits/Label"), "+26");
    game.ui.Press("confirmButton");
    game.WaitFor("continueButton");
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("Victory points: +26"));
}

TEST_F(BuildScreenTest, NobodyIsToldToCraftWhatTheTownIsTooSmallFor) {
    // Without a treasury card in hand the button would offer Craft, so the ones the prepared
    // player may hold are removed and the client is refreshed.
    game.With([](Player& player) {
        for (const auto* card : player.All<Inventory::CardItemProto>())
            if (card->id() == "treasury-card") player.Remove<Inventory::CardItemProto>(card->uid());
    });
    Refresh();
    Enter();
    // The expected text holds only below level 2, so the test stops here if the prepared town is
    // larger.
    ASSERT_EQ(Model().TownHall().level(), 1);
    OpenAt("treasury-card");
    EXPECT_EQ(game.ui.Read("confirmButton"), "Craft");
    EXPECT_EQ(game.ui.Read("panel/text"), "Needs a town center of level 2 (Village).");
}

TEST_F(BuildScreenTest, PointsOfLaterLevelsAreToldAsABonus) {
    // Filled in by hand and passed straight to BuildingBenefits, so neither the server nor a
    // settlement has a part in it.
    Building::BuildingProto building;
    auto& points = *building.add_on_build();
    points.set_title_loc_key("Victory Points");
    auto& bonuses = *points.mutable_grant_vp_effect()->mutable_bonus_at_levels();
    // Level 3 is entered before level 2, yet the text must list the levels in ascending order.
    bonuses[3] = 10;
    bonuses[2] = 5;
    const auto& tells = game.game.Scene().Get<BuildingBenefits>();
    auto groups = tells.Groups(building);
    ASSERT_EQ(groups.size(), 1u);  // nothing under "When built"
    EXPECT_EQ(groups[0].title, "Victory point bonus");
    ASSERT_EQ(groups[0].benefits.size(), 1u);
    EXPECT_EQ(groups[0].benefits[0].text, "+5 VP at level 2\n+10 VP at level 3");

    // With a basic amount there are two groups, and the one for building comes before the bonus.
    points.mutable_grant_vp_effect()->set_amount_at_level("20");
    groups = tells.Groups(building);
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(groups[0].title, "When built");
    // The effect was the only one, so without it no empty group may remain.
    building.clear_on_build();
    EXPECT_TRUE(tells.Groups(building).empty());
}

TEST_F(BuildScreenTest, EffectsAreToldByWhatTheyBring) {
    using Building::BuildingEffect;
    const auto& tells = game.game.Scene().Get<BuildingBenefits>();
    Building::BuildingProto building;
    building.set_max_level(3);
    auto& ore = *building.add_on_roll();
    // The line break and the space after it must shrink to a single space, giving "Ore mine" in
    // the short titles.
    ore.set_combined_title("Ore\n mine");
    ore.mutable_grant_resource_effect()->set_resource_type(Resource::ORE);
    // Amounts are hundredths, listed by level: 10, 200 and 400 are shown as 0.1, 2 and 4. The same
    // effect on roll and on tap must appear once in Amounts.
    ore.mutable_grant_resource_effect()->set_amount_at_level("10,200,400");
    *building.add_on_tap() = ore;
    auto& bank = *building.add_on_build();
    bank.set_effect_loc_id("trade");
    bank.mutable_lower_exchange_rate_effect()->set_resource_type(Resource::ORE);
    building.add_on_build()->mutable_grant_xp_effect();
    // Added last but expected first in the list, as points come before other effects.
    building.add_on_build()->mutable_grant_vp_effect()->set_amount_at_level("1,2,3");

    const auto texts = [](const std::vector<Benefit>& benefits) {
        std::string all;
        for (const Benefit& benefit : benefits) all += benefit.icon + " " + benefit.text + ", ";
        return all;
    };
    // Each once, points first; with the next level in brackets where it gives more.
    EXPECT_EQ(texts(tells.Amounts(building, 0)), "vp +1, ore +0.1, trade +0, xp +0, ");
    // Level 2 gives 2 and level 3 would give 4, hence the brackets. At level 3, the highest, there
    // is no next level and the brackets are gone.
    EXPECT_THAT(texts(tells.Amounts(building, 2)), testing::HasSubstr("ore +2 (4), "));
    EXPECT_THAT(texts(tells.Amounts(building, 3)), testing::HasSubstr("ore +4, "));

    const auto groups = tells.Groups(
        building, {.hasShortTitles = true,
                   .excluded = {int(BuildingEffect::kGrantXpEffect), int(BuildingEffect::kGrantVpEffect)}});
    // One group each for building, rolling and tapping. The ore effect counts in two of them here,
    // though Amounts shows it once.
    ASSERT_EQ(groups.size(), 3u);
    // Trade and victory points remain out of three effects, as experience is excluded.
    EXPECT_EQ(groups[0].benefits.size(), 2u);  // victory points are never left out
    EXPECT_EQ(groups[1].benefits[0].text, "Ore mine");
}

// Newcomers, who are still told things.
class BuildScreenLessons : public testing::Test {
protected:
    // Joining a faction and fetching the player are separate requests, and both must succeed
    // before a test may go on.
    BuildScreenLessons() {
        game.LogIn();
        const auto joined = Scope().Get<PlayerApi>().ChangeFaction(Faction::RED);
        const auto player = Scope().Get<PlayerApi>().GetPlayer();
        game.WaitUntil([&] { return joined.Success() && player.Success(); });
    }
    void Refresh() {
        const Task<bool> refresh = Scope().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        // Waits for the end of the request, whatever its result.
        game.WaitUntil([&] { return refresh.Done(); });
    }
    // With a building that stands already.
    void OpenBuildScreen(const char* settlement, const std::string& mill) {
        auto& model = Scope().Get<SettlementModel>();
        Scope().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{settlement});
        // The plots are read from the model next, so the settlement has to be open by then.
        game.WaitUntil([&] { return model.IsOpen(); });
        game.Run(2);
        const HexVertIndex plot = BoardRules::BuildableVerts(model).at(0);
        // Built through SettlementActions and not by a button, so the build screen first opens on
        // a plot that already has its building.
        const Task<bool> built = Scope().Get<SettlementActions>().Build(plot, mill);
        game.WaitUntil([&] { return built.Done(); });
        Scope().SignalsFor<OpenScreenSignal>().Fire(kBuildScreen.With({.plot = plot}));
        game.Run(3);
    }

    Container& Scope() { return game.game.Scene(); }

    PlayedGame game;
};

TEST_F(BuildScreenLessons, PlayersLearnOnceThatBuildingsCanGo) {
    std::string home, mill;
    game.With([&](Player& player) {
        home = player.GiveCard(Known::Cards.Hometown);
        mill = player.GiveCard("windmill-card");
        player.Give(Resource::GOLD, 5000);
    });
    const auto placed = Scope().Get<PlayerApi>().PlacePersonalSettlement(home, 52.5, 13.4);
    game.WaitUntil([&] { return placed.Success(); });
    Refresh();
    OpenBuildScreen("GoldenSettlementViewUI", mill);
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("You can take a building down here."));

    // The guide also tells where a card comes from that can't be crafted.
    Scope().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"SettlementViewUiDeckList"});
    game.WaitFor("okayButton");
    game.Run(1);
    // The panel can be found even while it is put away, so its place tells whether it shows: a
    // centre above 0 is in sight.
    const auto isHintInSight = [&] {
        return game.ui.Get<Panel>("wendraModal").Transform().WorldArea().Center().y > 0;
    };
    EXPECT_FALSE(isHintInSight());
    // The first row of the list, a card that the player can only go and get, as its label says.
    auto& last = dynamic_cast<DeckListContent&>(*game.ui.Get<ListSection>("cards").ViewOf(0));
    EXPECT_EQ(last.use->Text(), "Get one");
    last.face->Clicked.Run();
    game.Run(1);
    EXPECT_TRUE(isHintInSight());
    game.ui.Get<Button>("wendraCollapse").Clicked.Run();
    game.Run(1);
    EXPECT_FALSE(isHintInSight());
}

TEST_F(BuildScreenLessons, TheFirstPointsAreExplainedEvenForASingleCard) {
    std::string mill;
    game.With([&](Player& player) {
        // The uid of the third card is kept. That card builds the mill, which leaves two to
        // contribute.
        for (int i = 0; i < 3; ++i) mill = player.GiveCard("windmill-card");
        // Marks an earlier step as learned on the server, and the refresh below tells the client.
        player.Learn(MainTutorialSteps::FIRST_COMMUNITY_SETTLEMENT);
    });
    Refresh();
    OpenBuildScreen("SettlementViewUI", mill);
    const auto isTold = [this] {
        return Scope().Get<InventoryManager>().IsTutorialStepCompleted("V3_FIRST_VP_CONTRIBUTION_POST_INTRO");
    };
    // Opening the screen must not complete the step; the press on confirmButton has to.
    EXPECT_FALSE(isTold());
    game.ui.Press("confirmButton");
    game.WaitUntil(isTold);
}

}  // namespace
}  // namespace Orvex::StandIns
