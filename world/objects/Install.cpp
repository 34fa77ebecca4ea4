#include "world/objects/Install.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/messages/Message.h"
#include "world/objects/CollectionHistory.h"
#include "world/objects/HideWhenPOIOpens.h"
#include "world/objects/MapLook.h"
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
#include "world/objects/places/SettlementPOI.h"
#include "world/objects/placing/MapPlacement.h"
#include "world/objects/totems/TotemsController.h"
#include "world/scene/GPSProvider.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

using Rpc::Entity;
using Rpc::StaticMapEntity;

template <class T>
static Task<bool> Show(Node& anchor, MapEntity entity) {
    anchor.Create<T>(entity);
    co_return true;
}

// Under fog until the player has been there.
template <class T>
static Task<bool> ShowPlace(Node& anchor, MapEntity entity) {
    const bool discovered = anchor.Scope().Get<MapObjects>().HasPlayerDiscoveredPoi(*entity);
    return discovered ? Show<T>(anchor, entity) : Show<FogOfWarPoi>(anchor, entity);
}

static void Tell(const StaticMapEntity& place, const std::string& id) {
    const auto& settlement = place.settlement_info();
    const auto& harvest = settlement.fabled_harvest();
    const std::string record = MessageJson(place, true);
    constexpr const char *kYes = "<color=green>YES</color>", *kNo = "<color=red>NO</color>";
    Log::Info(Format(
        "<color=white><b>GMO-Settlement</b></color> Initialized: {0} Fabled: {1} {2} Length:  {3} "
        "bytes\r\n<b>{4}</b> {5}",
        settlement.initialized() ? kYes : kNo, harvest.id().empty() ? " <color=orange>NO</color>" : kYes,
        harvest.difficulty() < 1 ? ""
                                 : Format("Difficulty: <color=green>{0}</color>", int(harvest.difficulty())),
        2 * record.size(), place.title(), id));
    if (!settlement.initialized()) Log::Error(record);
}
static Task<bool> ShowSettlement(Node& anchor, MapEntity entity) {
    Tell(entity->static_object(), entity->id());
    return ShowPlace<SettlementPOI>(anchor, entity);
}

// Some bundles hold a treasure map, or nothing: they are what the others of that kind are.
static Task<bool> ShowBundle(Node& anchor, MapEntity entity) {
    const auto& bundle = entity->resource_object();
    if (bundle.type() > Gmt::ORE_SHRUB) co_return false;
    if (bundle.type() != Gmt::MAP && bundle.type() != Gmt::EMPTY)
        co_return co_await Show<MapPickup>(anchor, entity);
    auto other = std::make_shared<Entity>(*entity);
    const auto fill = [&](auto& record) {
        *record.mutable_point() = bundle.point();
        record.set_creation_time(bundle.creation_time());
        record.set_visible_until(bundle.visible_until());
    };
    bundle.type() == Gmt::MAP ? fill(*other->mutable_treasure_map()) : fill(*other->mutable_empty_object());
    co_return co_await Show<MapPickup>(anchor, other);
}

static void AddKinds(MapKinds& kinds) {
    kinds.Add({.type = Entity::kStaticObject,
               .subtype = StaticMapEntity::kResourceCenterInfo,
               .make = ShowPlace<ResourceCenterPOI>});
    kinds.Add(
        {.type = Entity::kStaticObject, .subtype = StaticMapEntity::kSettlementInfo, .make = ShowSettlement});
    kinds.Add({.type = Entity::kPersonalSettlement, .make = Show<SettlementPOI>});
    kinds.Add({.type = Entity::kSoloSettlement, .make = Show<SettlementPOI>});
    for (const int type :
         {Entity::kTreasureMap, Entity::kScrollObject, Entity::kEmptyObject, Entity::kCardObject})
        kinds.Add({.type = type, .make = Show<MapPickup>});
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
    world.Service<WorldRewards>();
    world.Service<TotemsController>();
    world.Service<HarvestShrub>();
    world.Service<FogOfWarReveal>();
    world.Service<PoiBannerUiSpawner>();
    world.Service<CardsForTheMap>();
}

}  // namespace Orvex
