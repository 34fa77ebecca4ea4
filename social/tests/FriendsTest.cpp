#include <gmock/gmock.h>

#include "app/screens/ScreenHistoryManager.h"
#include "avatar/AvatarSignals.h"
#include "engine/ui/ListView.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/server/World.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/calls/Social.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/social/PrivateGameApi.h"
#include "social/Friends.h"
#include "social/games/PrivateGames.h"
#include "standins/PlayedGame.h"
#include "standins/server/Company.h"
#include "standins/server/Player.h"
#include "world/hud/HudSignals.h"

namespace Orvex {
namespace {

using Inventory::TradeBoxProto;
using StandIns::Player;
using testing::IsEmpty;
using testing::SizeIs;

struct FriendsTest : testing::Test {
    // With a name, that account has to be in the world and chosen before the game logs in. The
    // friends screen is open afterwards, so tests that must not have it open log in by themselves.
    void LogIn(const char* name = nullptr) {
        if (name) {
            game.outside.server.World().WelcomeOldHand(name);
            game.outside.accounts.account = name;
        }
        game.LogIn();
        game.WaitFor("menuButton");
        Open(kFriends);
        game.Run(2);
    }
    template <class T, class... What>
    void Open(ScreenId<T> screen, What... what) {
        auto& signals = game.game.Scene().SignalsFor<OpenScreenSignal>();
        // A screen without arguments has nothing to give to With, so its id alone becomes the
        // signal.
        if constexpr (sizeof...(what) > 0)
            signals.Fire(screen.With(what...));
        else
            signals.Fire(OpenScreenSignal{screen});
    }
    Friends& All() { return game.game.Scene().Get<Friends>(); }
    std::string Screen() { return game.game.Scene().Get<ScreenHistoryManager>().CurrentScreenId(); }
    // Tests know people by nickname, the server by id. Gives the first match, so it is no use once
    // several accounts share a name.
    std::string IdOf(const std::string& name) {
        for (const auto& [id, account] : game.outside.server.World().State().accounts())
            if (account.player().nickname() == name) return id;
        return "";
    }

    // Writes the friendship straight into the server's state, with whoever asks in first place. It
    // is only a request until the caller sets it accepted. The key is made of both ids, so a
    // second call with the same two would add them to the same entry again.
    StandIns::Friendship& Introduce(const std::string& asks, const std::string& other) {
        auto& world = game.outside.server.World().MutableState();
        auto& friendship = (*world.mutable_friendships())[asks + "-" + other];
        friendship.add_players(asks);
        friendship.add_players(other);
        friendship.add_trades();
        friendship.add_trades();
        return friendship;
    }

    StandIns::PlayedGame game;
};

TEST_F(FriendsTest, WhoeverIsAskedByCodeBecomesAFriend) {
    LogIn();
    std::string code;
    // The code belongs to Marlow's account, so it is read on the server's side.
    game.outside.server.World().With(IdOf("Marlow"),
                                     [&](Player& marlow) { code = StandIns::FriendCode(marlow); });
    Open(kAddFriend);
    game.WaitFor("sendButton");
    game.Run(0.5);
    // The letter is dropped and the digits are put in groups of four. Of the thirteen digits typed
    // next, only twelve are kept.
    game.ui.Type("input", "12345x");
    EXPECT_EQ(game.ui.Read("input"), "1234 5");
    game.ui.Type("input", "1234 5678 90123");
    EXPECT_EQ(game.ui.Read("input"), "1234 5678 9012");
    // Nothing is pressed here: a complete code is looked up by itself, and the field is emptied if
    // nobody has it.
    game.Run(1);
    EXPECT_EQ(game.ui.Read("result"), "There is no player with this code.");
    EXPECT_EQ(game.ui.Read("input"), "");
    // The invitation gets no answer at first, and the player must still see the note that it was
    // sent.
    game.outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(PlatformClientAction::PROXY_SOCIAL_ACTION),
                                  12, int(SocialAction::SEND_FRIEND_INVITE));
    game.ui.Type("input", code);
    game.WaitFor("sentNote");
    game.Run(3);
    EXPECT_FALSE(game.ui.Visible("sentNote"));
    EXPECT_EQ(Screen(), "AddFriend") << "there may be others to ask";
    game.ui.Press("backButton");
    // Find gives null until Marlow is in the list, so that is checked before he is asked whether
    // he is online.
    const auto isHere = [&] {
        const Friend* marlow = All().Find(IdOf("Marlow"));
        return marlow && marlow->isOnline;
    };
    game.WaitUntil(isHere, 30);
    EXPECT_THAT(All().Asked(), IsEmpty());
}

TEST_F(FriendsTest, TheCodeOfAGameIsPaidForOnlyByItsButton) {
    LogIn("zoe");
    game.With([](Player& player) {
        const auto add = [&](const std::string& id, const char* code) -> auto& {
            auto& made = player.World.Edit(&StandIns::World::mutable_private_games, id);
            made.set_id(id);
            made.set_code(code);
            made.set_max_players(10);
            made.set_start_time(player.World.Seconds());
            made.set_end_time(player.World.Seconds() + 10 * 86400);
            return made;
        };
        // The player isn't in this one. Only its code is known, as if a friend had passed it on.
        add("theirs", "33334444");
        auto& mine = add("mine", "11112222");
        // Taking part is written down in three places: the joined players, the records and the
        // status in the player's own inventory.
        mine.add_joined_players(player.Id);
        mine.add_sorted_player_records()->set_player_id(player.Id);
        player.Change<Inventory::PrivateGameStatusProto>("mine").set_status(Event::ACCEPTED);
        player.Give(Resource::GOLD, 100);
    });
    auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
    // The gold was given on the server. The balance is read only after this refresh, so that the
    // price can be told from it exactly.
    const auto refresh = inventory.RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refresh.Done(); });
    const int gold = inventory.Balances().gold();
    Open(kPrivateGames);
    game.WaitUntil([&] { return game.ui.CanPress("codeButton"); });
    game.Run(1);
    // The clipboard is filled before the dialog opens, which is why its button offers to paste.
    game.game.Scene().Get<Device>().SetClipboard("33334444");
    game.ui.Press("codeButton");
    game.WaitFor("sendButton");
    game.Run(1);
    ASSERT_EQ(game.ui.Read("sendButton"), "Paste");
    game.ui.Press("sendButton");
    // Pasting turns the same button into the one that pays. It has to stay shut for a moment, or a
    // double tap would spend gold.
    game.Run(0.3);
    EXPECT_FALSE(game.ui.CanPress("sendButton")) << "by a second tap";
    game.ui.Type("input", "33334444");
    game.Run(1);
    EXPECT_THAT(game.ui.Read("sendButton"), testing::HasSubstr("50"));
    // Typing the whole code has only brought up the price. The gold goes down by 50 with the next
    // press and not before.
    EXPECT_EQ(inventory.Balances().gold(), gold);
    game.ui.Press("sendButton");
    game.WaitUntil([&] { return inventory.Balances().gold() == gold - 50; });
}

// What asks for it isn't there any more by then.
TEST_F(FriendsTest, WhoeverHasLeftThePageChangesNoPrivateGame) {
    LogIn("zoe");
    auto& scope = game.game.Scene();
    bool isSent = false;
    // The lambda lives in the coroutine and refers to its parameters, so it must not be called
    // once the page is gone. The flag belongs to the test and can be read afterwards.
    struct Page : Engine::Owner {
        Task<> Leave(PrivateGames& games, PrivateGameApi& api, bool& isSent) {
            const auto leave = [&] {
                isSent = true;
                return api.LeavePrivateGame("mine");
            };
            co_await games.Make(leave);
        }
    };
    {
        // Holds the turn, so that the page's change has to wait. Locals go in reverse order: the
        // page is destroyed first and the turn is released after it, just when nobody is left to
        // use it.
        const auto other = scope.Get<Deals>().Change();
        Page page;
        page.Leave(scope.Get<PrivateGames>(), scope.Get<PrivateGameApi>(), isSent);
        game.Run(1);
    }
    // Time enough for the waiting change to get its turn. It must neither send anything nor leave
    // Deals running.
    game.Run(3);
    EXPECT_FALSE(isSent);
    EXPECT_FALSE(scope.Get<Deals>().Running());
}

TEST_F(FriendsTest, BoxesAreExchanged) {
    LogIn("zoe");
    const std::string tilda = IdOf("Tilda");
    ASSERT_THAT(All().All(), SizeIs(3));
    // Takes for granted that Tilda is a friend, as Find's result is used unchecked.
    const auto hasSent = [&] { return All().StateOf(*All().Find(tilda)).status == TradeStatus::Respond; };
    for (int act = 0; act < 10 && !hasSent(); ++act) {  // she may have other things to do first
        game.outside.server.World().Wake(tilda, 0);
        All().Refresh();
        game.Run(1);
    }
    ASSERT_TRUE(hasSent());
    const auto theirs = All().Find(tilda)->BoxToMe()->resource_type();
    // Leaves the player exactly one box, so that the counts below can only be 1 and then 0. Its
    // resource differs from the one in Tilda's box.
    game.With([&](Player& player) {
        for (const auto* box : player.All<TradeBoxProto>()) player.Remove<TradeBoxProto>(box->uid());
        player.GiveTradeBox(theirs == Resource::GRAIN ? Resource::ORE : Resource::GRAIN);
    });
    auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
    // The limit is the server's, and the refresh brings it to the game, even while a dialog is
    // open.
    const auto setRoom = [&](int cards) {
        game.With([&](Player& player) {
            player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_dev_card_limit(cards);
        });
        const auto refresh = inventory.RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
    };
    setRoom(1000);
    const auto boxes = [&] { return int(inventory.Held().All<TradeBoxProto>().size()); };
    ASSERT_EQ(boxes(), 1);

    Open(kPlayerInfo, tilda);
    game.WaitFor("actionButton");
    game.Run(1);
    game.ui.Press("actionButton");
    game.Run(0.5);
    game.ui.Press("TradeBoxRow/face");
    game.WaitFor("openButton");
    game.Run(0.5);
    // The room goes away between opening the dialog and pressing its button, so the press has to
    // look at the limit as it is now.
    setRoom(0);
    game.ui.Press("openButton");
    game.WaitFor("NoRoomForBox/cards");
    EXPECT_THAT(game.ui.Read("NoRoomForBox/cards"), testing::EndsWith("/0"));
    game.Run(0.5);
    game.ui.Press("NoRoomForBox/closeButton");
    game.Run(1);
    // A box that found no room must stay as it was, to be opened later.
    EXPECT_NE(All().Find(tilda)->BoxToMe()->status(), TradeBoxProto::ACCEPTED);
    setRoom(1000);
    game.ui.Press("actionButton");
    game.WaitFor("openButton");
    game.Run(0.5);
    game.ui.Press("openButton");
    game.WaitFor("TradeBoxContents/collectButton");
    game.Run(3);
    game.ui.Press("TradeBoxContents/collectButton");
    game.WaitUntil([&] { return All().Find(tilda)->BoxToMe()->status() == TradeBoxProto::ACCEPTED; });
    // Collecting her box has also sent the player's own in return.
    EXPECT_EQ(boxes(), 0);
    // Now it is Tilda's turn to open hers on the server, which takes a while. Only when both boxes
    // are accepted does the cooldown begin.
    game.WaitUntil([&] { return All().Find(tilda)->BoxFromMe()->status() == TradeBoxProto::ACCEPTED; }, 60);
    EXPECT_EQ(All().StateOf(*All().Find(tilda)).status, TradeStatus::Cooldown);
    EXPECT_GT(All().Find(tilda)->hearts, 0);
}

// Doesn't use the fixture's LogIn, which opens the friends screen: the list has to be filled
// without it.
TEST_F(FriendsTest, NewsAreLookedForAtOnce) {
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();
    game.WaitFor("menuButton");
    game.Run(2);
    EXPECT_THAT(All().All(), SizeIs(3));
}

TEST_F(FriendsTest, ThoseWhoAskAreToldOfTogether) {
    game.LogIn();
    game.WaitFor("menuButton");
    game.Run(2);
    const std::string me = game.game.Scene().Get<PlayerApi>().Player().player_id();
    // Marlow asked later, 2 against 1, and so is the one named, although both are told of in one
    // toast.
    Introduce(IdOf("Marlow"), me).set_since_ms(2);
    Introduce(IdOf("Tilda"), me).set_since_ms(1);
    game.WaitFor("FriendToast/title", 100);
    EXPECT_EQ(game.ui.Read("FriendToast/title"), "You have 2 Friend Requests");
    EXPECT_EQ(game.ui.Read("FriendToast/text"), "From Marlow and one other.");
}

TEST_F(FriendsTest, AnOrderChosenAgainTurnsRound) {
    LogIn("zoe");
    const auto first = [&] { return game.ui.Read("friends/item/name"); };
    const auto choose = [&](const char* order) {
        game.ui.Press("sort");
        game.Run(0.5);
        game.ui.Press(order);
        game.Run(0.5);
    };
    // The list begins in alphabetical order, so choosing ABC counts as choosing it again and puts
    // Tilda first.
    EXPECT_EQ(first(), "Ansel");
    choose("ABC");
    EXPECT_EQ(first(), "Tilda");
    choose("LEVEL");
    EXPECT_EQ(first(), "Tilda") << "the highest, as a new order begins as usual";
    choose("LEVEL");
    EXPECT_EQ(first(), "Marlow");
    game.ui.Press("backButton");
    game.Run(1);
    Open(kFriends);
    game.Run(1);
    // The order outlives the screen.
    EXPECT_EQ(game.ui.Read("sort"), "LEVEL");
}

TEST_F(FriendsTest, OnlyThoseInSightAreLookedAt) {
    auto& world = game.outside.server.World();
    world.WelcomeOldHand("zoe");
    // Taken before the copies are made: they keep Marlow's nickname, and IdOf could then find any
    // of them.
    StandIns::Account account = world.State().accounts().at(IdOf("Marlow"));
    account.clear_habits();
    for (int i = 0; i < 60; ++i) {
        const std::string id = "friend" + std::to_string(i);
        account.mutable_player()->set_player_id(id);
        (*world.MutableState().mutable_accounts())[id] = account;
        Introduce(IdOf("zoe"), id).set_accepted(true);
    }
    LogIn("zoe");
    // A level of 0 means that the details of this friend haven't been fetched yet.
    const auto known = [&] {
        return std::ranges::count_if(All().All(), [](const Friend& one) { return one.level > 0; });
    };
    EXPECT_GT(known(), 5);
    EXPECT_LE(known(), 20);
    // Rows are made only for what is in sight, too, and not one for each of the 63 friends.
    EXPECT_LT(game.ui.Get<ListSection>("friends").Host().GetAllInChildren<PersonRow>().size(), 20u);
    // There is one, as at most 20 of the 63 are known.
    const auto stranger = std::ranges::find(All().All(), 0, &Friend::level);
    Open(kPlayerInfo, PlayerLink(stranger->id, "", true));
    game.WaitFor("ChooseTradeBox");  // before their wish is known
    game.Run(0.5);
    game.ui.Press("ChooseTradeBox/closeButton");
    game.Run(0.5);
    game.ui.Press("PlayerInfo/backButton");
    game.Run(0.5);
    game.ui.Press("sort");
    game.Run(0.5);
    game.ui.Press("LEVEL");
    // Sorting by level needs everybody's, so now all are fetched: the 60 copies and the three
    // friends zoe had before.
    game.WaitUntil([&] { return known() == 63; });
}

TEST_F(FriendsTest, WhoPlaysElsewhereCanBeInvited) {
    LogIn("zoe");
    ASSERT_THAT(All().Elsewhere(), SizeIs(1));
    EXPECT_EQ(game.ui.Read("elsewhere/item/name"), "Orla");
    game.ui.Press("elsewhere/item/inviteButton");
    game.WaitUntil([&] { return All().Elsewhere()[0].isInvited; });
    // An invitation is sent once; the button stays but can't be pressed.
    EXPECT_FALSE(game.ui.CanPress("elsewhere/item/inviteButton"));
    // Dragging the row to the left asks whether to remove it, and the primary button agrees.
    game.ui.Drag("elsewhere/item/face", {-700, 0});
    game.WaitFor("primaryButton");
    game.Run(0.5);
    game.ui.Press("primaryButton");
    game.WaitUntil([&] { return All().Elsewhere().empty(); });
}

TEST_F(FriendsTest, TellsHowLongAgo) {
    LogIn();
    // Up to 7 days are told in days, then whole weeks up to 29 days (29 / 7 = 4), then months of
    // 30 days (65 / 30 = 2). A time still to come, as with clocks that differ, is today.
    const std::pair<int, const char*> kAges[] = {
        {-1, "today"},     {0, "today"},        {1, "1 day ago"},    {7, "7 days ago"},
        {8, "1 week ago"}, {29, "4 weeks ago"}, {30, "1 month ago"}, {65, "2 months ago"}};
    for (const auto& [days, text] : kAges) {
        const int64_t then = Utils::Epoch::CurrentLong() - days * Utils::Epoch::DAY;
        // Epoch counts in seconds here, the acquaintance in milliseconds.
        EXPECT_EQ(All().Since(Acquaintance{.sinceMs = then * 1000}), text);
    }
}

TEST_F(FriendsTest, AWishIsKept) {
    LogIn("zoe");
    Open(kPlayerProfile);
    // The request to store the wish gets lost, and the wish has to arrive all the same.
    game.outside.plugin.Misbehave(StandIns::Fault::Lost, int(Method::SET_PREFERRED_RESOURCE), 12);
    for (const char* button : {"wishButton", "resources/Button", "closeButton"}) {
        game.WaitFor(button);
        game.Run(1);
        game.ui.Press(button);
    }
    // The reference is taken once and looked at again and again: updates change what it refers to.
    const auto& held = game.game.Scene().Get<PlayerInventoryUpdate>().Held();
    game.WaitUntil(
        [&] { return held.Get<Inventory::PlayerStatsProto>().preferred_resource() == Resource::GRAIN; });
}

TEST_F(FriendsTest, WhatFailsIsSaidOnceAndByTheScreen) {
    LogIn("zoe");
    game.outside.server.World().With(IdOf("Vera"),
                                     [&](Player& vera) { StandIns::AskToBeFriends(vera, IdOf("zoe")); });
    game.WaitFor("yesButton");
    // Refuses this kind of request until the set is cleared, so the first press fails and the same
    // button works later.
    game.outside.server.refused.insert(int32_t(PlatformClientAction::PROXY_SOCIAL_ACTION));
    game.ui.Press("yesButton");
    game.Run(2);
    EXPECT_EQ(game.ui.Read("invitations/PersonRow/note"), "The server could not do that. Please try again.");
    // The row tells of the failure, so the general error window must not say it a second time.
    EXPECT_FALSE(game.ui.Visible("ServerErrorUi"));
    game.outside.server.refused.clear();
    game.ui.Press("yesButton");
    game.WaitUntil([&] { return All().Find(IdOf("Vera")); });
}

TEST_F(FriendsTest, AFriendshipEndsWhenThePlayerIsSure) {
    LogIn("zoe");
    const std::string ansel = IdOf("Ansel");
    // The first in the list is Ansel. The secondary button says no, so he has to be there still.
    game.ui.Drag("friends/item/face", {-700, 0});  // far to the left
    game.WaitFor("secondaryButton");
    game.Run(0.5);
    game.ui.Press("secondaryButton");
    Open(kPlayerInfo, ansel);
    game.WaitFor("removeButton");
    game.Run(1);
    // The first round declines and the second agrees. The check at the start of each round shows
    // that declining has changed nothing.
    for (const char* answer : {"secondaryButton", "primaryButton"}) {
        EXPECT_TRUE(All().Find(ansel));
        game.ui.Press("removeButton");
        game.WaitFor(answer);
        game.Run(0.5);
        game.ui.Press(answer);
        game.Run(2);
    }
    EXPECT_FALSE(All().Find(ansel));
    // The page of somebody who is no friend any more closes by itself.
    EXPECT_EQ(Screen(), "Friends");
}

}  // namespace
}  // namespace Orvex
