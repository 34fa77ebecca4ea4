#pragma once

#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"

namespace Orvex {

// The stores that take the currencies of the game. A purchase is never sent twice by itself.
class PurchaseApi : public BasePlatformApi {
public:
    ResponseTo<Method::GET_ALL_STORE_ITEMS> GetStoreItems(bool refresh = false);
    CachedCall<Method::GET_ALL_STORE_ITEMS> StoreItems;

    ResponseTo<Method::PURCHASE_NPC_STORE_ITEM> PurchaseStoreItem(const std::string& npcId,
                                                                  const std::string& itemId);
    ResponseTo<Method::PURCHASE_GENERAL_STORE_ITEM> PurchaseGeneralStoreItem(const std::string& storeItemId);
    ResponseTo<Method::PURCHASE_INVENTORY_SPACE> PurchaseInventorySpace(const std::string& storeItemId);
    // Clears the garden tiles that the player has placed.
    ResponseTo<Method::CLEAR_PERSONAL_TILES> PurchaseClearPrgTiles(const std::string& storeItemId);
};

}  // namespace Orvex
