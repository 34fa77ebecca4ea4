/*
 * Tries single lessons on a logged-in game, mostly without playing the story up to them. A test
 * may first change the player on the server through With and call Refresh so that the client
 * learns of it. Then a signal, or the new inventory itself, sets the lesson off, and Listen clicks
 * through it and collects what is said. What counts afterwards are completed steps, balances,
 * cards and what is still on the screen. Lessons share the state behind Tutorial::IsRunning, on
 * which Listen and many of the waits depend.
 */
#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "app/startup/Scenes.h"
#include "economy/EconomySignals.h"
#include "engine/device/Device.h"
#include "guide/QuestChainController.h"
#include "guide/Tutorial.h"
#include "guide/TutorialHandSequencer.h"
#include "guide/TutorialState.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "settlement/workshop/WorkshopSignals.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "tutorial/lessons/MapLessons.h"
#include "world/WorldSignals.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/pickups/MapPickup.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/totems/TotemProfileButtonUi.h"
#include "world/scene/Stage.h"

namespace Orvex {
namespace {

struct FirstLessonsTest : testing::Test {
    FirstLessonsTest() { game.LogIn(); }

    template <class Signal>
    void Fire(const Signal& signal) {
        game.game.device.SignalsFor<Signal>().Fire(signal);
    }
    // Says yes to everything, and taps what a hand points at; what was said.
    std::vector<std::string> Listen(double most = 1000) {
        std::vector<std::string> said;
        // Ends at once if no tutorial runs, so a lesson that starts late has to be waited for
        // before. A round is 0.2 seconds of game time: Listen(30) gives up after about 150 rounds,
        // without an error.
        for (double heard = 0; heard < most && Tutorial::IsRunning(); heard += 0.2) {
            // A line stays up for many rounds and is kept once; if it returns after another line,
            // it is counted again.
            if (game.ui.Visible("banner/text"))
                if (const std::string line = game.ui.Read("banner/text"); said.empty() || said.back() != line)
                    said.push_back(line);
            // One button a round, customButton first, so that the game can react before the next
            // press.
            for (const char* answer : {"customButton", "continueButton"})
                if (game.ui.CanPress(answer)) {
                    game.ui.Press(answer);
                    break;
                }
            for (const auto* hand : game.game.loop.FindAll<TutorialHandSequencer>())
                if (const Node* target = hand->Target()) game.ui.Tap(*target);
            game.Run(0.2);
            if (said.size() > 20) throw std::runtime_error("it never ends");
        }
        return said;
    }
    // With changes the player on the server; the client works with its old inventory until this
    // answer is in.
    void Refresh() {
        const auto refresh =
            game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    bool Knows(const char* step) {
        return game.game.Scene().Get<InventoryManager>().IsTutorialStepCompleted(step);
    }

    StandIns::PlayedGame game;
};

TEST_F(FirstLessonsTest, ATourOfTheCardsEndsWhenTheyAreLeft) {
    Fire(OpenScreenSignal{"DevCardInventory"});
    game.Run(1);
    Fire(BackpackTutorialDue{});
    game.WaitFor("banner");
    // The tour is left in the middle: banner and running state must both go, and the tour must not
    // count as done, since the same signal brings the whole of it below.
    Fire(GoBackScreenSignal{});
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("banner"));
    EXPECT_FALSE(Tutorial::IsRunning());

    Fire(OpenScreenSignal{"DevCardInventory"});
    game.Run(1);
    Fire(BackpackTutorialDue{});
    EXPECT_EQ(Listen().size(), 4u) << "one line for each tab";
}

TEST_F(FirstLessonsTest, AHandLeadsToTheFirstResearch) {
    game.With([](StandIns::Player& player) {
        player.GiveQuest(*player.World.Rule<Quest::QuestProto>(MainQuestIds.UNLOCKING_CARDS));
    });
    Refresh();
    Fire(OpenScreenSignal{"ResearchCardView"});
    game.WaitUntil([] { return Tutorial::IsRunning(); });
    Listen();
    game.Run(2);
    // The hand stays after the talk has ended, when Listen no longer taps. This tap is therefore
    // the test's own, and the second lesson follows from it.
    const Node* target = game.game.loop.FindAll<TutorialHandSequencer>().at(0)->Target();
    ASSERT_TRUE(target);
    game.ui.Tap(*target);
    game.WaitUntil([] { return Tutorial::IsRunning(); });
    EXPECT_THAT(Listen(), testing::Contains("Enjoy your new card!"));
    EXPECT_TRUE(Knows(MainTutorialSteps::UNLOCK_CARD));
}

TEST_F(FirstLessonsTest, TotemsBringTokensOnce) {
    const auto tokens = [this] { return game.game.Scene().Get<PlayerInventoryUpdate>().Balances().totem(); };
    const int before = tokens();
    Fire(TotemTutorialDue{});
    EXPECT_THAT(Listen(), testing::Contains(testing::HasSubstr("through its eyes")));
    EXPECT_EQ(tokens(), before + 5);
    EXPECT_TRUE(Knows(MainTutorialSteps::TOTEM));
    // The step is known by now; whether or not a lesson starts, the balance stays at the first
    // five.
    Fire(TotemTutorialDue{});
    Listen();
    EXPECT_EQ(tokens(), before + 5);
}

TEST_F(FirstLessonsTest, BushesAreShakenThreeTimes) {
    const auto bushes = [this] { return game.game.loop.FindAll<MapPickup>(); };
    game.WaitUntil([&] { return !bushes().empty(); });
    Fire(ShrubTutorialDue{*bushes()[0]});
    Listen();
    EXPECT_TRUE(Knows(MainTutorialSteps::COLLECT_SHRUB));
    game.With([](StandIns::Player& player) {
        EXPECT_THAT(player.Stats().tutorial_loot_collected(),
                    testing::IsSupersetOf({Known::Loot.Shrub1, Known::Loot.Shrub2, Known::Loot.Shrub3}));
    });
}

// Whatever the network does, and whenever the player quits: what isn't there yet is taught again.
TEST_F(FirstLessonsTest, GiftsAndQuestsOfALessonComeBeforeItCountsAsDone) {
    const auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
    const auto known =
        game.game.Scene().Get<InventoryApi>().AddPlayerCompletedTutorialStep("INTRO_TUTORIAL_V2");
    game.WaitUntil([&] { return known.Done(); });
    Refresh();
    const int before = inventory.Balances().lumber();
    Fire(ShrubTutorialDue{});
    game.Run(1);
    // Cut off in the middle of the lesson, which can't end without its gifts; Listen therefore
    // gets a limit of 30 seconds instead of 1000.
    game.outside.SetOnline(false);
    Listen(30);
    ASSERT_TRUE(Tutorial::IsRunning()) << "the bush has nothing to give yet";
    game.outside.SetOnline(true);
    // The network is back, but accepting the quest stays without an answer. Meanwhile the client
    // treats the step as done and the server doesn't know it yet; told too early, it would not
    // have the lesson taught again to a player who quits without the quest.
    game.outside.server.unanswered = {int(Method::ACCEPT_QUEST)};
    Listen();
    game.Run(15);
    EXPECT_TRUE(Knows(kFirstShrub));
    const auto isKnownToServer = [&] {
        bool isKnown = false;
        game.With([&](StandIns::Player& player) {
            // The count turns into a bool, so more than one entry is true as well. The result is
            // read right after With, which has to run the function before it returns.
            isKnown = std::ranges::count(player.Stats().completed_tutorial_steps(), kFirstShrub);
        });
        return isKnown;
    };
    EXPECT_FALSE(isKnownToServer());
    game.outside.server.unanswered = {};
    game.WaitUntil(isKnownToServer);
    EXPECT_FALSE(game.ui.Visible("okButton")) << "nobody hears of the quest that was there already";
    Refresh();
    // Exactly one gift of 50, though the lesson went through a lost network and an unanswered
    // call.
    EXPECT_EQ(inventory.Balances().lumber(), before + 50);
    EXPECT_TRUE(inventory.Held().Find<Inventory::QuestStatusProto>(Known::Quests.FirstShrub));
}

TEST_F(FirstLessonsTest, WhoQuitsBeforeTheirGameComesGetsItWithTheirNextLookAtTheCards) {
    // The state of somebody who quit in between: the card is unlocked, but the loot of the first
    // research was not collected.
    game.With([](StandIns::Player& player) {
        player.Change<Inventory::CatalogCardProto>(Known::Cards.TownCenter).set_unlocked(true);
    });
    Refresh();
    Fire(OpenScreenSignal{"DevCardInventory"});
    const auto& given = game.game.Scene().Get<PlayerInventoryUpdate>().Held();
    game.WaitUntil([&] {
        const auto& loot = given.Get<Inventory::PlayerStatsProto>().tutorial_loot_collected();
        return std::ranges::count(loot, Known::Loot.FirstResearch) > 0;
    });
}

TEST_F(FirstLessonsTest, AFirstTotemThatDoesNotComeIsPointedAtAgain) {
    game.With([](StandIns::Player& player) {
        player.Change<Inventory::ClientUiUnlockInventoryProto>("MAP_VIEW_TOTEMS");
    });
    Refresh();
    const auto isPointedAt = [this] {
        for (const auto* hand : game.game.loop.FindAll<TutorialHandSequencer>())
            if (const Node* target = hand->Target(); target && target->Parent()->Get<TotemProfileButtonUi>())
                return true;
        return false;
    };
    game.WaitUntil(isPointedAt);
    // The network goes before the tap, so opening fails and the hand disappears with nothing
    // gained. The 15 seconds let the call run out, after which the hand has to return by itself.
    game.outside.SetOnline(false);
    game.ui.Tap(*game.game.loop.FindAll<TutorialHandSequencer>().at(0)->Target());
    game.Run(1);
    EXPECT_FALSE(isPointedAt());
    game.Run(15);
    game.outside.SetOnline(true);
    game.WaitUntil(isPointedAt);
    game.ui.Tap(*game.game.loop.FindAll<TutorialHandSequencer>().at(0)->Target());
    game.WaitFor("TotemWorld");
}

TEST_F(FirstLessonsTest, TheFirstHarvestGoesOnWhereItWasLeft) {
    for (const char* step : {"INTRO_TUTORIAL_V2", "RC_CARD_PLAYED"}) {
        const auto known = game.game.Scene().Get<InventoryApi>().AddPlayerCompletedTutorialStep(step);
        game.WaitUntil([&] { return known.Done(); });
    }
    Refresh();
    Fire(HarvestTutorialDue{});
    game.WaitFor("banner");
    EXPECT_FALSE(Knows(kFirstHarvest));
    // The harvest and the closing of the place complete the step; the banner alone leaves it open,
    // as the check before shows.
    Fire(ResourceTriggeredSignal{});
    Fire(ResourceCenterClosed{});
    game.Run(0.5);
    EXPECT_TRUE(Knows(kFirstHarvest));
}

TEST_F(FirstLessonsTest, WhoIsNotFoundAtFirstCanChangeTheirMind) {
    auto& phone = game.game.Scene().Get<Device>();
    phone.location.enabledByUser = false;
    Fire(OpenScreenSignal{kGpsUnlock});
    game.WaitUntil([&] { return game.ui.CanPress("continueButton"); });
    // The way to the settings is offered after the first try has failed, not before.
    EXPECT_FALSE(game.ui.Visible("settingsButton"));
    game.ui.Press("continueButton");
    game.WaitUntil([&] { return game.ui.CanPress("settingsButton"); });
    game.ui.Press("settingsButton");
    game.Run(0.5);
    EXPECT_EQ(phone.settingsOpened, 1);
    phone.location.enabledByUser = true;
    // Away and back again, as after a visit to the settings; the screen then closes without
    // another press.
    for (const bool isInFront : {false, true}) game.game.loop.SetFocus(isInFront);
    game.WaitUntil([&] { return !game.ui.Visible("continueButton"); });
}

TEST_F(FirstLessonsTest, SomeQuestsBeginWithALesson) {
    // The quest without a lesson comes first, while nothing runs yet; the other way round the
    // running lesson would spoil the check.
    Fire(QuestStarted{MainQuestIds.CONSTRUCTION});
    game.Run(1);
    EXPECT_FALSE(Tutorial::IsRunning());
    Fire(QuestStarted{MainQuestIds.RESOURCE_CENTER});
    game.Run(1);
    EXPECT_TRUE(Tutorial::IsRunning());
    EXPECT_TRUE(game.ui.Visible("banner"));
}

TEST_F(FirstLessonsTest, ExplorerPointsLeadToTheShop) {
    game.With([](StandIns::Player& player) {
        player.GiveQuest(*player.World.Rule<Quest::QuestProto>(MainQuestIds.RESOURCE_GARDENS_4));
    });
    Refresh();
    Fire(QuestStarted{MainQuestIds.RESOURCE_GARDENS_4});
    // Listen follows Fire without a Run between them and would return nothing if no tutorial ran,
    // so the lesson has to start within the signal itself. The last check below relies on the
    // same.
    EXPECT_THAT(Listen(), testing::Contains("The shop has a shelf for them."));
    EXPECT_TRUE(Knows(MainTutorialSteps::EXPLORER_POINTS));
    Fire(QuestStarted{MainQuestIds.RESOURCE_GARDENS_4});
    EXPECT_FALSE(Tutorial::IsRunning());
}

TEST_F(FirstLessonsTest, ALessonInWhichTheGameWasLeftBeginsAnew) {
    game.With([](StandIns::Player& player) {
        // The step with _START but not the plain one is what a lesson leaves behind when the game
        // is quit halfway. No signal is fired: the refreshed inventory has to set the lesson off.
        player.Learn(std::string(MainTutorialSteps::EXPLORER_POINTS) + "_START");
        player.GiveQuest(*player.World.Rule<Quest::QuestProto>(MainQuestIds.RESOURCE_GARDENS_4));
    });
    Refresh();
    game.WaitUntil([] { return Tutorial::IsRunning(); });
    Listen();
    EXPECT_TRUE(Knows(MainTutorialSteps::EXPLORER_POINTS));
}

TEST_F(FirstLessonsTest, AHometownIsHandedOverOnce) {
    game.With([](StandIns::Player& player) {
        player.GiveQuest(*player.World.Rule<Quest::QuestProto>(MainQuestIds.GOLDEN_SETTLEMENTS));
    });
    Refresh();
    game.WaitUntil([] { return Tutorial::IsRunning(); });
    EXPECT_THAT(Listen(), testing::Contains(testing::HasSubstr("yours alone")));
    EXPECT_TRUE(Knows(MainTutorialSteps::GOLDEN_SETTLEMENT_INTRO));
    const auto cards = game.game.Scene().Get<PlayerInventoryUpdate>().Held().All<Inventory::CardItemProto>();
    EXPECT_EQ(std::ranges::count(cards, Known::Cards.Hometown, &Inventory::CardItemProto::id), 1);
}

TEST_F(FirstLessonsTest, NothingIsLeftOfALessonThatIsBrokenOff) {
    game.Run(5);  // whatever is new has been told
    // The whole screen as text, taken once things have settled, so that a leftover anywhere in it
    // shows up in the comparison at the end.
    const std::string before = game.ui.Dump();
    const auto nodes = [this] { return game.game.loop.FindAll<Stage>().size(); };
    Fire(ShrubTutorialDue{});
    game.Run(1);
    EXPECT_EQ(nodes(), 1u);
    // Destroys the lesson from outside instead of letting it finish; the Run afterwards gives the
    // loop time to clear up.
    game.game.loop.FindAll<MapLessons>().at(0)->Host().Destroy();
    game.Run(1);
    EXPECT_EQ(nodes(), 0u);
    EXPECT_FALSE(Tutorial::IsRunning());
    EXPECT_EQ(game.ui.Dump(), before);
}

TEST(OldLessonsTest, TheSideMenuLeadsToGiftsForThoseWhoWereThereBefore) {
    StandIns::PlayedGame game;
    game.outside.server.World().WelcomeOldHand("edda");
    game.outside.accounts.account = "edda";
    game.LogIn({"INTRO_TUTORIAL_V2", "TOTEMS_INTRO", "HOMETOWN_INTRO", "EXPLORER_POINTS_INTRO"});
    game.With([](StandIns::Player& player) {
        EXPECT_FALSE(player.Find<Inventory::QuestStatusProto>(MainQuestIds.EXPLORER_TRAINING));
    });
    game.WaitFor("menuButton", 30);
    game.ui.Press("menuButton");
    game.WaitFor("nodes/Inbox");
    game.Run(2);
    game.ui.Press("nodes/Inbox");
    game.WaitFor("new/openButton");
    for (const char* title :
         {"New Personal Settlements are here!", "Your own garden", "A gift for explorers"})
        EXPECT_THAT(game.ui.Dump(), testing::HasSubstr(title));
}

TEST(OldLessonsTest, WhoSignsOutWhileTheirHometownIsPointedAtLeavesInPeace) {
    StandIns::PlayedGame game;
    game.LogIn({"INTRO_TUTORIAL_V2", "TOTEMS_INTRO", "HOMETOWN_INTRO", "EXPLORER_POINTS_INTRO"});
    auto& scene = game.game.Scene();
    const auto joined = scene.Get<PlayerApi>().ChangeFaction(Faction::RED);
    game.With([](StandIns::Player& player) { player.GiveCard(Known::Cards.Hometown); });
    const auto refreshed = scene.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    // Both calls are waited for, so that the faction and the card are settled before the placing
    // screen opens.
    game.WaitUntil([&] { return refreshed.Done() && !joined.InProgress(); });
    game.Run(3);
    game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"PlaceGoldenSettlement"});
    game.WaitFor("PlaceGoldenSettlement/closeButton");
    game.Run(3);
    EXPECT_FALSE(game.ui.Visible("confirmButton")) << "before it has been dragged";
    game.ui.Drag("Placing", {110, 0});
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
    game.ui.Press("confirmButton");
    game.WaitFor("doneButton");
    game.ui.Press("doneButton");
    // In this state the guide points at the hometown. The restart below tears the scene down under
    // a lesson that still waits, and reaching Login shows that the game survives it.
    game.WaitUntil([] { return Tutorial::CurrentState() == TutorialState::Phase7bPostFinishPlacement; });
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("backpackButton")) << "the guide stands there";
    game.game.device.Get<IScenes>().Restart();
    game.WaitFor("Login");
}

TEST_F(FirstLessonsTest, AHintAboutPlacingGoesWithTheNextScreen) {
    Fire(PlacementTutorialDue{});
    game.Run(1);
    EXPECT_TRUE(game.ui.Visible("banner"));
    // The hint shows a banner without counting as a running tutorial, so Listen would return at
    // once and can't be used here.
    EXPECT_FALSE(Tutorial::IsRunning());
    Fire(OpenScreenSignal{"DevCardInventory"});
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("banner"));
}

}  // namespace
}  // namespace Orvex
