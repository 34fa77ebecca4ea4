/*
 * Sends the store calls: each purchase puts the ids it was given into one request and returns the
 * pending response, while the list of items goes through the cached call in StoreItems. Nothing
 * here updates the balances or the held items, so the caller has to ask for them anew after a
 * purchase.
 */
#include "services/inventory/PurchaseApi.h"

#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "runtime/messages/Message.h"

namespace Orvex {

// Goes with each purchase below. A missing reply doesn't tell whether the server has already taken
// the price, so sending again could charge the player twice.
static const ProcessActionParams kOnce{.RetryDelayMs = RpcManager::NoRetry};

ResponseTo<Method::GET_ALL_STORE_ITEMS> PurchaseApi::GetStoreItems(bool refresh) {
    return StoreItems.Get(*this, refresh);
}

ResponseTo<Method::PURCHASE_NPC_STORE_ITEM> PurchaseApi::PurchaseStoreItem(const std::string& npcId,
                                                                           const std::string& itemId) {
    return Call<Method::PURCHASE_NPC_STORE_ITEM>(
               [&](auto& request) {
                   request.set_npc_id(npcId);
                   request.set_item_id(itemId);
               },
               kOnce)
        .Then([](const auto& reply) {
            // Only adds the rewards to the log entry in readable form; showing them to the player
            // is left to the caller. A failed purchase adds nothing.
            if (reply.Success()) reply.AppendToLog("REWARDS:\n" + MessageJson(reply->rewards(), true));
        });
}

ResponseTo<Method::PURCHASE_GENERAL_STORE_ITEM> PurchaseApi::PurchaseGeneralStoreItem(
    const std::string& storeItemId) {
    return Call<Method::PURCHASE_GENERAL_STORE_ITEM>([&](auto& request) { request.set_item_id(storeItemId); },
                                                     kOnce);
}

ResponseTo<Method::PURCHASE_INVENTORY_SPACE> PurchaseApi::PurchaseInventorySpace(
    const std::string& storeItemId) {
    return Call<Method::PURCHASE_INVENTORY_SPACE>([&](auto& request) { request.set_item_id(storeItemId); },
                                                  kOnce);
}

ResponseTo<Method::CLEAR_PERSONAL_TILES> PurchaseApi::PurchaseClearPrgTiles(const std::string& storeItemId) {
    return Call<Method::CLEAR_PERSONAL_TILES>([&](auto& request) { request.set_item_id(storeItemId); },
                                              kOnce);
}

}  // namespace Orvex
