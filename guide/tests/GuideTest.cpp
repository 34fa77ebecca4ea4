#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "app/settings/SettingsLogout.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/Without.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

struct GuideTest : testing::Test {
    // The player and the quests are asked for first and the inventory only when both have
    // answered, so a test body never starts with half of the data.
    GuideTest() {
        game.LogIn();
        const auto player = The<PlayerApi>().GetPlayer(true);
        const auto quests = The<InventoryApi>().GetAllQuests();
        game.WaitUntil([&] { return !player.InProgress() && !quests.InProgress(); });
        Refresh();
    }
    // Also needed in the middle of a test, after game.With has changed the player on the server
    // behind the game's back.
    void Refresh() {
        const auto refresh = The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    }
    template <class T>
    T& The() {
        return game.game.Scene().Get<T>();
    }
    // Looks the button up anew on each call and dereferences it unchecked, so it may only be used
    // while the button exists.
    Button& JournalButton() { return *game.ui.Find("journalButton")->Get<Button>(); }

    StandIns::PlayedGame game;
};

TEST_F(GuideTest, StepsStartWithTheirQuests) {
    auto& chain = The<QuestChainController>();
    EXPECT_EQ(chain.Version(), MainQuestVersion::V3);
    EXPECT_TRUE(chain.CanTutorialStepStart(MainTutorialSteps::SOLO_SETTLEMENT_INTRO));
    // The new player lacks CRAFTING_CARDS, the quest this step belongs to; it is given further
    // down, and then the same question is answered with yes.
    EXPECT_FALSE(chain.CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD)) << "its quest is not there";
    EXPECT_FALSE(chain.CanTutorialStepStart(MainTutorialSteps::FIRST_BACKPACK_OPEN)) << "no quest has it";
    EXPECT_EQ(chain.GetQuestTutorialStep(MainQuestIds.UNLOCKING_CARDS), MainTutorialSteps::BUILD_STOREHOUSE);
    EXPECT_EQ(chain.GetQuestTutorialStep(MainQuestIds.VICTORY_POINTS_2), "");
    EXPECT_FALSE(chain.HasQuestStartTutorialStep(MainQuestIds.CONSTRUCTION));
    EXPECT_TRUE(chain.HasQuestStartTutorialStep(MainQuestIds.CRAFTING_CARDS));

    game.With([](StandIns::Player& player) {
        player.GiveQuest(*player.World.Rule<Quest::QuestProto>(MainQuestIds.CRAFTING_CARDS));
    });
    Refresh();
    EXPECT_TRUE(chain.CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD));
    EXPECT_TRUE(chain.CanStartQuestTutorialStep(MainQuestIds.CRAFTING_CARDS));
    // Disabling holds back only the plain question. With true as second argument the step may
    // still start, until it is completed.
    chain.DisableTutorialStep(MainTutorialSteps::CRAFT_CARD);
    EXPECT_FALSE(chain.CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD));
    EXPECT_TRUE(chain.CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD, true));

    const auto step = chain.CompleteTutorialStep(MainTutorialSteps::CRAFT_CARD);
    // The step counts as completed before the server has answered, so it can't start a second time
    // while the request is on its way.
    EXPECT_FALSE(chain.CanTutorialStepStart(MainTutorialSteps::CRAFT_CARD, true)) << "at once";
    EXPECT_TRUE(step.Running());
    game.WaitUntil([&] { return step.Done(); });
    EXPECT_TRUE(chain.CompleteTutorialStep(MainTutorialSteps::CRAFT_CARD).Done()) << "nothing is sent twice";
}

// The step is completed while offline, so it is still unsent at the logout. The long run after the
// second login leaves time for another attempt, which would then be recorded for the wrong
// account.
TEST_F(GuideTest, AStepThatIsStillBeingSentIsNobodyElses) {
    game.outside.SetOnline(false);
    The<QuestChainController>().CompleteTutorialStep(MainTutorialSteps::CRAFT_CARD);
    game.Run(15);
    The<SettingsLogout>().Logout();
    game.outside.accounts.account = "zoe";
    game.outside.SetOnline(true);
    game.LogIn();
    game.Run(70);
    game.With([](StandIns::Player& player) {
        EXPECT_THAT(player.Stats().completed_tutorial_steps(),
                    testing::Not(testing::Contains(MainTutorialSteps::CRAFT_CARD)));
    });
}

TEST_F(GuideTest, TheGuideSpeaksUntilTheFlowGoesOn) {
    auto& modules = The<ModuleSpawner>();
    Flow line = modules.Dialogue("A line for <username> that is typed out");
    game.WaitFor("banner");
    EXPECT_EQ(game.ui.Read("banner/text"),
              "A line for " + The<PlayerApi>().Player().nickname() + " that is typed out");
    game.ui.Press("continueButton");
    game.Step();
    EXPECT_TRUE(line.Running()) << "the first tap only completes the line";
    // The second tap goes to the text instead of the button, so both have to carry the flow on.
    game.ui.Tap("banner/text");
    game.Step();
    EXPECT_FALSE(line.Running());
    EXPECT_FALSE(game.ui.Visible("banner"));

    line = modules.Dialogue("As long as it is kept", ModuleSpawner::Display::WaitForInput);
    game.Run(2);
    EXPECT_TRUE(game.ui.Visible("banner"));
    // Stopping the flow has to take the banner away too, without any tap from the player.
    line.Stop();
    game.Step();
    EXPECT_FALSE(game.ui.Visible("banner"));
}

TEST_F(GuideTest, TheHandPointsAtWhatCanBeTouched) {
    auto& modules = The<ModuleSpawner>();
    // Gives null both when there is no hand at all and when the hand points at nothing, so the
    // checks below accept either.
    const auto target = [&]() -> const Node* {
        const auto hands = game.game.loop.FindAll<TutorialHandSequencer>();
        return hands.empty() ? nullptr : hands[0]->Target();
    };
    Flow click = modules.Click(JournalButton(), 0.5f);
    game.Run(1);
    EXPECT_EQ(target(), &JournalButton().Host());
    {
        // The line ends with this block. That uncovers the button, and the hand must come back to
        // it without being asked again.
        Flow line = modules.Dialogue("Over all of it");
        game.Run(2);
        EXPECT_EQ(target(), nullptr) << "covered";
    }
    game.Run(2);
    EXPECT_EQ(target(), &JournalButton().Host());
    game.ui.Press("journalButton");
    game.Step();
    EXPECT_FALSE(click.Running());
    EXPECT_EQ(target(), nullptr);
}

TEST_F(GuideTest, NothingIsLeftAfterBreakingOff) {
    auto& modules = The<ModuleSpawner>();
    auto& journal = JournalButton();
    // The three guards live in the coroutine, which stops at the dialogue and is never resumed
    // here. Destroying the lesson's node has to end the coroutine, and with it the guards in
    // reverse order, or the button would stay hidden and the tutorial would count as running.
    struct Lesson : Component {
        Task<> Teach(ModuleSpawner& modules, Button& button) {
            const Tutorial tutorial(*this);
            const Without hidden(button);
            const TutorialHighlight light = modules.Highlight(*button.Host().Parent());
            co_await modules.Dialogue("Look here");
        }
    };
    auto& lesson = game.game.Scene().Get<Node>().Create<Lesson>();
    lesson.Teach(modules, journal);
    game.Run(1);
    EXPECT_TRUE(Tutorial::IsRunning());
    // If this makes the node active, HiddenReasons::OnEnable switches it off again and remembers
    // that it was to be shown. That is why the button is visible once the last reason is gone.
    journal.Show();  // as its owner does with each change
    EXPECT_FALSE(game.ui.Visible("journalButton"));
    lesson.Host().Destroy();
    game.Run(1);
    EXPECT_FALSE(Tutorial::IsRunning());
    EXPECT_TRUE(game.ui.Visible("journalButton"));
    EXPECT_FALSE(game.ui.Visible("banner"));
    EXPECT_TRUE(game.game.loop.FindAll<TutorialHighlightController>().empty());
}

TEST_F(GuideTest, TheHandIsLedStepByStep) {
    auto& hand = game.game.Scene().Get<Node>().Create<TutorialHandController>();
    hand.SetPosition(glm::vec2(100, 200));
    hand.FadeIn();
    Flow swipe = hand.Swipe(glm::vec2(300, 200));
    // A short run stops the hand on its way between 100 and 300. After the longer one it has to
    // stand exactly on the end point, as the comparison allows no rounding.
    game.Run(0.25);
    EXPECT_GT(hand.Position().x, 100);
    EXPECT_LT(hand.Position().x, 300);
    game.Run(1);
    EXPECT_FALSE(swipe.Running());
    EXPECT_EQ(hand.Position(), glm::vec2(300, 200));
    EXPECT_EQ(hand.Alpha(), 1);

    Node& thing = *JournalButton().Host().Parent();
    hand.Track(JournalButton().Host());
    game.Run(1);
    EXPECT_EQ(hand.Position(), JournalButton().Transform().WorldArea().Center());
    hand.StopTracking();
    // Switching off the parent is enough: the button is then no longer active in the hierarchy,
    // though its own state has not changed.
    thing.SetActive(false);
    hand.Move(JournalButton().Host());
    game.Run(1);
    EXPECT_EQ(hand.Alpha(), 0) << "there is nothing to go to";
}

TEST_F(GuideTest, CountedGesturesRestAfterTheFourth) {
    auto& sequencer = game.game.Scene().Get<Node>().Create<TutorialHandSequencer>();
    sequencer.Click(glm::vec2(100, 200), 0, 5);
    const auto& hand = [&]() -> TutorialHandController& {
        return *sequencer.Host().GetInChildren<TutorialHandController>(true);
    };
    // The runs add up to 7, 10, 13 and 16. The hand is still shown at 7, rests at 10, is back for
    // the fifth click at 13 and is gone for good at 16.
    game.Run(7);
    EXPECT_EQ(hand().Alpha(), 1);
    game.Run(3);
    EXPECT_EQ(hand().Alpha(), 0);
    game.Run(3);
    EXPECT_EQ(hand().Alpha(), 1);
    game.Run(3);
    EXPECT_EQ(hand().Alpha(), 0) << "the fifth was the last";
}

TEST_F(GuideTest, TheLightGoesAroundItsTargets) {
    Node &news = JournalButton().Host(), &shop = *game.ui.Find("shopButton");
    TutorialHighlight light = The<ModuleSpawner>().Highlight({{news}, {shop, {100, 40}}});
    const auto shown = [&] {
        return game.game.loop.FindAll<TutorialHighlightController>().at(0)->Target()->target.GetNode().Get();
    };
    EXPECT_EQ(shown(), &news);
    light.CycleTargets(false);
    EXPECT_EQ(shown(), &shop);
    // Two steps over two targets end at the first again.
    light.CycleTargets();
    EXPECT_EQ(shown(), &news);
}

TEST_F(GuideTest, NobodyWaitsForWhatIsGone) {
    Node& canvas = *JournalButton().Host().Parent();
    auto& button = canvas.Create<Button>();
    Flow click = The<ModuleSpawner>().Click(button, 0);
    game.Run(1);
    EXPECT_TRUE(click.Running());
    // The button was never pressed, so only its disappearance can end the flow. The sequencer
    // stays and must give null, not a pointer to the destroyed node.
    button.Host().Destroy();
    game.Run(1);
    EXPECT_FALSE(click.Running());
    EXPECT_EQ(game.game.loop.FindAll<TutorialHandSequencer>().at(0)->Target(), nullptr);
}

TEST_F(GuideTest, TheHandLeavesWhatIsCoveredForWhatIsNot) {
    auto& modules = The<ModuleSpawner>();
    const TutorialHand behind = modules.Hand(JournalButton().Host(), 0);
    game.Run(1);
    game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"Settings"});
    game.Run(1);
    Node& front = *game.ui.Find("Settings/closeButton");
    // Both wishes are alive from here on, and the older one is covered by the settings. The one
    // hand has to choose the target that can be touched.
    const TutorialHand inFront = modules.Hand(front, 0);
    game.Run(3);
    EXPECT_EQ(game.game.loop.FindAll<TutorialHandSequencer>().at(0)->Target(), &front);
}

TEST_F(GuideTest, WishesForTheHandMayOutliveIt) {
    auto& modules = The<ModuleSpawner>();
    // The optional allows this wish to end before the other. Its release must cope with a missing
    // hand and must not create a new one, even though the second wish still stands.
    std::optional first = modules.Hand(JournalButton().Host(), 0);
    const TutorialHand second = modules.Hand(JournalButton().Host(), 0);
    game.Run(1);
    game.game.loop.FindAll<TutorialHandSequencer>().at(0)->Host().Destroy();
    game.Step();
    first.reset();  // as when the scene closes
    EXPECT_TRUE(game.game.loop.FindAll<TutorialHandSequencer>().empty());
}

// The two recover differently. The step is sent again without any help from the player, while the
// gift waits until the message is closed and the gift is taken once more.
TEST_F(GuideTest, RefusedStepsAndGiftsAreAskedForAgain) {
    game.outside.server.refused = {int(Method::ADD_COMPLETED_TUTORIAL_STEP),
                                   int(Method::GRANT_TUTORIAL_LOOT)};
    const auto step = The<QuestChainController>().CompleteTutorialStep(MainTutorialSteps::TOTEM);
    Flow gift = The<ModuleSpawner>().Loot(Known::Loot.FirstTotems, "Take this", "Thanks");
    const auto take = [&] {
        game.Run(1);
        game.ui.Press("customButton");
        game.Run(3);
    };
    take();
    EXPECT_TRUE(step.Running());
    EXPECT_TRUE(gift.Running());
    game.outside.server.refused = {};
    game.ui.Press("okButton");
    game.Run(1);
    take();
    EXPECT_FALSE(gift.Running());
    game.WaitUntil([&] { return step.Done(); });
}

TEST_F(GuideTest, AGiftIsShownAlsoWhenItsAnswerGotLost) {
    game.outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(Method::GRANT_TUTORIAL_LOOT), 12);
    // Exactly one is expected: a lost answer must not swallow the gift, and asking again must not
    // show it twice.
    int shown = 0;
    auto& signals = game.game.Scene().SignalsFor<RewardsCollectedSignal>();
    signals.Handlers<RewardsCollectedSignal>().Add([&] { ++shown; });
    Flow gift = The<ModuleSpawner>().Loot(Known::Loot.FirstTotems, "Take this", "Thanks");
    game.Run(1);
    game.ui.Press("customButton");
    game.WaitUntil([&] { return !gift.Running(); }, 30);
    EXPECT_EQ(shown, 1);
}

TEST_F(GuideTest, GiftsAreGivenOnce) {
    Flow gift = The<ModuleSpawner>().Loot("V3_TUTORIAL_RESOURCE_CENTER_HARVEST_0", "Take this", "Thanks");
    game.WaitFor("customButton");
    game.ui.Press("customButton");
    game.Step();
    game.ui.Press("customButton");
    game.WaitUntil([&] { return !gift.Running(); });
    // Read once the first gift is over. The second round has to run to its end as well, yet leave
    // these bytes unchanged.
    const auto after = The<PlayerInventoryUpdate>().Balances().SerializeAsString();
    gift = The<ModuleSpawner>().Loot("V3_TUTORIAL_RESOURCE_CENTER_HARVEST_0", "Take this", "Thanks");
    game.WaitFor("customButton");
    game.ui.Press("customButton");
    game.Step();
    game.ui.Press("customButton");
    game.WaitUntil([&] { return !gift.Running(); });
    EXPECT_EQ(The<PlayerInventoryUpdate>().Balances().SerializeAsString(), after);
}

}  // namespace
}  // namespace Orvex
