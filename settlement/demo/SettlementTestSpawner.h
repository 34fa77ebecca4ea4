#pragma once

#include "app/screens/Screen.h"
#include "settlement/harvest/DiceSpawner.h"

namespace Orvex {

class Map;
class MapObjects;
class PlayerAvatarMovementController;
class SettlementScene;

// Developers put a made-up settlement on the map, to the north of the player, and look around in it: one of
// each level, or the board of content/settlement/AllTiles.json. Outposts stand around it, whose panels open
// with a tap. `open SettlementTestSpawner; press level5`
// Beside that stand the labels of tiles, and a button for as long as the player's hometown can be harvested.
class SettlementTestSpawner : public Screen {
public:
    void OnCreate() override;

private:
    Task<> Spawn(int level);
    void StandOutposts(int ring);

    void ShowChits();

    Slot<Row> _levels{this, "levels"}, _chits{this, "chits"};
    Slot<DiceSpawner> _diceSpawner{this, "diceSpawner"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<Map> _map;
    Inject<MapObjects> _objects;
    Inject<PlayerAvatarMovementController> _player;
    Inject<SettlementScene> _scene;
};

}  // namespace Orvex
