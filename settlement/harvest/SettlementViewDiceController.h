#pragma once

#include "app/screens/Screen.h"
#include "dice/DiceTray.h"
#include "guide/TutorialHandController.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/ChitUi.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/harvest/IDiceTossARManager.h"
#include "settlement/harvest/SettlementDiceTossErrorGuiController.h"

namespace Orvex {

class Effects;
class InventoryApi;
class InventoryManager;
class MapObjects;
class PlayerProfileManager;
class SettlementActions;
class SettlementModel;
class SettlementScene;

// The dice button of a settlement leads to its dice.
class SettlementDiceButton : public Service {
public:
    void OnCreate() override;
};

// One throw in the open settlement: the dice roll, the server pays, and the player sees what it has brought.
// Whatever happens, it ends in the settlement.
class SettlementViewDiceController : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override;
    void OnBackKey() override { Skip(); }
    void OnUpdate() override;
    void OnDestroy() override;

private:
    struct Harvest {
        Inventory::RewardsProto rewards;
        HarvestTables tables;
        bool isThere = false;
    };

    Task<> Play();
    Task<> FindGround();
    void LayTray();
    Task<> ShowDice();
    Task<> ShowHand();
    void CancelTutorial();
    void TellScore(const DiceTray::Roll& roll);
    Task<> CollectGold();
    bool InRange() const;
    bool IsInReach() const;
    void Skip();
    void Finish(bool isCollected);

    Task<> ShowRewards(std::shared_ptr<Harvest> harvest, DiceTray::Roll roll);
    void ExitGameAnim();
    void ReturnToTown();
    void RemoveTray();

    Slot<TouchArea> _throwArea{this, "throwArea"};
    Slot<Label> _hint{this, "hint"}, _lookAround{this, "lookAround"};
    Slot<ChitUi> _score{this, "score"};
    Slot<Label> _goldPanel{this, "goldPanel"};
    Slot<Button> _exitButton{this, "exitButton"};
    Slot<SettlementDiceTossErrorGuiController> _errors{this, "errors"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementActions> _actions;
    Inject<Effects> _effects;
    Inject<IDiceTossARManager> _ar{Need::Optional};
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _objects{Need::Optional};
    Inject<PlayerProfileManager> _profile;
    Inject<SoundManager> _sound;

    Ref<DiceTray> _tray;
    Ref<TutorialHandController> _hand;  // shows how to throw, until a finger does
    Task<> _play, _gold, _demo;
    // Who opened the place from afar may throw from there.
    bool _isOnBoard = true, _wasInRange = false, _isScored = false, _finished = false, _isTutorial = false,
         _isBack = false;
};

}  // namespace Orvex
