#pragma once

#include "engine/core/Component.h"

namespace Orvex {

class NewGame;
class PlayerApi;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;

// The player is in the world, with all that they have chosen before.
struct PlayerLoadedSignal {};

// Brings what a newcomer has chosen to the server: looks, if need be any, and a faction.
class LoadPlayer : public Component {
public:
    void OnCreate() override;
    void OnStart() override { Load(); }

private:
    Task<> Load();

    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerApi> _playerApi;
    Inject<NewGame> _newGame;
};

}  // namespace Orvex
