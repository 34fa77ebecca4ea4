#pragma once

#include "engine/core/Flow.h"
#include "engine/core/Node.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class InventoryApi;
class InventoryManager;
class Map;
class OwnPlaces;
class PlayerApi;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class QuestChainController;
class ScreenHistoryManager;

// How the game begins: the film, Wendra, who builds a whole town around herself, and the choice of a faction.
// Broken off, it begins anew. Whoever knows all that floats down to their place, once a day.
class Opening : public Component {
public:
    void OnStart() override { _play = Play(); }

private:
    Task<> Play();
    Task<> WelcomeBack();
    bool CanSkip() const;  // the film; whoever can't sees it each time
    Task<> ShowFilm(bool isFirst);
    Task<> WendraResources();
    Task<> ChooseFaction();
    // What the first building needs. Tried until the player has it.
    Task<> SilentUnlock();

    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<Map> _map;
    Inject<Node> _scene;
    Inject<OwnPlaces> _places;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _screens;
    Inject<StoredSettings> _stored;
    Task<> _play;
};

}  // namespace Orvex
