#pragma once

#include "app/screens/Screen.h"
#include "economy/cards/CardView.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

class Deals;
class InventoryApi;
class InventoryManager;

// What stood where it may not comes back to the player, with something for the trouble; one kind after the
// other.
class InvalidPlacementUi : public Screen {
public:
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;
    void OnBackKey() override {}  // it has to be taken back

private:
    Task<> Claim();
    void Next();

    Slot<CardView> _card{this, "card"};
    Slot<Label> _text{this, "text"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<InventoryApi> _inventoryApi;
    std::vector<SpawnedInvalidPlacement> _queue;
};

// Opens it once the player looks at the map.
class InvalidPlacementWatch : public Service {
public:
    void OnCreate() override { On(&InvalidPlacementWatch::OnInvalid); }

private:
    Task<> OnInvalid(const SpawnedInvalidPlacement& signal);
    Inject<InventoryManager> _inventory;
};

}  // namespace Orvex
