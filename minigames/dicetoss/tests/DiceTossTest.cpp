#include <gtest/gtest.h>

#include "dice/ThrowController.h"
#include "economy/EconomySignals.h"
#include "minigames/dicetoss/DiceMinigameDiceController.h"
#include "minigames/dicetoss/DiceTossGame.h"
#include "minigames/dicetoss/TossCounts.h"
#include "minigames/island/DiceStage.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

TEST(TossCountsTest, TheVerdictKnowsWhereTheDiceLie) {
    using enum DiceMinigameResourceType;
    using Die = std::pair<int, std::vector<DiceMinigameResourceType>>;
    const auto verdict = [](const std::vector<Die>& dice) {
        TossCounts counts;
        for (const auto& [multiplier, tiles] : dice) counts.Add(multiplier, tiles);
        return std::string(counts.Verdict());
    };
    EXPECT_EQ(verdict({{1, {Ore}}, {2, {Wool}}, {1, {Gold}}}), "A perfect throw!");
    EXPECT_EQ(verdict({{2, {Ore, RP}}, {1, {Wool}}, {1, {}}}), "Great throw!");
    EXPECT_EQ(verdict({{1, {Ore}}, {1, {Wool}}}), "Not bad!");
    EXPECT_EQ(verdict({{2, {Desert}}, {1, {}}}), "Better luck next time!");
}

TEST(DiceTossTest, ACardIsPlayedAndTheNextOneOffered) {
    PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();
    std::string played;
    game.With([&](Player& player) {
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_resource_limit(1000);
        player.Change<Inventory::PlayerStatsProto>().mutable_limits()->set_dev_card_limit(1000);
        played = player.GiveCard("dice-wool");
        player.GiveCard("dice-wool");
    });
    auto& update = game.game.Scene().Get<PlayerInventoryUpdate>();
    const auto known = update.RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return known.Done(); });
    const int before = ResourceTotal(update.Balances());
    const Inventory::CardItemProto card = *update.Held().Find<Inventory::CardItemProto>(played);
    game.game.Scene().SignalsFor<DevCardTappedSignal<CardUse::Play>>().Fire(
        DevCardTappedSignal<CardUse::Play>{card});

    game.WaitFor("hint");
    auto& screen = *game.game.loop.FindAll<DiceTossGame>().at(0);
    ASSERT_EQ(screen.Dice().size(), 2u);
    for (size_t i = 0; i < 2; ++i) {
        game.Run(2);
        auto& stage = *game.game.loop.FindAll<DiceStage>().at(0);
        stage.Hand().ForceTarget(stage.Board().ToWorld(stage.Middle() + glm::vec3(0, 2, 0)));
        game.ui.Drag("Die" + std::to_string(i), {0, 350});
        game.WaitUntil([&] { return screen.Dice()[i]->IsDone(); }, 20);
    }
    game.WaitFor("nextButton");
    EXPECT_GT(ResourceTotal(update.Balances()), before);
    EXPECT_FALSE(update.Held().Find<Inventory::CardItemProto>(played));

    game.ui.Press("nextButton");
    game.WaitFor("hint");
    game.Run(1);
    ASSERT_EQ(screen.Dice().size(), 2u);
    EXPECT_FALSE(screen.Dice()[0]->IsThrown());
    game.ui.Press("closeButton");
    game.Run(2);
    EXPECT_TRUE(game.game.loop.FindAll<DiceStage>().empty());
    EXPECT_EQ(game.game.loop.clock.scale, 1);
}

}  // namespace
}  // namespace Orvex::StandIns
