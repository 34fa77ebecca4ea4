#include "app/screens/ScreenHistoryManager.h"
#include "progression/rankings/LocalMap.h"
#include "progression/rankings/PinOffer.h"
#include "progression/rankings/StrategyMapPin.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "services/RegionMapApi.h"
#include "world/hud/HudSignals.h"
#include "world/scene/Map.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

using StrategyMapTest = PlayedWorld;

TEST_F(StrategyMapTest, PlacesAreFoundAndLookedAtAndTheWorldComesBack) {
    LogIn();
    auto& scene = game->game.Scene();
    const auto& map = The<Map>();
    const auto& places = scene.Get<RegionMapApi>().CachedStrategyMap().Settlements;
    game->ui.Press("rankingButton");
    game->WaitUntil([&] { return !game->game.loop.FindAll<StrategyMapPin>().empty() && !places.empty(); });
    EXPECT_TRUE(map.IsCurrent(MapViewMode::StrategyMap));
    EXPECT_FALSE(game->ui.Visible("overlay/name"));

    const auto& town = places.begin()->second->map_data();
    Fire(kSeasonStatus.With(town.settlement_id()));
    game->Run(1);
    EXPECT_EQ(game->ui.Read("overlay/name"), town.name());
    const auto at = The<LocalMap>().PlaceOf({town.lat_degrees(), town.lon_degrees()});
    ASSERT_TRUE(at);
    EXPECT_NEAR(at->x, 0, 2);

    game->ui.Back();
    game->Run(0.5);
    EXPECT_FALSE(game->ui.Visible("overlay/name"));
    EXPECT_EQ(scene.Get<ScreenHistoryManager>().CurrentScreenId(), kSeasonStatus) << "only the sheet closes";
    game->ui.Back();
    game->Run(1);
    EXPECT_TRUE(map.IsCurrent(MapViewMode::FollowPlayer));
}

TEST(PinOfferTest, OffersWhatCanBeDoneThere) {
    using Way = PinOffer::Totem;
    const PinOffer::Situation far{
        .isSettlement = true, .hasTotem = true, .tokens = 5, .moveCost = 3, .accessCost = 2};
    const auto totem = [&](auto change) {
        PinOffer::Situation now = far;
        change(now);
        return PinOffer::For(now).totem;
    };
    EXPECT_EQ(totem([](auto&) {}), Way::Send);
    EXPECT_EQ(totem([](auto& now) { now.hasTotem = false; }), Way::None);
    EXPECT_EQ(totem([](auto& now) { now.tokens = 2; }), Way::GetMoveTokens);
    EXPECT_EQ(totem([](auto& now) { now.tokens = 1; }), Way::GetTokens);
    EXPECT_EQ(totem([](auto& now) { now.isInTotemReach = true; }), Way::Discover);
    EXPECT_EQ(totem([](auto& now) { now.isInTotemReach = now.isDiscovered = true; }), Way::GoTo);
    EXPECT_EQ(totem([](auto& now) { now.isInReach = true; }), Way::None);
}

}  // namespace
}  // namespace Orvex
