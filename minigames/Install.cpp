/*
 * Adds the minigames to a scene: the dice toss cards, the settlements on the map and the daily
 * dice promo.
 */
#include "minigames/Install.h"

#include "minigames/daily/SidebarDailyDicePromo.h"
#include "minigames/dicetoss/DiceTossCards.h"
#include "minigames/fabledharvest/map/SettlementHarvest.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "world/objects/MapKinds.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallMinigames(Container& scene) {
    scene.Eager<DiceTossCards>();
    // Static objects on the map with the settlement subtype are shown as SettlementHarvest.
    scene.Get<MapKinds>().AddBeside({.type = Rpc::Entity::kStaticObject,
                                     .subtype = Rpc::StaticMapEntity::kSettlementInfo,
                                     .make = ShowAs<SettlementHarvest>});
    scene.Get<WorldParts>().Service<SidebarDailyDicePromo>();
}

}  // namespace Orvex
