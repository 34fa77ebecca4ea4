// Entering a settlement whose town hall has that level and whose tiles are all bought, and a frame inside.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "settlement/scene/SettlementScene.h"
#include "standins/PlayedGame.h"

using namespace Orvex;

namespace {

// Builds the same town for the same level each time: resources, chits and buildings follow from
// the coordinates of the tiles.
Rpc::StaticMapEntity FullTown(int level) {
    Rpc::StaticMapEntity place;
    auto& town = *place.mutable_settlement_info();
    town.mutable_town_hall()->set_level(level);
    // The radius is the level plus 2. A full hexagon of radius 3 has 37 tiles, one of radius 7 has
    // 169, which are the two levels measured here.
    for (const HexFaceIndex& face : OrvexMath::TilesInRange({}, level + 2)) {
        auto& tile = *town.add_tiles()->mutable_value();
        *tile.mutable_index() = ToProto(face);
        tile.set_purchased(true);
        // The resource is from 1 to 5 and the chit from 2 to 12. The face with X = 1 and Y = 1
        // gets resource 1 + 3 % 5 = 4 and chit 2 + 4 % 11 = 6.
        tile.set_resource(Resource::ResourceType(1 + std::abs(face.X + 2 * face.Y) % 5));
        tile.set_chit_value(2 + std::abs(face.X * 3 + face.Y) % 11);
        tile.set_faction(HexGrid::CubeIndexToFaction(face));
        // The middle tile gets no plot.
        if (face == HexFaceIndex()) continue;
        auto& plot = *town.add_plots()->mutable_value();
        *plot.mutable_index() = ToProto(HexVertIndex(face, HexVertSide::L));
        // An odd X below zero gives -1 here, which counts as true as well, so columns alternate on
        // both sides of the middle.
        plot.set_building_id(face.X % 2 ? "windmill" : "library");
        plot.set_level(1);
        plot.set_faction(tile.faction());
    }
    return place;
}

void EnterSettlement(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.LogIn();
    Container& scope = game.game.Scene();
    const auto town = FullTown(int(state.range(0)));
    for (auto _ : state) {
        scope.Get<SettlementModel>().Replace("town", town);
        scope.Get<SettlementScene>().Open();
        state.PauseTiming();
        // Closing and the step after it aren't timed; they let the next round open the scene from
        // a closed state.
        scope.Get<SettlementScene>().Close();
        game.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(EnterSettlement)->Arg(1)->Arg(5)->Unit(benchmark::kMillisecond);

void FrameInSettlement(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.LogIn();
    Container& scope = game.game.Scene();
    scope.Get<SettlementModel>().Replace("town", FullTown(int(state.range(0))));
    scope.Get<SettlementScene>().Open();
    // Lets the scene settle after opening, so that only steady frames are measured.
    game.Run(5);
    SteadyFrames frames;
    for (auto _ : state) frames.Run([&] { game.game.loop.Step(1.0 / 60); });
    state.counters["allocations"] = frames.Median();
}
BENCHMARK(FrameInSettlement)->Arg(1)->Arg(5)->Unit(benchmark::kMicrosecond);

}  // namespace
