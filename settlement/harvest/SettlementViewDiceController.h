#pragma once

#include "app/screens/Screen.h"
#include "guide/TutorialHandController.h"
#include "settlement/harvest/ChitUi.h"
#include "settlement/harvest/DiceTossSignals.h"
#include "settlement/harvest/DiceTray.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/harvest/SettlementDiceTossErrorGuiController.h"
#include "settlement/harvest/SettlementViewRewardsCollectUi.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BoardPiece;
class BuildingApi;
class CardApi;
class Effects;
class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class MapObjects;
class PlayerInventoryUpdate;
class RobberJumper;
class SettlementActions;
class SettlementModel;
class SettlementScene;

// The dice button of a settlement leads to its dice.
class SettlementDiceButton : public Service {
public:
    void OnCreate() override;
};

// One throw in the open settlement: the dice roll, the server pays, and the player visits each tile and each
// building that gave something. Whatever happens, it ends in the settlement.
class SettlementViewDiceController : public Screen {
public:
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;
    void OnBackKey() override { Skip(); }
    void OnUpdate() override;
    void OnDestroy() override;

private:
    struct Harvest {
        Inventory::RewardsProto rewards;  // what isn't shown yet
        HarvestTables tables;
        bool isThere = false;
    };

    Task<> Play();
    void LayTray();
    Task<> ShowDice();
    Task<> ShowHand();
    void CancelTutorial();
    void TellScore(const DiceTray::Roll& roll);
    Task<> CollectGold();
    bool HasExceededDailyGoldEarning() const;
    bool InRange() const;
    bool IsInReach() const;
    void Skip();
    void Finish(bool isCollected);

    Task<> ShowRewards(std::shared_ptr<Harvest> harvest, int score);
    Task<> VisitTiles(Harvest& harvest);
    Task<> VisitRobbed(Harvest& harvest);
    // It flies out of what it comes from.
    void Give(Harvest& harvest, const Inventory::RewardsProto& part, BoardPiece* from = nullptr);
    void ShowChits(const std::vector<HexFaceIndex>& faces, size_t current);
    void LookAt(std::span<Node* const> things);
    std::vector<HexFaceIndex> FromLeftToRight(const HarvestTables& tables) const;
    Inventory::BuildingRewardsProto Shown(const HarvestTables& tables, const HexVertIndex& plot) const;
    bool CanCollectAll() const;

    Slot<TouchArea> _throwArea{this, "throwArea"};
    Slot<Label> _hint{this, "hint"};
    Slot<ChitUi> _score{this, "score"};
    Slot<Row> _chits{this, "chits"};
    Slot<Label> _goldPanel{this, "goldPanel"};
    Slot<Button> _exitButton{this, "exitButton"};
    Slot<SettlementViewRewardsCollectUi> _collect{this, "collect"};
    Slot<SettlementDiceTossErrorGuiController> _errors{this, "errors"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementActions> _actions;
    Inject<BuildingApi> _buildings;
    Inject<CardApi> _cards;
    Inject<Effects> _effects;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<MapObjects> _objects{Need::Optional};
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SoundManager> _sound;

    Ref<DiceTray> _tray;
    Ref<RobberJumper> _robber;
    Ref<TutorialHandController> _hand;  // shows how to throw, until a finger comes down
    Task<> _play, _gold, _demo;
    // Who opened the place from afar may throw from there.
    bool _wasInRange = false, _isScored = false, _finished = false, _isTutorial = false;
};

}  // namespace Orvex
