#include "standins/PlayedGame.h"

#include <gtest/gtest.h>

#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

TEST(PlayedGameTest, OldHandSignsInAndFindsWhatWasPrepared) {
    PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();

    std::string uid;
    game.With([&](Player& player) {
        player.Remove<Inventory::CardItemProto>(player.All<Inventory::CardItemProto>()[0]->uid());
        uid = player.GiveCard("windmill-card");
    });
    auto& inventory = *game.game.loop.FindAll<PlayerInventoryUpdate>().at(0);
    auto refresh = inventory.RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refresh.Done(); });
    ASSERT_TRUE(refresh.Take());
    EXPECT_TRUE(inventory.Held().Find<Inventory::CardItemProto>(uid));
    const auto& steps = inventory.Held().Get<Inventory::PlayerStatsProto>().completed_tutorial_steps();
    EXPECT_EQ(std::ranges::count(steps, "INTRO_TUTORIAL_V2"), 1);
}

}  // namespace
}  // namespace Orvex::StandIns
