/*
 * Registers the services of cards, boosts, shop and rewards with the scene's container, from where
 * other code gets them.
 */
#include "economy/Install.h"

#include "economy/boosts/RunningBoosts.h"
#include "economy/cards/BuildingBenefits.h"
#include "economy/cards/CardDeals.h"
#include "economy/cards/DevCardCollection.h"
#include "economy/cards/TreasureMaps.h"
#include "economy/cards/WendraTips.h"
#include "economy/rewards/RewardsSpawner.h"
#include "economy/shop/StoreOffers.h"
#include "economy/shop/StorePurchases.h"

namespace Orvex {

void InstallEconomy(Container& scene) {
    scene.Single<BuildingBenefits>();
    scene.Single<CardDeals>();
    scene.Single<DevCardCollection>();
    scene.Single<RunningBoosts>();
    scene.Single<TreasureMaps>();
    scene.Single<WendraTips>();
    scene.Single<ShopLayout>();
    scene.Single<StoreOffers>();
    // Registered with its interface too, so that code which buys something can depend on IStore
    // alone.
    scene.Single<StorePurchases, IStore>();
    scene.Eager<RewardsSpawner>();
}

}  // namespace Orvex
