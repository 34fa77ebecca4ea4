#pragma once

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class MapObjects;
class PlayerInventoryUpdate;

// The player goes from the event's screen into the settlement, where a totem has been let in already.
struct EnterFromFabledHarvest {
    std::string Uid;
};

// Events at settlements, in which several players throw dice together.
class FabledHarvests : public Service {
public:
    // While it lasts, and unless the player has played it to its end.
    bool CanEnter(const Rpc::StaticMapEntity& settlement) const;

    // The strategy map is told of a settlement only once: this has the event that is or will be there by now.
    using Settlement = std::shared_ptr<const Rpc::StrategySettlement>;
    Settlement Renew(const Settlement& settlement) const;

private:
    bool IsOver(const FabledHarvest::FabledHarvestEventProto& event) const;

    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _mapObjects;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
