#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "chat/ChatApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Actions.h"

namespace Orvex {
namespace {

using StandIns::Player;

// A player who knows the world talks in a place where others live.
struct ChatTest : testing::Test {
    ChatTest() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        game.WaitFor("chatButton");
    }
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
    const ChatRoom& Room() {
        const auto& rooms = game.game.Scene().Get<ChatApi>().Rooms();
        return **std::ranges::find(rooms, Faction::FactionColor(0), &ChatRoom::faction);
    }
    void Say(const std::string& text) {
        game.ui.Type("input", text);
        game.ui.Press("sendButton");
        game.Run(0.5);
    }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }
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
    game.WaitUntil([&] { return Room().log.Newest() > before + 1; }, 30);
    EXPECT_NE(LastSender(), "zoe");

    for (int i = 0; i < 6; ++i) Say("again");
    EXPECT_TRUE(game.ui.Visible("warning"));
    EXPECT_EQ(game.ui.Read("input"), "again") << "what was refused isn't lost";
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
    for (const auto& [id, account] : game.outside.server.World().State().accounts())
        if (account.player().nickname() == "Tilda")
            game.outside.server.World().With(id, [&](Player& tilda) {
                for (int i = 0; i < 3; ++i) StandIns::Say(tilda, channel, "Hello?");
            });
    game.WaitFor("chatNews");
    EXPECT_EQ(game.ui.Read("chatNews"), "3");
}

TEST_F(ChatTest, WhoeverIsBlockedIsHeardNoMore) {
    EnterRoom();
    const ChatPerson troll = Room().log.Rows().back().line->sender;
    const auto isHeard = [&] {
        return std::ranges::any_of(Room().log.Rows(), [&](const RoomLog::Row& row) {
            return row.line && row.line->sender.id == troll.id;
        });
    };
    auto& chat = game.game.Scene().Get<ChatApi>();
    auto blocking = chat.Block(troll);
    game.WaitUntil([&] { return blocking.Done(); });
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
    game.WaitUntil(isHeard);
}

}  // namespace
}  // namespace Orvex
