/*
 * Keeps the state of one tile's purchase: the face it was opened for, the number of contributions
 * chosen and the task that pays. OnOpen sets the face, Choose the number, and Contribute reads
 * both, so OnOpen has to come before anything is drawn or bought.
 */
#pragma once

#include "settlement/SettlementSignals.h"
#include "settlement/focus/FocusedView.h"
#include "settlement/grow/SettlementGrowController.h"
#include "settlement/grow/SettlementGrowProgressBar.h"
#include "settlement/screen/TileViewBuffer.h"
#include "world/hud/GoldButton.h"
#include "world/hud/ToasterGrowComplete.h"

namespace Orvex {

class Effects;
class GameMasterTemplateUpdate;
class InventoryApi;
class PlayerInventoryUpdate;

// The panel of a tile that can be bought: with cards of each resource, in several gifts, or in a hometown
// with gold.
class TileFocusedView : public FocusedView {
public:
    void OnCreate() override;
    void OnOpen(const InFocus& tile) override;
    // Draws everything from the present balances, which also puts the number of contributions back
    // to the highest that can be paid.
    void OnReturn() override { ShowTile(); }
    void OnDestroy() override;

private:
    void ShowTile();
    void ShowForCards();
    void ShowForGold();
    void Choose(int contributions);
    int Missing() const;
    Task<> Contribute();
    void Celebrate();
    void OnExitClicked() override;
    void Reset() override { ShowTile(); }

    // _gold shows what the player owns; the price stands on _goldButton.
    Slot<Label> _text{this, "text"}, _count{this, "count"}, _gold{this, "gold"};
    Slot<SettlementGrowProgressBar> _progress{this, "progress"};
    Slot<SettlementGrowController> _grow{this, "grow"};
    Slot<Row> _amount{this, "amount"};
    Slot<Button> _subtractButton{this, "subtractButton"}, _addButton{this, "addButton"},
        _contributeButton{this, "contributeButton"}, _getResourcesButton{this, "getResourcesButton"};
    Slot<GoldButton> _goldButton{this, "goldButton"};
    Slot<ToasterGrowComplete> _toasterGrow{this, "toasterGrow"};
    Slot<TileViewBuffer> _buffer{this, "buffer"};

    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryApi> _inventoryApi;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<Effects> _effects;

    HexFaceIndex _face;
    // At least 1, even when nothing can be paid.
    int _contributions = 1;
    // Kept so that the currency handler can ask whether a purchase is running.
    Task<> _contributing;
};

}  // namespace Orvex
