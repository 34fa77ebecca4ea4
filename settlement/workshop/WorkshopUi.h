#pragma once

#include "app/screens/Screen.h"
#include "guide/ModuleSpawner.h"
#include "protocol/Forward.h"
#include "settlement/workshop/SoloSettlementPicture.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex {

class BottomLockupController;
class CardApi;
class InventoryManager;
class LoadingDots;
class OwnPlaces;
class PlayerApi;
class PlayerInventoryUpdate;
class QuestChainController;
class ScreenHistoryManager;
struct IPoiDepletedTimer;

// The home of newcomers, around their own settlement. It leads through the first games and the first harvest,
// and ends when the map is open.
class WorkshopUi : public Screen {
public:
    void OnJoin() override;
    void OnCreate() override;
    void OnOpen() override;
    void OnReturn() override;
    void OnBackKey() override {}
    void OnUpdate() override;
    void OnDisable() override { _hand.reset(); }  // others may need it
    void OnDestroy() override;

private:
    Task<> SpawnSoloSettlement();
    void ShowSoloSettlement();
    void OnSoloSettlementClicked();
    void OnInventoryUpdated();
    void StopWaiting(bool isThere);

    // Whether the player is asked for their position now.
    bool CheckGpsTutorial();
    bool LeaveIfMapIsOpen();
    void CheckTutorials();
    void CheckFirstGame();
    Task<> PlayDiceMinigame();
    Task<> PraiseFirstGame();
    Task<> AnimateHarvestDice();

    bool IsCurrent() const;
    bool CanStart(const char* step) const;
    const Inventory::QuestStatusProto* FindQuest(std::string_view id) const;
    bool IsNew(const Inventory::QuestStatusProto& quest) const;
    void PointAt(Node* target, float delay = 1);
    void TutorialHandClickSettlement();

    Slot<SoloSettlementPicture> _soloSettlement{this, "soloSettlement"};
    Slot<Button> _soloSettlementButton{this, "soloSettlementButton"};
    Slot<LoadingDots> _spinner{this, "spinner"};
    Slot<Element> _error{this, "error"};
    Slot<Button> _errorCloseButton{this, "errorCloseButton"};

    Inject<BottomLockupController> _lockup;
    Inject<CardApi> _cards;
    Inject<InventoryManager> _inventoryManager;
    Inject<IPoiDepletedTimer> _timer;
    Inject<ModuleSpawner> _modules;
    Inject<OwnPlaces> _places;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<QuestChainController> _chain;
    Inject<ScreenHistoryManager> _history;
    Inject<StoredSettings> _stored;

    std::string _shown;  // the settlement as it is in the picture
    bool _isPlacing = false, _isHandAtSettlement = false;
    float _waitsUntil = 0;  // for the settlement, after a tap
    std::optional<TutorialHand> _hand;
    Flow _minigame, _afterMinigame;
    Task<> _harvestHint;
};

}  // namespace Orvex
