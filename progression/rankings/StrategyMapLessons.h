#pragma once

#include "engine/core/Node.h"
#include "engine/core/Task.h"

namespace Engine {
class Button;
}

namespace Orvex {

class GameMasterTemplateUpdate;
class InventoryManager;
class LocalMap;
class LocalMapMarkers;
class ModuleSpawner;
class QuestChainController;

// What the guide tells of the strategy map: what it is good for, and then how to find a settlement on it.
class StrategyMapLessons : public Component {
public:
    // The one that is due, if any.
    Task<> Teach(LocalMap& map, LocalMapMarkers& markers, Button& filterButton);
    // What the player can do with a place on it, the first time that they look at one.
    Task<> PointAt(Button& offered);

private:
    bool IsDone(const char* step) const;
    Task<> ShowSurroundings(LocalMap& map, LocalMapMarkers& markers);

    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _chain;
};

}  // namespace Orvex
