/*
 * Turns what the inventory holds of the player's solo settlement, hometown and newest garden into
 * map entities, and hides, shows, places, moves and removes places on the map. Data goes one way:
 * the inventory is read, a fresh entity is filled and handed out. Opening the solo settlement from
 * anywhere swaps its object for one where the player or totem is and sets _isElsewhere; the
 * handler of SettlementClosed reads that flag to put the settlement back. _isPlacing keeps a
 * second placement from starting while the first still waits for its reply.
 */
#include "world/objects/OwnPlaces.h"

#include "economy/EconomySignals.h"
#include "economy/cards/CardKinds.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/safety/Governor.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"

namespace Orvex {

void OwnPlaces::OnCreate() {
    On<SettlementClosed>([this] {
        // Closing a settlement that stands in its usual place must not rebuild it, hence the flag.
        if (_isElsewhere) RestoreSettlementFromAnywhere();
    });
    // The shop sells that, too.
    On<ItemPurchasedSignal>([this](const ItemPurchasedSignal& purchase) {
        if (purchase.ItemId == Known::ShopItems.ClearGardens &&
            purchase.CurrState == ItemPurchasedSignal::Success)
            RemoveAllPersonalParkPlayTiles();
    });
}

// An id that isn't on the map is passed over, so callers needn't check first.
void OwnPlaces::Hide(std::string_view id) {
    if (Node* place = _mapObjects->Find(id)) place->Get<HideWhenPOIOpens>()->Hide();
}
void OwnPlaces::Show(std::string_view id) {
    if (Node* place = _mapObjects->Find(id)) place->Get<HideWhenPOIOpens>()->Show();
}
void OwnPlaces::ShowSettlements(bool show) {
    for (const auto& id : _mapObjects->All(Rpc::Entity::kStaticObject, Rpc::StaticMapEntity::kSettlementInfo))
        show ? Show(id) : Hide(id);
}

// Where a town says that it stands.
static void SetPoint(Coordinates::Point& point, const auto& town) {
    point.set_lat_degrees(town.lat_degrees());
    point.set_lon_degrees(town.lon_degrees());
}

MapEntity OwnPlaces::SoloSettlement() const {
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(kSoloSettlement);
    auto& settlement = *entity->mutable_solo_settlement();
    *settlement.mutable_solo_settlement() = _inventoryManager->SoloSettlement();
    // The point is read from the nested message, so that has to be filled before.
    SetPoint(*settlement.mutable_point(), settlement.solo_settlement());
    return entity;
}
MapEntity OwnPlaces::Hometown() const {
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(kPersonalSettlement);
    auto& town = *entity->mutable_personal_settlement();
    *town.mutable_personal_settlement() = _inventory->Held().Get<Rpc::PersonalSettlementProto>();
    SetPoint(*town.mutable_point(), town.personal_settlement());
    return entity;
}
// The garden with the latest creation_time, under its own id from the inventory rather than a
// fixed one.
MapEntity OwnPlaces::NewestGarden() const {
    const auto& gardens = _inventory->Held().Get<Inventory::PersonalParkPlayTileContainerProto>().tiles();
    const auto newest =
        std::ranges::max_element(gardens, {}, [](const auto& entry) { return entry.second.creation_time(); });
    // max_element returns end() for an empty container, which must not be dereferenced below.
    if (newest == gardens.end()) return nullptr;
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(newest->first);
    auto& garden = *entity->mutable_personal_park_play_tile();
    garden.set_id(newest->first);
    garden.set_type(newest->second.type());
    garden.set_lat_degrees(newest->second.lat_degrees());
    garden.set_lon_degrees(newest->second.lng_degrees());
    garden.set_creation_time(int64_t(newest->second.creation_time()));
    garden.set_is_valid(newest->second.is_valid());
    return entity;
}

// Ends without placing when a settlement is already held, the map has no viewpoint yet, no faction
// is chosen, or the card is missing. A caller can't tell these apart from the task itself.
Task<> OwnPlaces::PlaceSoloSettlement() {
    // Whoever began anew has none any more, though one was there before.
    const bool isThere = !_inventory->Held().Get<Rpc::SoloSettlementProto>().id().empty();
    if (isThere || !_map->HasInitializedViewpoint() || !_playerApi->PlayerFaction()) co_return;
    std::string uid;
    // The loop doesn't stop at the first match: with several such cards, the last one gives the
    // uid.
    for (const Inventory::CardItemProto& card : _inventory->Held().All<Inventory::CardItemProto>())
        if (card.id() == Known::Cards.SoloSettlement) uid = card.uid();
    // The order matters: with no card the exchange isn't reached, so _isPlacing stays false and a
    // later call can still try.
    if (uid.empty() || std::exchange(_isPlacing, true)) co_return;
    Log::Info("Silently placing Personal Settlement");
    // The settlement goes to wherever the origin of the scene lies on the map at this moment.
    const LatLng here = _map->GetLatLngFromWorld({0, 0, 0});
    const auto reply = _playerApi->PlaceSoloSettlement(uid, here.Latitude, here.Longitude, false);
    co_await reply;
    // A reply without a result leaves the previous LastPlacementResult as it was.
    if (reply.Result()) LastPlacementResult = reply;
    co_await _deals->Follow(reply);
    if (_inventoryManager->HasSoloSettlement()) Log::Info("Silently placed Personal Settlement!");
    // Cleared whether or not the placement succeeded; otherwise no further attempt would get past
    // the exchange above.
    _isPlacing = false;
}

Task<> OwnPlaces::RespawnSoloSettlementPoi() {
    // An object that already stands there is left alone, also when it is the one opened from
    // anywhere.
    if (_mapObjects->Find(kSoloSettlement)) co_await _mapObjects->Show(SoloSettlement());
}

Task<> OwnPlaces::OpenSoloSettlementFromAnywhere() {
    // Without a map there is nothing else to play with, in a train as well.
    const bool hasMap = _inventoryManager->IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW);
    // Speed only refuses players who have the map view; without it the settlement opens at any
    // speed.
    if (!_inventoryManager->HasSoloSettlement() || (hasMap && _governor->Overspeed2())) co_return;
    Owner opening;  // takes some frames, in which nothing else on the map may begin
    Ui::In(Scope()).input->Freeze(opening);
    // The object at the old place goes first, since the new one uses the same id.
    _mapObjects->Remove(kSoloSettlement);
    Fire(FreezePlayerMovement{true});
    co_await EndOfFrame();
    // In totem mode the totem's position counts, not that of the player.
    const LatLng here = _sight->Holds(kTotemMode) ? _map->LatestTotemLatLng() : _map->LatestPlayerLatLng();
    co_await _mapObjects->Show(SoloSettlement(), here);
    _mapObjects->Keep(kSoloSettlement, true);
    // Set before EnterPoi, so that a SettlementClosed following from it finds the flag and
    // restores the settlement.
    _isElsewhere = true;
    co_await EndOfFrame();
    // The freeze on input ends before the settlement is entered, not when this method returns.
    opening.EndOwned();
    if (IPoiEnterable* settlement = _mapObjects->FindEnterable(kSoloSettlement)) settlement->EnterPoi();
    // If nothing opened, no closing can be counted on to trigger the handler, so the settlement is
    // put back here.
    if (!_sight->Holds(kPlaceOpen)) co_await RestoreSettlementFromAnywhere();
}

Task<> OwnPlaces::RestoreSettlementFromAnywhere() {
    // Cleared before the wait below, so that another SettlementClosed meanwhile doesn't start a
    // second restore.
    _isElsewhere = false;
    if (!_inventoryManager->HasSoloSettlement()) co_return;
    Fire(FreezePlayerMovement{false});
    co_await _mapObjects->Show(SoloSettlement());
}

// Counts the gardens that are on the map, which need not be as many as the inventory holds.
int OwnPlaces::PrgCount() const { return int(_mapObjects->All(Rpc::Entity::kPersonalParkPlayTile).size()); }

void OwnPlaces::RemoveAllPersonalParkPlayTiles() {
    for (const auto& id : _mapObjects->All(Rpc::Entity::kPersonalParkPlayTile)) {
        Log::Warning("Removing PRG " + id);
        _mapObjects->Remove(id);
    }
}

}  // namespace Orvex
