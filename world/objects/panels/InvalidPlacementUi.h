#pragma once

#include "app/screens/Screen.h"
#include "economy/cards/CardView.h"
#include "world/objects/MapObjects.h"

namespace Orvex {

class Deals;
class InventoryApi;
class InventoryManager;

inline constexpr ScreenId<SpawnedInvalidPlacement> kInvalidPlacement{"InvalidPlacement"};

// What stood where it may not comes back to the player, with something for the trouble; one kind after the
// other.
class InvalidPlacementUi : public ScreenFor<SpawnedInvalidPlacement> {
public:
    // Not yet given back.
    static bool IsNeeded(const InventoryManager& inventory, const SpawnedInvalidPlacement& placement);

    void OnCreate() override;
    void OnOpen(const SpawnedInvalidPlacement& placement) override;
    void OnReturn() override { Next(); }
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

}  // namespace Orvex
