#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/FrameLoop.h"
#include "guide/TutorialSteps.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "quests/journal/PushNotificationGetter.h"
#include "quests/people/WorldViewNPC.h"
#include "quests/sidebar/SidebarController.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/social/OrvexPushNotifications.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Inventory::QuestStatusProto;
using StandIns::Player;

struct QuestsPlayedTest : testing::Test {
    void LogIn(const char* name = nullptr) {
        if (name) {
            game.outside.server.World().WelcomeOldHand(name);
            game.outside.accounts.account = name;
        }
        game.LogIn();
        game.WaitFor("journalButton");
    }
    void With(const std::function<void(Player&)>& change) {
        game.With(change);
        const auto refresh = Inventory().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
        game.Run(0.5);
    }
    PlayerInventoryUpdate& Inventory() { return game.game.Scene().Get<PlayerInventoryUpdate>(); }
    bool Holds(const std::string& quest) { return Inventory().Held().Find<QuestStatusProto>(quest); }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }

    StandIns::PlayedGame game;
};

TEST_F(QuestsPlayedTest, AQuestGoesFromItsBubbleToItsReward) {
    LogIn();
    const std::string first = MainQuestIds.EXPLORER_TRAINING;
    ASSERT_TRUE(Holds(first));
    game.ui.Press("SidebarBubble/button");
    game.Run(1);
    EXPECT_EQ(Screen(), "QuestStatus");
    EXPECT_EQ(game.ui.Read("quest/title"), "Explorer Training");
    EXPECT_FALSE(game.ui.Visible("SidebarBubble/button"));
    game.ui.Press("closeButton");
    game.Run(1);

    With([&](Player& player) { player.Change<QuestStatusProto>(first).set_completed(true); });
    game.ui.Press("SidebarBubble/button");
    game.Run(1);
    EXPECT_LT(game.game.loop.clock.scale, 0.1f) << "the world waits";
    game.ui.Press("actionButton");
    game.Step();
    EXPECT_EQ(game.game.loop.clock.scale, 1);
    game.WaitUntil([&] { return !Holds(first) && Holds(MainQuestIds.GET_ROLLING); });
    game.WaitUntil([&] { return Screen() == "WorldView"; });
}

// Whatever a quest opens or starts, the next one can be reached.
TEST_F(QuestsPlayedTest, TheStoryGoesOnToItsEnd) {
    LogIn();
    With([](Player& player) {  // whose dice of the day are thrown
        player.Change<Inventory::PlayerStatsProto>().set_last_dice_roll(player.World.Seconds());
    });
    std::string quest = MainQuestIds.EXPLORER_TRAINING;
    for (int told = 1; !quest.empty(); ++told) {
        ASSERT_LE(told, 24);
        With([&](Player& player) { player.Change<QuestStatusProto>(quest).set_completed(true); });
        game.WaitUntil([&] {
            // A new level's chest, and what the guide has to say.
            for (const char* next : {"LevelUpView/openButton", "customButton", "continueButton"})
                if (game.ui.CanPress(next)) game.ui.Press(next);
            return Screen() == "WorldView" && game.ui.CanPress("SidebarBubble/button");
        });
        game.ui.Press("SidebarBubble/button");
        game.WaitUntil([&] { return game.ui.CanPress("actionButton"); });
        game.ui.Press("actionButton");
        game.WaitUntil([&] { return !Holds(quest); });
        quest.clear();
        for (const auto& status : Inventory().Held().All<QuestStatusProto>())
            if (!status.completed()) quest = status.id();
        EXPECT_TRUE(!quest.empty() || told == 24) << told;
    }
}

TEST_F(QuestsPlayedTest, TheJournalHasThemAll) {
    LogIn();
    game.ui.Press("journalButton");
    game.WaitFor("quest/title");
    EXPECT_EQ(game.ui.Read("quest/title"), "Explorer Training");
    game.ui.Press("lettersButton");
    game.Run(1);
    EXPECT_EQ(Screen(), "Inbox");
}

TEST_F(QuestsPlayedTest, PushMessagesAreReadAndDamagedOnesPassedOver) {
    LogIn();
    auto& world = game.game.loop.FindAll<SidebarController>().at(0)->Scope();
    auto& getter = world.Get<PushNotificationGetter>();
    auto& messages = world.Get<OrvexPushNotifications>().Messages;
    for (const char* entries : {"", "[{", "{}", "[1, {\"n\": 2}]", R"([{"n": "POI_ID", "l": "oakbridge"}])"})
        messages.push_back({{"t", "fabled_harvest_invite"}, {"v", entries}});
    getter.GetNotifications();
    EXPECT_TRUE(messages.empty());
    EXPECT_EQ(getter.LatestFabledHarvestInviteData.POI_ID, "oakbridge");
    EXPECT_TRUE(getter.LatestFabledHarvestInviteData.ForceOpenFromPushNotification);
    game.Run(40);
}

TEST_F(QuestsPlayedTest, AFactionsGiftIsTakenOnce) {
    LogIn("zoe");
    With([](Player& player) {
        for (const auto* letter : player.All<Inventory::PrivateMessageProto>())
            player.Remove<Inventory::PrivateMessageProto>(letter->uid());
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(500);
    });
    const auto owned = [&] { return Inventory().Balances().gold(); };
    const int gold = owned();
    game.ui.Press("journalButton");
    game.WaitUntil([&] { return game.ui.CanPress("lettersButton"); });
    game.ui.Press("lettersButton");
    game.WaitUntil([&] { return game.ui.CanPress("item"); });
    game.ui.Press("item");
    game.WaitUntil([&] { return game.ui.CanPress("nextButton"); });
    game.ui.Press("nextButton");
    game.WaitUntil([&] { return game.ui.CanPress("claimButton"); });
    EXPECT_THAT(game.ui.Read("text"), testing::StartsWith("It was a good season. The "));
    game.ui.Press("claimButton");
    game.WaitUntil([&] { return game.ui.Visible("notice"); });
    EXPECT_EQ(owned(), gold + 5);
    EXPECT_FALSE(game.ui.Visible("claimButton"));
}

TEST_F(QuestsPlayedTest, SomebodyOnTheMapTradesAndHasAQuest) {
    LogIn("zoe");
    game.WaitUntil([&] { return !game.game.loop.FindAll<WorldViewNPC>().empty(); });
    auto& person = *game.game.loop.FindAll<WorldViewNPC>().front();
    const glm::vec3 way = person.Host().Position();
    game.outside.plugin.Walk(way.x / 20, way.z / 20);
    game.Run(20);
    game.outside.plugin.Walk(0, 0);
    game.Run(3);
    game.ui.Tap(person.Host());
    game.WaitFor("firstButton");
    game.Run(2);
    EXPECT_EQ(Screen(), "NPCStore");

    game.ui.Press("firstButton");
    game.WaitFor("primaryButton");
    game.ui.Press("primaryButton");
    game.WaitUntil([&] { return game.ui.Visible("answer") && game.ui.Read("answer") == "It's a deal!"; });

    game.ui.Press("actionButton");
    const auto quests = [&] {
        return std::ranges::count_if(Inventory().Held().All<QuestStatusProto>(),
                                     [](const auto& status) { return !status.npc_id().empty(); });
    };
    game.WaitUntil([&] { return quests() == 1; });
    game.ui.Press("closeButton");
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    game.WaitFor("portrait");
}

}  // namespace
}  // namespace Orvex
