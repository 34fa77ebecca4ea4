/*
 * Runs two clients, zoe and ben, against one server and follows what one does to the other's
 * screen and holdings: friendship, trade boxes, private games and chat. Befriend comes first in
 * the tests that need a friend to trade with or invite. Most steps go through the screens; the
 * world is changed directly to set a scene or to save time, and the clients then have to find out.
 * Two tests go through the ways a call can fail, refused or done but unanswered, and check that
 * both clients and the world agree in the end and that nothing is paid or given twice.
 */
#include <gmock/gmock.h>

#include "avatar/AvatarSignals.h"
#include "chat/ChatApi.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/progression/Leaderboard.pb.h"
#include "protocol/quests/Event.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/social/PrivateGameApi.h"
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
        // Comes after the welcome, so that friendships which that may have brought are gone too
        // and the two begin as strangers.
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
        // The turn goes to this client before its signal is fired, as two of them take part in one
        // test.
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
    // Zoe asks and ben agrees. The code is read from the world, as ben would pass it on outside
    // the game.
    void Befriend() {
        std::string code;
        World().With(Id(ben), [&](StandIns::Player& player) { code = StandIns::FriendCode(player); });
        Open(zoe, kFriends);
        Open(zoe, kAddFriend);
        zoe.ui.Type("input", code);
        Open(zoe, kFriends);
        Open(ben, kFriends);
        ben.WaitFor("yesButton");
        ben.ui.Press("yesButton");
        // Each client learns of the friendship in its own time. Both are waited for, because the
        // tests use the result of Find without looking whether there is one.
        ben.WaitUntil([&] { return FriendsOf(ben).Find(Id(zoe)); });
        zoe.WaitUntil([&] { return FriendsOf(zoe).Find(Id(ben)); });
    }

    // The order matters: ben is built from zoe, whose server holds the world for both, so zoe has
    // to be made first and go last.
    StandIns::PlayedGame zoe, ben{zoe, "ben"};
};

TEST_F(TwoPlayersTest, BecomeFriendsAndExchangeBoxes) {
    Befriend();
    // Counts what the client believes it holds, not what the world has, so it also checks that the
    // client was told of the change.
    const auto boxes = [&](StandIns::PlayedGame& player) {
        return int(player.game.Scene().Get<PlayerInventoryUpdate>().Held().All<TradeBoxProto>().size());
    };
    const int zoes = boxes(zoe), bens = boxes(ben);
    Open(zoe, kPlayerInfo, Id(ben));
    zoe.ui.Press("actionButton");
    zoe.Run(0.5);
    zoe.ui.Press("TradeBoxRow/face");
    ben.WaitUntil([&] { return FriendsOf(ben).Find(Id(zoe))->BoxToMe(); });
    // Zoe's box has come and ben has sent none yet, so it is his move.
    EXPECT_EQ(FriendsOf(ben).StateOf(*FriendsOf(ben).Find(Id(zoe))).status, TradeStatus::Respond);

    Open(ben, kPlayerInfo, Id(zoe));
    ben.ui.Press("actionButton");
    ben.Run(0.5);
    ben.ui.Press("TradeBoxRow/face");  // the first is of another kind
    zoe.WaitUntil([&] { return FriendsOf(zoe).Find(Id(ben))->BoxToMe(); });
    for (auto* player : {&ben, &zoe}) {
        player->Run(5);
        // Ben is led to the opening by his own answer; zoe has to ask for it with the button.
        if (player == &zoe) player->ui.Press("actionButton");
        player->WaitFor("openButton");
        player->Run(0.5);
        player->ui.Press("openButton");
    }
    // Waits for the end of the exchange before the boxes are counted, as an opened box may leave
    // the inventory a little later.
    zoe.WaitUntil([&] {
        return FriendsOf(zoe).StateOf(*FriendsOf(zoe).Find(Id(ben))).status == TradeStatus::Cooldown;
    });
    EXPECT_EQ(boxes(zoe), zoes - 1);
    EXPECT_EQ(boxes(ben), bens - 1);
}

// Whatever goes wrong on the way, both come to the end by what their screens offer, each with one box less
// and what was in the other's.
TEST_F(TwoPlayersTest, EveryExchangeEndsWell) {
    Befriend();
    auto& server = zoe.outside.server;
    // The boxes are of different kinds, so that the balances tell at the end whose box was opened.
    struct {
        StandIns::PlayedGame* player;
        StandIns::PlayedGame* other;
        Resource::ResourceType box;
    } sides[] = {{&zoe, &ben, Resource::GRAIN}, {&ben, &zoe, Resource::ORE}};
    // Sets the same start for each run without making new friends. Each side gets two boxes, so
    // that one must be left over: a box sent twice would leave none. The balances are emptied, so
    // that whatever is in them later came from the trade.
    const auto beginAnew = [&] {
        for (auto& [key, friendship] : *World().MutableState().mutable_friendships()) {
            friendship.clear_level();
            for (auto& trade : *friendship.mutable_trades()) trade.Clear();
        }
        for (auto& side : sides) {
            World().With(Id(*side.player), [&](StandIns::Player& player) {
                for (const auto* box : player.All<TradeBoxProto>()) player.Remove<TradeBoxProto>(box->uid());
                player.GiveTradeBox(side.box);
                player.GiveTradeBox(side.box);
                player.Edit(&StandIns::Account::mutable_balances).Clear();
            });
            side.player->TakeTurn();
            // The world was changed without the client's doing, so it has to ask for its inventory
            // again, or it would offer boxes that are gone.
            side.player->game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        }
        zoe.Run(6);
    };
    const auto stateOf = [&](auto& side) {
        return FriendsOf(*side.player).StateOf(*FriendsOf(*side.player).Find(Id(*side.other))).status;
    };
    // What the green button offers, to the end.
    const auto act = [&](auto& side) {
        // Goes once through the buttons in the order an exchange brings them up and presses those
        // that can be pressed, so it carries a side on from wherever it stands. okButton is first,
        // to put away a message left by a failed call.
        side.player->TakeTurn();
        for (const char* button : {"okButton", "PlayerInfo/actionButton", "TradeBoxRow/face", "openButton",
                                   "TradeBoxContents/collectButton"}) {
            if (side.player->ui.CanPress(button)) side.player->ui.Press(button);
            zoe.Run(3);
        }
        zoe.Run(6);
    };
    // Sends and opens once more what the client knows of, past the screens, which wouldn't offer
    // it. Either box may be missing, depending on how far the exchange has come.
    const auto repeat = [&](auto& side) {
        side.player->TakeTurn();
        const Friend& other = *FriendsOf(*side.player).Find(Id(*side.other));
        auto& trades = side.player->game.Scene().template Get<TradeboxApi>();
        if (other.BoxFromMe()) trades.SendTrade(other.id, other.BoxFromMe()->uid());
        if (other.BoxToMe()) trades.OpenTrade(other.id, other.BoxToMe()->uid());
        zoe.Run(2);
    };
    for (auto& side : sides) Open(*side.player, kPlayerInfo, Id(*side.other));

    // Names the server's set of calls that go wrong in this way. With nullptr no call fails, and
    // repeat runs after each turn instead.
    struct Trouble {
        const char* name;
        std::set<int32_t> StandIns::Server::*calls;
    };
    // Three troubles, two calls and two victims make twelve runs.
    for (const Trouble& trouble : {Trouble{"refused", &StandIns::Server::refused},
                                   {"unanswered", &StandIns::Server::unanswered},
                                   {"repeated", nullptr}})
        for (const Method call : {Method::SEND_TRADE, Method::OPEN_TRADE})
            for (auto& victim : sides) {
                SCOPED_TRACE(EnumText(call) + " " + trouble.name +
                             (&victim == sides ? ", first" : ", second"));
                beginAnew();
                for (int turn = 0; turn < 8; ++turn) {
                    auto& side = sides[turn % 2];
                    // The sides take turns, four each. The victim's first two go wrong, 0 and 2
                    // for zoe or 1 and 3 for ben, which leaves two more to recover in.
                    const bool isHit = trouble.calls && &side == &victim && turn < 4;
                    if (isHit) (server.*trouble.calls).insert(int32_t(call));
                    act(side);
                    // Emptied at once, so that the other side's call of the same kind goes
                    // through.
                    if (isHit) (server.*trouble.calls).clear();
                    if (!trouble.calls) repeat(side);
                }
                for (auto& side : sides) {
                    EXPECT_EQ(stateOf(side), TradeStatus::Cooldown);
                    EXPECT_EQ(FriendsOf(*side.player).Find(Id(*side.other))->points, 10) << "one exchange";
                    World().With(Id(*side.player), [&](StandIns::Player& player) {
                        EXPECT_EQ(player.All<TradeBoxProto>().size(), 1);
                        const auto& balances = player.Account.balances();
                        // Each has what lay in the other's box: zoe gave grain and holds 300 ore,
                        // ben the reverse. A box opened twice would show as 600.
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
    // Goes through the remaining steps; the row picked on the way is ben, the only friend, who
    // then finds the invitation.
    for (const char* button : {"nextButton", "nextButton", "rows/item/face", "nextButton", "nextButton"}) {
        zoe.Run(1);
        zoe.ui.Press(button);
    }
    zoe.WaitFor("copyButton");
    zoe.Run(0.5);
    zoe.ui.Press("closeButton");

    Open(ben, kPrivateGames);
    ben.WaitFor("invitations/PrivateGameRow");
    // The name is shown as it was typed, so its markup must come out as plain text.
    EXPECT_EQ(ben.ui.Read("invitations/PrivateGameRow/name"), "Zoe <b>against</b> Ben");
    ben.Run(1);
    ben.ui.Press("invitations/PrivateGameRow/face");
    ben.Run(1);
    ben.ui.Press("actionButton");
    auto& games = zoe.game.Scene().Get<PrivateGames>();
    // Gives 0 while the list is still empty, so that it can be asked while waiting.
    const auto players = [&] {
        return games.All().empty() ? 0 : games.All()[0]->sorted_player_records_size();
    };
    Open(zoe, kPrivateGames);
    zoe.WaitUntil([&] { return players() == 2; });
    World().With(Id(ben), [](StandIns::Player& player) { player.GiveVictoryPoints(7); });
    // Places count from 0, so ben is first as soon as his points have reached zoe's client.
    zoe.WaitUntil([&] { return PlaceOf(*games.All()[0], Id(ben)) == 0; });
    EXPECT_EQ(games.All()[0]->sorted_player_records(0).score(), 7);

    World().With(Id(ben), [](StandIns::Player& player) { player.Score(Leaderboard::ROADS_BUILT, 3); });
    zoe.WaitUntil([&] { return games.All()[0]->sorted_player_records(0).roads_built() == 3; });
    // The link carries the game as well as the player, and the page must show the three roads
    // counted there.
    Open(zoe, kPlayerInfo, PlayerLink{Id(ben), games.All()[0]->id()});
    EXPECT_EQ(zoe.ui.Read("milestones/PlayerNumberCell/value"), "3");

    // Ends the game by moving its times into the past instead of waiting: it began a day ago and
    // ended a second ago.
    auto& ended = World().MutableState().mutable_private_games()->at(games.All()[0]->id());
    ended.set_start_time(World().Seconds() - 86400);
    ended.set_end_time(World().Seconds() - 1);
    ended.mutable_sorted_player_records(1)->set_reward_claimed(true);  // so that nothing lies in front
    Open(zoe, kPrivateGames);
    zoe.WaitFor("past/PastGameRow");
    EXPECT_EQ(zoe.ui.Read("past/PastGameRow/winner/name"), "ben");
    // Zoe's record has index 1, and the screen counts places from one.
    EXPECT_EQ(zoe.ui.Read("past/PastGameRow/me/note"), "Place 2, 0 points");
    zoe.Run(1);
    zoe.ui.Press("past/PastGameRow/me/face");
    zoe.Run(1);
    zoe.ui.Press("rankingButton");
    EXPECT_EQ(zoe.ui.Read("rankingButton"), "SHOW LEADERBOARD");
    EXPECT_EQ(zoe.ui.Read("players/PersonRow/name"), "ben") << "the winner stays";
}

// Whatever becomes of a call: gold and rewards are neither lost nor doubled, and the lists tell the truth.
TEST_F(TwoPlayersTest, PrivateGamesSurviveTrouble) {
    Befriend();
    auto& server = zoe.outside.server;
    const auto games = [](StandIns::PlayedGame& player) -> PrivateGames& {
        return player.game.Scene().Get<PrivateGames>();
    };
    const auto api = [](StandIns::PlayedGame& player) -> PrivateGameApi& {
        return player.game.Scene().Get<PrivateGameApi>();
    };
    const auto finish = [](StandIns::PlayedGame& player, const auto& task) {
        player.WaitUntil([&] { return task.Done(); });
    };
    // Gold and number of cards as the client knows them; compared before and after a case, they
    // show whether something was paid or given twice.
    const auto holds = [](StandIns::PlayedGame& player) {
        auto& inventory = player.game.Scene().Get<PlayerInventoryUpdate>();
        return std::pair(int(inventory.Balances().gold()),
                         int(inventory.Held().All<Inventory::CardItemProto>().size()));
    };
    const auto press = [](StandIns::PlayedGame& player, std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            player.WaitFor(button);
            player.Run(0.6);
            player.ui.Press(button);
        }
    };
    // Both play in a game already, so that each further one costs.
    for (auto* player : {&zoe, &ben}) {
        World().With(Id(*player), [](StandIns::Player& rich) { rich.Give(Resource::GOLD, 1000); });
        player->TakeTurn();
        const int64_t now = World().Seconds();
        finish(*player, games(*player).Make([&] {
            return api(*player).CreatePrivateGame({}, "Alone", now, now + 3 * 86400, 5);
        }));
        ASSERT_EQ(games(*player).InUse(), 1);
    }
    std::string id;  // of the game that both play
    // Needs an id that is already set, since the brackets would make an empty game for an unknown
    // one.
    const auto game = [&]() -> Event::PrivateGameClientProto& {
        return (*World().MutableState().mutable_private_games())[id];
    };
    const auto plays = [&](StandIns::PlayedGame& player) { return PlaceOf(game(), Id(player)) >= 0; };

    struct Case {
        const char* what;
        Method method;
        StandIns::PlayedGame& player;
        std::function<void()> act;
        std::function<bool()> isDone, isShown;  // in the world, and to the player
        // The change the whole case may make, however many times its call is sent.
        int gold, cards;
        // Does nothing for "create", where a second call would simply make another game.
        std::function<void()> again;  // by a client that doesn't know of it
    };
    // The order counts, since each case starts from what the one before left: zoe creates and
    // invites, ben joins, leaves and joins by code, and zoe claims.
    const Case cases[] = {
        {"create", Method::CREATE_PRIVATE_GAME, zoe,
         [&] {
             Open(zoe, kCreatePrivateGame);
             zoe.ui.Type("name", "Together");
             press(zoe, {"nextButton", "day15", "nextButton", "nextButton", "nextButton", "nextButton"});
             const bool isLost = server.unanswered.contains(int32_t(Method::CREATE_PRIVATE_GAME));
             if (isLost) zoe.WaitFor("copyButton");  // nobody pays for a second one
         },
         [&] {
             // The world gives the game its id, so it is found by its name; the later cases work
             // on the id kept here.
             for (const auto& [known, one] : World().State().private_games())
                 if (one.name() == "Together") id = known;
             return !id.empty();
         },
         [&] { return games(zoe).InUse() == 2; }, -50, 0, [] {}},
        {"invite", Method::INVITE_TO_PRIVATE_GAME, zoe,
         [&] {
             Open(zoe, kPrivateGame, id);
             press(zoe, {"actionButton", "rows/item/face", "inviteButton"});
         },
         [&] { return std::ranges::count(game().invited_players(), Id(ben)) == 1; },
         [&] { return games(zoe).Find(id)->invited_players_size() == 1; }, 0, 0,
         [&] {
             const std::string guests[] = {Id(ben)};
             finish(zoe, games(zoe).Make([&] { return api(zoe).InviteToPrivateGame(id, guests); }));
         }},
        {"join", Method::JOIN_PRIVATE_GAME, ben,
         [&] {
             Open(ben, kPrivateGames);
             press(ben, {"invitations/PrivateGameRow/face", "actionButton"});
         },
         [&] { return plays(ben); }, [&] { return games(ben).InUse() == 2; }, -50, 0,
         [&] { finish(ben, games(ben).Make([&] { return api(ben).JoinPrivateGameViaId(id); })); }},
        {"leave", Method::LEAVE_PRIVATE_GAME, ben,
         [&] {
             // Leaving gives no gold back, so the next case pays 50 once more.
             Open(ben, kPrivateGame, id);
             press(ben, {"leaveButton", "primaryButton"});
         },
         [&] { return !plays(ben); }, [&] { return games(ben).InUse() == 1; }, 0, 0,
         [&] { finish(ben, games(ben).Make([&] { return api(ben).LeavePrivateGame(id); })); }},
        {"join by code", Method::JOIN_PRIVATE_GAME, ben,
         [&] {
             Open(ben, kPrivateGames);
             press(ben, {"codeButton"});
             ben.WaitFor("input");
             ben.ui.Type("input", game().code());
             press(ben, {"sendButton"});
         },
         [&] { return plays(ben); }, [&] { return games(ben).InUse() == 2; }, -50, 0,
         [&] {
             finish(ben, games(ben).Make([&] { return api(ben).JoinPrivateGameViaCode(game().code()); }));
         }},
        {"claim", Method::COLLECT_PRIVATE_GAME_REWARD, zoe,
         [&] {
             // Ends the game in the world first and then gives the client time to see it, as only
             // a finished game has a reward. After a refusal this runs again and just sets the
             // times anew.
             game().set_start_time(World().Seconds() - 86400);
             game().set_end_time(World().Seconds() - 1);
             Open(zoe, kPrivateGame, id);
             zoe.Run(12);
             press(zoe, {"actionButton", "claimButton"});
         },
         [&] { return game().sorted_player_records(0).reward_claimed(); },
         [&] { return !games(zoe).IsUnclaimed(*games(zoe).Find(id)); }, 50, 5,
         [&] { finish(zoe, games(zoe).Make([&] { return api(zoe).CollectPrivateGameReward(id); })); }},
    };
    for (const auto trouble : {&StandIns::Server::refused, &StandIns::Server::unanswered}) {
        // Must be empty before "create", or its isDone would be true before anything was made.
        id.clear();
        for (const Case& one : cases) {
            const bool isLost = trouble == &StandIns::Server::unanswered;
            SCOPED_TRACE(std::string(one.what) + (isLost ? ", unanswered" : ", refused"));
            auto& player = one.player;
            const auto before = holds(player);
            // Acts, closes whatever message or screen is left open, and then gives the client time
            // to bring its lists up to date, so that the next step starts from a plain screen.
            const auto put = [&](const std::function<void()>& act) {
                player.TakeTurn();
                act();
                player.Run(5);
                for (const char* button :
                     {"okButton", "primaryButton", "closeButton"})  // says what was wrong
                    if (player.ui.Visible(button)) press(player, {button});
                player.Run(12);
            };
            (server.*trouble).insert(int32_t(one.method));
            put(one.act);
            (server.*trouble).clear();
            // A refused call must have changed nothing in the world, while an unanswered one has
            // done its work.
            ASSERT_EQ(one.isDone(), isLost);
            // The player has to see the same truth, even where the answer didn't come.
            EXPECT_EQ(one.isShown(), isLost);
            if (!isLost) {
                EXPECT_EQ(holds(player), before);
                put(one.act);
                ASSERT_TRUE(one.isDone());
            }
            // The case is done by now, so this call comes too late and must change nothing.
            put(one.again);
            EXPECT_TRUE(one.isDone() && one.isShown());
            // After a refusal, joining is called three times, otherwise twice, and 50 gold are
            // gone in either case.
            EXPECT_EQ(holds(player), std::pair(before.first + one.gold, before.second + one.cards));
        }
        // Otherwise the next round's "create" would find this game by its name and take it for the
        // new one.
        World().MutableState().mutable_private_games()->erase(id);
    }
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
    // Gives an empty text while the room has no lines, which lets the wait below go on.
    const auto lastHeard = [](StandIns::PlayedGame& player) -> std::string {
        for (const auto& room : player.game.Scene().Get<ChatApi>().Rooms())
            if (room->faction == Faction::FactionColor() && !room->log.Empty())
                return room->log.Rows().back().line->text;
        return "";
    };
    // Both are in the room before either speaks. Each text has to reach the other's log, so the
    // speaker's own screen doesn't count.
    for (const auto& [speaker, hearer, text] :
         {std::tuple{&zoe, &ben, "Hello Ben"}, {&ben, &zoe, "Hello Zoe"}}) {
        speaker->ui.Type("input", text);
        speaker->ui.Press("sendButton");
        hearer->WaitUntil([&] { return lastHeard(*hearer) == text; }, 3);
    }
}

}  // namespace
}  // namespace Orvex
