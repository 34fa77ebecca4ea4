/*
 * Starts the world scene on prepared replies. The constructor of OfflineWorldAnswers registers
 * what a server would say about settings, inventory, wallet and places. OfflineWorld::Begin then
 * loads these through the usual services, creates the world and puts two places on the map near
 * the player. Town and Center supply both the map entities and the replies about them, so their
 * ids agree wherever they are used.
 */
#include "tutorial/offline/OfflineWorld.h"

#include <google/protobuf/text_format.h>

#include "app/login/IWorldViewFactory.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "guide/QuestChainController.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/server/World.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/hud/MapWarnings.h"
#include "world/objects/MapObjects.h"
#include "world/scene/Map.h"

namespace Orvex {

Rpc::Entity OfflineWorldAnswers::Center() {
    Rpc::Entity entity;
    entity.set_id(kCenter);
    auto& place = *entity.mutable_static_object();
    place.set_title("Resource Center");
    place.mutable_resource_center_info()->set_resource(Resource::WOOL);
    return entity;
}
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
    // Looks idle, but it makes the index present in the message, with all its coordinates at zero,
    // to match the key above.
    tile.mutable_index();
    tile.set_level(2);
    tile.set_required_contributions(3);
    return entity;
}

// The base constructor has run by now, so the player, card and season replies are already there.
// Inventory and wallet, which it leaves empty, are prepared again here with contents.
OfflineWorldAnswers::OfflineWorldAnswers() {
    // Distances, prices and the like are those that ship with the game.
    Prepare<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES>([this](const auto&) {
        ReplyOf<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES> reply;
        // One message gathers the files: merging appends repeated fields, so the settings of each
        // file are added to those before it. A file that can't be read counts as empty text and
        // adds nothing. The order of the files isn't fixed, so nothing should depend on it.
        StandIns::Content content;
        google::protobuf::TextFormat::Parser parser;
        for (const auto& file :
             std::filesystem::directory_iterator(Scope().Get<Files>().Shipped() / "server"))
            parser.MergeFromString(Files::Read(file.path()).value_or(""), &content);
        for (const auto& settings : content.settings()) {
            auto& entry = *reply.add_template_();
            entry.set_template_id(settings.template_id());
            // The reply carries each template as serialized bytes next to its id, not as a nested
            // message.
            entry.set_data(MessageBytes(settings));
        }
        reply.set_result(reply.COMPLETE);
        return reply;
    });
    Prepare<PlatformClientAction::GET_INVENTORY>([](const auto&) {
        ReplyOf<PlatformClientAction::GET_INVENTORY> reply;
        reply.set_success(true);
        // Serializes at once, which is why the loops below can change and reuse a single item:
        // card1 is already stored as bytes when the uid becomes card2.
        const auto add = [&reply](const Inventory::OrvexInventoryItemProto& item) {
            reply.mutable_inventory_delta()->add_inventory_item()->set_item(MessageBytes(item));
        };
        Inventory::OrvexInventoryItemProto card, stats;
        for (const char* uid : {"card1", "card2"}) {
            card.mutable_card()->set_uid(uid);
            add(card);
        }
        Inventory::OrvexInventoryItemProto known;
        for (const char* place : {kTown, kCenter}) {
            // Lists both places as harvested, under the same ids that Town and Center use.
            known.mutable_harvested_poi()->set_id(place);
            add(known);
        }
        // The same id that PreparedAnswers gives the current season; change them together.
        stats.mutable_player_stats()->set_season_id("TutorialSeason");
        // No lesson stands in the way.
        for (const char* step :
             {"INTRO_TUTORIAL_V2", MainTutorialSteps::CORE_FTUE, "TOTEMS_INTRO", "BACKPACK_TUTORIAL",
              "NPC_INTRO", "SHRUB_ENCOUNTERED", "FIRST_TIME_SETTLEMENT", "SETTLEMENT_INTRO2",
              "SETTLEMENT_BUILD_TUTORIAL", "GROW_INTRO", "GROW_TILE", "GROW_TOWNCENTER"})
            stats.mutable_player_stats()->add_completed_tutorial_steps(step);
        add(stats);
        return reply;
    });
    Prepare<PlatformClientAction::GET_WALLET>([](const auto&) {
        ReplyOf<PlatformClientAction::GET_WALLET> reply;
        reply.set_success(true);
        for (const auto resource : {Resource::WOOL, Resource::BRICK, Resource::LUMBER, Resource::ORE}) {
            auto& balance = *reply.add_balances();
            // Currencies are named by the text of the enum value, so the balance for
            // Resource::WOOL is found under its name and not its number.
            balance.set_currency(ResourceType_Name(resource));
            balance.set_amount(100);
        }
        return reply;
    });
    Prepare<Method::GET_MAP_OBJECT_BY_ID>([](const auto& request) {
        ReplyOf<Method::GET_MAP_OBJECT_BY_ID> reply;
        // The result stands unless one of the two ids matches. Asking for "mock" turns it into
        // SUCCESS with the town's data, while any other id keeps NOT_FOUND and has no entity.
        reply.set_result(reply.NOT_FOUND);
        for (const Rpc::Entity& place : {Town(), Center()})
            if (place.id() == request.poi_id()) {
                reply.set_result(reply.SUCCESS);
                *reply.mutable_static_map_entity() = place.static_object();
            }
        return reply;
    });
    // Who is refused these can't walk, and wears nothing.
    Prepare<Method::UPDATE_PLAYER_POSITION>([](const auto&) {
        ReplyOf<Method::UPDATE_PLAYER_POSITION> reply;
        reply.set_result(reply.SUCCESS);
        return reply;
    });
    Prepare<Method::SET_AVATAR>([](const auto&) {
        ReplyOf<Method::SET_AVATAR> reply;
        reply.set_result(reply.SUCCESS);
        return reply;
    });
}

// The order matters: open screens are closed first, then settings, player, season, cards and
// inventory are awaited one after the other, and the world is created when they have arrived. The
// places come last, as they need the player's position on a running map.
Task<> OfflineWorld::Begin() {
    while (!_screens->ScreenHistory().empty()) Fire(CloseScreenSignal{_screens->CurrentScreenId()});
    Utils::SaveDate(*_stored, DateTime::Now(), "SAVED_INTRO_TUTORIAL_TIMESTAMP");  // no film
    Scope().Get<Device>().RequestPermission(Device::kFineLocation);
    co_await _settings->RequestClientGmts();
    co_await _player->GetPlayer(true);
    co_await _player->GetCurrentSeason();
    co_await _cards->GetAllCards();
    co_await _inventory->RequestInventoryAndPoiCollection(true);
    _world->Create();
    Fire(OpenScreenSignal{kWorldView});
    // The World node is looked up beside this one and used without a test, so it has to exist by
    // now; that is why Create comes first. Map, MapWarnings and MapObjects are taken from its
    // scope, not from this component's.
    Container& world = Host().Parent()->Find("World")->Scope();
    auto& map = world.Get<Map>();
    world.Get<MapWarnings>().Skip();
    // Until the viewpoint is set there is no position to place things around.
    co_await Until([&map] { return map.HasInitializedViewpoint(); });
    const LatLng here = map.LatestPlayerLatLng();
    // In degrees of latitude, roughly 33 metres. The sign flips after each place, so the town lies
    // that far north of the player and the resource center as far south.
    double north = 0.0003;
    for (const Rpc::Entity& place : {OfflineWorldAnswers::Town(), OfflineWorldAnswers::Center()}) {
        // A copy for the map to share. Town and Center leave the point unset, and it is filled in
        // here from the player's position.
        auto entity = std::make_shared<Rpc::Entity>(place);
        auto& point = *entity->mutable_static_object()->mutable_point();
        point.set_lat_degrees(here.Latitude + north);
        point.set_lon_degrees(here.Longitude);
        world.Get<MapObjects>().Show(entity);
        north = -north;
    }
}

}  // namespace Orvex
