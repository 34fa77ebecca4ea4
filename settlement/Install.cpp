/*
 * Registers the settlement's services with a scene's container and teaches the world map to show
 * settlement entities. InstallSettlement() registers the services first, then fetches MapKinds and
 * WorldParts from the same container and adds to them. Each kind pairs an entity type with a
 * function that creates the node for it under a given anchor. ShowRoad() and ShowCommunity() look
 * at the entity before they create anything; the other kinds go straight through ShowAs.
 */
#include "settlement/Install.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/messages/Message.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/BuildingSuggestionAI.h"
#include "settlement/SettlementActions.h"
#include "settlement/SuggestionAi.h"
#include "settlement/construction/CardProspects.h"
#include "settlement/council/SettlementCouncil.h"
#include "settlement/focus/FocusedViewManager.h"
#include "settlement/harvest/BuildingHarvest.h"
#include "settlement/harvest/SettlementViewDiceController.h"
#include "settlement/harvest/SettlementViewResourcePieceSpawner.h"
#include "settlement/map/GoldenSettlementPoi.h"
#include "settlement/map/GoldenSettlementPoiPreviewer.h"
#include "settlement/map/SettlementPOI.h"
#include "settlement/map/SoloSettlementPOI.h"
#include "settlement/roads/RoadViewCameraController.h"
#include "settlement/roads/WorldViewGameRoad.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "settlement/workshop/WorkshopSpawner.h"
#include "world/objects/MapKinds.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

using Rpc::Entity;
using Rpc::StaticMapEntity;

// Logs a one-line summary of a settlement. It counts as fabled when its harvest has an id, and a
// difficulty below 1 is left out.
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
    // The summary gives no more than the record's length, so for an uninitialized settlement the
    // full JSON follows as an error.
    if (!settlement.initialized()) Log::Error(record);
}

// With fewer than two points there are no two ends to join, so nothing is created and the answer
// is false. Points in between are not passed on: of a line with five points, the road gets points
// 0 and 4.
static Task<bool> ShowRoad(Node& anchor, MapEntity entity) {
    const Rpc::RoadMapEntity& road = entity->road_object();
    const auto& points = road.line().points();
    if (points.size() < 2) co_return false;
    const WorldViewGameRoad::Data data{PlaceOf(points[0]), PlaceOf(points[points.size() - 1]),
                                       road.faction_color()};
    anchor.Create<WorldViewGameRoad>(data);
    co_return true;
}

// The log line comes before the fog check, so covered settlements are logged too. A covered one
// gets no SettlementPOI here, yet the answer is still true.
static Task<bool> ShowCommunity(Node& anchor, MapEntity entity) {
    Tell(entity->static_object(), entity->id());
    if (!FogOfWarPoi::Covers(anchor, entity)) anchor.Create<SettlementPOI>(entity);
    co_return true;
}

static void AddKinds(MapKinds& kinds) {
    // The type kStaticObject alone would not single out settlements, so this kind also names the
    // subtype. The other three are told apart by type.
    kinds.Add(
        {.type = Entity::kStaticObject, .subtype = StaticMapEntity::kSettlementInfo, .make = ShowCommunity});
    kinds.Add({.type = Entity::kPersonalSettlement, .make = ShowAs<GoldenSettlementPoi>});
    kinds.Add({.type = Entity::kSoloSettlement, .make = ShowAs<SoloSettlementPOI>});
    kinds.Add({.type = Entity::kRoadObject, .make = ShowRoad});
}

// MapKinds and WorldParts are not registered here, so the container must be able to supply both
// when this is called.
void InstallSettlement(Container& scene) {
    scene.Single<SettlementModel>();
    scene.Single<SettlementActions>();
    scene.Single<SuggestionAi>();
    scene.Single<BuildingCardSuggestionList>();
    // Eager because it works by listening: it subscribes in OnCreate(), and without an instance
    // the settlement's signals would pass unheard.
    scene.Eager<BuildingSuggestionAI>();
    scene.Single<CardProspects>();
    scene.Single<SettlementCouncil>();
    scene.Eager<FocusedViewManager>();
    scene.Single<BoardKit, ModelKit>();
    scene.Single<SettlementScene>();
    scene.Single<SettlementViewSceneDirector>();
    scene.Single<GoldenSettlementPoiPreviewer>();
    scene.Eager<BuildingHarvest>();
    scene.Single<SettlementViewResourcePieceSpawner>();
    scene.Eager<SettlementDiceButton>();
    AddKinds(scene.Get<MapKinds>());
    scene.Get<WorldParts>().Add<RoadViewCameraController>();
    scene.Get<WorldParts>().Service<WorkshopSpawner>();
}

}  // namespace Orvex
