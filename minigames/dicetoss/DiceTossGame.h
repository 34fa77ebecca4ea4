/*
 * A screen that opens with one card item and is also, through its second base, the game its own
 * dice report to, so calls from the screen system and from the dice meet in the same object. Both
 * sides share the list of dice, the lead die, the count of finished ones and the flag that says
 * whether the player may leave. Several steps are coroutines that can pause while frames go on, so
 * this state may have changed by the time they resume.
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/startup/LoadingGraphic.h"
#include "minigames/dicetoss/IDiceMinigameGenerator.h"
#include "minigames/dicetoss/MinigameResults.h"
#include "minigames/widgets/SeasonBonus.h"

namespace Engine {
class Files;
class StoredSettings;
}  // namespace Engine

namespace Orvex {

class CommonSkipButton;
class DiceMinigameOrvex;
class DiceStage;
class DiceTossCards;
class GameMasterTemplateUpdate;
class OrvexTelemetry;
class QuestChainController;
class SeasonUtility;
class TutorialHandController;
struct TossCounts;

// A card is played: its dice are thrown at an island, one after the other, and bring what they come to lie
// on.
inline constexpr ScreenId<Inventory::CardItemProto> kDiceTossGame{"DiceTossGame"};

class DiceTossGame : public ScreenFor<Inventory::CardItemProto>, public IDiceMinigameGenerator {
public:
    void OnCreate() override;
    void OnOpen(const Inventory::CardItemProto& card) override;
    // Coming back from a screen that lay on top, such as the settings, needs no work: dice that
    // were thrown stay thrown and the game goes on where it was.
    void OnReturn() override {}
    void OnBackKey() override;
    void OnDestroy() override;

    void DieFinished(DiceMinigameDiceController& die) override;
    DiceMinigameDiceController* LeadDie() const override { return _lead.Get(); }
    DiceMinigameCameraController& CameraController() const override;
    void SetLeadDie(DiceMinigameDiceController& die) override;
    void HandleDieThrown(DiceMinigameDiceController& die, const glm::vec3& velocity) override;
    // One player throws here and the dice stay where they land.
    bool IsDiceRaid() const override { return false; }
    void ReadyNextDie() override;
    void RunCameraZoom() override;

    // This is the live list and no copy, so iterators into it don't outlast a change to the
    // vector.
    const std::vector<Ref<DiceMinigameDiceController>>& Dice() const { return _dice; }

private:
    // The card is taken by value because a coroutine can outlive the call that starts it, and a
    // reference might dangle after the first pause.
    Task<> Play(Inventory::CardItemProto card);
    Task<std::string> PlayCard(Inventory::CardItemProto item);
    Task<> TryAgain(bool hasHitDesert);
    void EndCard();
    void LayTable(const Card::CardProto& card);
    void AddDice(int count);
    void ShowResources();
    void SlideResources(bool in);
    Task<> ShowHow();
    void ForgetHow();
    TossCounts Score(Iap::DiceTossMinigameRequestProto& toss);
    void Pay(const DiceMinigameDiceController& die, const Iap::DiceTossMinigameRollProto& roll);
    void BumpBoard();
    bool IsFirst() const;
    bool HasDone(const char* step) const;
    void Record(const std::string& step);

    // The tests look up some of these names, such as "hint" and "closeButton", so a name can't
    // change here alone.
    Slot<Element> _header{this, "header"};
    Slot<Row> _resources{this, "resources"};
    Slot<Label> _hint{this, "hint"};
    Slot<SeasonBonus> _bonus{this, "bonus"};
    Slot<LoadingDots> _spinner{this, "spinner"};
    Slot<MinigameResults> _results{this, "results"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<CardApi> _cards;
    Inject<CommonSkipButton> _skip;
    Inject<DiceTossCards> _counter;
    Inject<Files> _files;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    // The only dependency that may be absent, so its uses have to allow for that.
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<QuestChainController> _chain;
    Inject<SeasonUtility> _season;
    Inject<StoredSettings> _settings;
    Ref<DiceStage> _stage;
    Ref<TutorialHandController> _hand;
    Ref<DiceMinigameDiceController> _lead;
    std::vector<Ref<DiceMinigameDiceController>> _dice;
    size_t _finished = 0;
    bool _mayLeave = true;  // dice that have been thrown are not left behind
    bool _isTutorial = false, _hasDragged = false;
    Task<> _how;
    glm::vec2 _home{0};  // of the resources
    Tween _slide;
};

}  // namespace Orvex
