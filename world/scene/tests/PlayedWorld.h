/*
 * Fixture for tests that need the running world: LogIn starts a game at a place and waits for its
 * tiles, after which The finds components and Fire sends signals. Both need LogIn first.
 */
#pragma once

#include <gtest/gtest.h>

#include "standins/PlayedGame.h"
#include "world/scene/TileManager.h"

namespace Orvex {

// Somebody who has signed in anywhere on Earth, with the map around them.
struct PlayedWorld : testing::Test {
    void LogIn(double latitude = 52.5163, double longitude = 13.3777) {
        using Route = std::vector<StandIns::PositionSource::Waypoint>;
        // Replaces a game from an earlier call, so references taken from that one are dead.
        game.emplace(std::filesystem::path(), Route{{0, latitude, longitude}});
        game->LogIn();
        game->WaitUntil([&] { return !The<TileManager>().AreMapTilesLoading(); });
    }
    template <class T>
    T& The() {
        // Throws if there is no such component.
        return *game->game.loop.FindAll<T>().at(0);
    }
    template <class Signal>
    void Fire(const Signal& signal) {
        game->game.device.SignalsFor<Signal>().Fire(signal);
    }

    std::optional<StandIns::PlayedGame> game;
};

}  // namespace Orvex
