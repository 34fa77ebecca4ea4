#pragma once

#include "app/screens/Screen.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class Deals;
class GameMasterTemplateUpdate;
class InventoryManager;
class PlayerInventoryUpdate;
class ScreenHistoryManager;

// What the player had no room for becomes research points, or as much of it as fits by now becomes theirs.
Task<> CollectLostRewards(Scoped& by, bool salvage);

// What the player had no room for: it becomes research points, or waits until there is room. Whenever the
// player comes back from making some, the server is asked for it.
class LostRewards : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnEnable() override;

private:
    void Refresh();
    Task<> Collect(bool salvage);

    Slot<Grid> _rewards{this, "rewards"};
    Slot<Label> _worth{this, "worth"};
    Slot<Button> _salvageButton{this, "salvageButton"}, _inventoryButton{this, "inventoryButton"},
        _cardRoomButton{this, "cardRoomButton"}, _resourceRoomButton{this, "resourceRoomButton"},
        _closeButton{this, "closeButton"};
    Inject<Deals> _deals;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _history;
    bool _isAway = false;
};

}  // namespace Orvex
