/*
 * Plays whole games against the server and the sign-in that PlayedGame brings along. Each test
 * prepares the outside, logs in, changes the player on the server through With, and then checks
 * what the game or the server holds. Refreshes run in the game's loop, so the tests let it run
 * with WaitUntil before they take a result.
 */
#include "standins/PlayedGame.h"

#include <gtest/gtest.h>

#include "protocol/inventory/OrvexInventory.pb.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/server/Player.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex::StandIns {
namespace {

TEST(PlayedGameTest, OldHandSignsInAndFindsWhatWasPrepared) {
    PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();

    std::string uid;
    // Changes the cards on the server after the login, so that finding the new uid further down
    // shows that the refresh brought it.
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
    // Exactly one: the step must be there and must not be listed twice.
    EXPECT_EQ(std::ranges::count(steps, "INTRO_TUTORIAL_V2"), 1);
    EXPECT_TRUE(game.game.loop.FindAll<TotemsController>().at(0)->CanSwitchToTotemMode());
}

TEST(PlayedGameTest, WhoHasStepsOfTheirOwnIsTaughtNothing) {
    PlayedGame game;
    game.outside.server.World().WelcomeOldHand("edda");
    game.outside.accounts.account = "edda";
    game.LogIn();
    game.With([](Player& player) {
        for (const std::string& step : PlayedGame::kBasics)
            EXPECT_FALSE(std::ranges::count(player.Stats().completed_tutorial_steps(), step)) << step;
    });
}

TEST(PlayedGameTest, TimePassesWhileNobodyPlays) {
    const std::filesystem::path folder = testing::TempDir() + "/kept-game";
    // Whatever an earlier run left in the folder would be taken for this game's past.
    std::filesystem::remove_all(folder);
    constexpr int kDay = 86400;
    // Declared outside the block, since the first game and its world are gone when the second one
    // is compared with it.
    int64_t evening;
    {
        PlayedGame game(folder);
        const GameWorld& world = game.outside.server.World();
        game.LogIn();
        const int64_t today = world.Today();
        game.Sleep(kDay);
        EXPECT_EQ(world.Today(), today + kDay);
        // The two clocks are read one after the other, so a second may lie between them.
        EXPECT_NEAR(double(Utils::Epoch::CurrentLong()), double(world.Seconds()), 1);
        auto refresh = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
        EXPECT_TRUE(refresh.Take());
        game.With([](Player& player) { player.GiveExperience(1); });
        game.Run(5);  // nothing changes any more
        evening = world.Seconds();
    }
    PlayedGame game(folder);
    // The second game must go on where the first stopped, the slept day included; starting again
    // from the real time would be off by about 86400.
    EXPECT_NEAR(double(game.outside.server.World().Seconds()), double(evening), 1);
}

}  // namespace
}  // namespace Orvex::StandIns
