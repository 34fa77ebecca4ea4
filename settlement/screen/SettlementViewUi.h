/*
 * Declares the screen shown for one MapEntity while its settlement is open. Its widgets are Slots
 * bound by name, its services are injected, and entering, loading and closing are Tasks, so they
 * may still be running when the call that began them has returned. The flags and optional values
 * at the end are state shared by these methods, and the current mode is kept in one State that
 * ChangeState switches from inside or outside. Board taps and suggestions reach the screen as the
 * same face and vertex signals.
 */
#pragma once

#include "app/screens/Screen.h"
#include "settlement/SettlementSignals.h"
#include "settlement/harvest/SettlementDiceTossButton.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}
namespace Orvex::UI {
class UITimer;
}

namespace Orvex {

// Names are enough here because this header holds these types only in Slot, Inject and Ref; code
// that calls into them has to include their headers.
class BoostBar;
class BuildingApi;
class ChitFlipperButton;
class Effects;
class FabledHarvestSuggestionButton;
class GameMasterTemplateUpdate;
class IntroTutorial;
class IntroTutorialTown;
class InventoryManager;
class LoadingDots;
class MapObjects;
class MayorButton;
class MusicManager;
class PingApi;
class PlayerApi;
class PlayerInventoryUpdate;
class ScreenHistoryManager;
class SettlementActions;
class SettlementHarvestBuildingButton;
class SettlementScene;
class SettlementTutorials;
class SettlementViewSceneDirector;
class SuggestedActionButton;
class SuggestionAi;
class TotemFrameOverlayUi;
class TotemsController;
class VpBanner;
struct IPoiDepletedTimer;

// Lies over the open settlement. Opening the screen enters it: a faction's, the player's hometown or the
// player's first one.
class SettlementViewUi : public ScreenFor<MapEntity> {
public:
    enum class State { Main, Focused, BuildGrow, CollectRewards, TotemExit, Wildcard };
    State CurrState() const { return _state; }
    void ChangeState(State state);

    void OnCreate() override;
    void OnOpen(const MapEntity& place) override;
    void OnReturn() override;
    void OnBackKey() override;
    void OnDestroy() override;

private:
    // The place comes by value, so a task that is still running after OnOpen has returned works on
    // its own copy and not on the caller's reference.
    Task<> Enter(MapEntity place);
    Task<bool> Load(MapEntity place);
    // Whoever is there through the totem is asked first.
    void ExitSettlement();
    Task<> CloseSettlement();

    void Build(ToBuild what);
    void Grow();
    void GoToMain();
    bool IsLocalRegion() const;
    // Such a signal needn't come from a finger on the board: SuggestedActionButton::Follow fires
    // it too, with a default HexFaceIndex when the town hall is meant.
    void OnFaceSelected(const HexFaceSelectedSignal& signal);
    // Follow in SuggestedActionButton fires this signal as well and then fills in the card id of
    // the suggestion along with the vertex.
    void OnVertexSelected(const HexVertSelectedSignal& signal);

    void PlayMusic();
    void BeginTutorials();
    void FrameTotem();
    void ShowButtons();
    void OfferWildcard();
    void ShowDiceStatus();
    void CheckRange();
    void OfferHarvest();
    // Says why nothing happens.
    void Notify(std::string text);
    void HarvestDice();
    Task<> SetCollapsed(bool isCollapsed);
    Tween SlideButtons(bool isIn);
    bool IsMaxLevel() const;
    bool CanBuild() const;

    // The strings are the names of the widgets. Tests press buttons such as exitButton and
    // buildButton by the same names, so a rename has to reach them too.
    Slot<Label> _title{this, "title"}, _growHint{this, "growHint"};
    Slot<VpBanner> _scores{this, "scores"};
    Slot<Row> _buttons{this, "buttons"};
    Slot<Panel> _trade{this, "trade"};
    Slot<Label> _tradeRate{this, "tradeRate"}, _ownRate{this, "ownRate"};  // without a trade button
    Slot<Label> _localRegion{this, "localRegion"};
    Slot<UI::UITimer> _timer{this, "timer"};
    Slot<Button> _exitButton{this, "exitButton"}, _backButton{this, "backButton"};
    Slot<Button> _buildButton{this, "buildButton"}, _growButton{this, "growButton"},
        _tradeButton{this, "tradeButton"};
    Slot<SettlementDiceTossButton> _harvestDiceButton{this, "harvestDiceButton"};
    // Suggests nothing until StandBeside has given it the build, grow and dice buttons, because it
    // skips an action whose button is null or hidden.
    Slot<SuggestedActionButton> _suggestedAction{this, "suggestedAction"};
    Slot<FabledHarvestSuggestionButton> _fabledHarvest{this, "fabledHarvest"};
    Slot<Button> _collapseButton{this, "collapseButton"}, _roadsButton{this, "roadsButton"},
        _infoButton{this, "infoButton"};
    Slot<SettlementHarvestBuildingButton> _harvestBuildingButton{this, "harvestBuildingButton"};
    Slot<MayorButton> _mayorButton{this, "mayorButton"};
    Slot<BoostBar> _boosts{this, "boosts"};
    Slot<ChitFlipperButton> _chitFlipper{this, "chitFlipperButton"};
    Slot<Element> _totemExit{this, "totemExit"};
    Slot<Button> _totemExitButton{this, "totemExitButton"}, _totemCancelButton{this, "totemCancelButton"};
    Slot<Label> _outOfRange{this, "outOfRange"}, _notice{this, "notice"};
    Slot<LoadingDots> _loading{this, "loading"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<ScreenHistoryManager> _screens;
    Inject<SuggestionAi> _suggestions;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PingApi> _ping;
    // This service and the next two are optional, so test them for null before use.
    Inject<IPoiDepletedTimer> _depleted{Need::Optional};
    Inject<MapObjects> _objects{Need::Optional};
    Inject<TotemsController> _totems{Need::Optional};
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerApi> _playerApi;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<BuildingApi> _buildings;
    Inject<Effects> _effects;
    Inject<MusicManager> _music;
    Tween _noticeEnd;
    Ref<TotemFrameOverlayUi> _totemFrame;
    Ref<SettlementTutorials> _tutorials;
    Inject<IntroTutorial> _introTutorial;
    Ref<IntroTutorialTown> _introTown;

    Ref<Node> _board;                         // of this visit
    // Empty while no panel is open. A default HexFaceIndex couldn't mark that, since it is the
    // town hall's face.
    std::optional<HexFaceIndex> _chosenTile;  // whose panel is open
    // Starts as Focused, not Main, so CurrState() reports Focused until the state is first set.
    State _state = State::Focused;
    bool _isReady = false, _isCollapsed = false;
    bool _isTooFast = false, _isFarAway = false, _isLeaving = false;
    bool _inRange = true, _forcedOpen = true;  // entered from elsewhere than the map
};

}  // namespace Orvex
