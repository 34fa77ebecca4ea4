#include <gmock/gmock.h>

#include "avatar/AvatarSignals.h"
#include "chat/ChatApi.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "social/Friends.h"
#include "social/games/PrivateGames.h"
#include "standins/PlayedGame.h"
#include "standins/server/Company.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Inventory::TradeBoxProto;

// Two clients in one world: nobody else lives there.
struct TwoPlayersTest : testing::Test {
    TwoPlayersTest() {
        for (auto& [id, account] : *World().MutableState().mutable_accounts()) account.clear_habits();
        for (const char* name : {"zoe", "ben"}) World().WelcomeOldHand(name);
        World().MutableState().clear_friendships();
        zoe.outside.accounts.account = "zoe";
        for (auto* player : {&zoe, &ben}) {
            player->LogIn();
            player->WaitFor("menuButton");
        }
    }
    StandIns::GameWorld& World() { return zoe.outside.server.World(); }
    template <class T, class... What>
    static void Open(StandIns::PlayedGame& player, ScreenId<T> screen, What... what) {
        player.TakeTurn();
        auto& signals = player.game.Scene().SignalsFor<OpenScreenSignal>();
        if constexpr (sizeof...(what) > 0)
            signals.Fire(screen.With(what...));
        else
            signals.Fire(OpenScreenSignal{screen});
        player.Run(2);
    }
    static const std::string& Id(StandIns::PlayedGame& player) {
        return player.game.Scene().Get<PlayerApi>().Player().player_id();
    }
    static Friends& FriendsOf(StandIns::PlayedGame& player) { return player.game.Scene().Get<Friends>(); }
    void Befriend() {
        std::string code;
        World().With(Id(ben), [&](StandIns::Player& player) { code = StandIns::FriendCode(player); });
        Open(zoe, kFriends);
        Open(zoe, kAddFriend);
        zoe.ui.Type("input", code);
        Open(ben, kFriends);
        ben.WaitFor("yesButton");
        ben.ui.Press("yesButton");
        ben.WaitUntil([&] { return FriendsOf(ben).Find(Id(zoe)); });
        zoe.WaitUntil([&] { return FriendsOf(zoe).Find(Id(ben)); });
    }

    StandIns::PlayedGame zoe, ben{zoe, "ben"};
};

TEST_F(TwoPlayersTest, BecomeFriendsAndExchangeBoxes) {
    Befriend();
    const auto boxes = [&](StandIns::PlayedGame& player) {
        return int(player.game.Scene().Get<PlayerInventoryUpdate>().Held().All<TradeBoxProto>().size());
    };
    const int zoes = boxes(zoe), bens = boxes(ben);
    Open(zoe, kPlayerInfo, Id(ben));
    zoe.ui.Press("actionButton");
    zoe.Run(0.5);
    zoe.ui.Press("TradeBoxRow/face");
    ben.WaitUntil([&] { return FriendsOf(ben).Find(Id(zoe))->BoxToMe(); });
    EXPECT_EQ(FriendsOf(ben).StateOf(*FriendsOf(ben).Find(Id(zoe))).status, TradeStatus::Respond);

    Open(ben, kPlayerInfo, Id(zoe));
    ben.ui.Press("actionButton");
    ben.Run(0.5);
    ben.ui.Press("TradeBoxRow/face");  // the first is of another kind
    zoe.WaitUntil([&] { return FriendsOf(zoe).Find(Id(ben))->BoxToMe(); });
    zoe.Run(5);
    zoe.ui.Press("actionButton");
    zoe.WaitUntil([&] {
        return FriendsOf(zoe).StateOf(*FriendsOf(zoe).Find(Id(ben))).status == TradeStatus::Cooldown;
    });
    EXPECT_EQ(boxes(zoe), zoes - 1);
    EXPECT_EQ(boxes(ben), bens - 1);
}

TEST_F(TwoPlayersTest, PlayAGameOfTheirOwn) {
    Befriend();
    Open(zoe, kCreatePrivateGame);
    zoe.ui.Type("name", "Zoe <b>against</b> Ben");
    zoe.ui.Press("nextButton");
    zoe.Run(0.5);
    zoe.ui.Press("day15");
    for (const char* button :
         {"nextButton", "nextButton", "rows/PersonRow/face", "nextButton", "nextButton"}) {
        zoe.Run(1);
        zoe.ui.Press(button);
    }
    zoe.WaitFor("copyButton");
    zoe.Run(0.5);
    zoe.ui.Press("closeButton");

    Open(ben, kPrivateGames);
    ben.WaitFor("invitations/PrivateGameRow");
    EXPECT_EQ(ben.ui.Read("invitations/PrivateGameRow/name"), "Zoe <b>against</b> Ben");
    ben.Run(1);
    ben.ui.Press("invitations/PrivateGameRow/face");
    ben.Run(1);
    ben.ui.Press("actionButton");
    auto& games = zoe.game.Scene().Get<PrivateGames>();
    const auto players = [&] {
        return games.All().empty() ? 0 : games.All()[0]->sorted_player_records_size();
    };
    Open(zoe, kPrivateGames);
    zoe.WaitUntil([&] { return players() == 2; });
    World().With(Id(ben), [](StandIns::Player& player) { player.GiveVictoryPoints(7); });
    zoe.WaitUntil([&] { return PlaceOf(*games.All()[0], Id(ben)) == 0; });
    EXPECT_EQ(games.All()[0]->sorted_player_records(0).score(), 7);
}

TEST_F(TwoPlayersTest, TalkToEachOther) {
    for (auto* player : {&zoe, &ben}) {
        player->ui.Press("chatButton");
        player->WaitFor("acceptButton");
        player->Run(0.5);
        player->ui.Press("acceptButton");
        player->WaitFor("generalRoom");
        player->Run(0.5);
        player->ui.Press("generalRoom/face");
        player->Run(1);
    }
    const auto lastHeard = [](StandIns::PlayedGame& player) -> std::string {
        for (const auto& room : player.game.Scene().Get<ChatApi>().Rooms())
            if (room->faction == Faction::FactionColor() && !room->log.Empty())
                return room->log.Rows().back().line->text;
        return "";
    };
    for (const auto& [speaker, hearer, text] :
         {std::tuple{&zoe, &ben, "Hello Ben"}, {&ben, &zoe, "Hello Zoe"}}) {
        speaker->ui.Type("input", text);
        speaker->ui.Press("sendButton");
        hearer->WaitUntil([&] { return lastHeard(*hearer) == text; }, 3);
    }
}

}  // namespace
}  // namespace Orvex
