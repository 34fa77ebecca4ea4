/*
 * A fixture for tests that need the whole game: Play() starts it, SignIn() logs in and waits for
 * the first telemetry, and the other helpers record, send and look at the results. They all work
 * on the one game held here, which is null until Play() has run. Told() is the server's own list,
 * so a test may also clear it.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/device/Files.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"
#include "standins/PlayedGame.h"
#include "telemetry/ClientTelemetryService.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

using namespace Corvane::Platform::Analytics::Telemetry;
using StandIns::PlayedGame;

// The whole game, and what the server and the libraries of others hear from it.
struct TelemetryPlayedTest : testing::Test {
    template <class T>
    T& The() {
        // Throws if the running game has no T, rather than returning something empty.
        return *game->game.loop.FindAll<T>().at(0);
    }
    std::vector<std::string>& Told() { return game->outside.server.World().Telemetry; }
    // Counts lines equal to the whole text, not those that merely begin with it.
    size_t Times(std::string_view event) { return std::ranges::count(Told(), event); }
    void Play(std::filesystem::path folder = {}) {
        // Ends the old game before the new one is built; the assignment alone would have both
        // alive for a while, perhaps on the same folder.
        game.reset();
        game = std::make_unique<PlayedGame>(std::move(folder));
        game->WaitFor("Login");
    }
    void SignIn() {
        game->LogIn();
        game->WaitUntil([&] {
            The<ClientTelemetryService>().Finish();
            return !Told().empty();
        });
    }
    void LevelUp(int level) {
        The<OrvexTelemetry>().Record<LevelUpTelemetryProto>(
            [&](auto& event) { event.set_current_level(level); });
    }
    static std::string Level(int level) {
        return "LevelUpTelemetryProto current_level: " + std::to_string(level);
    }
    // Sends what there is, with time for the answers.
    void Flush() {
        The<ClientTelemetryService>().Flush();
        // Thirty rounds of 0.1 seconds give the answers 3 seconds of game time.
        for (int i = 0; i < 30; ++i) {
            The<ClientTelemetryService>().Finish();
            game->Run(0.1);
        }
    }
    bool IsAnythingOnDisk() {
        The<ClientTelemetryService>().Finish();
        const auto folder = game->game.device.Get<Files>().Data() / "telemetry";
        return std::filesystem::exists(folder) && !std::filesystem::is_empty(folder);
    }

    std::unique_ptr<PlayedGame> game;
};

}  // namespace Orvex
