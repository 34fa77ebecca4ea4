#pragma once

#include "app/screens/Screen.h"
#include "protocol/Forward.h"

namespace Orvex {

class InventoryManager;
class IPlayerApi;

// A tile of the board shall become a wildcard: the choice begins, and ends with a tile or, without one, with
// nothing. Whoever shows the settlement begins it, opens the screen and hears the end.
struct ChitFlipperBoost {
    bool Begin = false;
    bool AsMayor = false;
    std::string TileId = {};  // "1,-2,1"
};
// A tile was tapped meanwhile; null where there is none yet.
struct ChitFlipperTileTapped {
    std::string TileId;
    const Rpc::HexTileProto* Tile;
};

// The player chooses a tile for the wildcard: one that his faction has bought.
class ChitFlipperPlacementScreen : public Screen {
public:
    void OnCreate() override;
    void OnBackKey() override { End(""); }

private:
    void OnTile(const ChitFlipperTileTapped& signal);
    void End(std::string tileId);

    Slot<Label> _message{this, "message"};
    Slot<Button> _cancelButton{this, "cancelButton"}, _confirmButton{this, "confirmButton"};
    Inject<IPlayerApi> _playerApi;
    std::string _selected;
};

}  // namespace Orvex
