#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "economy/EconomySignals.h"
#include "engine/core/FrameLoop.h"
#include "guide/QuestChainController.h"
#include "guide/TutorialSteps.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "quests/QuestDeals.h"
#include "quests/QuestSignals.h"
#include "quests/journal/PushNotificationGetter.h"
#include "quests/people/WorldViewNPC.h"
#include "quests/sidebar/SidebarController.h"
#include "quests/trade/TradeDeals.h"
#include "quests/trade/TradingMenu.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/social/OrvexPushNotifications.h"
#include "standins/PlayedGame.h"
#include "standins/server/Actions.h"
#include "standins/server/Harvests.h"
#include "world/hud/Inbox.h"

namespace Orvex {
namespace {

using Inventory::QuestStatusProto;
using StandIns::PlayedGame;
using StandIns::Player;

// A friend waits for them there.
void InviteToHarvest(Player& player) {
    const std::string id = PlaceOfHarvest(player.World)->static_object().fabled_harvest().id();
    const auto& people = player.World.State().accounts();
    const auto ansel = std::ranges::find_if(
        people, [](const auto& entry) { return entry.second.player().nickname() == "Ansel"; });
    // The world has to hold an account nicknamed Ansel, as the result of the search is used as it
    // is.
    Player host(player.World, ansel->first);
    auto& room = OpenRoom(player.World, *FindHarvest(player.World, id), host.Id);
    room.set_start_time_s(player.World.Seconds() + 120);  // longer than a test takes
    host.Change<Inventory::JoinedFabledHarvestGameProto>(id).set_room_id(room.id());
    // The host has his room and has joined it by now. The invitation is answered in his name, like
    // a request of his own client, instead of being written into the player's state.
    RequestOf<Method::INVITE_TO_FABLED_HARVEST> invitation;
    invitation.set_game_id(id);
    invitation.add_player_ids(player.Id);
    Answer(host, Method::INVITE_TO_FABLED_HARVEST, MessageBytes(invitation));
}

struct QuestsPlayedTest : testing::Test {
    // With a name, the account is made on the server and chosen on the device before the login;
    // without one it is a newcomer's. `known` holds the tutorial steps that are already behind the
    // player. As it waits for the journal's button, it can't be used where the sidebar is switched
    // off.
    void LogIn(const char* name = nullptr, std::vector<std::string> known = PlayedGame::kBasics) {
        if (name) {
            game.outside.server.World().WelcomeOldHand(name);
            game.outside.accounts.account = name;
        }
        game.LogIn(known);
        game.WaitFor("journalButton");
    }
    // Changes the player on the server, then has the client ask for its inventory and waits for
    // the answer, so that a test can check the result right after. The half second lets the
    // screens take it up. Tests that call game.With() directly leave out this request.
    void With(const std::function<void(Player&)>& change) {
        game.With(change);
        const auto refresh = Inventory().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
        game.Run(0.5);
    }
    PlayerInventoryUpdate& Inventory() { return game.game.Scene().Get<PlayerInventoryUpdate>(); }
    // Looks up by uid: a person's quest has the giver behind its own id, as in
    // "bakers-dozenrosalind", while one of the story goes by its id alone.
    bool Holds(const std::string& quest) { return Inventory().Held().Find<QuestStatusProto>(quest); }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }

    PlayedGame game;
};

TEST_F(QuestsPlayedTest, AQuestGoesFromItsBubbleToItsReward) {
    LogIn();
    const std::string first = MainQuestIds.EXPLORER_TRAINING;
    ASSERT_TRUE(Holds(first));
    game.ui.Press("SidebarBubble/button");
    game.Run(1);
    EXPECT_EQ(Screen(), "QuestStatus");
    EXPECT_EQ(game.ui.Read("quest/title"), "Explorer Training");
    // The bubbles are away when the sheet is opened for the first time; after it was closed and
    // opened once more they stand beside it and can be pressed.
    EXPECT_FALSE(game.ui.Visible("SidebarBubble/button"));
    game.ui.Press("closeButton");
    game.Run(1);
    game.ui.Press("SidebarBubble/button");
    game.Run(1);
    EXPECT_EQ(Screen(), "QuestStatus");
    EXPECT_TRUE(game.ui.CanPress("SidebarBubble/button")) << "one after the other can be looked at";
    game.ui.Press("closeButton");
    game.Run(1);

    With([&](Player& player) {
        player.Change<QuestStatusProto>(first).set_completed(true);
        // Without this unlock the player counts as a newcomer, whose sheet for the finished quest
        // has no way out but its action button.
        player.Remove<Inventory::ClientUiUnlockInventoryProto>("MAP_VIEW_RESOURCE_CENTERS");
    });
    game.ui.Press("SidebarBubble/button");
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("closeButton")) << "newcomers take what opens the next step";
    EXPECT_LT(game.game.loop.clock.scale, 0.1f) << "the world waits";
    game.ui.Press("actionButton");
    // One step has to be enough for the world to run at its full speed again. The change to the
    // next quest may take longer and is waited for below.
    game.Step();
    EXPECT_EQ(game.game.loop.clock.scale, 1);
    game.WaitUntil([&] { return !Holds(first) && Holds(MainQuestIds.GET_ROLLING); });
    game.WaitUntil([&] { return Screen() == "WorldView"; });
}

// Its sheet lets the world wait, and with it whatever goes on there.
TEST_F(QuestsPlayedTest, ADoneQuestInterruptsNobodyWhoIsBusy) {
    LogIn();
    game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"GpsUnlock"});
    game.Run(1);
    With([&](Player& player) {
        player.Change<QuestStatusProto>(MainQuestIds.EXPLORER_TRAINING).set_completed(true);
    });
    // The bubble has to be there and take the press over this screen too. Otherwise the check at
    // the end would hold merely because nothing was pressed.
    game.WaitUntil([&] { return game.ui.CanPress("SidebarBubble/button"); });
    game.ui.Press("SidebarBubble/button");
    game.Run(1);
    EXPECT_EQ(Screen(), "GpsUnlock");
}

// Whatever a quest opens or starts, the next one can be reached.
TEST_F(QuestsPlayedTest, TheStoryGoesOnToItsEnd) {
    // The steps of all main quests count as known from the start, so that no lesson gets in the
    // way of the rounds below.
    std::vector<std::string> lessons = PlayedGame::kBasics;
    for (const QuestNode& quest : QuestChainController::MainQuestOrder)
        lessons.insert(lessons.end(), quest.tutorialSteps.begin(), quest.tutorialSteps.end());
    LogIn(nullptr, lessons);
    With([](Player& player) {  // whose dice of the day are thrown
        player.Change<Inventory::PlayerStatsProto>().set_last_dice_roll(player.World.Seconds());
    });
    std::string quest = MainQuestIds.EXPLORER_TRAINING;
    // Each round completes one quest on the server, takes its reward on the sheet and goes on with
    // the one that came for it. `told` is the number of the round: the first check stops a row
    // that goes on beyond 24, the last one fails if it breaks off earlier.
    for (int told = 1; !quest.empty(); ++told) {
        ASSERT_LE(told, 24);
        With([&](Player& player) { player.Change<QuestStatusProto>(quest).set_completed(true); });
        // The condition does work of its own: each time it is asked it presses whatever stands in
        // the way, in no fixed order, until the map is in front and the bubble is free.
        game.WaitUntil([&] {
            // A new level's chest, what had no room, and what the guide has to say.
            for (const char* next :
                 {"LevelUpView/openButton", "LostRewards/closeButton", "customButton", "continueButton"})
                if (game.ui.CanPress(next)) game.ui.Press(next);
            return Screen() == "WorldView" && game.ui.CanPress("SidebarBubble/button");
        });
        game.ui.Press("SidebarBubble/button");
        game.WaitUntil([&] { return game.ui.CanPress("actionButton"); });
        game.ui.Press("actionButton");
        game.WaitUntil([&] { return !Holds(quest); });
        // Cleared only now, as the wait above still reads it. It stays empty if no held quest is
        // left to be done, which ends the loop and is right in round 24 alone.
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
    game.ui.Press("lettersToggle");
    game.WaitFor("inbox/openButton");
}

TEST_F(QuestsPlayedTest, AFullQuestLogCanBeExpanded) {
    LogIn("zoe");
    With([](Player& player) {
        // With a limit of 0 even the first quest finds no room, whatever the player holds.
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_quest_limit(0);
    });
    auto& quests = game.game.Scene().Get<QuestDeals>();
    const auto accept = [&] { return quests.Accept("rosalind", "bakers-dozen"); };
    // The task goes on while the offer of more room is on the screen, so it is kept here and not
    // waited for until the button was pressed.
    const Task<bool> refused = accept();
    game.WaitFor("buyButton");
    EXPECT_EQ(game.ui.Read("QuestExpandUi/title"), "Quest Log is full!");
    game.Run(1);
    game.ui.Press("buyButton");
    // Buying room ends the first try, but doesn't bring the quest: it has to be accepted a second
    // time.
    game.WaitUntil([&] { return !refused.Running(); });
    EXPECT_FALSE(Holds("bakers-dozenrosalind"));
    const Task<bool> accepted = accept();
    game.WaitUntil([&] { return Holds("bakers-dozenrosalind"); });
}

TEST_F(QuestsPlayedTest, WhatIsGivenBackAtOnceIsNoNews) {
    LogIn("zoe");
    // The loop at the end fails on a journal flyout about anything, so whatever the login has to
    // tell gets time to pass first.
    game.Run(5);
    game.ui.Press("journalButton");
    game.Run(1);
    With([](Player& player) {
        player.GiveQuest(*player.World.Rule<Quest::QuestProto>("bakers-dozen"), "rosalind");
    });
    ASSERT_TRUE(Holds("bakers-dozenrosalind"));
    With([](Player& player) { player.Remove<QuestStatusProto>("bakers-dozenrosalind"); });
    game.ui.Back();
    // Looks after each single step, as a flyout that comes and goes in between would be missed by
    // one look at the end.
    for (int i = 0; i < 60; ++i) {
        game.Step();
        ASSERT_FALSE(game.ui.Visible("journalFlyout"));
    }
}

TEST_F(QuestsPlayedTest, WithoutLettersTheJournalTellsWhy) {
    game.outside.server.World().MutableRules().clear_news();
    LogIn();
    With([](Player& player) {
        for (const auto* letter : player.All<Inventory::PrivateMessageProto>())
            player.Remove<Inventory::PrivateMessageProto>(letter->uid());
    });
    // The inbox is empty in both halves of this test. While the server refuses the news, the page
    // has to offer another try; once the refusal is lifted, the same button has to lead to "No
    // letters yet". So the refusal must be in place before the journal opens and gone before the
    // press.
    auto& refused = game.outside.server.refused;
    refused.insert(int32_t(Method::GET_NEWS_POSTS));
    game.ui.Press("journalButton");
    game.WaitUntil([&] { return game.ui.CanPress("lettersToggle"); });
    game.ui.Press("lettersToggle");
    game.WaitFor("face/actionButton");
    refused.clear();
    game.ui.Press("face/actionButton");
    game.WaitUntil([&] { return game.ui.Read("face/heading") == "No letters yet"; });
}

TEST_F(QuestsPlayedTest, PushMessagesAreReadAndDamagedOnesPassedOver) {
    LogIn();
    auto& world = game.game.loop.FindAll<SidebarController>().at(0)->Scope();
    auto& getter = world.Get<PushNotificationGetter>();
    auto& messages = world.Get<OrvexPushNotifications>().Messages;
    // Nothing at all, a list that is cut off, an object in place of a list, entries of the wrong
    // kind, and a good one. The good one comes last, so it is read only if the damaged ones before
    // it don't end the reading.
    for (const char* entries : {"", "[{", "{}", "[1, {\"n\": 2}]", R"([{"n": "POI_ID", "l": "oakbridge"}])"})
        messages.push_back({{"t", "fabled_harvest_invite"}, {"v", entries}});
    getter.GetNotifications();
    EXPECT_TRUE(messages.empty());
    EXPECT_EQ(getter.LatestFabledHarvestInviteData.POI_ID, "oakbridge");
    EXPECT_TRUE(getter.LatestFabledHarvestInviteData.ForceOpenFromPushNotification);
    game.Run(40);
}

TEST_F(QuestsPlayedTest, AnInvitationToAHarvestIsToldOnceAndNamesWhoSentIt) {
    LogIn("zoe");
    game.With(InviteToHarvest);
    // Searched anew on each call, so that no pointer is kept to a bubble that may have been
    // replaced between two steps.
    const auto bubble = [&]() -> SidebarBubble* {
        for (SidebarBubble* shown : game.game.loop.FindAll<SidebarBubble>())
            if (shown->uid == "fabledharvestinvite") return shown;
        return nullptr;
    };
    game.WaitUntil([&] { return bubble() && bubble()->flyout->Host().Active(); }, 20);
    game.WaitUntil([&] { return !bubble()->flyout->Host().Active(); }, 5);
    // The bubble has to stay through all 480 steps, since it opens the invitation afterwards; only
    // its flyout must not come back.
    for (int i = 0; i < 16 * 30; ++i) {  // the inbox is read again meanwhile
        game.Step();
        ASSERT_FALSE(bubble()->flyout->Host().Active());
    }
    bubble()->button->Click();
    game.WaitFor("invites");
    EXPECT_THAT(game.ui.Read("invites"), testing::EndsWith(" has invited you!"));
}

TEST_F(QuestsPlayedTest, WhoTapsAnInvitationOnThePhoneIsLedToTheHarvest) {
    LogIn("zoe");
    const auto refuse = [this](std::vector<std::string> kinds) {
        game.With([&](Player& player) {
            player.Edit(&StandIns::Account::mutable_refused_notifications).Assign(kinds.begin(), kinds.end());
        });
    };
    // While the account refuses this kind, an invitation leaves no message to tap. The second
    // invitation is sent after the refusal is lifted.
    refuse({"fabled_harvest"});
    game.With(InviteToHarvest);
    EXPECT_FALSE(game.outside.TapMessage());
    refuse({});
    game.With(InviteToHarvest);
    // Covers the map before the message is tapped, so the invitation has to wait until Back()
    // uncovers it.
    game.ui.Press("journalButton");
    game.Run(1);
    ASSERT_TRUE(game.outside.TapMessage());
    game.Sleep(1);
    game.Run(2);
    EXPECT_FALSE(game.ui.Visible("invites")) << "it waits for the map";
    game.ui.Back();
    game.WaitFor("invites", 5);
    EXPECT_EQ(game.ui.Read("invites"), "Ansel has invited you!");
    EXPECT_FALSE(game.outside.TapMessage()) << "once";
}

TEST_F(QuestsPlayedTest, AFactionsGiftIsTakenOnce) {
    LogIn("zoe", {"INTRO_TUTORIAL_V2"});  // who played before there was a story
    With([](Player& player) {
        for (const auto* letter : player.All<Inventory::PrivateMessageProto>())
            player.Remove<Inventory::PrivateMessageProto>(letter->uid());
        // Makes room for the gifts, as one that finds the bag full stays unclaimed.
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(500);
    });
    // Read before either gift is taken: the 5 gold checked at the end are what both bring
    // together.
    const auto owned = [&] { return Inventory().Balances().gold(); };
    const int gold = owned();
    game.ui.Press("journalButton");
    game.WaitUntil([&] { return game.ui.CanPress("lettersToggle"); });
    game.ui.Press("lettersToggle");
    game.WaitUntil([&] { return game.ui.CanPress("inbox/openButton"); });

    // What is new for somebody who played long ago comes first, and goes with its gift.
    game.ui.Press("inbox/openButton");
    game.WaitUntil([&] { return game.ui.CanPress("claimButton"); });
    EXPECT_EQ(game.ui.Read("title"), "New Personal Settlements are here!");
    game.ui.Press("claimButton");
    game.WaitUntil([&] { return Screen() == "QuestInbox" && game.ui.CanPress("inbox/openButton"); });
    EXPECT_THAT(Inventory().Held().Get<Inventory::PlayerStatsProto>().tutorial_loot_collected(),
                testing::Contains(Known::Loot.MoveSoloSettlement));

    game.ui.Press("inbox/openButton");
    game.WaitUntil([&] { return game.ui.CanPress("nextButton"); });
    // Leafs through the letters, whose number isn't fixed here. It ends at the title "For you!"
    // alone, so that letter has to be in the inbox.
    while (game.ui.Read("title") != "For you!") {
        game.ui.Press("nextButton");
        game.Run(0.5);
    }
    game.WaitUntil([&] { return game.ui.CanPress("claimButton"); });
    EXPECT_THAT(game.ui.Read("text"), testing::StartsWith("May it be a good season. The "));
    game.ui.Press("claimButton");
    game.WaitUntil([&] { return game.ui.Visible("notice"); });
    EXPECT_EQ(owned(), gold + 5);
    EXPECT_FALSE(game.ui.Visible("claimButton"));
}

TEST_F(QuestsPlayedTest, WithoutTheSidebarNotesTellHowTheyGetOn) {
    // Switches the sidebar off in the rules of the server, before the client logs in with them.
    for (auto& settings : *game.outside.server.World().MutableRules().mutable_settings())
        if (settings.has_feature_config())
            settings.mutable_feature_config()->mutable_feature_status()->at("QUEST_SIDEBAR") = -1;
    // The game's own login, as LogIn() would wait for the journal's button, which belongs to the
    // sidebar.
    game.LogIn();
    game.WaitFor("newsButton");
    // Makes one change and returns the note that follows it. It also waits for the note to go, or
    // the next call could read this one again.
    const auto after = [&](auto change) {
        With(change);
        game.WaitFor("objective");
        const std::string text = game.ui.Read("objective");
        game.WaitUntil([&] { return !game.ui.Visible("objective"); });
        return text;
    };
    const std::string quest = MainQuestIds.GET_ROLLING;
    EXPECT_EQ(after([&](Player& player) { player.GiveQuest(*player.World.Rule<Quest::QuestProto>(quest)); }),
              "New Quest!");
    EXPECT_EQ(after([&](Player& player) {
                  player.Change<QuestStatusProto>(quest)
                      .mutable_objectives(0)
                      ->mutable_play_dice_toss_minigames_objective()
                      ->set_played_dice_toss_minigames_current(1);
              }),
              "Play 3 dice games");
    EXPECT_EQ(after([&](Player& player) { player.Change<QuestStatusProto>(quest).set_completed(true); }),
              "Quest progress");
}

TEST_F(QuestsPlayedTest, ABanksFirstVisitIsExplainedInPeace) {
    LogIn();
    game.game.device.SignalsFor<OpenScreenSignal>().Fire(
        kTradeMenu.With({"Settlement bank", TradeSettings::Bank, {{Resource::ORE, 4}}, "oakbridge"}));
    game.Run(1);
    // Each gift of grain brings the open menu a new inventory in the middle of the explanation.
    // The line has to stay as it was, and must not give way to the question that is asked in
    // ordinary trading.
    for (int line = 0; line < 4; ++line) {
        const std::string said = game.ui.Read("speech");
        EXPECT_NE(said, "What would you like to have?");
        With([](Player& player) { player.Give(Resource::GRAIN, 100); });
        EXPECT_EQ(game.ui.Read("speech"), said);
        game.WaitUntil([&] { return game.ui.CanPress("continueButton"); });
        game.ui.Press("continueButton");
        game.Run(0.5);
    }
    // After the four lines the closing words have to outlast a new inventory as well.
    With([](Player& player) { player.Give(Resource::GRAIN, 100); });
    EXPECT_EQ(game.ui.Read("speech"), "Now it's your turn!");
}

// What brings something to the player.
struct RewardTest : QuestsPlayedTest {
    // One way to get something. `owe` prepares the player on the server so that the deal can be
    // had, `take` starts it in the client, and `call` is the request the server can be told to
    // refuse or leave unanswered. One success adds `amount` of `brings`.
    struct Deal {
        const char* name;
        Method call;
        Resource::ResourceType brings;
        int amount;
        std::function<void(Player&)> owe;
        Task<> (*take)(Container& world);
    };
    static Task<> TakeQuest(Container& world) {
        co_await world.Get<QuestDeals>().Complete("rosalind", "bakers-dozen");
    }
    static Task<> TakeLetter(Container& world) {
        const auto items = world.Get<Inbox>().Items();
        // Only a letter that is still new will do. If there is none, the task ends without a
        // claim, so taking it a second time brings 0.
        const auto item = std::ranges::find_if(items, [](const InboxItem& item) {
            return item.message && item.message->title() == "For you" && item.IsNew();
        });
        const std::function<void()> nothing = [] {};
        if (item != items.end()) co_await world.Get<Inbox>().Claim(*item, nothing);
    }
    static Task<> Trade(Container& world) {
        Resource::CurrencyProto price;
        // As much as the deal's `owe` gives, and enough for a yes; an offer of 100 is turned down
        // in the test of refusals.
        price.set_lumber(300);
        co_await world.Get<TradeDeals>().WithPerson("rosalind", "wants-grain", 1, price);
    }
    static void OweQuest(Player& player) {
        const auto& quest = *player.World.Rule<Quest::QuestProto>("bakers-dozen");
        auto& status = player.GiveQuest(quest, "rosalind");
        status.set_completed(true);
        status.mutable_personalized_rewards()->mutable_currencies()->set_lumber(100);
    }
    static void OweLetter(Player& player) { player.SendLetter("For you", "daily-choice"); }

    const std::vector<Deal> deals{
        {"quest", Method::COMPLETE_QUEST, Resource::GOLD, 3, OweQuest, TakeQuest},
        {"letter", Method::SET_MESSAGE_STATUS, Resource::GOLD, 2, OweLetter, TakeLetter},
        {"trade", Method::TRADE_NPC_OFFER, Resource::GRAIN, 100,
         [](Player& player) { player.Give(Resource::LUMBER, 300); }, Trade}};

    // Takes the services from the scope of the sidebar, which therefore has to be there: only to
    // be called after the login.
    static Container& WorldOf(PlayedGame& played) {
        return played.game.loop.FindAll<SidebarController>().at(0)->Scope();
    }
    void SetRoom(int cards) {
        With([cards](Player& player) {
            player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(cards);
        });
    }
};

TEST_F(RewardTest, ItIsInTheBagOrStaysToBeClaimed) {
    LogIn("zoe");
    SetRoom(500);
    auto& server = game.outside.server;
    for (const Deal& deal : deals) {
        SCOPED_TRACE(deal.name);
        // Starts `taps` tasks side by side, waits until none is running and returns by how much
        // the balance has grown. `trouble` names the server's set, refused or unanswered, that
        // holds the call for this one time. The three seconds at the end let late changes arrive
        // before the balance is read.
        const auto take = [&](size_t taps, std::set<int32_t> StandIns::Server::*trouble = nullptr) {
            if (trouble) (server.*trouble).insert(int32_t(deal.call));
            const int owned = Amount(Inventory().Balances(), deal.brings);
            std::vector<Task<>> tasks;
            while (tasks.size() < taps) tasks.push_back(deal.take(WorldOf(game)));
            game.WaitUntil([&] { return std::ranges::none_of(tasks, &Task<>::Running); }, 120);
            if (trouble) (server.*trouble).clear();
            game.Run(3);
            return Amount(Inventory().Balances(), deal.brings) - owned;
        };
        const bool isTrade = deal.call == Method::TRADE_NPC_OFFER;
        // Serves several tries: after the refusal, and for quest and letter also after the full
        // bag, the deal must still be there, so that the two taps can bring it, and bring it once.
        With(deal.owe);
        EXPECT_EQ(take(1, &StandIns::Server::refused), 0);
        if (!isTrade) {
            SetRoom(1);
            EXPECT_EQ(take(1), 0) << "the bag is full";
            SetRoom(500);
        }
        EXPECT_EQ(take(2), deal.amount) << "two taps";
        With(deal.owe);
        // The answer doesn't reach the client, yet the player must end up with the goods, neither
        // without them nor with twice as many.
        EXPECT_EQ(take(1, &StandIns::Server::unanswered), deal.amount) << "a lost answer";
        if (isTrade) continue;
        EXPECT_EQ(take(1), 0) << "it was taken";
    }
    // One yes for the two taps and one for the lost answer; the refused try doesn't count.
    EXPECT_EQ(game.game.Scene().Get<NPCSpawner>().TradesYes("rosalind"), 2);
}

TEST_F(RewardTest, WhatIsMadeForThePlayerTakesThePlaceOfTheUsual) {
    LogIn("zoe");
    Quest::QuestProto quest;
    quest.set_id("bakers-dozen");
    quest.mutable_rewards()->set_loot_package_id("small-gift");
    const auto gold = [&] {
        return game.game.Scene().Get<QuestDeals>().LootOf("rosalind", quest)->currencies().gold();
    };
    EXPECT_EQ(gold(), 1);
    With([](Player& player) {
        // Stored under the quest's id. Its 7 gold replace the 1 of the package; added up they
        // would make 8.
        player.Change<Inventory::PersonalizedQuestRewardProto>("bakers-dozen")
            .mutable_rewards()
            ->mutable_currencies()
            ->set_gold(7);
    });
    EXPECT_EQ(gold(), 7);
}

TEST_F(RewardTest, APersonsRefusalIsAnAnswerAndNoError) {
    LogIn("zoe");
    Resource::CurrencyProto price;
    price.set_lumber(100);
    // The same offer of 100 lumber four times over: the first three are turned down, the fourth
    // finds the person done for the day.
    const char* answers[] = {"No, thank you.", "No, thank you.", "No, thank you.",
                             "I'm closing for today. See you!"};
    for (const char* answer : answers) {
        auto trade = WorldOf(game).Get<TradeDeals>().WithPerson("rosalind", "wants-grain", 1, price);
        game.WaitUntil([&] { return trade.Done(); });
        EXPECT_STREQ(trade.Take().answer, answer);
        game.Run(1);
        EXPECT_FALSE(game.ui.Visible("okButton"));
    }
}

TEST_F(RewardTest, WhoeverStartsAnewMeanwhileHasItOnce) {
    LogIn("zoe");
    SetRoom(500);
    With(OweQuest);
    With(OweLetter);
    const int owned = Inventory().Balances().gold();
    // Gets a single step before a second client logs in to the same account, so the quest is asked
    // for from both sides.
    const Task<> begun = TakeQuest(WorldOf(game));
    game.Step();

    PlayedGame again(game, "zoe");
    again.LogIn();
    again.WaitFor("journalButton");
    for (auto* take : {TakeQuest, TakeLetter}) {
        again.TakeTurn();
        const Task<> taken = take(WorldOf(again));
        again.WaitUntil([&] { return !taken.Running(); });
        again.Run(3);
    }
    // Measured from the balance before either client took anything: 3 for the quest and 2 for the
    // letter, each once.
    EXPECT_EQ(again.game.Scene().Get<PlayerInventoryUpdate>().Balances().gold(), owned + 3 + 2);
}

TEST_F(QuestsPlayedTest, TheGuideTradesFourForOne) {
    LogIn("zoe");
    const auto grainAndOre = [&] {
        const auto& held = Inventory().Balances();
        return std::pair(held.grain(), held.ore());
    };
    const auto [grain, ore] = grainAndOre();
    ASSERT_GE(ore, 400);
    game.game.Scene().SignalsFor<WendraTradeSignal>().Fire(WendraTradeSignal{});
    game.WaitFor("tradeButton");
    const auto cards =
        game.game.loop.FindAll<ResourceTradingCard>();  // ore first, then the same of the player
    // Five cards to ask for come first, with grain at 3; the player's own begin at 5, again with
    // ore.
    const size_t kGrain = 3, kOwnOre = 5;
    cards.at(kOwnOre)->addButton->Click();
    game.Step();
    EXPECT_FALSE(game.ui.CanPress("tradeButton")) << "nothing is asked for";
    for (int i = 0; i < 2; ++i) cards.at(kGrain)->addButton->Click();
    cards.at(kOwnOre)->addButton->Click();
    game.Step();
    EXPECT_FALSE(game.ui.CanPress("tradeButton"));
    // Two cards of grain cost eight at four for one. Taking one of them back lowers the price to
    // four, and the trade is free to go.
    EXPECT_THAT(game.ui.Read("speech"), testing::HasSubstr("8 cards")) << "it isn't enough yet";
    cards.at(kGrain)->removeButton->Click();
    game.WaitUntil([&] { return game.ui.CanPress("tradeButton"); });
    game.ui.Press("tradeButton");
    // A card stands for 100 pieces: one of grain comes in, four of ore go out.
    game.WaitUntil([&] { return grainAndOre() == std::pair(grain + 100, ore - 400); });
    game.WaitUntil([&] { return game.ui.Read("speech") == "What would you like to have?"; });
}

TEST_F(QuestsPlayedTest, SomebodyOnTheMapTradesAndHasAQuest) {
    auto& rules = game.outside.server.World().MutableRules();
    auto& newer = *rules.add_npc_trade();
    newer.set_id("newer");
    newer.set_ratio(1);
    newer.set_resource_type(Resource::ResourceType(99));  // not known to this client
    for (auto& npc : *rules.mutable_npc()) {
        auto& trades = *npc.mutable_inventory()->mutable_trades();
        trades.Add()->assign("newer");
        // Puts the unknown trade first in everybody's list, so the client has to get past it to
        // offer the ones it knows.
        trades.SwapElements(0, trades.size() - 1);
    }
    LogIn("zoe");
    game.WaitUntil([&] { return !game.game.loop.FindAll<WorldViewNPC>().empty(); });
    const auto people = game.game.loop.FindAll<WorldViewNPC>();
    auto& person = **std::ranges::min_element(  // others are too far for the walk
        people, {}, [](const WorldViewNPC* other) { return glm::length(other->Host().Position()); });
    const glm::vec3 way = person.Host().Position();
    // A twentieth of the way for each of the 20 seconds that follow leads right to the person;
    // somebody 40 away would be approached at 2 a second. Walk(0, 0) then stops the player.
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

    // Opens the sheet of the quest just taken as a quick view. The tap on its giver has to close
    // that sheet in the history too, and not merely cover it.
    for (const auto& status : Inventory().Held().All<QuestStatusProto>())
        if (!status.npc_id().empty())
            person.Fire(kQuestStatus.With({status.uid(), QuestItemDisplayType::QuestQuickView}));
    game.Run(2);
    EXPECT_EQ(Screen(), "QuestStatus");
    game.ui.Tap(person.Host());
    game.WaitFor("firstButton");
    EXPECT_FALSE(game.game.Scene().Get<ScreenHistoryManager>().IsOpen(kQuestStatus));
}

}  // namespace
}  // namespace Orvex
