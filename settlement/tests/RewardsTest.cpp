/*
 * Collects what buildings have made by tapping on them, and follows the show from its start signal
 * to its end signal. The fixture counts both signals over the whole test, so a second show brings
 * each counter to 2. Build puts up a building and returns its plot, by which tests find it again
 * in the scene.
 */
#include <gmock/gmock.h>

#include "dice/DiceTray.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/Currency.h"
#include "services/player/PlayerApi.h"
#include "services/tests/TextMessage.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/harvest/RewardCamera.h"
#include "settlement/harvest/RewardSettings.h"
#include "settlement/harvest/RewardsSignals.h"
#include "settlement/harvest/SettlementViewRewardsCollectUi.h"
#include "settlement/harvest/SettlementViewRewardsController.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using Inventory::BuildingRewardsProto;

class RewardsTest : public PlayedSettlement {
protected:
    RewardsTest() {
        Scope().SignalsFor<RewardsStarted>().Handlers<RewardsStarted>().Add(_ears, [this] { ++started; });
        Scope().SignalsFor<RewardsFinsihed>().Handlers<RewardsFinsihed>().Add(_ears, [this] { ++finished; });
    }
    Container& Scope() { return game.game.Scene(); }
    const Resource::CurrencyProto& Balances() { return Scope().Get<PlayerInventoryUpdate>().Balances(); }
    HexVertIndex Build(const char* id) {
        std::string card;
        game.With([&](Player& player) { card = player.GiveCard(id); });
        const HexVertIndex plot = BoardRules::BuildableVerts(Model())[0];
        const Task<bool> built = Scope().Get<SettlementActions>().Build(plot, card);
        // Waits for the building in the scene rather than for the task, since tests tap on it
        // next.
        game.WaitUntil([&] { return Scene().GetBuilding(plot); });
        game.Run(2);
        return plot;
    }

    int started = 0, finished = 0;

private:
    // Declared last and so destroyed first, before the counters that its handlers write to and
    // before the game in the base class.
    Owner _ears;
};

TEST_F(RewardsTest, ABuildingShowsWhatItHasMade) {
    Enter();
    const HexVertIndex plot = Build("windmill-card");

    // Only collecting is refused. The show has to end all the same, once for the one start, and
    // give the buttons back.
    game.outside.server.refused = {int(Method::COLLECT_BUILDING_REWARD)};
    game.ui.Tap(Scene().GetBuilding(plot)->Host());
    game.WaitFor("okButton");
    game.ui.Press("okButton");
    game.Run(1);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(finished, 1);
    EXPECT_TRUE(game.ui.CanPress("buildButton")) << "as before";

    game.outside.server.refused.clear();
    const int grain = Balances().grain();
    game.ui.Tap(Scene().GetBuilding(plot)->Host());
    game.WaitUntil([&] { return game.ui.CanPress("collectButton"); });
    EXPECT_FALSE(game.ui.Visible("buildButton"));
    EXPECT_FALSE(game.ui.Visible("collectAllButton"));
    // The 100 grain are booked before collectButton is pressed, so the button ends the show and
    // does not fetch the reward.
    EXPECT_EQ(Balances().grain(), grain + 100);
    EXPECT_THAT(game.ui.Read("cooldown"), testing::EndsWith("Ready"));
    game.ui.Press("collectButton");
    game.Run(0.5);
    // A remaining time has taken the place of "Ready". It depends on the run, so only a 0 is
    // looked for.
    EXPECT_THAT(game.ui.Read("cooldown"), testing::HasSubstr("0"));
    game.WaitUntil([&] { return finished == 2; });
    game.WaitUntil([&] { return game.ui.CanPress("buildButton"); });
    EXPECT_EQ(started, 2);
    EXPECT_TRUE(Scene().CanFocus);
}

TEST_F(RewardsTest, AChargedCraneHelpsTheTownCenter) {
    Enter();
    const HexVertIndex plot = Build("crane-card");
    const auto contributed = [&] { return Model().TownHall().contributed(); };
    const int before = contributed();
    game.With([&](Player& player) {
        // The meter is kept per building, under a key made of settlement and plot. At 5 of 5 the
        // crane can be harvested.
        auto& meter = player.Change<Rpc::BuildingMeterProto>(BuildingGuid(Model().PoiId(), plot));
        meter.set_meter(5);
        meter.set_limit(5);
    });
    const auto refreshed = Scope().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    // Waits for the effect of the refresh on the building itself, because the tap needs it to be
    // harvestable.
    game.WaitUntil([&] { return Scene().GetBuilding(plot)->Yield().Harvestable(); });
    game.ui.Tap(Scene().GetBuilding(plot)->Host());
    game.WaitUntil([&] { return game.ui.CanPress("collectButton"); });
    EXPECT_TRUE(game.ui.Visible("amounts"));
    game.ui.Press("collectButton");
    game.WaitUntil([&] { return finished == 1; });
    // One full meter is worth one contribution, and it is used up by that.
    EXPECT_EQ(contributed(), before + 1);
    EXPECT_FALSE(Scene().GetBuilding(plot)->Yield().Harvestable());
}

}  // namespace
}  // namespace Orvex::StandIns
