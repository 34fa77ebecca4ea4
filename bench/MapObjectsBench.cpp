// What so many things around the player cost: a frame of the game with them, less that without.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/math/Geo.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/objects/MapObjects.h"
#include "world/scene/Map.h"

using namespace Orvex;

namespace {

std::string IdOf(int number) { return "object-" + std::to_string(number); }

// Half of them places, some of which are towns, half finds.
MapEntity MakeObject(int number, const LatLng& middle) {
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(IdOf(number));
    // Spreads the objects without chance, so that each run has the same ones: distances go from 20
    // to 410 in steps of 10. Object 41 lies at 20 + 1 * 10 = 30, with the angle 41 * 137 % 360 =
    // 217.
    const LatLng place = Move(middle, 20 + number % 40 * 10, number * 137 % 360);
    const auto put = [&](auto& record) {
        record.mutable_point()->set_lat_degrees(place.Latitude);
        record.mutable_point()->set_lon_degrees(place.Longitude);
    };
    if (number % 2) {
        put(*entity->mutable_static_object());
        // Numbers that end in 1 become towns, 100 of 1000. The other odd ones end in 3, 5, 7 or 9
        // and so get GRAIN plus 3, 0, 2 or 4.
        if (number % 10 == 1)
            entity->mutable_static_object()->mutable_settlement_info()->mutable_town_hall()->set_level(3);
        else
            entity->mutable_static_object()->mutable_resource_center_info()->set_resource(
                Resource::ResourceType(Resource::GRAIN + number % 5));
    } else {
        put(*entity->mutable_scroll_object());
        entity->mutable_scroll_object()->set_visible_until(4'000'000'000);
    }
    return entity;
}

void ThingsOnTheMap(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.LogIn();
    game.With([&](StandIns::Player& player) {  // who knows them all
        // These ids come from IdOf, as do those of MakeObject, so each object shown below has a
        // harvested record.
        for (int i = 0; i < state.range(0); ++i) player.Change<Inventory::HarvestedPoiProto>(IdOf(i));
    });
    // The records were changed on the server's side, so the game has to fetch them before the
    // objects are shown.
    const auto refresh = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refresh.Done(); });
    auto& objects = *game.game.loop.FindAll<MapObjects>().at(0);
    const LatLng middle = game.game.loop.FindAll<Map>().at(0)->LatestPlayerLatLng();
    for (int i = 0; i < state.range(0); ++i) objects.Show(MakeObject(i, middle));
    // Runs the game on before anything is measured, to keep the first work on new objects out of
    // the frames.
    game.Run(10);

    SteadyFrames frames;
    for (auto _ : state) frames.Run([&] { game.game.loop.Step(1.0 / 60); });
    state.counters["allocations"] = frames.Median();
}
BENCHMARK(ThingsOnTheMap)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
