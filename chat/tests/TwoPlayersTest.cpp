#include <gmock/gmock.h>

#include "avatar/AvatarSignals.h"
#include "chat/ChatApi.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Event.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/social/TradeboxApi.h"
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
    for (auto* player : {&ben, &zoe}) {
        player->Run(5);
        if (player == &zoe) player->ui.Press("actionButton");
        player->WaitFor("openButton");
        player->Run(0.5);
        player->ui.Press("openButton");
    }
    zoe.WaitUntil([&] {
        return FriendsOf(zoe).StateOf(*FriendsOf(zoe).Find(Id(ben))).status == TradeStatus::Cooldown;
    });
    EXPECT_EQ(boxes(zoe), zoes - 1);
    EXPECT_EQ(boxes(ben), bens - 1);
}

// Whatever goes wrong on the way, both come to the end by what their screens offer, each with one box less and
// what was in the other's.
TEST_F(TwoPlayersTest, EveryExchangeEndsWell) {
    Befriend();
    auto& server = zoe.outside.server;
    struct {
        StandIns::PlayedGame* player;
        StandIns::PlayedGame* other;
        Resource::ResourceType box;
    } sides[] = {{&zoe, &ben, Resource::GRAIN}, {&ben, &zoe, Resource::ORE}};
    const auto beginAnew = [&] {
        for (auto& [key, friendship] : *World().MutableState().mutable_friendships())
            for (auto& trade : *friendship.mutable_trades()) trade.Clear();
        for (auto& side : sides) {
            World().With(Id(*side.player), [&](StandIns::Player& player) {
                for (const auto* box : player.All<TradeBoxProto>()) player.Remove<TradeBoxProto>(box->uid());
                player.GiveTradeBox(side.box);
                player.GiveTradeBox(side.box);
                player.Edit(&StandIns::Account::mutable_balances).Clear();
            });
            side.player->TakeTurn();
            side.player->game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        }
        zoe.Run(6);
    };
    const auto stateOf = [&](auto& side) {
        return FriendsOf(*side.player).StateOf(*FriendsOf(*side.player).Find(Id(*side.other))).status;
    };
    // What the green button offers, to the end.
    const auto act = [&](auto& side) {
        side.player->TakeTurn();
        for (const char* button : {"okButton", "PlayerInfo/actionButton", "TradeBoxRow/face", "openButton"}) {
            if (side.player->ui.CanPress(button)) side.player->ui.Press(button);
            zoe.Run(3);
        }
        zoe.Run(6);
    };
    const auto repeat = [&](auto& side) {
        side.player->TakeTurn();
        const Friend& other = *FriendsOf(*side.player).Find(Id(*side.other));
        auto& trades = side.player->game.Scene().template Get<TradeboxApi>();
        if (other.BoxFromMe()) trades.SendTrade(other.id, other.BoxFromMe()->uid());
        if (other.BoxToMe()) trades.OpenTrade(other.id, other.BoxToMe()->uid());
        zoe.Run(2);
    };
    for (auto& side : sides) Open(*side.player, kPlayerInfo, Id(*side.other));

    struct Trouble {
        const char* name;
        std::set<int32_t> StandIns::Server::*calls;
    };
    for (const Trouble& trouble : {Trouble{"refused", &StandIns::Server::refused},
                                   {"unanswered", &StandIns::Server::unanswered},
                                   {"repeated", nullptr}})
        for (const Method call : {Method::SEND_TRADE, Method::OPEN_TRADE})
            for (auto& victim : sides) {
                SCOPED_TRACE(EnumText(call) + " " + trouble.name + (&victim == sides ? ", first" : ", second"));
                beginAnew();
                for (int turn = 0; turn < 8; ++turn) {
                    auto& side = sides[turn % 2];
                    const bool isHit = trouble.calls && &side == &victim && turn < 4;
                    if (isHit) (server.*trouble.calls).insert(int32_t(call));
                    act(side);
                    if (isHit) (server.*trouble.calls).clear();
                    if (!trouble.calls) repeat(side);
                }
                for (auto& side : sides) {
                    EXPECT_EQ(stateOf(side), TradeStatus::Cooldown);
                    World().With(Id(*side.player), [&](StandIns::Player& player) {
                        EXPECT_EQ(player.All<TradeBoxProto>().size(), 1);
                        const auto& balances = player.Account.balances();
                        EXPECT_EQ(balances.grain(), side.box == Resource::ORE ? 300 : 0);
                        EXPECT_EQ(balances.ore(), side.box == Resource::GRAIN ? 300 : 0);
                    });
                }
            }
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
