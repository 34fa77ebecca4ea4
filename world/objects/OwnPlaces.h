#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class Deals;
class Governor;
class InventoryManager;
class Map;
class MapObjects;
class PlayerApi;
class PlayerInventoryUpdate;
class Sight;

// What the player has put on the map: a hometown, a solo settlement and gardens, by the ids kSoloSettlement
// and kPersonalSettlement. They are objects like all others, but the player moves and opens them.
class OwnPlaces : public Service {
public:
    // While it is placed anew.
    void Hide(std::string_view id);
    void Show(std::string_view id);
    // The towns of everybody, for tutorials.
    void ShowSettlements(bool show);

    // Without a question, for who needs one but has only the card.
    Task<> PlaceSoloSettlement();
    ResponseTo<Method::PLACE_SOLO_SETTLEMENT> LastPlacementResult;
    Task<> RespawnSoloSettlementPoi();
    // Lets the player into the solo settlement where they are, or where their totem is. It stands there until
    // they leave it.
    Task<> OpenSoloSettlementFromAnywhere();
    Task<> RestoreSettlementFromAnywhere();

    int PrgCount() const;
    void RemoveAllPersonalParkPlayTiles();

    // As the map shows them.
    MapEntity SoloSettlement() const;
    MapEntity Hometown() const;
    MapEntity NewestGarden() const;  // null without any

    void OnCreate() override;

private:
    Inject<Deals> _deals;
    Inject<Map> _map;
    Inject<MapObjects> _mapObjects;
    Inject<Sight> _sight;
    Inject<InventoryManager> _inventoryManager;
    Inject<Governor> _governor;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    bool _isPlacing = false, _isElsewhere = false;
};

}  // namespace Orvex
