#include <gtest/gtest.h>

#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "standins/PlayedGame.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {
namespace {

using StandIns::PlayedGame;

struct WorldViewTest : testing::Test {
    void LogIn(double latitude, double longitude) {
        game.emplace(std::filesystem::path(),
                     std::vector<StandIns::PositionSource::Waypoint>{{0, latitude, longitude}});
        game->LogIn();
        game->WaitUntil([&] { return !The<TileManager>().AreMapTilesLoading(); });
    }
    template <class T>
    T& The() {
        return *game->game.loop.FindAll<T>().at(0);
    }
    // What lies on the map there, by its layer.
    std::string Under(const glm::vec3& place) {
        const auto hit =
            The<SceneRenderer>().HitTest({place + glm::vec3(0, 10, 0), {0, -1, 0}}, 1 << 1 | 1 << 2);
        return hit ? hit.renderer->Host().Name() : "";
    }

    std::optional<PlayedGame> game;
};

TEST_F(WorldViewTest, MapLiesAroundThePlayerWhereverThatIs) {
    for (const LatLng& place : {LatLng{52.5163, 13.3777}, {0, 179.9995}, {65.01, 25.47}, {-33.9, 151.2}}) {
        LogIn(place.Latitude, place.Longitude);
        auto& map = The<Map>();
        const glm::vec3 here = map.LocationToGlobalMapPosition(place);
        EXPECT_LT(glm::length(here), 0.01f);
        EXPECT_EQ(The<TileManager>().CurLevel(), kFinestLevel) << place.Latitude;
        for (const glm::vec3& away : {glm::vec3(0), {300, 0, 0}, {-300, 0, 0}, {0, 0, 300}, {0, 0, -300}})
            EXPECT_NE(Under(away), "") << place.Longitude << " " << away.x << " " << away.z;
        const LatLng back = map.GetLatLngFromWorld({100, 0, 50});
        EXPECT_LT(glm::distance(map.LocationToGlobalMapPosition(back), glm::vec3(100, 0, 50)), 0.01f);
        EXPECT_NEAR(map.MetersToSceneUnits(Map::GetDistanceInMeters(place, back)), std::hypot(100, 50), 1);
    }
}

TEST_F(WorldViewTest, FigureWalksWhereThePhoneIsCarried) {
    LogIn(52.5163, 13.3777);
    auto& avatar = The<PlayerAvatarMovementController>();
    auto& map = The<Map>();
    const auto lag = [&] {
        const auto& phone = avatar.CurrentLocation();
        return glm::distance(avatar.CheapGetPosition(),
                             map.LocationToGlobalMapPosition({phone.LatitudeDeg, phone.LongitudeDeg}));
    };
    game->outside.plugin.Walk(1.2, 0.3);  // slower than most people
    game->Run(20);
    EXPECT_GT(avatar.CheapGetPosition().x, 8);
    EXPECT_GT(avatar.CheapGetPosition().z, 2);
    EXPECT_LT(lag(), 3);
    game->outside.plugin.Walk(0, 0);
    game->Run(5);
    EXPECT_LT(lag(), 1);
}

}  // namespace
}  // namespace Orvex
