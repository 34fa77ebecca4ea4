/*
 * Registers the parts around the map with the scene's WorldParts, among them the Inbox that the
 * inbox list and screen work with, and the MapMoments to which InvalidPlacementWatch and
 * LevelUpNotice add their turns.
 */
#include "world/hud/Install.h"

#include "world/hud/BottomLockupController.h"
#include "world/hud/HearthlightController.h"
#include "world/hud/Inbox.h"
#include "world/hud/InvalidPlacementWatch.h"
#include "world/hud/MapMoments.h"
#include "world/safety/MapWarnings.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallHud(Container& scene) {
    scene.Get<WorldParts>().Add<BottomLockupController, IBottomLockupController>();
    scene.Get<WorldParts>().Service<MapMoments>();
    scene.Get<WorldParts>().Service<Inbox>();
    scene.Get<WorldParts>().Add<MapWarnings>();
    scene.Get<WorldParts>().Service<InvalidPlacementWatch>();
    scene.Get<WorldParts>().Service<HearthlightController>();
}

}  // namespace Orvex
