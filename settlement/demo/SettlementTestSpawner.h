#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

class Map;
class MapObjects;
class PlayerAvatarMovementController;

// Developers put a made-up settlement on the map, to the north of the player, and look around in it: one of
// each level, or the board of content/settlement/AllTiles.json. `open SettlementTestSpawner; press level5`
class SettlementTestSpawner : public Screen {
public:
    void OnCreate() override;

private:
    Task<> Spawn(int level);

    Slot<Row> _levels{this, "levels"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<Map> _map;
    Inject<MapObjects> _objects;
    Inject<PlayerAvatarMovementController> _player;
};

}  // namespace Orvex
