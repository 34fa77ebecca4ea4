/*
 * Tests RegionMapApi against a scripted server: finding the region around a place, looking regions
 * up by id, and gathering strategy map objects over several calls. The handlers count or record
 * what is asked, so the tests can tell an answer from the cache from a new request.
 */
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/tests/ScriptedServer.h"
#include "services/Install.h"
#include "services/RegionMapApi.h"
#include "services/tests/TextMessage.h"

namespace Orvex {
namespace {

struct RegionMapApiTest : testing::Test {
    ScriptedServer server;
    // Uses the scope of the server, which must therefore be declared first.
    RegionMapApi& map = [this]() -> RegionMapApi& {
        auto& scope = server.scope;
        scope.Single<GameMasterTemplateUpdate>();
        InstallServices(scope);
        return scope.Get<RegionMapApi>();
    }();
};

TEST_F(RegionMapApiTest, KnowsWhichRegionHoldsAPlace) {
    EXPECT_FALSE(map.Nearest());
    int calls = 0;
    server.On<Method::GET_NEARBY_CHATS>([&](const auto& request, auto& reply) {
        ++calls;
        if (request.region_id() == "nowhere") return reply.set_result(reply.INVALID_REGION_ID);
        // Region a is a triangle, b a square from 5 to 7 on both axes. The empty polygon in front
        // of the square must not hide it.
        reply = TextMessage<Rpc::GetNearbyChatsResponseProto>(R"(result: SUCCESS
            region { region_id: 'a' multi_polygon {
                vertex { lat_degrees: 0 lng_degrees: 0 } vertex { lat_degrees: 0 lng_degrees: 1 }
                vertex { lat_degrees: 1 lng_degrees: 1 } } }
            region { region_id: 'b' multi_polygon {} multi_polygon {
                vertex { lat_degrees: 5 lng_degrees: 5 } vertex { lat_degrees: 5 lng_degrees: 7 }
                vertex { lat_degrees: 7 lng_degrees: 7 } vertex { lat_degrees: 7 lng_degrees: 5 } } })");
    });
    server.Step(20);  // it asks by itself for what is near
    EXPECT_EQ(map.GetNearestToLatLng({6, 6})->region_id(), "b");
    EXPECT_EQ(map.GetNearestToLatLng({50, 50})->region_id(), "a") << "the first, far from all";

    const auto region = [&](const char* id) {
        // The lookup is a task that may need the server, so it is stepped up to 100 times before
        // its result is taken.
        auto task = map.GetRegionById(id);
        for (int i = 0; i < 100 && !task.Done(); ++i) server.Step();
        return task.Take();
    };
    EXPECT_EQ(region("b")->region_id(), "b");
    // Region b was already known and cost no second request. The unknown id gives null and adds
    // nothing to the two regions held.
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(region("nowhere"));
    EXPECT_EQ(map.RegionMapProtos().size(), 2u);
}

TEST_F(RegionMapApiTest, TheStrategyMapGrowsAndHoldsWhatWasToldLast) {
    std::vector<int> ignored;
    server.On<Method::GET_STRATEGY_MAP_OBJECTS>([&](const auto& request, auto& reply) {
        // Cells fetched before are sent back as ones to ignore: none at first, then the one cell
        // from the first reply.
        ignored.push_back(request.ignore_cells_size());
        // This result still counts as a success, and the objects sent with it are kept.
        reply.set_result(reply.SEARCH_AREA_TOO_LARGE);
        auto& settlement = *reply.add_settlement();
        settlement.mutable_map_data()->set_settlement_id("s");
        // The level equals the number of the call, so finding 2 at the end shows that the second
        // reply replaced the first under the same id.
        settlement.set_town_hall_level(int(ignored.size()));
        reply.add_fetched_cells(int64_t(ignored.size()));
    });
    EXPECT_TRUE(server.Finish(map.GetStrategyMapObjects({}, 500)).Success());
    EXPECT_TRUE(server.Finish(map.GetStrategyMapObjects({}, 500)).Success());
    EXPECT_EQ(ignored, (std::vector<int>{0, 1}));
    ASSERT_EQ(map.CachedStrategyMap().Settlements.size(), 1u);
    EXPECT_EQ(map.CachedStrategyMap().Settlements.at("s")->town_hall_level(), 2);
}

}  // namespace
}  // namespace Orvex
