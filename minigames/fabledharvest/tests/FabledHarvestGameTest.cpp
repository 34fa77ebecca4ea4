#include <gtest/gtest.h>

#include "dice/ThrowController.h"
#include "minigames/fabledharvest/HarvestScreens.h"
#include "minigames/fabledharvest/map/SettlementHarvest.h"
#include "minigames/island/DiceStage.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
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
    constexpr std::pair<int64_t, BalloonMode> kTimes[] = {{-66, Inactive}, {-65, Starting}, {-1, Starting},
                                                          {0, Active},     {3593, Active},  {3594, Inactive}};
    for (const auto& [elapsed, mode] : kTimes) {
        EXPECT_EQ(BalloonModeAt(event, settings, false, 10'000 + elapsed), mode) << elapsed;
        EXPECT_EQ(BalloonModeAt(event, settings, true, 10'000 + elapsed), mode == Active ? Completed : mode);
    }
}

TEST(FabledHarvestGameTest, ThePlayerHarvestsWithThoseWhoLiveThere) {
    using Joined = Inventory::JoinedFabledHarvestGameProto;
    PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();
    PlaceEntity place;
    game.With([&](Player& player) {
        player.Give(Resource::FABLED, 3);
        player.Give(Resource::TOTEM, 5);
        for (const auto& [id, object] : player.World.State().map_objects())
            if (object.object().static_object().has_fabled_harvest())
                place = std::make_shared<Rpc::Entity>(object.object());
    });
    ASSERT_TRUE(place) << "one settlement in three has one";
    auto& update = game.game.Scene().Get<PlayerInventoryUpdate>();
    const auto known = update.RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return known.Done(); });

    const auto tickets = [&] { return update.Balances().fabled() + update.Balances().fabled_timed(); };
    const int before = tickets();
    const auto fire = [&]<class Signal>(const Signal& signal) {
        game.game.Scene().SignalsFor<Signal>().Fire(signal);
    };
    std::string friendId;
    game.With([&](Player& player) { friendId = player.Id; });
    fire(kFabledHarvestJoin.With(place));
    fire(InvitedToFabledHarvest{friendId});
    game.WaitFor("invites");
    EXPECT_EQ(game.ui.Read("invites"), "zoe has invited you!");
    EXPECT_FALSE(game.ui.Visible("enterButton"));
    game.WaitFor("joinButton");
    game.Run(1);
    game.ui.Press("joinButton");
    game.WaitFor("readyButton");
    game.Run(1);
    EXPECT_EQ(tickets(), before - 1);
    game.ui.Press("readyButton");
    game.WaitFor("hint", 120);
    for (int i = 0; i < 6; ++i) {
        auto& stage = *game.game.loop.FindAll<DiceStage>().at(0);
        game.Run(1.5);
        stage.Hand().ForceTarget(stage.Board().ToWorld(stage.Middle() + glm::vec3(0, 2, 0)));
        game.ui.Drag("Die", {0, 350});
    }
    game.WaitFor("collectButton", 240);
    game.Run(2);
    game.With([&](Player& player) {
        const auto* joined = player.Find<Joined>(place->static_object().fabled_harvest().id());
        ASSERT_TRUE(joined);
        EXPECT_GE(joined->state(), Joined::REDEEMED);
    });
    game.ui.Press("collectButton");
    game.WaitFor("closeButton");
    game.Run(3);
    game.ui.Press("closeButton");
    game.Run(3);
    EXPECT_TRUE(game.game.loop.FindAll<DiceStage>().empty());
}

}  // namespace
}  // namespace Orvex::StandIns
