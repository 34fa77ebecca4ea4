/*
 * A screen whose state is a View, the card in the middle of the carousel and an optional plot.
 * ShowCards() fills the carousel and ends in Show(); Show() sets what is visible and calls
 * ShowCard() for the cards; ShowCard() stores the state that the confirm button passes to
 * Confirm(). Taps on the board arrive as signals and either change the plot or start Build().
 */
#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/Carousel.h"
#include "engine/core/Flow.h"
#include "settlement/SettlementSignals.h"
#include "settlement/construction/BottomButtonController.h"
#include "settlement/construction/BuildAction.h"
#include "settlement/construction/DescriptionController.h"
#include "settlement/construction/PersonalSettlementViewBuffer.h"
#include "settlement/construction/SelectFoundationsView.h"

namespace Orvex {

class BuildingCardSuggestionList;
class DevCardCollection;
class GameMasterTemplateUpdate;
class InventoryManager;
class ModuleSpawner;
class PlayerInventoryUpdate;
class QuestChainController;
class SuggestionAi;

// The player's building cards over the settlement. A card becomes a building on a free plot, or brings one
// that stands closer to its next level.
class SettlementViewBuildScreen : public ScreenFor<ToBuild> {
public:
    void OnCreate() override;
    void OnOpen(const ToBuild& what) override;
    void OnReturn() override;
    void OnBackKey() override { Back(); }

private:
    // Plots waits for a tap on a place. Empty is the value before OnOpen() and again while a build
    // or contribution runs; Back() and OnVertexSelected() do nothing in it.
    enum class View { Cards, Plots, NoFoundations, Complete, Empty };
    void Show(View view);
    void ShowCards(const std::string& current);
    void UpdateStackCounts();
    void ShowCard();
    void GoToCard(const Card::CardProto* card);
    void GoToCardFor(const HexVertIndex& plot);
    // Null if the carousel's index lies outside the list, so callers test it before use.
    const Card::CardProto* Current() const;

    void Confirm(ConfirmButtonState state);
    void Back();
    void TapCard(int index);
    void RemoveBuilding();
    Task<> TeachRemoving();
    Task<> EndPlaying();
    void OnVertexSelected(const HexVertSelectedSignal& signal);
    void OnFaceSelected(const HexFaceSelectedSignal& signal);
    Task<> Build(HexVertIndex plot);
    Task<> Contribute();

    // The card's building stands out, or the plots where it could stand.
    void Highlight();

    Slot<Carousel> _carousel{this, "carousel"};
    Slot<Panel> _panel{this, "panel"}, _complete{this, "complete"}, _noFoundations{this, "noFoundations"};
    Slot<DescriptionController> _description{this, "description"};
    Slot<BottomButtonController> _buttons{this, "buttons"};
    Slot<SelectFoundationsView> _foundations{this, "foundations"};
    Slot<BuildAction> _action{this, "action"};
    Slot<PersonalSettlementViewBuffer> _buffer{this, "buffer"};
    Slot<Column> _noCards{this, "noCards"};
    Slot<Button> _goldButton{this, "goldButton"};  // where that pays for all
    Slot<Button> _backButton{this, "backButton"}, _filterButton{this, "filterButton"},
        _closeButton{this, "closeButton"}, _removeButton{this, "removeButton"},
        _achievementsButton{this, "achievementsButton"}, _cancelButton{this, "cancelButton"},
        _growButton{this, "growButton"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<BuildingCardSuggestionList> _list;
    Inject<SuggestionAi> _suggestions;
    Inject<CardProspects> _prospects;
    Inject<DevCardCollection> _collection;
    Inject<ModuleSpawner> _guide;
    Inject<QuestChainController> _chain;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;

    View _view = View::Empty;
    bool _hidesNoCards = false;
    // Written by ShowCard() for the middle card and read when the confirm button is tapped.
    ConfirmButtonState _state = ConfirmButtonState::None;
    std::string _card;                  // the one in the middle
    // Emptied by a tap on an occupied plot and at the end of Build(), even if that built nothing.
    std::optional<HexVertIndex> _plot;  // tapped before a card was chosen
    // Members, so that ShowCard() can see whether one still runs and Confirm() can stop the hint.
    Flow _lesson, _hint;
};

}  // namespace Orvex
