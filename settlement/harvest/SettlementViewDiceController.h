#pragma once

#include <deque>

#include "app/screens/Screen.h"
#include "guide/ModuleSpawner.h"
#include "settlement/harvest/DiceTossSignals.h"
#include "settlement/harvest/DiceTray.h"
#include "settlement/harvest/HarvestTables.h"
#include "settlement/harvest/SettlementViewRewardsCollectUi.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class BuildingApi;
class CardApi;
class GameMasterTemplateUpdate;
class InventoryApi;
class InventoryManager;
class PlayerInventoryUpdate;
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
    };

    Task<> Play();
    void LayTray();
    bool HasExceededDailyGoldEarning() const;
    void Skip();
    void Finish(bool isCollected);

    Task<> ShowRewards(std::shared_ptr<Harvest> harvest, int score);
    Task<> VisitTiles(Harvest& harvest);
    Task<> VisitRobbed(Harvest& harvest);
    void Give(Harvest& harvest, const Inventory::RewardsProto& part);
    void LookAt(std::span<Node* const> things);
    std::vector<HexFaceIndex> FromLeftToRight(const HarvestTables& tables) const;
    Inventory::BuildingRewardsProto Shown(const HarvestTables& tables, const HexVertIndex& plot) const;
    bool CanCollectAll() const;

    void FollowFinger(const Touch& touch);
    void LetGo(const Touch& touch);

    Slot<TouchArea> _throwArea{this, "throwArea"};
    Slot<Label> _hint{this, "hint"}, _score{this, "score"};
    Slot<Button> _exitButton{this, "exitButton"};
    Slot<SettlementViewRewardsCollectUi> _collect{this, "collect"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementActions> _actions;
    Inject<BuildingApi> _buildings;
    Inject<CardApi> _cards;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<ModuleSpawner> _modules;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<SoundManager> _sound;

    Ref<DiceTray> _tray;
    TutorialHand _hand;  // shows how to throw, until a finger comes down
    std::deque<std::pair<double, glm::vec2>> _finger;  // where it was, and when
    Task<> _play;
    bool _finished = false;
};

}  // namespace Orvex
