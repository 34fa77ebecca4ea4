/*
 * Puts the world into a scene: the map's sources first, then the parts that make up the map, the
 * player's figure and the cameras, and after them what lies on the map and around it. Most of it
 * goes into one WorldParts, while the other installers take the scene itself.
 */
#include "world/Install.h"

#include "maps/MapTiles.h"
#include "maps/Network.h"
#include "maps/TileSource.h"
#include "world/LoadPlayer.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/EnvironmentController.h"
#include "world/camera/MapDistanceFieldRendering.h"
#include "world/camera/MapLabels.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/camera/RangeIndicatorRenderer.h"
#include "world/camera/WorldCameraGestures.h"
#include "world/camera/WorldViewCameraClippingController.h"
#include "world/effects/FullScreenDim.h"
#include "world/effects/Install.h"
#include "world/hud/Install.h"
#include "world/objects/Install.h"
#include "world/objects/pickups/PlayerBoostScout.h"
#include "world/parkplay/Install.h"
#include "world/safety/Governor.h"
#include "world/safety/SafetyController.h"
#include "world/scene/Map.h"
#include "world/scene/RegionAreas.h"
#include "world/scene/TerrainDetector.h"
#include "world/scene/TileManager.h"
#include "world/scene/Watermark.h"
#include "world/scene/WorldParts.h"
#include "world/scene/WorldView.h"

namespace Orvex {

void InstallWorld(Engine::Container& scene) {
    using namespace Corvane::Platform::Maps;
    // A network that is in the scene already stays, so a caller with its own INetwork has to bind
    // it before this call.
    if (!scene.Find<INetwork>()) scene.Single<Network, INetwork>();
    scene.Single<TileSource>();
    scene.Single<MapTiles>();
    scene.Eager<Governor>();
    scene.Single<WorldView::Factory, IWorldViewFactory>();

    // This has to be registered before it is fetched on the next line; the parts below are all
    // added to that instance.
    scene.Single<WorldParts>();
    auto& world = scene.Get<WorldParts>();
    world.Add<TileManager>();
    world.Add<Map>();
    world.Add<WorldTargetController>();
    // Stands ahead of LoadPlayer and CameraFocus, which both work with it.
    world.Add<PlayerAvatarMovementController>();
    world.Add<LoadPlayer>();
    world.Add<CameraOrbitController>();
    world.Add<WorldCameraGestures>();
    world.Add<CameraFocus>();
    world.Add<FullScreenDim>();
    world.Add<WorldViewCameraClippingController>();
    world.Add<EnvironmentController>();
    world.Add<MapLabels>();
    world.Add<RegionAreas>();
    world.Add<Watermark>();
    world.Add<MapDistanceFieldRendering>();
    world.Service<TerrainDetector>();
    world.Add<SafetyController>();
    InstallMapObjects(scene);
    InstallEffects(scene);
    InstallHud(scene);
    world.Add<RangeIndicatorRenderer>();
    // The scout is registered for IBoostEffects too, ahead of the boost controller.
    world.Add<PlayerBoostScout, IBoostEffects>();
    world.Service<PlayerBoostEffectsController>();
    InstallParkPlay(scene);
}

}  // namespace Orvex
