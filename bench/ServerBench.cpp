#include <benchmark/benchmark.h>
#include <unistd.h>

#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "standins/server/Actions.h"
#include "standins/server/Neighbourhood.h"

namespace Orvex::StandIns {
namespace {

// Somebody who has played for a year, in three neighbourhoods.
struct OldWorld {
    // The process id keeps two runs at the same time from sharing a file.
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("orvex-bench-" + std::to_string(getpid()));
    int64_t now = 1'800'000'000'000;
    // Stands after file and now because its construction uses the one and its clock reads the
    // other; members are made in the order of their declaration.
    GameWorld world{"content", file, [this] { return now; }};
    std::string id;

    OldWorld() {
        // Ask and the player below need this account; without a Vera in the content the id would
        // stay empty.
        for (const auto& [account, record] : world.State().accounts())
            if (record.player().nickname() == "Vera") id = account;
        for (const double east : {0., .1, .2}) Populate(world, {8.5 + east, 47.4, 500, 100});
        Player player(world, id);
        for (int i = 0; i < 2000; ++i)
            player.Change<Inventory::HarvestedPoiProto>("poi-" + std::to_string(i)).set_num_harvests(1);
        world.Keep();
    }
    ~OldWorld() { std::filesystem::remove(file); }

    template <auto Id>
    void Ask(const RequestOf<Id>& request) {
        // A new Player for each call; making it is part of the measured time, as is turning the
        // request into bytes.
        Player player(world, id);
        benchmark::DoNotOptimize(Answer(player, Id, MessageBytes(request)));
    }
};

// Each call to stay under 0.5 ms.
void ServerHarvestsTown(benchmark::State& state) {
    OldWorld old;
    Iap::HarvestSettlementRequestProto request;
    request.set_poi_id("oakbridge-0");
    for (auto _ : state) {
        // Goes through 1 to 12 and round again: 0 gives 1, 11 gives 12, 12 gives 1.
        request.set_dice_result(request.dice_result() % 12 + 1);
        // Ten minutes in milliseconds, so each harvest comes at a later time; 200 rounds cover
        // about 33 hours.
        old.now += 600'000;
        old.Ask<Method::HARVEST_SETTLEMENT>(request);
    }
}
BENCHMARK(ServerHarvestsTown)->Unit(benchmark::kMicrosecond)->Iterations(200);

void ServerCraftsCard(benchmark::State& state) {
    OldWorld old;
    Iap::CraftCardRequestProto request;
    request.add_card_ids("quarry-card");
    Iap::SalvageCardRequestProto salvage;
    for (auto _ : state) {
        old.Ask<Method::CRAFT_CARD>(request);
        state.PauseTiming();
        Player player(old.world, old.id);
        // Takes away the last card and refills the materials, so that the inventory doesn't grow
        // and every round can pay for its card.
        player.Remove<Inventory::CardItemProto>(player.All<Inventory::CardItemProto>().back()->uid());
        player.Give(Resource::LUMBER, 100);
        player.Give(Resource::BRICK, 100);
        state.ResumeTiming();
    }
}
BENCHMARK(ServerCraftsCard)->Unit(benchmark::kMicrosecond)->Iterations(200);

void ServerTellsChanges(benchmark::State& state) {
    OldWorld old;
    Corvane::Platform::Inventory::GetInventoryProto request;
    // Asks from the latest change on, as a client would that knows nearly everything. Nothing
    // changes between rounds, so one request serves them all.
    request.set_timestamp_millis(old.world.State().last_change());
    for (auto _ : state) old.Ask<PlatformClientAction::GET_INVENTORY>(request);
}
BENCHMARK(ServerTellsChanges)->Unit(benchmark::kMicrosecond);

// To stay under 10 ms.
void ServerSaves(benchmark::State& state) {
    OldWorld old;
    for (auto _ : state) {
        // Within the measured time too, so each save follows a call for a new id.
        old.world.NewId();
        old.world.Save();
    }
}
BENCHMARK(ServerSaves)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Orvex::StandIns
