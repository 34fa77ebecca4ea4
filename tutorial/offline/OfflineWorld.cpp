#include "tutorial/offline/OfflineWorld.h"

#include "app/login/IWorldViewFactory.h"
#include "app/screens/ScreenSignals.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/objects/MapObjects.h"
#include "world/scene/Map.h"

namespace Orvex {

Rpc::Entity OfflineWorldAnswers::Town() {
    Rpc::Entity entity;
    entity.set_id(kTown);
    auto& place = *entity.mutable_static_object();
    place.set_title(kTown);
    auto& town = *place.mutable_settlement_info();
    town.set_initialized(true);
    auto& entry = *town.add_tiles();
    entry.set_key("0,0,0");
    auto& tile = *entry.mutable_value();
    tile.mutable_index();
    tile.set_level(2);
    tile.set_required_contributions(3);
    return entity;
}

OfflineWorldAnswers::OfflineWorldAnswers() {
    Prepare<PlatformClientAction::GET_INVENTORY>([](const auto&) {
        ReplyOf<PlatformClientAction::GET_INVENTORY> reply;
        reply.set_success(true);
        const auto add = [&reply](const Inventory::OrvexInventoryItemProto& item) {
            reply.mutable_inventory_delta()->add_inventory_item()->set_item(MessageBytes(item));
        };
        Inventory::OrvexInventoryItemProto card, stats;
        for (const char* uid : {"card1", "card2"}) {
            card.mutable_card()->set_uid(uid);
            add(card);
        }
        // No lesson stands in the way.
        for (const char* step : {"INTRO_TUTORIAL_V2", MainTutorialSteps::CORE_FTUE, "TOTEMS_INTRO",
                                 "BACKPACK_TUTORIAL", "NPC_INTRO", "SHRUB_ENCOUNTERED"})
            stats.mutable_player_stats()->add_completed_tutorial_steps(step);
        add(stats);
        return reply;
    });
    Prepare<PlatformClientAction::GET_WALLET>([](const auto&) {
        ReplyOf<PlatformClientAction::GET_WALLET> reply;
        reply.set_success(true);
        for (const auto resource : {Resource::WOOL, Resource::BRICK, Resource::LUMBER, Resource::ORE}) {
            auto& balance = *reply.add_balances();
            balance.set_currency(ResourceType_Name(resource));
            balance.set_amount(100);
        }
        return reply;
    });
    Prepare<Method::GET_MAP_OBJECT_BY_ID>([](const auto& request) {
        ReplyOf<Method::GET_MAP_OBJECT_BY_ID> reply;
        const bool isKnown = request.poi_id() == kTown;
        reply.set_result(isKnown ? reply.SUCCESS : reply.NOT_FOUND);
        if (isKnown) *reply.mutable_static_map_entity() = Town().static_object();
        return reply;
    });
}

Task<> OfflineWorld::Begin() {
    co_await _player->GetPlayer(true);
    co_await _cards->GetAllCards();
    co_await _inventory->RequestInventoryAndPoiCollection(true);
    _world->Create();
    Fire(OpenScreenSignal{kWorldView});
    Container& world = Host().Parent()->Find("World")->Scope();
    auto& map = world.Get<Map>();
    co_await Until([&map] { return map.HasInitializedViewpoint(); });
    const LatLng here = map.LatestPlayerLatLng();
    auto town = std::make_shared<Rpc::Entity>(OfflineWorldAnswers::Town());
    auto& point = *town->mutable_static_object()->mutable_point();
    point.set_lat_degrees(here.Latitude + 0.0003);
    point.set_lon_degrees(here.Longitude);
    world.Get<MapObjects>().Show(town);
}

}  // namespace Orvex
