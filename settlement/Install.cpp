#include "settlement/Install.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/SuggestionAi.h"
#include "settlement/build/BuildingBenefits.h"
#include "settlement/council/SettlementCouncil.h"
#include "settlement/harvest/SettlementViewDiceController.h"
#include "settlement/roads/RoadViewCameraController.h"
#include "settlement/roads/WorldViewGameRoad.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/objects/MapKinds.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

static Task<bool> ShowRoad(Node& anchor, MapEntity entity) {
    const Rpc::RoadMapEntity& road = entity->road_object();
    const auto& points = road.line().points();
    if (points.size() < 2) co_return false;
    const WorldViewGameRoad::Data data{PlaceOf(points[0]), PlaceOf(points[points.size() - 1]),
                                       road.faction_color()};
    anchor.Create<WorldViewGameRoad>(data);
    co_return true;
}

void InstallSettlement(Container& scene) {
    scene.Single<SettlementModel>();
    scene.Single<SettlementActions>();
    scene.Single<SuggestionAi>();
    scene.Single<BuildingCardSuggestionList>();
    scene.Single<BuildingBenefits>();
    scene.Single<SettlementCouncil>();
    scene.Single<BoardKit>();
    scene.Single<SettlementScene>();
    scene.Single<SettlementViewSceneDirector>();
    scene.Eager<SettlementDiceButton>();
    scene.Get<MapKinds>().Add({.type = Rpc::Entity::kRoadObject, .make = ShowRoad});
    scene.Get<WorldParts>().Add<RoadViewCameraController>();
}

}  // namespace Orvex
