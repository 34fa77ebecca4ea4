/*
 * Turns a picked-up map entity into the server request that fits its type and reduces the
 * different replies to one HarvestResponse. Harvest first reveals the entity, then passes the
 * matching request to Ask, which follows, awaits and translates it. The other methods answer,
 * without a request, whether there is room, what to offer if there isn't, and how many cards a
 * bundle may hold.
 */
#include "world/objects/pickups/HarvestShrub.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/HarvestActions.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/TreasureMapActions.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex {

using Code = ShrubResponseCode;

template <class Reply>
Task<HarvestResponse> HarvestShrub::Ask(ApiResponse<Reply> reply) {
    // Followed before it is awaited, so refusals pass through the same path as successes.
    _deals->Follow(reply);
    co_await reply;
    if (!reply.Success()) {
        // These results mean that trying again is useless, so the caller takes the find off the
        // map instead of offering it once more.
        static constexpr std::string_view kGone[] = {"FORBIDDEN", "CARD_NOT_FOUND", "INVALID_SCROLL",
                                                     "NO_POI_FOUND"};
        const std::string_view why = reply.ResultName();
        // The ending is compared, so a result with something in front of INVENTORY_FULL counts as
        // well.
        co_return HarvestResponse{why.ends_with("INVENTORY_FULL") ? Code::InventoryFull : Code::Fail,
                                  std::ranges::count(kGone, why) > 0};
    }
    HarvestResponse answer{Code::Success};
    // Decided at compile time: for reply types without rewards this drops out and Rewards stays
    // null.
    if constexpr (requires { reply->rewards(); })
        answer.Rewards = std::make_shared<const Inventory::RewardsProto>(reply->rewards());
    co_return answer;
}

// The server is told first what the player opens; it waits for that, the player doesn't.
Task<HarvestResponse> HarvestShrub::Harvest(MapEntity entity) {
    const bool isCard = entity->has_card_object() || entity->has_treasure_map();
    // A full inventory is noticed before anything is sent, so the find isn't even revealed to the
    // server. Treasure maps count here because they are collected as development cards.
    if (isCard && _inventoryManager->DevCardsFull()) co_return HarvestResponse{Code::InventoryFull};
    // Not awaited, but sent before the collecting request below. The entity must have a point, as
    // the result is dereferenced.
    _harvestApi->RevealMapObject(entity->id(), *PointOf(*entity));
    switch (entity->object_type_case()) {
        case Rpc::Entity::kCardObject:
            co_return co_await Ask(_harvestApi->CollectDevCard(entity->card_object().point()));
        case Rpc::Entity::kScrollObject:
            co_return co_await Ask(_harvestApi->CollectResearchScroll(entity->scroll_object().rarity()));
        case Rpc::Entity::kTreasureMap:
            co_return co_await HarvestTreasureMap();
        case Rpc::Entity::kResourceObject: {
            const auto& bundle = entity->resource_object();
            // The totem mode is read when the request is made, so a later change doesn't affect
            // this bundle.
            co_return co_await Ask(_harvestApi->CollectResourceShrub(
                bundle.type(), bundle.point(), bundle.loot_pack_id(), _totems->IsTotemModeActivated()));
        }
        default:  // nothing but experience, and perhaps progress of a quest
            _inventory->RequestInventoryAndPoiCollection();
            co_return HarvestResponse{Code::Success};
    }
}

Task<HarvestResponse> HarvestShrub::HarvestTreasureMap() {
    const HarvestResponse answer = co_await Ask(_harvestApi->CollectTreasureMap());
    // The map arrives as a development card, and the first one's id is needed to set it up. This
    // isn't awaited: the answer goes back at once, and the inventory is requested again when the
    // setup is done.
    if (answer.Rewards && answer.Rewards->dev_cards_size())
        _harvestApi->InitTreasureMap(answer.Rewards->dev_cards(0).uid())
            .Then(*_inventory,
                  [](auto& inventory, const auto&) { inventory.RequestInventoryAndPoiCollection(); });
    co_return answer;
}

const char* HarvestShrub::RoomOffer(const Rpc::Entity& entity) {
    // Whatever isn't a bundle gets the card offer; bundles are told apart by whether they hold
    // mini-game cards or resources.
    if (!entity.has_resource_object()) return Known::ShopItems.RoomForCards;
    return entity.resource_object().type() == Gmt::CARD ? Known::ShopItems.RoomForGames
                                                        : Known::ShopItems.RoomForResources;
}

bool HarvestShrub::HasRoom(const Rpc::Entity& entity) const {
    const auto& bundle = entity.resource_object();
    // A bundle whose loot package is unknown isn't held back.
    if (!_harvestApi->FindLootPackage(bundle.loot_pack_id())) return true;
    if (bundle.type() == Gmt::CARD) return !_inventoryManager->MiniGameCardsFull();
    // Types below LUMBER_SHRUB take no resource cards, so a full resource inventory doesn't matter
    // to them.
    return bundle.type() < Gmt::LUMBER_SHRUB || !_inventoryManager->ResourceCardsFull();
}

int HarvestShrub::PotentialCards(const Rpc::Entity& entity) const {
    const auto* loot = _harvestApi->FindLootPackage(entity.resource_object().loot_pack_id());
    // Only the first randomized loot is counted.
    const int cards =
        loot && loot->randomized_loot_size() ? loot->randomized_loot(0).cards().potential_cards_size() : 0;
    // The count stays between 1 and 5, so an unknown package gives 1 and eight potential cards
    // give 5.
    return std::clamp(cards, 1, 5);
}

}  // namespace Orvex
