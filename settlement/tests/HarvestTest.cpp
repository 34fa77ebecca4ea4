#include <gmock/gmock.h>

#include "app/screens/ScreenSignals.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/tests/TextMessage.h"
#include "settlement/harvest/DiceTray.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/scene/SettlementScene.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using Inventory::BuildingRewardsProto;

TEST(HarvestTables, SeveralRewardsOfABuildingAreOne) {
    const std::vector<BuildingRewardsProto> rewards{
        TextMessage<BuildingRewardsProto>(
            "loot_package { xp: 5 currencies { ore: 100 road: 1 } card_id: 'mill' }"),
        TextMessage<BuildingRewardsProto>(
            "loot_package { xp: 7 currencies { ore: 50 gold: 2 } card_id: 'game' }"),
        TextMessage<BuildingRewardsProto>("loot_package { currencies { ore: 1 } }"),
        TextMessage<BuildingRewardsProto>("loot_package { currencies { ore: 1 } }")};
    const auto isDiceGame = [](const std::string& id) { return id == "game"; };
    const struct {
        size_t count;
        int effects, ore, xp;
        std::vector<std::string> cards;
    } cases[] = {{4, 2, 150, 12, {"mill"}},  // two throws' worth: only the first counts
                 {3, 2, 151, 12, {"mill"}},  // no whole number of throws
                 {4, 0, 1, 0, {}},           // nothing is known of the building
                 {1, 2, 100, 5, {"mill"}}};
    for (const auto& one : cases) {
        const auto sum =
            Combined(std::span(rewards).first(one.count), one.effects, isDiceGame).loot_package();
        EXPECT_EQ(sum.currencies().ore(), one.ore) << one.count;
        EXPECT_EQ(sum.xp(), one.xp) << one.count;
        EXPECT_THAT(sum.card_id(), testing::ElementsAreArray(one.cards)) << one.count;
    }
}

TEST(DiceThrow, FliesOverItsApexToTheTarget) {
    const auto data = ThrowData::To({0, 5, 0}, {0, 0, 10}, 1.4f, -18);
    EXPECT_NEAR(data.TimeToTarget, 0.394f + 0.843f, 0.002f);
    EXPECT_NEAR(data.InitialVelocity.y, 7.1f, 0.01f);
    EXPECT_NEAR(data.InitialVelocity.z * data.TimeToTarget, 10, 0.001f);

    const glm::vec2 screen(1000, 2000);
    const auto swipe = SwipeData::Between({500, 400}, {500, 600}, {500, 900}, screen);
    EXPECT_TRUE(swipe.IsValid);
    EXPECT_NEAR(swipe.RelativeMagnitude, 0.134f, 0.001f);
    EXPECT_FALSE(SwipeData::Between({500, 0}, {500, 0}, {500, 240}, screen).IsValid) << "too low";
    EXPECT_FALSE(SwipeData::Between({500, 400}, {500, 400}, {500, 449}, screen).IsValid) << "too short";
    EXPECT_FALSE(SwipeData::Between({100, 800}, {100, 800}, {900, 900}, screen).IsValid) << "aside";
}

class HarvestTest : public testing::Test {
protected:
    HarvestTest() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
    }
    template <class T>
    T& The() {
        return game.game.Scene().Get<T>();
    }
    void OpenDice(const char* settlement = "SettlementViewUI") {
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{settlement});
        game.WaitFor("harvestDiceButton");
        game.Run(2);
        game.ui.Press("harvestDiceButton");
        game.WaitFor("throwArea");
        game.Run(1);
    }
    DiceTray& Tray() { return *game.game.loop.FindAll<DiceTray>().at(0); }
    // Takes everything, one after the other.
    int Collect() {
        int panels = 0;
        game.WaitUntil([&] {
            if (!game.ui.CanPress("collectButton")) return game.ui.Visible("harvestDiceButton");
            game.ui.Press("collectButton");
            ++panels;
            return false;
        });
        return panels;
    }
    void ExpectAgreement() {
        game.Run(1);
        game.With([&](Player& player) {
            const auto &server = player.Account.balances(), &client = The<PlayerInventoryUpdate>().Balances();
            EXPECT_EQ(server.SerializeAsString(), client.SerializeAsString());
        });
        EXPECT_TRUE(The<SettlementScene>().CanFocus);
        EXPECT_FLOAT_EQ(The<Physics>().gravity.y, -9.81f);
    }

    PlayedGame game;
};

TEST_F(HarvestTest, AThrowPaysWhatItsTilesGive) {
    OpenDice();
    game.ui.Drag("throwArea", {0, -20});
    game.Run(0.5);
    EXPECT_FALSE(Tray().IsThrown()) << "that was no throw";
    game.ui.Drag("throwArea", {0, 500});
    game.WaitUntil([&] { return Tray().IsSettled(); }, 5);
    // Some number that pays.
    const auto& tiles = The<SettlementModel>().Tiles();
    const auto faction = The<PlayerApi>().PlayerFaction();
    int chit = 0;
    for (const auto& [face, tile] : tiles)
        if (tile.purchased() && tile.resource() && tile.faction() == faction && tile.chit_value() != 7)
            chit = int(tile.chit_value());
    ASSERT_GT(chit, 1);
    Tray().SetFaces(chit / 2, chit - chit / 2);
    const auto before = The<PlayerInventoryUpdate>().Balances();
    EXPECT_GT(Collect(), 0);
    ExpectAgreement();
    EXPECT_GT(ResourceTotal(The<PlayerInventoryUpdate>().Balances()), ResourceTotal(before));
}

TEST_F(HarvestTest, ASevenBringsTheRobber) {
    OpenDice();
    Tray().SetFaces(3, 4);
    EXPECT_GE(Collect(), 1);
    ExpectAgreement();
}

TEST_F(HarvestTest, EveryWayOutLeadsToTheSettlement) {
    OpenDice();
    game.ui.Back();
    game.WaitFor("harvestDiceButton");
    ExpectAgreement();

    game.Run(1);
    game.ui.Press("harvestDiceButton");
    game.WaitFor("throwArea");
    game.Run(1);
    game.outside.server.refused = {int(Method::HARVEST_SETTLEMENT)};
    Tray().SetFaces(2, 3);
    game.WaitFor("okButton");
    game.ui.Press("okButton");
    game.WaitFor("harvestDiceButton");
    ExpectAgreement();
}

TEST_F(HarvestTest, DiceAreFairAndComeToRest) {
    OpenDice();
    Node& table = Tray().Host();
    std::array<int, 6> seen{};
    constexpr int kThrows = 300;
    double longest = 0;
    for (int i = 0; i < kThrows; ++i) {
        Node& node = The<SettlementScene>().Board().AddChild("Tray");
        node.SetLocalPosition({0, 300, 0});
        auto& tray = node.Add<DiceTray>();
        tray.Throw(SwipeData::Between({500, 500}, {500, 400}, {500 + i % 300 - 150, 1200}, {1080, 1920}));
        double seconds = 0;
        for (; !tray.IsSettled(); seconds += 0.02)
            The<Physics>().Step(0.02f), tray.Die(0).OnFixedUpdate(), tray.Die(1).OnFixedUpdate();
        longest = std::max(longest, seconds);
        const auto roll = tray.Read();
        ++seen[size_t(roll.First) - 1], ++seen[size_t(roll.Second) - 1];
        node.DestroyNow();
    }
    for (const int count : seen) EXPECT_NEAR(count, 2 * kThrows / 6, 50);
    EXPECT_LT(longest, 4);
    EXPECT_TRUE(table.Active());
}

}  // namespace
}  // namespace Orvex::StandIns
