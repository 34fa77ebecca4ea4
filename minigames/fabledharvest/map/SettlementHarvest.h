#pragma once

#include "engine/core/Node.h"
#include "minigames/fabledharvest/map/HarvestBalloon.h"
#include "protocol/minigames/FabledHarvest.pb.h"
#include "runtime/data/Mappings.h"
#include "services/minigames/FabledHarvest.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class DevCardCollection;
class GameMasterTemplateUpdate;
class InventoryManager;
class MapObjects;
class PlayerInventoryUpdate;
class SettlementModel;
class SettlementScene;

// What is to be seen of an event: its coming some time before it begins, and then until shortly before its
// end.
BalloonMode BalloonModeAt(const FabledHarvest::FabledHarvestEventProto& event,
                          const FabledHarvest::Settings& settings, bool isCompleted, int64_t now);

// Beside a settlement on the map: shows its Fabled Harvest, once there is one, also on the open board.
class SettlementHarvest : public Component {
public:
    explicit SettlementHarvest(MapEntity settlement) : _settlement(std::move(settlement)) {}

    void OnCreate() override;

private:
    Task<> Watch();
    void Look();
    float Height() const;

    Inject<BoardKit> _kit;
    Inject<BuildingMappings> _buildings;
    Inject<DevCardCollection> _cards;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _objects;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SettlementModel> _board;
    Inject<SettlementScene> _scene;
    MapEntity _settlement;
    Ref<HarvestBalloon> _balloon, _onBoard;  // over the marker, and over the town hall while it is open
    std::string _shownEvent;
};

}  // namespace Orvex
