/*
 * Registers the game's services with a scene's container, some as Eager and some as Single. Where
 * a second type is named, it is the interface registered along with the class. The services'
 * headers are included here, so that whoever calls InstallServices needs none of them.
 */
#include "services/Install.h"

#include "services/Choices.h"
#include "services/NewsApi.h"
#include "services/RegionMapApi.h"
#include "services/SafetyApi.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/player/PlayerTelemetry.h"
#include "services/season/DailyRecapUtility.h"
#include "services/season/SeasonUtility.h"
#include "services/settlements/BuildingApi.h"
#include "services/settlements/BuildingTrackerApi.h"
#include "services/settlements/SettlementApi.h"
#include "services/social/OrvexPushNotifications.h"
#include "services/social/PrivateGameApi.h"
#include "services/social/SocialApi.h"
#include "services/social/SocialPushNotificationApi.h"
#include "services/social/TradeboxApi.h"

namespace Orvex {

void InstallServices(Container& scene) {
    scene.Eager<CurrencyApi>();
    scene.Eager<InventoryApi>();
    scene.Eager<PurchaseApi>();
    scene.Eager<InventoryManager, IInventoryManager>();
    // Choices keeps the number of the latest choice of each kind in its own map and lets a send
    // wait for the one before it. Senders must therefore share one instance; with two, an older
    // choice could reach the server last.
    scene.Single<Choices>();
    scene.Single<Deals>();
    scene.Eager<SocialPushNotificationApi>();
    scene.Eager<OrvexPushNotifications>();

    scene.Eager<PlayerApi, IPlayerApi>();
    scene.Eager<SettlementApi>();
    scene.Eager<CardApi>();
    scene.Eager<PlayerInventoryUpdate>();
    scene.Eager<SafetyApi>();
    scene.Eager<HarvestApi>();
    scene.Eager<SocialApi>();
    scene.Eager<PrivateGameApi>();
    scene.Eager<BuildingApi>();
    scene.Eager<NewsApi>();
    scene.Eager<TradeboxApi>();

    scene.Eager<BuildingTrackerApi>();
    scene.Eager<CraftingUtility>();
    scene.Eager<PlayerTelemetry>();
    // RegionMapApi looks for the nearest region as soon as it is created, and that may send a
    // request. It also gathers regions and the strategy map in its members, so a second instance
    // would start with nothing.
    scene.Single<RegionMapApi>();
    scene.Single<PlayerProfileManager, IPlayerProfileManager>();
    scene.Single<SeasonUtility>();
    scene.Single<DailyRecapUtility>();
}

}  // namespace Orvex
