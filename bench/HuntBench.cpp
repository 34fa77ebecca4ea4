// A frame of the treasure hunt, and of the same game before it, while the player looks about. Argument 2: on
// a screen, with the phone's picture behind it.
#include <benchmark/benchmark.h>

#include "ar/hunt/TreasurePlane.h"
#include "bench/Allocations.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/SceneRenderer.h"
#include "engine/render/Texture.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Player.h"
#include "world/objects/MapObjects.h"

using namespace Orvex;

namespace {

void TreasureHunt(benchmark::State& state) {
    std::string error;
    // Declared before the game, so that the context is still there while the game is taken down.
    // Without a screen it stays null, and nothing is drawn.
    const auto graphics = state.range(1) ? GraphicsContext::CreateOffscreen({1080, 1920}, error) : nullptr;
    if (state.range(1) && !graphics) return state.SkipWithError(error.c_str());
    StandIns::PlayedGame game;
    game.outside.server.World().WelcomeOldHand("zoe");
    game.outside.accounts.account = "zoe";
    game.LogIn();
    game.WaitFor("menuButton");
    std::string place;
    // The treasure is given on the server, and the game learns of it only through the refresh that
    // follows. Both have to be done before the place is looked for on the map.
    game.With([&](StandIns::Player& player) { place = StandIns::GiveTreasure(player); });
    const auto refresh = game.game.Scene().Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refresh.Done(); });
    auto& places = *game.game.loop.FindAll<MapObjects>().at(0);
    // The player walks until the place is in range and is then stopped, so that the measured
    // frames are not spent walking on.
    game.outside.plugin.Walk(1.5, 3);
    game.WaitUntil([&] {
        const IPoiEnterable* town = places.FindEnterable(place);
        return town && town->InRange();
    });
    game.outside.plugin.Walk(0, 0);
    game.WaitUntil([&] { return game.ui.Find("Treasure"); });
    game.Run(1);
    auto& phone = game.outside.arPhone;
    phone.hold.down = 40;  // at the ground
    // With a first argument of 0 the game stays as it is here, treasure in reach but not entered,
    // for comparison.
    if (state.range(0)) {
        game.ui.Tap("Treasure");
        game.WaitFor("okButton");
        game.ui.Press("okButton");
        // The plane must exist before it can be tapped, and the hunt has begun only when the timer
        // shows.
        game.WaitUntil([&] { return !game.game.loop.FindAll<TreasurePlane>().empty(); });
        game.Run(0.5);
        game.ui.Tap(game.game.loop.FindAll<TreasurePlane>()[0]->Host());
        game.WaitFor("timer");
        game.Run(2);
    }
    if (graphics && !graphics->HasGraphicsCard())  // as in a window
        game.game.device.Get<SceneRenderer>().pipeline.renderScale *= 0.75f;
    SteadyFrames frames;
    std::vector<double> seconds;
    for (auto _ : state) {
        // The phone turns a little before each frame, so the hunt has a new view to deal with
        // every time.
        phone.hold.right += 0.5f;
        const auto begin = std::chrono::steady_clock::now();
        frames.Run([&] {
            game.game.loop.Step(1.0 / 60);
            if (!graphics) return;
            game.game.Draw(*graphics->Screen());
            // Graphics commands may only be queued when Draw returns. Reading one pixel back waits
            // for them, so the time includes the drawing.
            graphics->Screen()->Read({0, 0}, {1, 1});  // so that all is drawn
        });
        seconds.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
    }
    // Once sorted, places in the list are ranks: of 200 frames, number 100 is the median and
    // number 180 has nine tenths of the others before it.
    std::ranges::sort(seconds);
    state.counters["median_ms"] = seconds[seconds.size() / 2] * 1000;
    state.counters["worst_tenth_ms"] = seconds[seconds.size() * 9 / 10] * 1000;
    state.counters["allocations"] = frames.Median();
}
BENCHMARK(TreasureHunt)
    ->Args({0, 0})
    ->Args({1, 0})
    ->Args({0, 1})
    ->Args({1, 1})
    ->Iterations(200)
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime();

}  // namespace
