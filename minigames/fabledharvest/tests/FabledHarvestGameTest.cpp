#include <gtest/gtest.h>

#include "app/screens/ScreenHistoryManager.h"
#include "avatar/CustomUiAvatar.h"
#include "dice/ThrowController.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "minigames/fabledharvest/map/SettlementHarvest.h"
#include "minigames/island/DiceStage.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"
#include "standins/PlayedGame.h"
#include "standins/server/Harvests.h"
#include "standins/server/Player.h"
#include "world/WorldSignals.h"

namespace Orvex::StandIns {
namespace {

TEST(HarvestBalloonTest, TellsOfAnEventFromAnHourBeforeUntilItsLastSeconds) {
    FabledHarvest::FabledHarvestEventProto event;
    event.set_start_time_s(10'000);
    Gmt::FabledHarvestPropertiesProto settings;
    settings.set_game_start_time_display_seconds(60);
    settings.mutable_spawn_properties()->set_harvest_duration_s(3600);
    using enum BalloonMode;
    // Both sides of each limit, which hold for a margin of 6 seconds: the announcement begins
    // after -(60 + 6), so -66 is too early and -65 is not, and the balloon goes at 3600 - 6 =
    // 3594.
    constexpr std::pair<int64_t, BalloonMode> kTimes[] = {{-66, Inactive}, {-65, Starting}, {-1, Starting},
                                                          {0, Active},     {3593, Active},  {3594, Inactive}};
    for (const auto& [elapsed, mode] : kTimes) {
        EXPECT_EQ(BalloonModeAt(event, settings, false, 10'000 + elapsed), mode) << elapsed;
        // A completed game changes only what would be Active; before the start and after the end
        // it makes no difference.
        EXPECT_EQ(BalloonModeAt(event, settings, true, 10'000 + elapsed), mode == Active ? Completed : mode);
    }
}

class FabledHarvestGameTest : public testing::Test {
protected:
    using Joined = Inventory::JoinedFabledHarvestGameProto;

    FabledHarvestGameTest() {
        // The account has to exist in the server's world before LogIn uses its name, and the
        // server's player can be given things only after that.
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        game.With([&](Player& player) {
            id = player.Id;
            player.Give(Resource::FABLED, 3);
            player.Give(Resource::TOTEM, 5);
            // A copy, so that a test can change the place on the server and still know the id of
            // the harvest it began with.
            place = std::make_shared<Rpc::Entity>(*PlaceOfHarvest(player.World));
        });
        // The gifts were made on the server, so the client asks for its holdings again before a
        // test counts tickets.
        const auto known = Holdings().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return known.Done(); });
    }
    PlayerInventoryUpdate& Holdings() { return game.game.Scene().Get<PlayerInventoryUpdate>(); }
    // Both kinds of ticket together, so that it doesn't matter which of them a game is paid with.
    int Tickets() { return Holdings().Balances().fabled() + Holdings().Balances().fabled_timed(); }
    template <class Signal>
    void Fire(const Signal& signal) {
        game.game.Scene().SignalsFor<Signal>().Fire(signal);
    }
    void Press(const char* button) {
        game.WaitFor(button);
        game.Run(1);
        game.ui.Press(button);
    }
    void ExpectRedeemed() {
        game.With([&](Player& player) {
            const auto* joined = player.Find<Joined>(place->static_object().fabled_harvest().id());
            // ASSERT_TRUE leaves only this lambda, which is enough to keep the next line from
            // reading a null game. That line relies on the order of the states, in which later
            // ones have greater numbers.
            ASSERT_TRUE(joined);
            EXPECT_GE(joined->state(), Joined::REDEEMED);
        });
    }

    PlayedGame game;
    PlaceEntity place;  // one settlement in three has one
    std::string id;
};

TEST_F(FabledHarvestGameTest, ThePlayerHarvestsWithThoseWhoLiveThere) {
    const int before = Tickets();
    Fire(kFabledHarvestJoin.With(place));
    // The invitation carries the player's own id, which is why the name expected below is the
    // player's own.
    Fire(InvitedToFabledHarvest{id});
    game.WaitFor("invites");
    EXPECT_EQ(game.ui.Read("invites"), "zoe has invited you!");
    EXPECT_FALSE(game.ui.Visible("enterButton"));
    Press("joinButton");
    game.WaitFor("readyButton");
    // The ticket is already gone in the lobby, before the player says they are ready.
    EXPECT_EQ(Tickets(), before - 1);
    Press("readyButton");
    Fire(OpenScreenSignal{"QuestInbox"});  // the game begins all the same
    game.WaitFor("hint", 120);
    game.ui.Back();
    game.Run(0.5);
    EXPECT_TRUE(game.ui.Visible("stayButton"));
    // The first Back asks whether to stay, and the second closes that question without leaving the
    // game.
    game.ui.Back();
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("stayButton"));
    for (int i = 0; i < 6; ++i) {
        auto& stage = *game.game.loop.FindAll<DiceStage>().at(0);
        game.Run(1.5);
        // The target is forced, so that the throw doesn't depend on how the swipe is read.
        // Middle() is in the board's coordinates and has to be turned into the world's; the 2 puts
        // the target above the tiles.
        stage.Hand().ForceTarget(stage.Board().ToWorld(stage.Middle() + glm::vec3(0, 2, 0)));
        game.ui.Drag("Die", {0, 350});
    }
    game.WaitFor("collectButton", 240);
    game.Run(2);
    // Looked up before collectButton is pressed: the server's redemption doesn't wait for that
    // button.
    ExpectRedeemed();
    Press("collectButton");
    game.Run(3);
    Press("closeButton");
    game.Run(3);
    EXPECT_TRUE(game.game.loop.FindAll<DiceStage>().empty());
    EXPECT_FALSE(game.game.Scene().Get<ScreenHistoryManager>().IsOpen(kFabledHarvestLobby));
}

TEST_F(FabledHarvestGameTest, WhoComesLateIsToldBeforeTheyPay) {
    game.With([&](Player& player) {
        GameWorld& world = player.World;
        Harvest& harvest = *FindHarvest(world, place->static_object().fabled_harvest().id());
        const auto& accounts = world.State().accounts();
        const auto neighbour =
            std::ranges::find_if(accounts, [](const auto& a) { return a.second.has_habits(); });
        auto& room = OpenRoom(world, harvest, neighbour->first);
        Enter(room, neighbour->first, false);
        const auto seconds = FabledHarvest::GameSeconds(world.Settings<Gmt::FabledHarvestPropertiesProto>(),
                                                        harvest.event().difficulty());
        // Puts the start so far back that 45 seconds are left. A game of 300 seconds, for example,
        // would have begun 255 seconds ago.
        room.set_start_time_s(world.Seconds() + 45 - seconds.value());
    });
    Fire(kFabledHarvestJoin.With(place));
    game.WaitUntil([&] { return game.ui.Read("news").starts_with("Others are throwing already."); });
    // Only the first digit is compared, so the label may have counted down from 45 to 40 by now.
    EXPECT_TRUE(game.ui.Read("start").starts_with("Ends in 4")) << game.ui.Read("start");
    EXPECT_TRUE(game.ui.CanPress("joinButton"));
    game.WaitUntil([&] { return !game.ui.CanPress("joinButton"); });
    EXPECT_TRUE(game.ui.Read("news").starts_with("This game is nearly over."));
}

TEST_F(FabledHarvestGameTest, WhoPaysSeesItAlsoWithoutAnAnswer) {
    const int before = Tickets();
    Fire(kFabledHarvestJoin.With(place));
    game.outside.plugin.Misbehave(Fault::Lost, int32_t(Method::JOIN_FABLED_HARVEST), 11);
    Press("joinButton");
    Press("ServerErrorUi/okButton");
    EXPECT_EQ(Tickets(), before);
    Press("joinButton");
    // This watches the server and not the screen: the connection is cut as soon as the joined game
    // is there, whether or not the client has heard of it. The test never asks for the holdings
    // itself, so the client has to find the missing ticket on its own once it is back online.
    game.WaitUntil([&] {
        bool hasPaid = false;
        game.With([&](Player& player) { hasPaid = player.All<Joined>().size(); });
        return hasPaid;
    });
    game.outside.SetOnline(false);
    game.ui.Back();
    game.Run(12);
    game.outside.SetOnline(true);
    game.Run(12);
    EXPECT_EQ(Tickets(), before - 1);
}

TEST_F(FabledHarvestGameTest, WhoLeftFindsTheGameAgainAndTheRewardsWhenItIsOver) {
    Fire(kFabledHarvestJoin.With(place));
    Fire(InvitedToFabledHarvest{id});
    game.WaitFor("sender");
    Press("joinButton");
    game.WaitFor("readyButton");
    game.Run(1);
    game.ui.Back();
    game.WaitFor("joinButton");
    game.Run(1);
    EXPECT_EQ(game.ui.Read("joinButton"), "Rejoin");
    for (const auto* person : game.game.loop.FindAll<CustomUiAvatar>())
        EXPECT_TRUE(person->CharacterContainer()) << person->Host().Name();
    auto& outcomes = game.outside.server.World().Outcomes;
    outcomes["PlaceTotemResponseProto"] = Totem::PlaceTotemResponseProto::FORBIDDEN;
    Press("joinButton");
    game.Run(3);
    EXPECT_FALSE(game.game.Scene().Get<ScreenHistoryManager>().IsOpen(kFabledHarvestLobby))
        << "from afar only the totem can go there";
    // Without this the refusal would stay in force for the rest of the test.
    outcomes.clear();
    Press("okButton");
    game.Run(180);
    EXPECT_EQ(game.ui.Read("joinButton"), "Collect Rewards!");
    // With the event gone from the place, the rewards can be found only through the game that the
    // player joined.
    game.With([&](Player& player) {  // the next harvest is announced there
        player.World.EditPlace(place->id())
            ->mutable_object()
            ->mutable_static_object()
            ->clear_fabled_harvest();
    });
    // And though the answer gets lost, nothing is called a failure.
    constexpr double kForGood = 11;
    game.outside.plugin.Misbehave(Fault::Unanswered, int32_t(Method::COMPLETE_FABLED_HARVEST), kForGood);
    Press("joinButton");
    game.WaitUntil([&] { return game.ui.CanPress("collectButton"); });
    ExpectRedeemed();
    EXPECT_FALSE(game.ui.Visible("okButton"));
    EXPECT_EQ(game.ui.Read("collectButton"), "Collect") << "the reward is known";
    EXPECT_NE(game.ui.Read("percent"), "0 %");
}

TEST_F(FabledHarvestGameTest, AnEventIsAnnouncedBeforeItBegins) {
    int64_t wait = 0;
    game.With([&](Player& player) {
        for (const auto& [name, object] : player.World.State().map_objects())
            if (const auto& event = object.object().static_object().fabled_harvest();
                event.start_time_s() > player.World.Seconds()) {
                place = std::make_shared<Rpc::Entity>(object.object());
                wait = event.start_time_s() - player.World.Seconds();
            }
    });
    // The wait stays 0 if no event in the world lies ahead, and the test would then have nothing
    // to look at.
    ASSERT_GT(wait, 0);
    EXPECT_LE(wait, 3600);
    Fire(kFabledHarvestJoin.With(place));
    game.WaitFor("news");
    EXPECT_FALSE(game.ui.CanPress("joinButton"));
    game.Sleep(double(wait));
    game.WaitUntil([&] { return game.ui.CanPress("joinButton"); });
    game.Sleep(3300);
    game.WaitUntil([&] { return game.ui.Read("news") == "The event has ended."; });
    EXPECT_FALSE(game.ui.Visible("joinButton"));
}

}  // namespace
}  // namespace Orvex::StandIns
