#pragma once

#include "app/screens/Screen.h"
#include "economy/widgets/CostResourcesUi.h"
#include "protocol/Forward.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

class CardApi;
class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerInventoryUpdate;
class PlayerProfileManager;

// What is still missing for a price, and the ways to it. It closes when nothing is.
class GetResources : public ScreenFor<Resource::CurrencyProto> {
public:
    void OnCreate() override;
    void OnOpen(const Resource::CurrencyProto& cost) override;
    void OnEnable() override;
    void OnDestroy() override;

private:
    void Refresh();
    void PlayMinigame();
    // The first dice game that the player holds.
    const Inventory::CardItemProto* BestMinigame() const;

    Slot<CostResourcesUi> _missing{this, "missing"};
    Slot<Label> _notice{this, "notice"};
    Slot<Button> _closeButton{this, "closeButton"}, _playButton{this, "playButton"},
        _shopButton{this, "shopButton"}, _bankButton{this, "bankButton"}, _wendraButton{this, "wendraButton"};
    Inject<CardApi> _cards;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    std::optional<Resource::CurrencyProto> _cost;
};

}  // namespace Orvex
