/*
 * Registers what quests need in the scene's container: the people, the deals, trading, the sidebar
 * and the notifications.
 */
#include "quests/Install.h"

#include "protocol/world/Mapobjectentity.pb.h"
#include "quests/QuestDeals.h"
#include "quests/journal/PushNotificationGetter.h"
#include "quests/people/NPCSpawner.h"
#include "quests/people/WorldViewNPC.h"
#include "quests/sidebar/HarvestPromotions.h"
#include "quests/sidebar/SidebarController.h"
#include "quests/trade/TradeDeals.h"
#include "quests/trade/TradingMenu.h"
#include "world/objects/MapKinds.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallQuests(Container& scene) {
    scene.Single<NPCSpawner>();
    scene.Single<QuestDeals>();
    scene.Eager<TradeOpener>();
    // Ties the entity type to its factory, so map objects of the kind `kNpcObject` are made by
    // `WorldViewNPC::Make`. `MapKinds` has to be available from the scene by now.
    scene.Get<MapKinds>().Add({.type = Rpc::Entity::kNpcObject, .make = WorldViewNPC::Make});
    scene.Get<WorldParts>().Service<TradeDeals>();
    scene.Get<WorldParts>().Service<PushNotificationGetter>();
    scene.Get<WorldParts>().Add<SidebarController, IQuestSidebar>();
    scene.Get<WorldParts>().Service<HarvestPromotions>();
}

}  // namespace Orvex
