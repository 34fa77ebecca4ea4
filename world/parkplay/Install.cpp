/*
 * Supplies the services behind park tiles and the makers for two kinds of map entity, a park and a
 * tile of a personal garden. InstallParkPlay registers both makers; each gets an anchor node and
 * an entity, and hangs the fitting component there. The garden maker first waits for its
 * harvester.
 */
#include "world/parkplay/Install.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "world/objects/MapKinds.h"
#include "world/parkplay/ParkHarvester.h"
#include "world/parkplay/ParkPlayRegion.h"
#include "world/parkplay/ParkPlayTile.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

static Task<bool> ShowPark(Node& anchor, MapEntity entity) {
    anchor.Create<ParkPlayRegion>(entity);
    co_return true;
}

// Which of them are harvested is known with the inventory.
static Task<bool> ShowGarden(Node& anchor, MapEntity entity) {
    // IsPoppable would take a harvested tile for a fresh one until the harvester has restored its
    // record.
    auto& harvester = anchor.Scope().Get<PersonalParkPlayHarvester>();
    while (!harvester.IsInitialized()) co_await NextFrame();
    const auto& tile = entity->personal_park_play_tile();
    anchor.Get<HideWhenPOIOpens>()->minds |= kOverspeed;
    // No region is given, since the garden's Grant sends ids alone.
    anchor.Create<ParkPlayTile>(
        ParkPlayTile::Settings{.id = entity->id(), .resource = tile.type(), .isPersonal = true}, harvester);
    co_return true;
}

void InstallParkPlay(Container& scene) {
    auto& world = scene.Get<WorldParts>();
    world.Service<ParkCells>();
    world.Service<ParkPlayHarvester>();
    world.Service<PersonalParkPlayHarvester>();

    auto& kinds = scene.Get<MapKinds>();
    kinds.Add({.type = Rpc::Entity::kParkRegion, .make = ShowPark});
    kinds.Add({.type = Rpc::Entity::kPersonalParkPlayTile, .make = ShowGarden});
}

}  // namespace Orvex
