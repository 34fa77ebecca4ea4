#include "settlement/Install.h"

#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/SuggestionAi.h"
#include "settlement/build/BuildingBenefits.h"
#include "settlement/harvest/SettlementViewDiceController.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"

namespace Orvex {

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
}

}  // namespace Orvex
