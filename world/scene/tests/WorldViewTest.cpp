#include "world/scene/tests/PlayedWorld.h"

#include "app/screens/ScreenSignals.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneRenderer.h"
#include "maps/MapTiles.h"
#include "runtime/data/Layers.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/MapDistanceFieldRendering.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/effects/Effects.h"
#include "world/objects/MapObjects.h"
#include "world/scene/Map.h"
#include "world/scene/Stage.h"
#include "world/scene/TileMeshes.h"

namespace Orvex {
namespace {

struct WorldViewTest : PlayedWorld {
    // What lies on the map there, by its layer.
    std::string Under(const glm::vec3& place) {
        // Looks straight down from 10 above the place. The mask is 6, the bits of layers 1 and 2,
        // and an empty name means that nothing was hit.
        const auto hit =
            The<SceneRenderer>().HitTest({place + glm::vec3(0, 10, 0), {0, -1, 0}}, 1 << 1 | 1 << 2);
        return hit ? hit.renderer->Host().Name() : "";
    }
};

TEST_F(WorldViewTest, MapLiesAroundThePlayerWhereverThatIs) {
    for (const LatLng& place : {LatLng{52.5163, 13.3777}, {0, 179.9995}, {65.01, 25.47}, {-33.9, 151.2}}) {
        LogIn(place.Latitude, place.Longitude);
        // Has to be fetched in each round, as LogIn starts a new game.
        auto& map = The<Map>();
        const glm::vec3 here = map.LocationToGlobalMapPosition(place);
        EXPECT_LT(glm::length(here), 0.01f);
        EXPECT_EQ(The<TileManager>().CurLevel(), kFinestLevel) << place.Latitude;
        // At 179.9995 degrees the date line is about 55 m away and 300 units are about 735 m, so
        // the point in the east lies beyond it.
        for (const glm::vec3& away : {glm::vec3(0), {300, 0, 0}, {-300, 0, 0}, {0, 0, 300}, {0, 0, -300}})
            EXPECT_NE(Under(away), "") << place.Longitude << " " << away.x << " " << away.z;
        // There and back again: the point must return to where it was, and its distance in metres
        // must come to hypot(100, 50), about 111.8 units.
        const LatLng back = map.GetLatLngFromWorld({100, 0, 50});
        EXPECT_LT(glm::distance(map.LocationToGlobalMapPosition(back), glm::vec3(100, 0, 50)), 0.01f);
        EXPECT_NEAR(map.MetersToSceneUnits(Map::GetDistanceInMeters(place, back)), std::hypot(100, 50), 1);
    }
}

TEST_F(WorldViewTest, FigureWalksWhereThePhoneIsCarried) {
    LogIn();
    auto& avatar = The<PlayerAvatarMovementController>();
    auto& map = The<Map>();
    // How far the figure is behind the phone, in scene units.
    const auto lag = [&] {
        const auto& phone = avatar.CurrentLocation();
        return glm::distance(avatar.CheapGetPosition(),
                             map.LocationToGlobalMapPosition({phone.LatitudeDeg, phone.LongitudeDeg}));
    };
    game->outside.plugin.Walk(1.2, 0.3);  // slower than most people
    game->Run(20);
    // 20 seconds make 24 m by 6 m, about 16 by 4 units. The limits ask for half of that, as the
    // figure follows with a delay.
    EXPECT_GT(avatar.CheapGetPosition().x, 8);
    EXPECT_GT(avatar.CheapGetPosition().z, 2);
    EXPECT_LT(lag(), 3);
    game->outside.plugin.Walk(0, 0);
    game->Run(5);
    // Once the phone rests, the figure closes most of the gap.
    EXPECT_LT(lag(), 1);
}

TEST_F(WorldViewTest, FrozenFigureCatchesUpOnce) {
    LogIn();
    auto& avatar = The<PlayerAvatarMovementController>();
    Fire(FreezePlayerMovement{true});
    game->outside.plugin.Walk(5, 0);
    game->Run(5);
    EXPECT_LT(glm::length(avatar.CheapGetPosition()), 0.1f);
    // The phone rests before the figure is set free, so that what moves it afterwards is the way
    // it has missed: 25 m, about 17 units.
    game->outside.plugin.Walk(0, 0);
    game->Run(2);
    Fire(FreezePlayerMovement{false});
    game->Run(2);
    const glm::vec3 there = avatar.CheapGetPosition();
    EXPECT_GT(there.x, 10);
    Fire(FreezePlayerMovement{true});
    Fire(FreezePlayerMovement{false});
    game->Run(1);
    // Nothing was missed this time, so the figure must not move at all, and the positions are
    // compared exactly.
    EXPECT_EQ(avatar.CheapGetPosition(), there);
}

TEST_F(WorldViewTest, ComesBackToTheRoadsItHasLeft) {
    LogIn();
    auto& tiles = The<TileManager>();
    const auto count = [&] { return tiles.Host().Children().size(); };
    const size_t first = count();
    // First far out, which leaves the finest level, then close again, which must bring it back.
    for (const float factor : {5.f, 0.1f}) {
        The<CameraOrbitController>().ZoomBy(factor);
        game->Run(0.5);
        EXPECT_NE(Under({0, 0, 0}), "") << "while others load";
        game->WaitUntil([&] { return !tiles.AreMapTilesLoading(); });
        EXPECT_EQ(tiles.CurLevel() == kFinestLevel, factor < 1);
    }
    // Tiles that are out of sight are kept for a while, so there are more nodes than at the start.
    EXPECT_GT(count(), first) << "some wait";
    game->Run(70);
    tiles.CleanUp();
    game->Step();
    // After the wait and CleanUp there is one node for each tile shown.
    EXPECT_EQ(count(), The<Corvane::Platform::Maps::MapTiles>().Shown().size());
}

TEST_F(WorldViewTest, MapFromAboveIsDrawnOnlyWhenNeeded) {
    LogIn();
    auto& field = The<MapDistanceFieldRendering>();
    game->Run(1);
    EXPECT_EQ(field.Renders(), 0) << "nobody has asked for it";
    field.SetEnabled(true);
    game->Run(2);
    const int first = field.Renders();
    EXPECT_GE(first, 1);
    game->Run(2);
    // While nothing moves, the last picture is kept.
    EXPECT_EQ(field.Renders(), first);
    // 5 units from the start are too few for a new picture, 15 are enough. The second check also
    // shows that a single step draws it once.
    The<PlayerAvatarMovementController>().Host().SetPosition({5, 0, 0});
    game->Step();
    EXPECT_EQ(field.Renders(), first);
    The<PlayerAvatarMovementController>().Host().SetPosition({15, 0, 0});
    game->Step();
    EXPECT_EQ(field.Renders(), first + 1);
}

TEST_F(WorldViewTest, FurtherLevelsCanBeLoadedBeforehand) {
    LogIn();
    auto& map = The<Map>();
    bool done = false;
    map.PreloadZoomLevels([&] { done = true; });
    // A second call while the first still runs, and without a callback, must not keep the first
    // from finishing.
    map.PreloadZoomLevels();
    int widest = 0;
    // The condition is asked again and again while the game runs, so it can also note the widest
    // radius on the way.
    game->WaitUntil([&] {
        widest = std::max(widest, map.MapAreaRadius());
        return done;
    });
    // The loading goes out to 64% of the way from the smallest radius to the largest, and then
    // back to the smallest.
    EXPECT_NEAR(widest, glm::mix(map.MinMapAreaRadius(), map.MaxMapAreaRadius(), 0.64), 2);
    EXPECT_EQ(map.MapAreaRadius(), map.MinMapAreaRadius());
}

TEST_F(WorldViewTest, WalksOverTheDateLine) {
    // 0.0002 degrees before the date line, about 22 m. At 4 m a second for 20 seconds the player
    // ends some 58 m beyond it.
    LogIn(0.001, 179.9998);
    auto& avatar = The<PlayerAvatarMovementController>();
    game->outside.plugin.Walk(4, 0);
    float last = 0;
    for (int second = 0; second < 20; ++second) {
        game->Run(1);
        const float x = avatar.CheapGetPosition().x;
        // A second's walk is less than 2 units here. If the longitude's jump from 180 to -180
        // reached the scene, x would leap by far more than 5.
        EXPECT_NEAR(x, last, 5) << second;
        last = x;
    }
    EXPECT_LT(The<Map>().LatestPlayerLatLng().Longitude, -179.99);
    EXPECT_NE(Under(avatar.CheapGetPosition() + glm::vec3(300, 0, 0)), "");
    EXPECT_NE(Under(avatar.CheapGetPosition() - glm::vec3(300, 0, 0)), "");
}

TEST_F(WorldViewTest, OtherPlacesCanBeLookedAt) {
    LogIn();
    auto& map = The<Map>();
    const LatLng home = map.LatestPlayerLatLng(), far{52.62, 13.5};
    // ViewPoint takes the longitude first, LatLng the latitude.
    Fire(
        MapViewModeChanged{MapViewMode::StrategyMap, Map::ViewPoint{far.Longitude, far.Latitude, 6000, 500}});
    game->WaitUntil([&] { return !The<TileManager>().AreMapTilesLoading(); });
    EXPECT_TRUE(map.IsCurrent(MapViewMode::StrategyMap));
    // The map is laid out anew around the place looked at, which becomes the origin.
    EXPECT_LT(glm::length(map.LocationToGlobalMapPosition(far)), 0.1f);
    game->outside.plugin.Walk(3, 0);
    game->Run(10);
    EXPECT_EQ(map.LatestPlayerLatLng(), home) << "is where the map was left";
    game->outside.plugin.Walk(0, 0);
    Fire(MapViewModeChanged{MapViewMode::FollowPlayer});
    game->WaitUntil([&] { return !The<TileManager>().AreMapTilesLoading(); });
    // Back with the player the origin is home again, although the phone has gone on meanwhile.
    EXPECT_LT(glm::length(map.LocationToGlobalMapPosition(home)), 0.1f);
    EXPECT_NE(Under({}), "");
    game->outside.plugin.Walk(3, 0);
    game->Run(5);
    const auto& phone = The<PlayerAvatarMovementController>().CurrentLocation();
    const glm::vec3 there = map.LocationToGlobalMapPosition({phone.LatitudeDeg, phone.LongitudeDeg});
    // The figure has to make up for the way walked during the other view as well.
    EXPECT_LT(glm::distance(The<PlayerAvatarMovementController>().CheapGetPosition(), there), 6);
}

TEST_F(WorldViewTest, AsksForTheLocationAsLongAsItIsMissing) {
    LogIn();
    auto& device = game->game.device.Get<Device>();
    auto& avatar = The<PlayerAvatarMovementController>();
    auto& warnings = game->game.Scene().Get<WarningUi::Factory>();
    // From here on the phone gives no location, which the world must notice by itself.
    device.permissions.clear();
    game->Run(3);
    EXPECT_TRUE(warnings.Find(WarningType::LocationServices));
    const glm::vec3 before = avatar.CheapGetPosition();
    game->outside.plugin.Walk(5, 0);
    game->Run(5);
    // The phone moves on, but without a location the figure must stay exactly where it was.
    EXPECT_EQ(avatar.CheapGetPosition(), before);
    device.RequestPermission(Device::kFineLocation);
    game->Run(5);
    EXPECT_FALSE(warnings.Find(WarningType::LocationServices));
    // With the permission back the warning goes and the figure follows again.
    EXPECT_GT(avatar.CheapGetPosition().x, before.x + 5);
}

TEST_F(WorldViewTest, AStageOnTheMapLeavesItAsItWas) {
    LogIn();
    // Objects arrive some time after signing in, and front() below needs at least one.
    game->WaitUntil([&] { return !The<MapObjects>().Host().Children().empty(); });
    const Node& place = *The<MapObjects>().Host().Children().front();
    const Node& figure = *The<PlayerAvatarMovementController>().PlayerContainerTransform().Children().front();
    // Whether an object on the map and the player's figure are active: the stage hides both and
    // must bring both back.
    const auto seen = [&] { return std::pair(place.Active(), figure.Active()); };
    Container& scope = place.Scope();
    const Camera* world = Camera::Main(scope);

    Node& node = The<Map>().Host().Parent()->AddChild("Stage");
    node.SetLayer(Layers::ui2);
    node.Add<Stage>(Stage::OnMap);
    EXPECT_EQ(Camera::Main(scope), world) << "until it has one of its own";
    auto& camera = node.Create<Camera>();
    game->Step();
    EXPECT_EQ(Camera::Main(scope), &camera);
    EXPECT_EQ(seen(), std::pair(false, false));
    // Effects move to the stage together with the camera.
    EXPECT_EQ(&scope.Get<Effects>().Root(), &node) << "where its camera sees them";
    // A screen that opens and closes above the stage must not hand the picture back to the world's
    // camera.
    Fire(OpenScreenSignal{"SlideOut"});
    Fire(GoBackScreenSignal{});
    game->Step();
    EXPECT_EQ(Camera::Main(scope), &camera);

    // Removing the node is all it takes: camera, objects, figure and effects must return without
    // another call.
    node.Destroy();
    game->Step();
    EXPECT_EQ(Camera::Main(scope), world);
    EXPECT_EQ(seen(), std::pair(true, true));
    EXPECT_NE(&scope.Get<Effects>().Root(), &node);
}

TEST_F(WorldViewTest, WorldIsThereWhereScreensLeaveItInSight) {
    LogIn();
    // The world counts as in sight while its camera is enabled.
    const auto seen = [&] { return The<CameraOrbitController>().Camera().Enabled(); };
    const auto open = [&](const char* id) {
        Fire(OpenScreenSignal{id});
        game->Step();
        return seen();
    };
    EXPECT_TRUE(open("SlideOut"));
    EXPECT_FALSE(open("Settings"));
    EXPECT_FALSE(open("IapShop"));
    // Two steps back, past IapShop and Settings, lead to SlideOut, which leaves the world in
    // sight.
    Fire(GoBackScreenSignal{});
    Fire(GoBackScreenSignal{});
    game->Step();
    EXPECT_TRUE(seen());
}

}  // namespace
}  // namespace Orvex
