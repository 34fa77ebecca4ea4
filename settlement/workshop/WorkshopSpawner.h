#pragma once

#include "engine/core/Scoped.h"

namespace Orvex {

class IPlayerApi;
class InventoryManager;

// Takes newcomers from the world to the workshop, until the map is open to them.
class WorkshopSpawner : public Service {
public:
    bool InsideWorkshop() const;
    void OnCreate() override;

private:
    // Somebody has to play the dice games and to show the quests that open the map.
    bool HasWayOut() const;

    Inject<InventoryManager> _inventoryManager;
    Inject<IPlayerApi> _playerApi;
};

}  // namespace Orvex
