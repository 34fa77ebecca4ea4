#include <gtest/gtest.h>

#include "avatar/NewGame.h"
#include "rpc/PingApi.h"
#include "runtime/Epoch.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

TEST(LoadPlayerTest, WhatANewcomerHasChosenReachesTheServer) {
    StandIns::PlayedGame game;
    game.WaitFor("Login");
    // Chosen before there is an account, so the game has to keep it until LogIn.
    game.game.Scene().Get<NewGame>().SaveFaction(Faction::BLUE);
    game.LogIn();
    game.Run(2);
    std::string looks;
    game.With([&](auto& player) {
        EXPECT_EQ(player.Account.player().faction(), Faction::BLUE);
        ASSERT_TRUE(player.template Find<Inventory::AvatarProto>());
        looks = player.template Find<Inventory::AvatarProto>()->SerializeAsString();
        player.template Change<Inventory::PlayerStatsProto>().add_completed_tutorial_steps(
            "INTRO_TUTORIAL_V2");
    });
    game.game.device.Get<IScenes>().Restart();
    game.Step();
    game.LogIn();  // looks the same as before
    game.Run(2);
    game.With([&](auto& player) {
        ASSERT_TRUE(player.template Find<Inventory::AvatarProto>());
        EXPECT_EQ(player.template Find<Inventory::AvatarProto>()->SerializeAsString(), looks);
    });
}

TEST(LoadPlayerTest, TheServersClockIsAskedAgain) {
    StandIns::PlayedGame game;
    game.LogIn();
    // In seconds. Corrected, the clock is 1000 ahead of wrong, so the limit of 900 tells both
    // cases apart.
    const int64_t wrong = Utils::Epoch::CurrentLong() - 1000;
    Utils::Epoch::SetServerTime(wrong);
    game.Run(12);
    EXPECT_GT(Utils::Epoch::CurrentLong(), wrong + 900);
    Utils::Epoch::SetServerTime(wrong);
    // The clock now stands near wrong + 100: the server has not been asked again yet.
    game.Run(100);
    EXPECT_LT(Utils::Epoch::CurrentLong(), wrong + 900);
    // After 620 seconds in all an uncorrected clock would show about wrong + 620, a corrected one
    // more than wrong + 1620.
    game.Run(520);
    EXPECT_GT(Utils::Epoch::CurrentLong(), wrong + 900 + 620);
}

}  // namespace
}  // namespace Orvex
