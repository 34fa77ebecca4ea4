#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/Carousel.h"
#include "settlement/SettlementSignals.h"
#include "settlement/board/ConfirmButtonState.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}
namespace Orvex::Card {
class CardProto;
}

namespace Orvex {

class BuildingApi;
class BuildingCardSuggestionList;
class CraftingUtility;
class GameMasterTemplateUpdate;
class PlayerInventoryUpdate;
class SettlementActions;
class SettlementScene;
class SettlementViewSceneDirector;

// The player's building cards over the settlement. A card becomes a building on a free plot, or brings one
// that stands closer to its next level. Opened with the id of a card, or with what was tapped: the
// HexVertIndex of a plot, or the town hall's HexFaceIndex.
class SettlementViewBuildScreen : public Screen {
public:
    void OnCreate() override;
    void OnOpen(const OpenScreenSignal& signal) override;
    void OnBackKey() override;

private:
    enum class View { Cards, Plots, Empty };
    void Show(View view);
    void ShowCards(const std::string& current);
    void ShowCard();
    void ShowProgress(int made, int needed, int level);
    void Choose(int contributions);
    void Highlight();
    BuildingCardStatus StatusOf(const Card::CardProto& card) const;

    Task<> Confirm();
    void Back();
    void OnVertexSelected(const HexVertSelectedSignal& signal);
    void OnFaceSelected(const HexFaceSelectedSignal& signal);
    Task<> Build(HexVertIndex plot);
    Task<> Contribute();
    Task<> ShowResult(std::string text, glm::vec3 place, int points);
    Task<> Remove();

    const Card::CardProto* Current() const;
    // The player's building of that card; null when there is none here.
    const Rpc::BuildPlotProto* PlotOf(const Card::CardProto& card) const;
    std::vector<std::string> Copies(const Card::CardProto& card) const;
    // Copies that are still needed for the next level.
    int Missing(const Card::CardProto& card) const;
    int PointsFor(const Card::CardProto& card, int contributions, int newLevel) const;

    Slot<Carousel> _carousel{this, "carousel"};
    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _count{this, "count"}, _hint{this, "hint"},
        _result{this, "result"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Button> _backButton{this, "backButton"}, _subtractButton{this, "subtractButton"},
        _confirmButton{this, "confirmButton"}, _addButton{this, "addButton"},
        _removeButton{this, "removeButton"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<BuildingCardSuggestionList> _list;
    Inject<BuildingApi> _buildings;
    Inject<CraftingUtility> _crafting;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;

    View _view = View::Empty;
    ConfirmButtonState _state = ConfirmButtonState::None;
    std::optional<HexVertIndex> _plot;  // tapped before a card was chosen
    int _contributions = 1;
};

}  // namespace Orvex
