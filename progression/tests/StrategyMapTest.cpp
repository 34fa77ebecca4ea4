/*
 * Plays the strategy map through a running game and checks the plain rules behind its pins and
 * offers. The played tests share one order: log in, change the player through `With`, request the
 * inventory and wait until it is read, then open the map with `rankingButton`. From there they
 * press named buttons or fire `kSeasonStatus` with a settlement id, and let the game run or wait
 * on a condition before they expect a result. The last two tests need no world: they hand made-up
 * situations to static functions and compare what comes back.
 */
#include "app/screens/ScreenHistoryManager.h"
#include "progression/rankings/LocalMap.h"
#include "progression/rankings/PinOffer.h"
#include "progression/rankings/StrategyMapPin.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "services/RegionMapApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/server/Player.h"
#include "world/hud/HudSignals.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/Map.h"
#include "world/scene/tests/PlayedWorld.h"

namespace Orvex {
namespace {

using StrategyMapTest = PlayedWorld;

TEST_F(StrategyMapTest, PlacesAreFoundAndLookedAtAndTheWorldComesBack) {
    LogIn();
    auto& scene = game->game.Scene();
    game->With([](auto& player) {
        for (const char* open : {"STRATEGY_MAP", "MAP_VIEW_SETTLEMENTS", "MAP_VIEW_RESOURCE_CENTERS"})
            player.template Change<Inventory::ClientUiUnlockInventoryProto>(open);
    });
    // The unlocks were made after the login, so the inventory is requested afresh, and the map
    // button is pressed only when that read is done.
    const auto read = scene.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game->WaitUntil([&] { return read.Done(); });
    const auto& map = The<Map>();
    const auto& places = scene.Get<RegionMapApi>().CachedStrategyMap().Settlements;
    // Opened while offline, the map gets no settlements however long it runs. Once online again it
    // has to fill by itself, as the button isn't pressed a second time.
    game->outside.SetOnline(false);
    game->ui.Press("rankingButton");
    game->Run(30);
    EXPECT_TRUE(places.empty());
    game->outside.SetOnline(true);
    // Pins and cached settlements are both awaited: `places.begin()` is dereferenced below, which
    // needs at least one entry.
    game->WaitUntil([&] { return !game->game.loop.FindAll<StrategyMapPin>().empty() && !places.empty(); });
    EXPECT_TRUE(map.IsCurrent(MapViewMode::StrategyMap));
    EXPECT_FALSE(game->ui.Visible("overlay/name"));

    const auto& town = places.begin()->second->map_data();
    Fire(kSeasonStatus.With(town.settlement_id()));
    game->Run(1);
    EXPECT_EQ(game->ui.Read("overlay/name"), town.name());
    // `PlaceOf` can come back empty, hence the assert before `x` is read. An `x` within 2 of 0
    // shows that the map has moved sideways to the chosen town.
    const auto at = The<LocalMap>().PlaceOf({town.lat_degrees(), town.lon_degrees()});
    ASSERT_TRUE(at);
    EXPECT_NEAR(at->x, 0, 2);

    const auto& filters = game->ui.Get<Row>("SeasonStatus/filters").Host().Children();
    // The button is picked by the number of its filter, so the children of this row must stand in
    // the order of `PinFilter`.
    filters[size_t(PinFilter::FabledSettlements)]->Get<Button>()->Click();
    game->WaitFor("fabledToggle");
    EXPECT_TRUE(game->ui.Get<Toggle>("fabledToggle").IsOn());
    game->Run(0.5);
    game->ui.Press("allToggle");
    game->WaitFor("mainButton");
    game->ui.Press("mainButton");
    game->Run(1);
    EXPECT_TRUE(game->ui.Visible("overlay/name")) << "what is chosen from the list shows on the same map";

    game->ui.Back();
    game->Run(0.5);
    EXPECT_FALSE(game->ui.Visible("overlay/name"));
    EXPECT_EQ(scene.Get<ScreenHistoryManager>().CurrentScreenId(), kSeasonStatus) << "only the sheet closes";
    // With the sheet gone, the second step back leaves the map itself and the view follows the
    // player again.
    game->ui.Back();
    game->Run(1);
    EXPECT_TRUE(map.IsCurrent(MapViewMode::FollowPlayer));
}

TEST_F(StrategyMapTest, NewcomersAreShownTheNearestResourceCenter) {
    LogIn();
    game->With([](auto& player) {
        for (const char* open : {"STRATEGY_MAP", "MAP_VIEW_TOTEMS", "MAP_VIEW_RESOURCE_CENTERS"})
            player.template Change<Inventory::ClientUiUnlockInventoryProto>(open);
        // These go in together with the unlocks, before the inventory is read. The solo settlement
        // is the place chosen in the last part of this test.
        player.template Change<Inventory::PersonalTotemProto>().set_totem_id("totem");
        player.template Change<Rpc::SoloSettlementProto>("1").set_is_valid(true);
    });
    auto& scene = game->game.Scene();
    const auto read = scene.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game->WaitUntil([&] { return read.Done(); });
    game->ui.Press("rankingButton");
    game->WaitUntil([&] { return game->ui.CanPress("customButton"); });
    game->ui.Press("globalToggle");
    game->Run(1);
    EXPECT_FALSE(game->ui.Visible("customButton")) << "who wants to see the world isn't held up";
    game->ui.Back();
    game->Run(1);
    game->ui.Press("rankingButton");
    // Looking at the whole world did not use up the introduction: on the next opening its button
    // has to come back.
    game->WaitUntil([&] { return game->ui.CanPress("customButton"); });
    // A copy, since the middle is compared with this value after the map has moved.
    const LatLng before = The<LocalMap>().Middle();
    game->Run(3);  // until all is said
    game->ui.Press("customButton");
    game->WaitUntil([&] { return game->ui.CanPress("continueButton"); });
    EXPECT_NE(The<LocalMap>().Middle(), before);
    game->Run(3);
    game->ui.Press("continueButton");
    auto& belongings = scene.Get<InventoryManager>();
    game->WaitUntil([&] { return belongings.IsTutorialStepCompleted("STRATEGY_MAP_INTRO_FINISH"); });
    game->Run(1);

    // Then what can be done with a place, once.
    Fire(kSeasonStatus.With(std::string(kSoloSettlement)));
    // Choosing a place sets off a second tutorial step, apart from the introduction finished
    // above. The hint is read when that step counts as completed.
    game->WaitUntil(
        [&] { return belongings.IsTutorialStepCompleted("STRATEGY_FIND_COMMUNITY_SETTLEMENT_FINISH"); });
    EXPECT_EQ(game->ui.Read("hint"), "You can go in from anywhere.");
}

TEST_F(StrategyMapTest, ATownIsDiscoveredAlsoWhenTheAnswerGotLost) {
    constexpr char kTown[] = "oakbridge-0";
    LogIn();
    game->With([](auto& player) {
        for (const char* open : {"STRATEGY_MAP", "MAP_VIEW_SETTLEMENTS", "MAP_VIEW_TOTEMS"})
            player.template Change<Inventory::ClientUiUnlockInventoryProto>(open);
        player.Give(Resource::TOTEM, 20);
        // The introductions are marked as learned beforehand, so that they don't come between
        // opening the map and pressing the totem button.
        for (const char* step : {"STRATEGY_MAP_INTRO_FINISH", "TOTEMS_INTRO"}) player.Learn(step);
    });
    auto& scene = game->game.Scene();
    const auto read = scene.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game->WaitUntil([&] { return read.Done(); });
    auto& totems = The<TotemsController>();
    totems.SilentPlaceTotem(kTown);
    // The totem has to stand in the world before the map is opened, for what the button offers
    // depends on it.
    game->WaitUntil([&] { return totems.MainTotemPieceController(); });
    game->ui.Press("rankingButton");
    game->WaitUntil([&] { return !scene.Get<RegionMapApi>().CachedStrategyMap().Settlements.empty(); });
    game->Run(1);
    Fire(kSeasonStatus.With(std::string(kTown)));
    game->WaitFor("overlay/totemButton");
    game->Run(1);
    // An assert, because pressing a button that offers something else would never reach the call
    // that is made to fail next.
    ASSERT_EQ(game->ui.Read("overlay/totemButton"), "Discover it");
    // Set as late as possible and for this one method, so the steps before it still get their
    // answers.
    game->outside.plugin.Misbehave(StandIns::Fault::Unanswered, int32_t(Method::UNCOVER_POI), 11);
    game->ui.Press("overlay/totemButton");
    // Without an answer the totem mode must start all the same, and no `okButton` may be left for
    // the player to press.
    game->WaitUntil([&] { return totems.IsTotemModeActivated(); });
    EXPECT_FALSE(game->ui.Visible("okButton"));
}

TEST(StrategyMapPinTest, PassesWhatThePlayerLooksFor) {
    using enum PinFilter;
    using Kind = StrategyMapPin::EntityTypes;
    const auto town = std::make_shared<Rpc::StrategySettlement>(),
               fabled = std::make_shared<Rpc::StrategySettlement>();
    // Calling the `mutable_` accessor is what gives this settlement a harvest at all; the other
    // one, `town`, has none. The start of 100 is used again for the times below.
    fabled->mutable_map_data()->mutable_fabled_harvest()->set_start_time_s(100);
    const auto centre = std::make_shared<Rpc::StrategyResourceCenterProto>();
    centre->mutable_resource_data()->set_resource(Resource::ORE);
    // The position in this array is the column in the table below. The fourth pin has the same
    // data as the third but is undiscovered, so the two differ in that alone.
    const StrategyMapPin::Settings pins[] = {
        {.EntityType = Kind::Settlement, .SettlementData = town},
        {.EntityType = Kind::Settlement, .SettlementData = fabled},
        {.EntityType = Kind::ResourceCenter, .ResourceCenterData = centre},
        {.EntityType = Kind::ResourceCenter, .Discovered = false, .ResourceCenterData = centre},
        {.EntityType = Kind::SoloSettlement}};
    // Each row holds one answer per pin. For `Ore` the discovered ore centre passes and its
    // undiscovered twin does not; for `Wool` neither does. The solo settlement passes in each row,
    // and the undiscovered centre passes under `All` alone.
    const std::pair<PinFilter, std::array<bool, 5>> cases[] = {
        {All, {true, true, true, true, true}},
        {Ore, {false, false, true, false, true}},
        {Wool, {false, false, false, false, true}},
        {ResourceCenters, {false, false, true, false, true}},
        {Settlements, {true, true, false, false, true}},
        {FabledSettlements, {false, true, false, false, true}}};
    for (const auto& [filter, passes] : cases)
        for (size_t i = 0; i < std::size(pins); ++i)
            EXPECT_EQ(StrategyMapPin::Passes(pins[i], filter), passes[i]) << int(filter) << " " << i;

    using Harvest = StrategyMapPin::Harvest;
    // A settlement without a harvest has the state `None`, even at a time when the other one's is
    // running.
    EXPECT_EQ(StrategyMapPin::HarvestAt(pins[0], 100, 50).state, Harvest::None);
    // With a start of 100 and a length of 50 the harvest ends at 150. The start belongs to it and
    // the end does not: 99 is before it and counts towards 100, 100 is within it and counts
    // towards 150, and at 150 it is over with nothing left to count towards.
    const std::tuple<int64_t, Harvest::State, int64_t> times[] = {
        {99, Harvest::NotStarted, 100}, {100, Harvest::Started, 150}, {150, Harvest::Finished, 0}};
    for (const auto& [now, state, until] : times) {
        const Harvest harvest = StrategyMapPin::HarvestAt(pins[1], now, 50);
        EXPECT_EQ(std::pair(harvest.state, harvest.until), std::pair(state, until)) << now;
    }
}

TEST(PinOfferTest, OffersWhatCanBeDoneThere) {
    using Way = PinOffer::Totem;
    const PinOffer::Situation far{
        .isSettlement = true, .hasTotem = true, .tokens = 5, .moveCost = 3, .accessCost = 2};
    // Works on a copy of `far`, so no case carries its change over to the next and each tells just
    // what differs.
    const auto totem = [&](auto change) {
        PinOffer::Situation now = far;
        change(now);
        return PinOffer::For(now).totem;
    };
    EXPECT_EQ(totem([](auto&) {}), Way::Send);
    EXPECT_EQ(totem([](auto& now) { now.hasTotem = false; }), Way::None);
    // Two tokens pay for access at 2 but not for the move at 3, so tokens for moving are offered.
    // With one token, as in the next case, not even access is covered.
    EXPECT_EQ(totem([](auto& now) { now.tokens = 2; }), Way::GetMoveTokens);
    EXPECT_EQ(totem([](auto& now) { now.tokens = 1; }), Way::GetTokens);
    // Within reach of the totem no move has to be paid, so the same two tokens are enough to
    // discover the place.
    EXPECT_EQ(totem([](auto& now) { now.tokens = 2, now.isInTotemReach = true; }), Way::Discover);
    EXPECT_EQ(totem([](auto& now) { now.isInTotemReach = true; }), Way::Discover);
    // Once discovered there is nothing left to pay for, and the offer turns into going there.
    EXPECT_EQ(totem([](auto& now) { now.isInTotemReach = now.isDiscovered = true; }), Way::GoTo);
    // When the place is in the player's own reach no totem is offered, although there are tokens
    // enough.
    EXPECT_EQ(totem([](auto& now) { now.isInReach = true; }), Way::None);
}

}  // namespace
}  // namespace Orvex
