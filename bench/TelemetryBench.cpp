/*
 * Measures telemetry in two halves, each with the timer stopped during the other: recording
 * events, which happens within a frame, and Finish, which works off what was recorded. Both use
 * the services of a logged-in game.
 */
#include <benchmark/benchmark.h>

#include "standins/PlayedGame.h"
#include "telemetry/ClientTelemetryService.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {
namespace {

using Corvane::Platform::Analytics::Telemetry::ClientTelemetryService;

struct SignedIn {
    SignedIn() { game.LogIn(); }
    void Record(int events) {
        for (int i = 0; i < events; ++i) telemetry.RecordLevel<CollectedDailyRewardTelemetryProto>();
    }
    StandIns::PlayedGame game;
    // The references are bound before the constructor's body logs in, and they search the loop of
    // game, so game has to be declared above them.
    OrvexTelemetry& telemetry = *game.game.loop.FindAll<OrvexTelemetry>().at(0);
    ClientTelemetryService& service = *game.game.loop.FindAll<ClientTelemetryService>().at(0);
};

// What a frame pays, to stay under 2 ms.
void RecordThousandEvents(benchmark::State& state) {
    SignedIn player;
    for (auto _ : state) {
        player.Record(1000);
        state.PauseTiming();
        // Empties what has piled up, so that each round records into the same state.
        player.service.Finish();
        state.ResumeTiming();
    }
}
BENCHMARK(RecordThousandEvents)->Unit(benchmark::kMicrosecond)->Iterations(100);

// What the worker does with them, to stay under 50 ms.
void BatchTenThousandEvents(benchmark::State& state) {
    SignedIn player;
    for (auto _ : state) {
        state.PauseTiming();
        player.Record(10000);
        state.ResumeTiming();
        player.service.Finish();
    }
}
BENCHMARK(BatchTenThousandEvents)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace
}  // namespace Orvex
