#pragma once

#include "world/objects/MapObjects.h"

namespace Orvex {

class InventoryManager;
class MapMoments;

// What stood where it may not is given back once the player looks at the map.
class InvalidPlacementWatch : public Service {
public:
    void OnCreate() override;

private:
    bool HasInvalidSettlement() const;
    Task<> GiveBack();

    Inject<InventoryManager> _inventoryManager;
    Inject<MapMoments> _moments;
    std::vector<SpawnedInvalidPlacement> _found;
};

}  // namespace Orvex
