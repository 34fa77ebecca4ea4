/*
 * Measures four costs of the engine core, each on a fresh stage: tasks that wait for the next
 * frame, delivery of signals, running tweens, and components with an update. Apart from the
 * signals, which are fired directly, the work is set up once and a single step of the loop is
 * timed.
 */
#include <benchmark/benchmark.h>

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

using namespace Engine;

namespace {

// The order matters: the scope is built on the loop and the root in the scope, and they are taken
// down the other way round.
struct Stage {
    FrameLoop loop;
    Container scope{loop};
    Own<Node> root = Node::MakeRoot(scope, "root");
};

struct Signal {
    int value;
};

struct Worker : Component {
    void OnUpdate() override { ++updates; }
    Task<> Wait() {
        // Never finishes, so every step has to wake each waiting task once and put it back to
        // wait.
        for (;;) co_await NextFrame();
    }
    int updates = 0;
};

void WaitingTasks(benchmark::State& state) {
    Stage stage;
    auto& worker = stage.root->Add<Worker>();
    for (int i = 0; i < 10'000; ++i) worker.Wait();
    for (auto _ : state) stage.loop.Step(0.016);
}
BENCHMARK(WaitingTasks)->Unit(benchmark::kMicrosecond);

void SignalDeliveries(benchmark::State& state) {
    Stage stage;
    int sum = 0;
    auto& bus = stage.scope.SignalsFor<Signal>();
    bus.Handlers<Signal>().Add(*stage.root, [&](const Signal& signal) { sum += signal.value; });
    for (auto _ : state)
        for (int i = 0; i < 100'000; ++i) bus.Fire(Signal{i});
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(SignalDeliveries)->Unit(benchmark::kMicrosecond);

void RunningTweens(benchmark::State& state) {
    Stage stage;
    // Each tween lasts a billion seconds, so none ends and drops out while frames are measured.
    for (int i = 0; i < 1000; ++i) MoveLocal(stage.root->AddChild(), {1, 2, 3}, 1e9f);
    for (auto _ : state) stage.loop.Step(0.016);
}
BENCHMARK(RunningTweens)->Unit(benchmark::kMicrosecond);

void SceneObjects(benchmark::State& state) {
    Stage stage;
    for (int i = 0; i < 2000; ++i) stage.root->Create<Worker>();
    for (auto _ : state) stage.loop.Step(0.016);
}
BENCHMARK(SceneObjects)->Unit(benchmark::kMicrosecond);

}  // namespace
