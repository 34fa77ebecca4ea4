/*
 * Declares the screen for paying towards a single tile, whose index is kept in _face between
 * opening and leaving. The number of contributions chosen is shared state as well, so showing the
 * price, changing the amount and paying have to agree on it. Paying, dealing and celebrating are
 * Tasks and can outlast the call that starts them.
 */
#pragma once

#include "app/screens/Screen.h"
#include "engine/ui/Widgets.h"
#include "settlement/SettlementSignals.h"
#include "world/hud/GoldButton.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class Effects;
class GameMasterTemplateUpdate;
class InventoryApi;
class PlayerInventoryUpdate;
class SettlementActions;
class SettlementScene;
class SettlementViewSceneDirector;
class SoundManager;

// The panel of a tile that can be bought: with cards of each resource, in several gifts, or in a hometown
// with gold. Opened with the tile's HexFaceIndex.
class TileFocusedView : public Screen {
public:
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;
    // The back key takes the same way out as other calls of Leave, so work needed on leaving
    // belongs there.
    void OnBackKey() override { Leave(); }
    void OnDestroy() override;

private:
    void ShowTile();
    void ShowForCards();
    void ShowForGold();
    void Choose(int contributions);
    int Missing() const;
    Task<> Contribute();
    Task<> Deal();
    Task<> Celebrate();
    void Leave();

    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _count{this, "count"}, _reward{this, "reward"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Row> _price{this, "price"}, _amount{this, "amount"};
    Slot<Button> _closeButton{this, "closeButton"}, _subtractButton{this, "subtractButton"},
        _addButton{this, "addButton"}, _contributeButton{this, "contributeButton"},
        _getResourcesButton{this, "getResourcesButton"};
    Slot<GoldButton> _goldButton{this, "goldButton"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryApi> _inventoryApi;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<SoundManager> _sound;
    Inject<Effects> _effects;
    Inject<PlatformAPI::LocalizationManager> _texts;

    HexFaceIndex _face;
    // Starts at 1, so a single contribution is selected before the player changes the amount.
    int _contributions = 1;
};

}  // namespace Orvex
