#include "world/Install.h"

#include "world/maps/MapTiles.h"
#include "world/maps/Network.h"
#include "world/maps/TileSource.h"
#include "world/objects/Install.h"

namespace Orvex {

void InstallWorld(Engine::Container& scene) {
    using namespace Corvane::Platform::Maps;
    if (!scene.Find<INetwork>()) scene.Single<Network, INetwork>();
    scene.Single<TileSource>();
    scene.Single<MapTiles>();
    InstallMapObjects(scene);
}

}  // namespace Orvex
