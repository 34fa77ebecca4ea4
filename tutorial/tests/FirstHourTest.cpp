/*
 * Plays the opening chapters of the game with a simulated newcomer and checks which quests and
 * tutorial steps that brings. A test hands PlayUntil a condition, and the newcomer acts round
 * after round until it holds; between two acts the network may go away or the game may start
 * again. Progress is read from the services of the running scene. The folder links one run of the
 * game to the next: StartAgain keeps it, while tests that want a fresh player end the game, delete
 * the folder and build the game anew.
 */
#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "engine/device/Device.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/Newcomer.h"
#include "standins/PlayedGame.h"
#include "standins/Story.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Inventory::QuestStatusProto;

struct FirstHourTest : testing::Test {
    // Members are destroyed after this body, so the game is ended by hand first; otherwise the
    // folder would vanish beneath a game that still runs.
    ~FirstHourTest() override {
        played.reset();
        std::filesystem::remove_all(folder);
    }
    // On the same phone, wherever the game was left.
    void StartAgain(const std::vector<std::string>& known = {}) {
        newcomer.way += "-- again\n";
        played.reset();
        played.emplace(folder);
        // The newcomer was bound to the game just destroyed and must get the new one before it
        // plays on.
        newcomer.MoveTo(*played);
        played->LogIn(known);
    }

    // Looked up on each call, because a reference kept from before StartAgain would belong to a
    // scene that is gone.
    template <class T>
    T& The() {
        return played->game.Scene().Get<T>();
    }
    bool Holds(const std::string& quest) {
        return The<PlayerInventoryUpdate>().Held().Find<QuestStatusProto>(quest);
    }
    bool Knows(const char* step) { return The<InventoryManager>().IsTutorialStepCompleted(step); }
    std::string Screen() { return The<ScreenHistoryManager>().CurrentScreenId(); }

    void PlayUntil(const std::function<bool()>& condition) {
        constexpr double kLongest = 400;
        double passed = 0;
        for (; !condition(); passed += newcomer.looks) {
            // The limit holds for one call, not for the whole test; a condition that is true from
            // the start returns without an act.
            if (passed > kLongest) {
                for (const auto& quest : The<InventoryManager>().MainQuests())
                    newcomer.way += quest.Status.ShortDebugString() + "\n";
                throw std::runtime_error("stuck after\n" + newcomer.way + played->ui.Dump());
            }
            newcomer.Play();
            // Of each 40 seconds the first 25 are online: at 65 the remainder is 25 and the
            // network goes, at 80 it is 0 and it returns.
            if (hasTunnels) played->outside.SetOnline(std::fmod(passed, 40) < 25);
            // The act just played isn't in passed yet, hence the sum. The comparison is exact, so
            // looks has to add up to restartsAfter without rounding: with acts of 0.5 seconds and
            // an interval of 24, the 48th act ends in a restart.
            if (restartsAfter && std::fmod(passed + newcomer.looks, restartsAfter) == 0)
                StartAgain({MainTutorialSteps::CORE_FTUE});
        }
    }

    // Members are built in this order: the game needs the folder, the newcomer needs the game. The
    // process number keeps test runs side by side out of each other's folders.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("hour-" + std::to_string(getpid()));
    std::optional<StandIns::PlayedGame> played{std::in_place, folder};
    StandIns::Newcomer newcomer{*played};
    double restartsAfter = 0;  // seconds of play; 0: never
    bool hasTunnels = false;   // the network is away longer than any call waits, again and again
};

TEST_F(FirstHourTest, LeadsFromTheFirstStartToARunningTown) {
    played->LogIn({});
    PlayUntil([&] { return Holds(MainQuestIds.GET_ROLLING); });
    PlayUntil([&] { return Holds(MainQuestIds.HARVEST_DICE); });
    PlayUntil([&] { return Holds(MainQuestIds.RESOURCE_GARDENS); });
    PlayUntil([&] { return Knows(MainTutorialSteps::CORE_FTUE_NAME_CHOSEN); });
    PlayUntil([&] { return Knows(MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT); });
    PlayUntil([&] { return Holds(MainQuestIds.CRAFTING_CARDS); });
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS); });
    PlayUntil([&] { return Knows(MainTutorialSteps::SOLO_SETTLEMENT_RELO); });
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS_2); });
}

TEST_F(FirstHourTest, LeadsToTheNextSeasonWhoeverBeginsBetweenTwo) {
    auto& world = played->outside.server.World();
    world.MutableRules().set_break_hours(3);
    world.EndSeasonIn(1);
    // The season is over before the first login, so the player's whole story falls into the break.
    played->Run(2);
    played->LogIn({});
    int results = 0;
    PlayUntil([&] {
        // PlayUntil asks this once a round, so it counts looks at the screen, not visits. It has
        // to end above zero, or the check on victory points could pass because no results were
        // shown.
        if (Screen() == "SettlementViewUiBuildResults") ++results;
        EXPECT_THAT(played->ui.Dump(), testing::Not(testing::HasSubstr("Victory points: +")));
        return Screen() == "BetweenSeasons";
    });
    EXPECT_GT(results, 0);
    played->WaitFor("countdown");
    EXPECT_THAT(played->ui.Read("next"), testing::EndsWith(" begins in"));
}

TEST_F(FirstHourTest, LeadsBackToACardThatWasNotCrafted) {
    StandIns::TellStory(*played, 5);
    EXPECT_TRUE(The<InventoryManager>().HasSoloSettlement());
    PlayUntil([&] { return played->ui.CanPress("CraftCardView/backButton"); });
    while (Screen() != "WorldView") {
        played->ui.Back();
        played->Run(1);
    }
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS); });
}

TEST_F(FirstHourTest, LeadsToTheFirstResearch) {
    StandIns::TellStory(*played, 8);
    PlayUntil([&] { return Holds(MainQuestIds.CONSTRUCTION); });
}

TEST_F(FirstHourTest, GoesOnWhereverTheGameIsLeft) {
    played->LogIn({});
    // The order is that of the story, since PlayUntil waits for one screen after the other; a
    // screen already behind the player would end in the time limit.
    for (const char* screen :
         {"FictionBridge", "WorldTutorial", "ChooseFaction", "SettlementViewUiBuildGrow", "DiceTossGame",
          "QuestStatus", "DevCardInventory", "SettlementDiceHarvest", "GpsUnlock", "CharacterCreation",
          "NameSelector", "PlaceSoloSettlement", "PlacePersonalParkPlayTile", "CraftCardView",
          "SoloSettlementRelocationTutorial"}) {
        PlayUntil([&] { return Screen() == screen; });
        played->Run(1);
        StartAgain();
    }
    PlayUntil([&] { return Screen() == "SettlementViewUiBuildResults"; });
}

// The first of each call gets lost, or its answer does.
TEST_F(FirstHourTest, GoesOnWhateverGetsLost) {
    // With Unanswered the server has already done what it is asked for, so a repeated call meets a
    // player who has changed.
    for (const auto loss : {StandIns::Fault::Lost, StandIns::Fault::Unanswered}) {
        SCOPED_TRACE(int(loss));
        // The folder may go only after the game, and the new game gets its faults before LogIn, so
        // that the calls of the login suffer too.
        played.reset();
        std::filesystem::remove_all(folder);
        newcomer.MoveTo(played.emplace(folder));
        for (const Method method : CallsOf(Method())) played->outside.plugin.Misbehave(loss, int32_t(method));
        for (const PlatformClientAction action : CallsOf(PlatformClientAction()))
            played->outside.plugin.Misbehave(loss, int32_t(action));
        played->LogIn({});
        PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS); });
        EXPECT_TRUE(Knows(MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT));
        // Gold has to be the same after the restart; a difference would mean that the client had
        // counted something the reloaded inventory doesn't have.
        const int gold = The<PlayerInventoryUpdate>().Balances().gold();
        StartAgain();
        EXPECT_TRUE(Holds(MainQuestIds.VICTORY_POINTS));
        EXPECT_EQ(The<PlayerInventoryUpdate>().Balances().gold(), gold);
    }
}

TEST_F(FirstHourTest, GoesOnBehindEachTunnel) {
    played->LogIn({});
    hasTunnels = true;
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS); });
    EXPECT_TRUE(Knows(MainTutorialSteps::SOLO_SETTLEMENT_PLACEMENT));
}

// Refused at first, and lost in each chapter that needs it.
TEST_F(FirstHourTest, WaitsForAPositionAndGoesOn) {
    StandIns::TellStory(*played, 3);
    Device& phone = played->game.device.Get<Device>();
    phone.location.enabledByUser = false;
    PlayUntil([&] { return phone.settingsOpened > 0; });
    phone.location.enabledByUser = true;
    played->game.loop.SetFocus(false);
    played->game.loop.SetFocus(true);
    for (const char* screen : {"CharacterCreation", "NameSelector", "PlaceSoloSettlement",
                               "PlacePersonalParkPlayTile", "CraftCardView"}) {
        PlayUntil([&] { return Screen() == screen; });
        // Without a position the newcomer goes on acting for eight rounds; then the permission is
        // asked for again, so that the story can reach the next screen.
        phone.permissions.erase(Device::kFineLocation);
        for (int i = 0; i < 8; ++i) newcomer.Play();
        phone.RequestPermission(Device::kFineLocation);
    }
    PlayUntil([&] { return Knows(MainTutorialSteps::SOLO_SETTLEMENT_RELO); });
}

// Whoever has as much as fits gets what a chapter gives all the same, and can do what it asks for.
TEST_F(FirstHourTest, GoesOnWithAFullBag) {
    StandIns::TellStory(*played, 1);
    const auto fill = [this](bool isOutside) {
        played->With([isOutside](StandIns::Player& player) {
            for (const char* id : {Known::Cards.Monument, "dice-grain"})
                while (player.HasRoomFor(*player.World.Rule<Card::CardProto>(id))) player.GiveCard(id);
            // In the workshop there is no way to get that much.
            if (isOutside) player.Give(Resource::GRAIN, 10'000);
        });
        // The cards were given on the server; the client learns of them with this request.
        The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    };
    for (const char* quest :
         {MainQuestIds.EXPLORER_TRAINING, MainQuestIds.GET_ROLLING, MainQuestIds.HARVEST_DICE,
          MainQuestIds.RESOURCE_GARDENS, MainQuestIds.CRAFTING_CARDS, MainQuestIds.VICTORY_POINTS}) {
        PlayUntil([&] { return Holds(quest); });
        fill(quest == std::string_view(MainQuestIds.CRAFTING_CARDS));
    }
    PlayUntil([&] { return Holds(MainQuestIds.VICTORY_POINTS_2); });
}

// Wherever the story stands, a break costs nothing of it.
TEST_F(FirstHourTest, GoesOnAfterABreak) {
    const auto tell = [this](size_t quest) {
        played.reset();
        std::filesystem::remove_all(folder);
        newcomer.MoveTo(played.emplace(folder));
        StandIns::TellStory(*played, quest);
    };
    size_t told = 0, people = 0;
    // The number told counts from 1, so the story is told up to the very quest under test: the
    // first gets tell(1), the third tell(3).
    for (const QuestNode& quest : QuestChainController::MainQuestOrder) {
        SCOPED_TRACE(quest.questId);
        tell(++told);
        if (quest.questId == MainQuestIds.NPC_INTRO) people = told;
        const bool hasLesson = The<QuestChainController>().CanStartQuestTutorialStep(quest.questId);
        StartAgain();
        EXPECT_TRUE(The<QuestChainController>().IsCurrentMainQuest(quest.questId));
        EXPECT_EQ(The<QuestChainController>().CanStartQuestTutorialStep(quest.questId), hasLesson);
    }
    tell(people);
    StartAgain();
    PlayUntil([&] { return Knows(MainTutorialSteps::NPC_INTRO); });
}

TEST_F(FirstHourTest, GoesOnHoweverOftenItIsInterrupted) {
    StandIns::TellStory(*played, 1);
    // PlayUntil counts anew in each call, so restarts come 24, 48 and 72 seconds into each wait,
    // and so on.
    restartsAfter = 24;
    for (const char* next :
         {MainQuestIds.GET_ROLLING, MainQuestIds.HARVEST_DICE, MainQuestIds.RESOURCE_GARDENS})
        PlayUntil([&] { return Holds(next); });
}

}  // namespace
}  // namespace Orvex
