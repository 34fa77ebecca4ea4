#pragma once

#include "app/screens/Dialog.h"

namespace Orvex {

class Deals;
class HarvestApi;
class PlayerInventoryUpdate;

// What a hunt has brought. It stays until the server has paid for the treasure, or the player gives up for
// now.
class TreasureResults : public Dialog {
public:
    Task<> Run(int gems, std::string poiId);

private:
    Slot<Label> _foundGems{this, "foundGems"}, _yourGold{this, "yourGold"}, _problem{this, "problem"};
    Slot<Button> _exitButton{this, "exitButton"}, _laterButton{this, "laterButton"};
    Inject<Deals> _deals;
    Inject<HarvestApi> _harvestApi;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
