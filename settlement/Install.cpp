#include "settlement/Install.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/SuggestionAi.h"
#include "settlement/build/BuildingBenefits.h"
#include "settlement/harvest/SettlementViewDiceController.h"
#include "settlement/roads/MapRoad.h"
#include "settlement/roads/RoadViewCameraController.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"
#include "world/objects/MapKinds.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

static Task<bool> ShowRoad(Node& anchor, MapEntity entity) {
    anchor.Create<MapRoad>(entity);
    co_return true;
}

void InstallSettlement(Container& scene) {
    scene.Single<SettlementModel>();
    scene.Single<SettlementActions>();
    scene.Single<SuggestionAi>();
    scene.Single<BuildingCardSuggestionList>();
    scene.Single<BuildingBenefits>();
    scene.Single<BoardKit>();
    scene.Single<SettlementScene>();
    scene.Single<SettlementViewSceneDirector>();
    scene.Eager<SettlementDiceButton>();
    scene.Get<MapKinds>().Add({.type = Rpc::Entity::kRoadObject, .make = ShowRoad});
    scene.Get<WorldParts>().Add<RoadViewCameraController>();
}

}  // namespace Orvex
