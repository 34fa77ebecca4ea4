#include "world/objects/OwnPlaces.h"

#include "engine/core/Log.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/InventoryManager.h"
#include "world/objects/HideWhenPOIOpens.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/safety/Governor.h"
#include "world/scene/Map.h"

namespace Orvex {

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

MapEntity OwnPlaces::SoloSettlement() const {
    const Rpc::SoloSettlementProto& settlement = _inventory->SoloSettlement();
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(kSoloSettlement);
    *entity->mutable_solo_settlement()->mutable_solo_settlement() = settlement;
    auto& point = *entity->mutable_solo_settlement()->mutable_point();
    point.set_lat_degrees(settlement.lat_degrees());
    point.set_lon_degrees(settlement.lon_degrees());
    return entity;
}

Task<> OwnPlaces::RespawnSoloSettlementPoi() {
    if (_mapObjects->Find(kSoloSettlement)) co_await _mapObjects->Show(SoloSettlement());
}

Task<> OwnPlaces::OpenSoloSettlementFromAnywhere() {
    if (!_inventory->HasSoloSettlement() || _governor->Overspeed2()) co_return;
    _mapObjects->Remove(kSoloSettlement);
    Fire(FreezePlayerMovement{true});
    co_await EndOfFrame();
    const LatLng here = _sight->Holds(kTotemMode) ? _map->LatestTotemLatLng() : _map->LatestPlayerLatLng();
    co_await _mapObjects->Show(SoloSettlement(), here);
    _mapObjects->Keep(kSoloSettlement, true);
    co_await EndOfFrame();
    if (IPoiEnterable* settlement = _mapObjects->FindEnterable(kSoloSettlement))
        settlement->EnterPoi();
    else
        co_await RestoreSettlementFromAnywhere();
}

Task<> OwnPlaces::RestoreSettlementFromAnywhere() {
    if (!_inventory->HasSoloSettlement()) co_return;
    Fire(FreezePlayerMovement{false});
    co_await _mapObjects->Show(SoloSettlement());
}

int OwnPlaces::PrgCount() const { return int(_mapObjects->All(Rpc::Entity::kPersonalParkPlayTile).size()); }

void OwnPlaces::RemoveAllPersonalParkPlayTiles() {
    for (const auto& id : _mapObjects->All(Rpc::Entity::kPersonalParkPlayTile)) {
        Log::Warning("Removing PRG " + id);
        _mapObjects->Remove(id);
    }
}

}  // namespace Orvex
