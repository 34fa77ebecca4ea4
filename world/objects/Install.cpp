/*
 * Registers what the objects on the map need and fills the first rows of the MapKinds table. The
 * Show functions turn a server record into a component on an anchor, and AddKinds ties them to
 * record types. InstallMapObjects first registers the scene's singles, then adds the services and
 * the MapObjects component to WorldParts. MapKinds has to be registered before AddKinds can be
 * given it.
 */
#include "world/objects/Install.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "world/looks/MapLook.h"
#include "world/objects/CollectionHistory.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapObjects.h"
#include "world/objects/OwnPlaces.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/PoiTapDebounce.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/panels/PoiBannerUiSpawner.h"
#include "world/objects/pickups/HarvestShrub.h"
#include "world/objects/pickups/MapPickup.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/objects/places/FogOfWarReveal.h"
#include "world/objects/places/ResourceCenterPOI.h"
#include "world/objects/placing/MapPlacement.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

using Rpc::Entity;
using Rpc::StaticMapEntity;

// Under fog this still answers true without creating a ResourceCenterPOI: false would make
// MapObjects::Show take the anchor away again.
static Task<bool> ShowCenter(Node& anchor, MapEntity entity) {
    if (!FogOfWarPoi::Covers(anchor, entity)) anchor.Create<ResourceCenterPOI>(entity);
    co_return true;
}

// Some bundles hold a treasure map, or nothing: they are what the others of that kind are.
static Task<bool> ShowBundle(Node& anchor, MapEntity entity) {
    const auto& bundle = entity->resource_object();
    // False makes MapObjects::Show remove the anchor, so types above ORE_SHRUB leave nothing on
    // the map.
    if (bundle.type() > Gmt::ORE_SHRUB) co_return false;
    if (bundle.type() != Gmt::MAP && bundle.type() != Gmt::EMPTY)
        co_return co_await ShowAs<MapPickup>(anchor, entity);
    // The server's record is shared and const, so the change of kind happens in a copy, which
    // keeps the id.
    auto other = std::make_shared<Entity>(*entity);
    const auto fill = [&](auto& record) {
        *record.mutable_point() = bundle.point();
        record.set_creation_time(bundle.creation_time());
        record.set_visible_until(bundle.visible_until());
    };
    // Asking for another member of the oneof clears resource_object in the copy. bundle still
    // reads the original, which entity keeps alive.
    bundle.type() == Gmt::MAP ? fill(*other->mutable_treasure_map()) : fill(*other->mutable_empty_object());
    co_return co_await ShowAs<MapPickup>(anchor, other);
}

static void AddKinds(MapKinds& kinds) {
    kinds.Add(
        {.type = Entity::kStaticObject, .subtype = StaticMapEntity::kResourceCenterInfo, .make = ShowCenter});
    for (const int type :
         {Entity::kTreasureMap, Entity::kScrollObject, Entity::kEmptyObject, Entity::kCardObject})
        kinds.Add({.type = type, .make = ShowAs<MapPickup>});
    kinds.Add({.type = Entity::kResourceObject, .make = ShowBundle});
}

void InstallMapObjects(Container& scene) {
    scene.Single<MapKinds>();
    scene.Single<MapLook>();
    scene.Single<CollectionHistory>();
    scene.Single<PoiDepletedTimer, IPoiDepletedTimer>();
    scene.Single<PoiTapDebounce>();
    AddKinds(scene.Get<MapKinds>());

    auto& world = scene.Get<WorldParts>();
    world.Service<GPSProvider>();
    world.Service<Sight>();
    world.Add<MapObjects>();
    world.Service<OwnPlaces>();
    world.Service<FabledHarvests>();
    world.Service<WorldRewards>();
    world.Service<TotemsController>();
    world.Service<HarvestShrub>();
    world.Service<FogOfWarReveal>();
    world.Service<PoiBannerUiSpawner>();
    world.Service<CardsForTheMap>();
}

}  // namespace Orvex
