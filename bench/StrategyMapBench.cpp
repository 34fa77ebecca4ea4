// A frame of the strategy map with its pins, without drawing; so many times as far away as at first.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "progression/rankings/LocalMap.h"
#include "progression/rankings/StrategyMapPin.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/hud/HudSignals.h"

namespace Orvex {
namespace {

// A logged-in game with the strategy map open and zoomed. The constructor does it in a fixed
// order: unlock on the server, fetch the inventory, open the screen, wait for pins.
struct StrategyMap {
    explicit StrategyMap(float away) {
        game.LogIn();
        game.With([](auto& player) {
            for (const char* open : {"STRATEGY_MAP", "MAP_VIEW_SETTLEMENTS", "MAP_VIEW_RESOURCE_CENTERS"})
                player.template Change<Inventory::ClientUiUnlockInventoryProto>(open);
        });
        // The unlocks were given on the server's side; the game has to know of them before the
        // screen is asked for.
        const auto read = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return read.Done(); });
        game.game.device.SignalsFor<OpenScreenSignal>().Fire(kSeasonStatus.With(std::string()));
        // The signal only asks for the screen. Once pins exist the map can be looked up, as at(0)
        // needs at least one.
        game.WaitUntil([&] { return !game.game.loop.FindAll<StrategyMapPin>().empty(); });
        map = game.game.loop.FindAll<LocalMap>().at(0);
        map->ZoomBy(away);
        game.Run(10);
    }
    // In milliseconds; what answers the game has its own time.
    void Step() {
        const auto start = std::chrono::steady_clock::now();
        frames.Run([this] { game.game.Step(1.0 / 60); });
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        // Keeps the slowest single frame, which the mean time of the benchmark would hide.
        longest = std::max(longest, took.count());
    }
    void Report(benchmark::State& state) const {
        state.counters["allocations"] = frames.Median();
        state.counters["longest_ms"] = longest;
        state.counters["pins"] = double(game.game.loop.FindAll<StrategyMapPin>().size());
    }

    // Mutable because Report is const and still searches the loop. Declared before map, so that
    // the reference goes before the game does.
    mutable StandIns::PlayedGame game;
    Ref<LocalMap> map;
    SteadyFrames frames;
    double longest = 0;
};

void StillStrategyMap(benchmark::State& state) {
    StrategyMap shown(float(state.range(0)));
    for (auto _ : state) shown.Step();
    shown.Report(state);
}
BENCHMARK(StillStrategyMap)->Arg(3)->Arg(60)->Unit(benchmark::kMicrosecond)->Iterations(1000);

// Back and forth, so that it never comes to the end of where it may go.
void DraggedStrategyMap(benchmark::State& state) {
    StrategyMap shown(float(state.range(0)));
    Ui& ui = Ui::In(shown.game.game.Scene());
    const glm::vec2 middle = ui.ScreenSize() / 2.f;
    const auto touch = [&](glm::vec2 at, PointerEvent::Phase phase) {
        ui.input->Handle(PointerEvent{-1, at, phase});
    };
    // The finger goes down once and is never lifted, so all the moves below, with the same pointer
    // id, are one drag.
    touch(middle, PointerEvent::Phase::Began);
    float turn = 0;
    for (auto _ : state) {
        // Sideways the finger swings 250 to either side, at most about 250 * 0.03 = 7.5 a frame,
        // and is back after some 209 frames. The other direction has 0.7 of that pace, so the path
        // isn't a straight line.
        turn += 0.03f;
        touch(middle + glm::vec2(std::sin(turn), std::sin(turn * 0.7f)) * 250.f, PointerEvent::Phase::Moved);
        shown.Step();
    }
    shown.Report(state);
}
BENCHMARK(DraggedStrategyMap)->Arg(3)->Arg(60)->Unit(benchmark::kMicrosecond)->Iterations(1000);

}  // namespace
}  // namespace Orvex
