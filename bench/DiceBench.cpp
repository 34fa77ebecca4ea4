// Whether dice are fair, and what a frame costs in which eight players' dice fly.
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "dice/ThrownDie.h"
#include "engine/core/Container.h"
#include "engine/core/FrameLoop.h"
#include "engine/device/Files.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Ui.h"
#include "minigames/dicetoss/DiceMinigameOrvex.h"
#include "minigames/fabledharvest/GhostDie.h"
#include "minigames/island/DiceStage.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "runtime/math/Random.h"
#include "standins/PlayedGame.h"

using namespace Orvex;

namespace {

// Opens the throwing to the benchmark: the die is picked up first, as a player would do, then
// thrown at a point without a game around it.
struct FreeDie : ThrownDie {
    FreeDie() : ThrownDie(Grip::Carried) {}
    void ThrowTo(const glm::vec3& target) {
        PickUp();
        _throws->ThrowProjectile(_throws->CalculateThrowData(*_body, {.Position = target}));
    }
};

// The same flick again and again, for many dice that never meet. `worst` is how far the face that is most off
// lies from a sixth, in standard deviations: 3 or more is no chance.
void FairDice(benchmark::State& state) {
    // A die gets at most 900 frames, 15 seconds. The starting places are 80 apart and each throw
    // aims 40 ahead, halfway to the next row, which keeps the dice from meeting.
    constexpr int kAtOnce = 100, kLongest = 15 * 60;
    constexpr float kApart = 80;
    std::array<int, 6> faces{};
    int thrown = 0, lost = 0;
    for (auto _ : state)
        for (int round = 0; round * kAtOnce < state.range(0); ++round) {
            // Each round has a world of its own, so nothing carries over from the dice before. For
            // 20,000 dice that makes 200 rounds.
            FrameLoop loop;
            Container scope(loop);
            scope.Single<Physics>();
            Own<Node> scene = Node::MakeRoot(scope, "Scene");
            scene->AddChild("Ground").Add<Collider>().SetBox({1e4f, 20, 1e4f}, {0, -10, 0});
            auto& hand = scene->Create<ThrowController>();
            hand.SetThrowGravity(-60);
            hand.SetThrowHeight(8);
            hand.torque = 9;
            std::vector<FreeDie*> dice;
            for (int i = 0; i < kAtOnce; ++i) {
                // Ten to a row: die 37 starts at x 560 and z 240. Its target is 12 lower, at
                // height 0.
                const glm::vec3 at{kApart * float(i % 10), 12, kApart * float(i / 10)};
                auto& die = hand.Host().Create<FreeDie>();
                die.Host().SetPosition(at);
                die.ThrowTo(at + glm::vec3(0, -12, 40));
                dice.push_back(&die);
            }
            const auto isDone = [](const FreeDie* die) { return die->IsDone(); };
            for (int frame = 0; frame < kLongest && !std::ranges::all_of(dice, isDone); ++frame)
                loop.Step(1.0 / 60);
            // A die that has not come to rest in time is counted with the face it shows, and also
            // as lost. The faces can be trusted only if that second number is small.
            for (const FreeDie* die : dice) ++faces[die->FaceUp()], ++thrown, lost += !die->IsDone();
        }
    // The binomial deviation for a chance of one sixth. For 20,000 dice, 3333.3 are expected with
    // a deviation of 52.7, so a face seen 3440 times is about 2.0 off.
    const double expected = double(thrown) / 6, deviation = std::sqrt(expected * 5 / 6);
    double worst = 0;
    for (const int count : faces) worst = std::max(worst, std::abs(count - expected) / deviation);
    state.counters["thrown"] = thrown;
    state.counters["worst"] = worst;
    state.counters["neverAtRest"] = lost;
}
// A single iteration, because what matters here are the counts and not the time.
BENCHMARK(FairDice)->Arg(20'000)->Iterations(1)->Unit(benchmark::kSecond);

// Sixteen dice in the air at any time.
void FrameOfAHarvest(benchmark::State& state) {
    StandIns::PlayedGame game;
    game.LogIn();
    game.Run(2);
    auto& stage = game.game.scenes.Active()->Create<DiceStage>(DiceStage::Mode::FabledHarvest);
    stage.Lay(ReadIslands(game.game.Scene().Get<Files>(), "harvest").at(0).map,
              DiceMinigameResourceType::Ore);
    stage.Frame(48, 0.33f, 0.8f);
    // Fills up to 16: if 13 are flying, three are added. They take their targets from the stage's
    // land in turn, so the land has to be laid before this is called.
    const auto fly = [&] {
        const size_t flying = game.game.loop.FindAll<GhostDie>().size();
        for (size_t i = flying; i < 16; ++i) {
            DiceMinigameOrvex& onto = *stage.Land()[i % stage.Land().size()];
            Node& node = stage.Board().AddChild("GhostDie");
            node.SetLocalPosition({OrvRandom::Range(-90.f, 90.f), 25, OrvRandom::Range(-20.f, 90.f)});
            node.Add<GhostDie>(Faction::FactionColor(1 + i % 3), onto);
            stage.Hand().ThrowProjectile(stage.Hand().CalculateThrowData(
                *node.Get<RigidBody>(), {.Position = onto.Host().Position()}));
        }
    };
    SteadyFrames frames;
    for (auto _ : state) {
        // New dice are made outside the timing and outside frames.Run, so neither the time nor the
        // allocations include them.
        state.PauseTiming();
        fly();
        state.ResumeTiming();
        frames.Run([&] { game.game.loop.Step(1.0 / 60); });
    }
    state.counters["allocations"] = frames.Median();
}
BENCHMARK(FrameOfAHarvest)->Unit(benchmark::kMicrosecond);

}  // namespace
