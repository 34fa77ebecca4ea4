/*
 * Measures the game's frame with bursts of tokens in flight, against the same frame without any.
 * The bursts are started once, get a second to come under way, and are then only stepped; none are
 * added while frames are counted.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "engine/render/Camera.h"
#include "standins/PlayedGame.h"
#include "world/effects/CollectibleTokenVisuals.h"

namespace Orvex {

// A frame with so many bursts of tokens under way.
static void BM_TokensUnderWay(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.LogIn();
    game.Run(3);
    Container& scene = game.game.Scene();
    Effects& stage = scene.Get<Effects>();
    const auto begin = [&] {
        for (int i = 0; i < state.range(0); ++i) {
            // 20 bursts of 15 make 300 tokens, with each of the ten token values used for two
            // bursts.
            Flight tokens{.mesh = ModelOf(Token(i % 10)), .count = 15, .apart = 0};
            tokens.speed = 24, tokens.lies = 600;
            stage.Fly(std::move(tokens));
        }
    };
    begin();
    game.Run(1);
    SteadyFrames frames;
    for (auto _ : state) frames.Run([&] { game.Step(); });
    state.counters["allocations"] = frames.Median();
    stage.Skip();
}
BENCHMARK(BM_TokensUnderWay)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

}  // namespace Orvex
