/*
 * Adds AR to a scene's container: the dice manager under its interface, the chest factory, and
 * treasure spawners for settlement objects on the map.
 */
#include "ar/Install.h"

#include "ar/dice/DiceTossARManager.h"
#include "ar/hunt/TreasureHunterChest.h"
#include "ar/hunt/TreasureSpawner.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/objects/MapKinds.h"

namespace Orvex {

void InstallAr(Container& scene) {
    scene.Single<DiceTossARManager, IDiceTossARManager>();
    scene.Eager<TreasureHunterChest::Factory>();
    // MapKinds has to be registered before this runs.
    scene.Get<MapKinds>().AddBeside({.type = Rpc::Entity::kStaticObject,
                                     .subtype = Rpc::StaticMapEntity::kSettlementInfo,
                                     .make = ShowAs<TreasureSpawner>});
}

}  // namespace Orvex
