/*
 * Measures the scheduler and the object pool: the time of a frame with many waiting routines, and
 * the allocations of short steps that are repeated. The routines never end by themselves.
 * CountAllocations runs its step once before it starts counting.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "runtime/assets/ObjectPool.h"
#include "runtime/scheduler/Scheduler.h"

using namespace Orvex;
using namespace Corvane::Scheduler;

namespace {

Routine Wait(Schedule schedule) {
    for (;;) co_await schedule;
}

// A frame has three passes over them.
void Routines(benchmark::State& state, Schedule schedule) {
    FrameLoop loop;
    Container scope(loop);
    auto scheduler = scope.Make<Scheduler>();
    for (int i = 0; i < 10'000; ++i) scheduler->Run(Wait(schedule));
    for (auto _ : state) loop.Step(0.02);
}
// At 0.02 a frame this wait would take 5e10 frames, so no routine wakes during the run.
BENCHMARK_CAPTURE(Routines, Sleeping, Schedule::Wait(1e9))->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Routines, EveryFrame, Schedule::NextFrame)->Unit(benchmark::kMicrosecond);

void CountAllocations(benchmark::State& state, auto step) {
    // The first step may fill pools and grow containers; what is counted afterwards is the steady
    // cost. The counter is the sum over all rounds, not the cost of one.
    step();
    const int64_t before = Allocations();
    for (auto _ : state) step();
    state.counters["allocations"] = static_cast<double>(Allocations() - before);
}

void StartAndStopRoutine(benchmark::State& state) {
    FrameLoop loop;
    Container scope(loop);
    auto scheduler = scope.Make<Scheduler>();
    CountAllocations(state, [&] {
        scheduler->Run(Wait(Schedule::NextFrame)).Stop();
        scheduler->OnUpdate();
    });
}
BENCHMARK(StartAndStopRoutine);

void PooledList(benchmark::State& state) {
    using Corvane::ObjectPool;
    CountAllocations(state, [] {
        auto list = ObjectPool::GetList<int>();
        list->push_back(1);
        // Given back each round, so that the next GetList can take the same list again.
        ObjectPool::PutList(std::move(list));
    });
}
BENCHMARK(PooledList);

}  // namespace
