#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "maps/MapTiles.h"
#include "standins/PlayedGame.h"
#include "world/camera/CameraOrbitController.h"
#include "world/scene/TileManager.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {
namespace {

struct World {
    World() {
        game.LogIn();
        Settle();
    }
    void Settle() {
        game.WaitUntil([&] { return !The<TileManager>().AreMapTilesLoading(); });
        game.Run(5);
    }
    template <class T>
    T& The() {
        return *game.game.loop.FindAll<T>().at(0);
    }
    // A frame without drawing, in milliseconds.
    double Step() {
        const auto start = std::chrono::steady_clock::now();
        game.game.Step(1.0 / 60);
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    }
    StandIns::PlayedGame game;
};

// From features to meshes, on another thread.
void TileToMeshes(benchmark::State& state) {
    World world;
    const auto shown = world.The<Corvane::Platform::Maps::MapTiles>().Shown();
    size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(TileMeshes(*shown[next++ % shown.size()], TileMeshes::Houses::Outlined));
}
BENCHMARK(TileToMeshes)->Unit(benchmark::kMicrosecond);

// A frame while the player walks; what it allocates, and the longest.
void WalkingFrame(benchmark::State& state) {
    World world;
    world.game.outside.plugin.Walk(1.4, 0.3);
    world.game.Run(3);
    double longest = 0;
    SteadyFrames frames;
    for (auto _ : state) frames.Run([&] { longest = std::max(longest, world.Step()); });
    state.counters["allocations"] = frames.Median();
    state.counters["longest_ms"] = longest;
}
BENCHMARK(WalkingFrame)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// Known tiles of another level come into the scene; the longest frame meanwhile.
void ArrivingTiles(benchmark::State& state) {
    World world;
    auto& orbit = world.The<CameraOrbitController>();
    double longest = 0, away = 2;
    const auto turn = [&] { orbit.ZoomBy(float(std::exchange(away, 1 / away))); };
    turn(), world.Settle(), turn(), world.Settle();
    for (auto _ : state) {
        state.PauseTiming();
        world.game.Run(70);  // what was left is gone
        world.The<TileManager>().CleanUp();
        world.game.Step();
        world.game.game.loop.workAtOnce = false;
        state.ResumeTiming();
        turn();
        for (int frame = 0; frame < 150; ++frame) {
            const double took = world.Step();
            if (frame > 1) longest = std::max(longest, took);  // once they are read, which has its own thread
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        state.PauseTiming();
        world.game.game.loop.workAtOnce = true;
        state.ResumeTiming();
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(ArrivingTiles)->Unit(benchmark::kMillisecond)->Iterations(6);

}  // namespace
}  // namespace Orvex
