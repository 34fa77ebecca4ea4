#pragma once

#include "engine/core/Scoped.h"
#include "protocol/Forward.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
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

private:
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
