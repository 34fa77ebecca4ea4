/*
 * Plays the chat through a whole game and a server that runs within the test: buttons are pressed
 * and texts typed, then the screen, the client's RoomLog or the server's own world is looked at.
 * The fixture logs zoe in as far as the chat button, and EnterRoom goes on into the general room;
 * tests about the guidelines or other rooms go their own way from there. Trouble is arranged on
 * the server or the network before the step it is meant for. Answers take game time, so a test
 * runs the game or waits for a condition before it checks.
 */
#include <gmock/gmock.h>
#include <google/protobuf/any.pb.h>

#include "app/screens/ScreenHistoryManager.h"
#include "chat/ChatApi.h"
#include "protocol/chat/ChatDownstreamActions.pb.h"
#include "protocol/chat/PrivateGroupChatActions.pb.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Actions.h"
#include "world/hud/HearthlightController.h"

namespace Orvex {
namespace {

using StandIns::Player;

// A player who knows the world talks in a place where others live.
struct ChatTest : testing::Test {
    // The account is named before LogIn, and the wait at the end lets a test press chatButton at
    // once.
    ChatTest() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        game.WaitFor("chatButton");
    }
    // For the first visit only: it waits for acceptButton, which doesn't come again once the
    // guidelines are accepted. It returns with lines in the log, so LastSender can be used right
    // after it.
    void EnterRoom() {
        game.ui.Press("chatButton");
        game.WaitFor("acceptButton");
        game.Run(0.5);
        game.ui.Press("acceptButton");
        game.WaitFor("generalRoom");
        game.Run(0.5);
        game.ui.Press("generalRoom/face");
        game.WaitUntil([&] { return !Room().log.Empty(); });
        game.Run(1);
    }
    // Looks the room up on every call, so a test that had the list read anew gets the present
    // entry. A room of this faction has to be in the list.
    const ChatRoom& Room() {
        const auto& rooms = game.game.Scene().Get<ChatApi>().Rooms();
        return **std::ranges::find(rooms, Faction::FactionColor(0), &ChatRoom::faction);
    }
    // Gives the line half a second and doesn't wait for its answer; a test that needs the outcome
    // has to wait for it.
    void Say(const std::string& text) {
        game.ui.Type("input", text);
        game.ui.Press("sendButton");
        game.Run(0.5);
    }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }
    // The last row has a line, since Rows puts a day only in front of one. At least one line must
    // be visible.
    std::string LastSender() { return Room().log.Rows().back().line->sender.name; }

    StandIns::PlayedGame game;
};

TEST_F(ChatTest, WhoeverSpeaksGetsAnAnswer) {
    EnterRoom();
    EXPECT_GT(Room().log.Newest(), 20) << "people have talked already";
    const int64_t before = Room().log.Newest();
    Say("Is anybody <b>awake</b>?");
    EXPECT_EQ(game.ui.Read("input"), "");
    EXPECT_EQ(LastSender(), "zoe");
    EXPECT_EQ(Room().log.Rows().back().line->text, "Is anybody <b>awake</b>?");
    // The player's own line takes before + 1, so only a higher number is an answer: with 40
    // before, 41 is zoe's and 42 ends the wait.
    game.WaitUntil([&] { return Room().log.Newest() > before + 1; }, 30);
    EXPECT_NE(LastSender(), "zoe");

    // Half a second apart, so the six come within some three seconds of game time, and the last is
    // refused.
    for (int i = 0; i < 6; ++i) Say("again");
    EXPECT_TRUE(game.ui.Visible("warning"));
    EXPECT_EQ(game.ui.Read("input"), "again") << "what was refused isn't lost";
}

TEST_F(ChatTest, WhatStandsInTheRoomHasGotThrough) {
    EnterRoom();
    using StandIns::Fault;
    // Counts the text in the server's world and not on the screen: 1 means it got through once, 2
    // would be a line sent again though it had arrived, 0 that it never came in. The fault has to
    // be set before Say, as it is meant for that very call.
    const auto say = [&](const char* text, Fault fault) {
        game.outside.plugin.Misbehave(fault, int(ChatAction::PROXY_CHAT_ACTION), 12,
                                      int(ChatAction::POST_PUBLIC_GROUP_MESSAGE));
        Say(text);
        // The button can be pressed again once the attempt is over; counting earlier could miss a
        // line still on its way.
        game.WaitUntil([&] { return game.ui.CanPress("sendButton"); });
        const auto& said = game.outside.server.World().State().chat().at(Room().channel).messages();
        return std::ranges::count_if(said,
                                     [&](const auto& line) { return line.chat_message().content() == text; });
    };
    // Here the world has the line and only the answer is missing, so the player must see a
    // success: no warning and an empty input.
    EXPECT_EQ(say("Anybody here?", Fault::Unanswered), 1);
    EXPECT_FALSE(game.ui.Visible("warning"));
    EXPECT_EQ(game.ui.Read("input"), "");
    // Here the world has nothing, so the player is told and keeps the text for another try.
    EXPECT_EQ(say("Hello?", Fault::Lost), 0);
    EXPECT_EQ(game.ui.Read("warning"), "That didn't get through. Try again.");
    EXPECT_EQ(game.ui.Read("input"), "Hello?");
}

TEST_F(ChatTest, AQuietRoomThatCouldNotBeReadComesWithTheNetwork) {
    game.ui.Press("chatButton");
    game.WaitFor("acceptButton");
    game.Run(0.5);
    game.ui.Press("acceptButton");
    game.WaitFor("nearRooms/face");
    game.Run(0.5);
    // Goes offline with the list already on the screen, so that it is the reading of the room that
    // fails.
    game.outside.SetOnline(false);
    game.ui.Press("nearRooms/face");
    // Visible comes first, so that Read isn't asked for a heading that isn't there yet.
    const auto isTold = [&](const char* what) {
        return game.ui.Visible("heading") && game.ui.Read("heading") == what;
    };
    game.WaitUntil([&] { return isTold("That did not work"); });
    // Nothing is pressed from here on: the room has to try again by itself once the network is
    // back.
    game.outside.SetOnline(true);
    game.WaitUntil([&] { return isTold("Quiet here"); });
}

// While people go on talking, pushes come late, twice or not at all, and so do the answers to polls and
// pages.
TEST_F(ChatTest, TenThousandLinesComeOnceAndInOrder) {
    EnterRoom();
    // At 20 lines a page, 10,000 lines take about 500 turns. The limit leaves room for pages that
    // fail or come late, and ends the test if the log stops growing backwards.
    constexpr int kLines = 10'000, kMostTurns = 3000;
    using StandIns::Fault;
    constexpr Fault kFaults[] = {Fault::Late, Fault::Twice, Fault::Partial, Fault::ServerError,
                                 Fault::Garbage};
    auto& world = game.outside.server.World();
    auto& chat = game.game.Scene().Get<ChatApi>();
    const auto room = *std::ranges::find(chat.Rooms(), Room().channel, &ChatRoom::channel);
    auto& said = *(*world.MutableState().mutable_chat())[room->channel].mutable_messages();
    const auto say = [&](int count) {
        for (int i = 0; i < count; ++i) {
            auto& line = *said.Add() = said[0];
            // Taken after Add, so a line's number is its place counted from 1: the 101st gets 101.
            // push relies on this when it looks up id - 1.
            line.set_message_id(said.size());
        }
    };
    const auto push = [&](int id) {
        Corvane::Chat::Protos::NotifyChatMessageResponse news;
        news.set_channel_url(room->channel);
        *news.mutable_message() = said[id - 1];
        google::protobuf::Any envelope;
        envelope.PackFrom(news);
        world.Push(game.game.Scene().Get<PlayerApi>().Player().player_id(), 1, envelope);
    };
    // A jump of more than 200 lines makes Add begin the log anew at the newest end, which leaves
    // nearly everything for LoadOlder to fetch.
    say(kLines - said.size());
    game.WaitUntil([&] { return room->log.Newest() == kLines; });
    for (int turn = 0; room->log.Older(); ++turn) {
        ASSERT_LT(turn, kMostTurns);
        // Nine and five share no divisor, so every fault gets its turn: turns 0, 9, 18, 27 and 36
        // pick the entries 0, 4, 3, 2 and 1.
        if (turn % 9 == 0) game.outside.plugin.Misbehave(kFaults[size_t(turn) % std::size(kFaults)]);
        chat.LoadOlder(room);  // asked twice, as a hasty finger would
        chat.LoadOlder(room);
        if (turn % 5 == 0) {
            say(3);
            // Of three new lines the last is pushed first, then the first one twice, and the
            // middle one not at all. With 10,003 lines that is 10,003, 10,001 and 10,001, so
            // 10,002 has to be asked for.
            for (const int late : {0, 2, 2}) push(said.size() - late);
        }
        game.Run(0.4);
    }
    // Older is done, but the newest lines may still have a gap in front of them; this gives the
    // client time to close it.
    game.Run(20);
    // Counting along finds a gap, a repeated line and a wrong order alike, as each line must have
    // exactly the next number.
    int64_t id = 0;
    for (const RoomLog::Row& row : room->log.Rows()) {
        if (!row.line) continue;
        ASSERT_EQ(row.line->id, ++id);
    }
    EXPECT_EQ(id, said.size());
    EXPECT_GT(id, kLines);
}

TEST_F(ChatTest, WhatWasSaidBeforeBlockedPeopleIsThere) {
    EnterRoom();
    auto& said =
        *(*game.outside.server.World().MutableState().mutable_chat())[Room().channel].mutable_messages();
    // Seventy lines are more than three pages of 20, so once their sender is blocked, the newest
    // pages hold nothing to show and the room has to go on asking for older ones.
    for (int i = 0; i < 70; ++i) {
        auto& line = *said.Add() = said[0];
        line.set_message_id(said.size());
        line.mutable_chat_message()->mutable_sender_info()->set_user_id("windbag");
    }
    const auto blocking = game.game.Scene().Get<ChatApi>().Block({.id = "windbag"});
    game.WaitUntil([&] { return blocking.Done(); });
    game.ui.Back();
    game.WaitFor("generalRoom");
    game.game.Scene().Get<ChatApi>().Unblock("nobody");  // all is read anew
    game.Run(1);
    game.ui.Press("generalRoom/face");
    // Waits for rows and not just for lines, since a log full of hidden lines isn't empty.
    game.WaitUntil([&] { return !Room().log.Rows().empty(); });
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("face/heading"));
    EXPECT_NE(Room().log.Rows().back().line->sender.id, "windbag");
}

TEST_F(ChatTest, RoomsAreBookmarkedAndLinesReported) {
    EnterRoom();
    auto& chat = game.game.Scene().Get<ChatApi>();
    const auto room = *std::ranges::find(chat.Rooms(), Room().channel, &ChatRoom::channel);
    const auto finish = [&](const auto& task) { game.WaitUntil([&] { return task.Done(); }); };
    for (const bool isBookmarked : {true, false}) {
        finish(chat.SetBookmark(room, isBookmarked));
        finish(chat.Refresh());
        // Looked up again after Refresh, so that the bookmark checked is the one the list has now.
        const auto& again = *std::ranges::find(chat.Rooms(), room->channel, &ChatRoom::channel);
        EXPECT_EQ(again->isBookmarked, isBookmarked);
    }
    using Why = Corvane::Chat::Moderation::Protos::FlagChatMessageRequest_FlagCategory_Category;
    const auto report = chat.Report(room, 9, Why(100));
    finish(report);
    const auto& reports = game.outside.server.World().State().chat().at(room->channel).reports();
    ASSERT_EQ(reports.size(), 1);
    EXPECT_EQ(reports[0].message_id(), 9);
    // Five lines on either side of 9: from 4 to 14 they are 11.
    ASSERT_EQ(reports[0].chat_message_context_size(), 11) << "with what was said around it";
    EXPECT_EQ(reports[0].chat_message_context(0).message_id(), 4);
}

TEST_F(ChatTest, PrivateGroupsAreForTheirMembers) {
    auto& world = game.outside.server.World();
    auto& chat = game.game.Scene().Get<ChatApi>();
    const std::string& me = game.game.Scene().Get<PlayerApi>().Player().player_id();
    auto& channels = *world.MutableState().mutable_chat();
    // Naming a channel makes it, so these two lines found both groups, with the player in just
    // one.
    channels["ours"].add_members(me);
    channels["theirs"].add_members("somebody");
    const auto ask = [&](auto task) {
        game.WaitUntil([&] { return task.Done(); });
        return task.Take();
    };
    const auto groups = ask(chat.GetPrivateChatRooms());
    ASSERT_EQ(groups->group_data_size(), 1);
    EXPECT_EQ(groups->group_data(0).group_id(), "ours");
    ask(chat.PostPrivateMessage("ours", "Only for us"));
    ask(chat.PostPrivateMessage("theirs", "Let me in"));
    EXPECT_EQ(ask(chat.QueryPrivateChatMessages("ours", {1, 10}))->message_size(), 1);
    // Asks the world itself, since the end of the call above doesn't tell whether the line was
    // kept out.
    EXPECT_EQ(channels["theirs"].messages_size(), 0);
    const std::vector<std::string> guests{"tilda"};
    ask(chat.AddPrivateGroupMember("ours", guests));
    EXPECT_EQ(channels["ours"].members_size(), 2);
    ask(chat.RemovePrivateGroupMember("ours", guests));
    EXPECT_EQ(channels["ours"].members_size(), 1);
}

TEST_F(ChatTest, TheWebAppIsToldOfTheRegion) {
    const auto info = game.ui.Get<Button>("chatButton").Scope().Get<IRegionHashProvider>().GetCurrentRegion();
    EXPECT_TRUE(info.CrossFactionRegionHash.starts_with("orv_") &&
                info.CrossFactionRegionHash.ends_with(".c_all"));
    EXPECT_NE(info.FactionRegionHash, info.CrossFactionRegionHash);
    EXPECT_NE(info.RegionName, "");
}

TEST_F(ChatTest, GuidelinesAreAcceptedOnceThereIsANetwork) {
    game.ui.Press("chatButton");
    game.WaitFor("acceptButton");
    game.Run(0.5);
    game.outside.SetOnline(false);
    game.ui.Press("acceptButton");
    // Half a minute without a network, and no second press afterwards: the acceptance has to
    // outlast the failure and go through by itself.
    game.Run(30);
    game.outside.SetOnline(true);
    game.WaitFor("generalRoom");
}

TEST_F(ChatTest, TheGuidelinesComeFirst) {
    game.ui.Press("chatButton");
    game.WaitFor("declineButton");
    game.Run(0.5);
    game.ui.Press("declineButton");
    game.WaitUntil([&] { return Screen() == "WorldView"; });
}

TEST_F(ChatTest, NewsAreCountedWhileThePlayerIsElsewhere) {
    EnterRoom();
    game.ui.Back();
    game.Run(1);
    game.ui.Back();
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    EXPECT_FALSE(game.ui.Visible("chatNews"));
    const std::string channel = Room().channel;
    const auto speak = [&](int lines) {
        for (const auto& [id, account] : game.outside.server.World().State().accounts())
            if (account.player().nickname() == "Tilda")
                game.outside.server.World().With(id, [&](Player& tilda) {
                    // The full name matters: Say alone would be the fixture's, which types on
                    // zoe's screen, while this one lets Tilda speak in the world.
                    for (int i = 0; i < lines; ++i) StandIns::Say(tilda, channel, "Hello?");
                });
    };
    speak(3);
    game.WaitFor("chatNews");
    EXPECT_EQ(game.ui.Read("chatNews"), "3");
    game.Run(0.3);

    game.ui.Press("chatButton");
    game.WaitFor("generalRoom");
    game.Run(1);
    // Leaves from the list without having opened the room, which clears the number on the button
    // but not the room's own count.
    game.ui.Back();
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    game.Run(1);
    EXPECT_FALSE(game.ui.Visible("chatNews")) << "they have seen that there is something";
    EXPECT_EQ(Room().Unread(), 3) << "and not what";
    speak(1);
    game.WaitFor("chatNews");
    // Counted from the last look at the list: 1, and not 4 with the three that are still unread.
    EXPECT_EQ(game.ui.Read("chatNews"), "1");
}

TEST_F(ChatTest, WhoeverIsBlockedIsHeardNoMore) {
    EnterRoom();
    // A copy, as the line it comes from may be gone once the room is read anew.
    const ChatPerson troll = Room().log.Rows().back().line->sender;
    const auto isHeard = [&] {
        return std::ranges::any_of(Room().log.Rows(), [&](const RoomLog::Row& row) {
            return row.line && row.line->sender.id == troll.id;
        });
    };
    auto& chat = game.game.Scene().Get<ChatApi>();
    game.outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(ChatAction::PROXY_CHAT_ACTION), 12,
                                  int(ChatAction::BLOCK_PLAYER));
    auto blocking = chat.Block(troll);
    // The first answer stays out, so the wait is longer; the block must still end as a success.
    game.WaitUntil([&] { return blocking.Done(); }, 60);
    EXPECT_TRUE(blocking.Take());
    EXPECT_FALSE(isHeard());
    game.outside.server.World().With(
        troll.id, [&](Player& speaker) { StandIns::Say(speaker, Room().channel, "Can you hear me?"); });
    game.Run(3);
    EXPECT_FALSE(isHeard());

    game.ui.Back();
    game.Run(1);
    game.ui.Press("blockedButton");
    game.WaitFor("unblockButton");
    game.Run(0.5);
    game.ui.Press("unblockButton");
    game.Run(1);
    game.ui.Back();
    game.Run(1);
    game.ui.Press("generalRoom/face");
    // RoomLog has no way to take back Hide, so the lines can be seen again only after the room has
    // been read anew.
    game.WaitUntil(isHeard);
}

}  // namespace
}  // namespace Orvex
