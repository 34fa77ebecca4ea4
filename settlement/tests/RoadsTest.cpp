/*
 * Checks the settlement week with plain calls and the building of roads by playing it. The week
 * tests need no game, only dates and spans. The road test needs a logged-in player inside a
 * settlement, which its fixture provides. From there OpenRoads leads to the roads and Pay lays
 * down the cards for the one that was picked.
 */
#include <gtest/gtest.h>

#include "app/screens/ScreenSignals.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/Week.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/roads/SettlementRoadUi.h"
#include "settlement/roads/WorldViewGameRoad.h"
#include "settlement/scene/SettlementScene.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using namespace std::chrono_literals;

TEST(Week, EndsOnSaturdayMorning) {
    // Times in December 2026, whose 26th is a Saturday. The week ends at 02:00 that day, so Friday
    // 23:00 leaves 3 hours.
    const auto at = [](int day, Ticks time) { return DateTime::FromDate(2026, 12, day, time); };
    EXPECT_EQ(Week::TimeToEnd(at(25, 23h)), 3h);  // a Friday
    EXPECT_EQ(Week::TimeToEnd(at(26, 1h + 59min)), 1min);
    // The end already belongs to the next week: exactly at 02:00 the answer is seven full days,
    // not zero. Sunday 00:00 is 22 hours later, which leaves 6 days and 2 hours.
    EXPECT_EQ(Week::TimeToEnd(at(26, 2h)), 7 * 24h);
    EXPECT_EQ(Week::TimeToEnd(at(27, 0h)), 6 * 24h + 2h);
}

TEST(Week, TimesHaveTwoUnits) {
    // The short text keeps a second unit of zero and the long one drops it: 24h gives "1d : 0h"
    // but "1 day". A first unit of zero stays in both, and a negative span counts as zero.
    const struct {
        Ticks span;
        const char *small, *large;
    } kCases[] = {{49h, "2d : 1h", "2 days, 1 hour"},
                  {24h, "1d : 0h", "1 day"},
                  {90min, "1h : 30m", "1 hour, 30 minutes"},
                  {59s, "0m : 59s", "0 minutes, 59 seconds"},
                  {-5s, "0m : 0s", "0 minutes"}};
    for (const auto& [span, small, large] : kCases) {
        EXPECT_EQ(Week::ShortText(span), small);
        // The function gets the words to be put in, and returning them unchanged gives the plain
        // English text.
        EXPECT_EQ(Week::LongText(span, [](const std::string& text) { return text; }), large);
    }
}

class RoadsTest : public testing::Test {
protected:
    RoadsTest() {
        game.outside.server.World().WelcomeOldHand("zoe");
        game.outside.accounts.account = "zoe";
        game.LogIn();
        game.game.Scene().SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"SettlementViewUI"});
        game.WaitFor("exitButton");
        game.Run(2);
    }
    void OpenRoads() {
        auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
        // Fetches first what the test has given on the server, since the roads are shown from what
        // the client knows.
        const Task<bool> refresh = inventory.RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return refresh.Done(); });
        game.ui.Press("roadsButton");
        game.WaitFor("startButton");
        game.ui.Press("startButton");
        game.WaitFor("poi");
        game.Run(1);
    }
    // As many cards of each kind as the road costs.
    void Pay() {
        // The cost is the last character of the text: a final '3' minus '0' gives 3. This works
        // for costs of one digit.
        const int cost = game.ui.Read("givenRoads").back() - '0';
        for (const char* kind : {"payRoads", "payLumber", "payBrick"})
            for (int card = 0; card < cost; ++card) {
                game.Run(0.5);
                game.ui.Press(kind);
            }
    }
    std::string Neighbour() {
        // Needs a settlement with at least one neighbour in its record.
        const auto& record = game.game.Scene().Get<SettlementModel>().Record();
        return record.nearby_settlements(0).key();
    }

    PlayedGame game;
};

TEST_F(RoadsTest, NeighboursAreJoinedForRoadsLumberAndBrick) {
    game.With([&](Player& player) {
        // The neighbour must be known as a settlement before the roads open, or its road would not
        // be discovered.
        player.Change<Inventory::HarvestedPoiProto>(Neighbour()).set_is_settlement(true);
        player.Give(Resource::ROAD, 10);
        player.Give(Resource::LUMBER, 2000);
        player.Give(Resource::BRICK, 2000);
    });
    OpenRoads();
    EXPECT_FALSE(game.game.Scene().Get<SettlementScene>().View().IsLive());  // the map is in sight
    const auto roads = game.game.loop.FindAll<SettlementRoadUi>();
    ASSERT_FALSE(roads.empty());
    SettlementRoadUi& road = *roads[0];
    ASSERT_TRUE(road.IsDiscovered());
    EXPECT_FALSE(road.IsConstructed());
    // The road's own name in front picks its button among those of the other roads.
    game.ui.Press(road.Host().Name() + "/poi");
    game.WaitFor("payRoads");
    Pay();
    game.WaitUntil([&] { return road.IsConstructed(); });
    game.WaitFor("expiry");
    game.Run(4);
    EXPECT_EQ(game.ui.Read("standings/rankYellowText"), "1");

    // Read before paying a second time. Those cards are only laid down, and cancelling has to
    // bring the number back.
    const std::string held = game.ui.Read("heldRoads");
    Pay();
    game.WaitFor("rebuildButton");  // it still stands for days
    game.Run(1);
    game.ui.Press("cancelButton");
    EXPECT_EQ(game.ui.Read("heldRoads"), held);

    game.Run(1);
    game.ui.Press("closeButton");
    game.WaitFor("exitButton");
    // Back in the settlement the road stands on the map too, and the settlement's own view runs
    // again.
    EXPECT_FALSE(game.game.loop.FindAll<WorldViewGameRoad>().empty());
    EXPECT_TRUE(game.game.Scene().Get<SettlementScene>().View().IsLive());
}

}  // namespace
}  // namespace Orvex::StandIns
