#include "world/objects/Install.h"

#include "world/objects/CollectionHistory.h"
#include "world/objects/MapKinds.h"
#include "world/objects/MapLook.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/PoiTapDebounce.h"

namespace Orvex {

void InstallMapObjects(Container& scene) {
    scene.Single<MapKinds>();
    scene.Single<MapLook>();
    scene.Single<CollectionHistory>();
    scene.Single<PoiDepletedTimer, IPoiDepletedTimer>();
    scene.Single<PoiTapDebounce>();
}

}  // namespace Orvex
