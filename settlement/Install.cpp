#include "settlement/Install.h"

#include "settlement/SettlementActions.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"

namespace Orvex {

void InstallSettlement(Container& scene) {
    scene.Single<SettlementModel>();
    scene.Single<SettlementActions>();
    scene.Single<BoardKit>();
    scene.Single<SettlementScene>();
    scene.Single<SettlementViewSceneDirector>();
}

}  // namespace Orvex
