#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/Carousel.h"
#include "engine/core/Flow.h"
#include "settlement/SettlementSignals.h"
#include "settlement/board/ConfirmButtonState.h"
#include "settlement/build/BuildingCompleteResultsView.h"
#include "settlement/build/DeckListView.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}
namespace Orvex::Card {
class CardProto;
}

namespace Orvex {

class BuildingTrackerApi;
class GameMasterTemplateUpdate;
class InventoryManager;
class ModuleSpawner;
class OrvexTelemetry;
class PlayerApi;
class PlayerInventoryUpdate;
class QuestChainController;
class SettlementActions;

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
    void ShowNotice();
    void ShowOffer(const Card::CardProto& card, const BuildingCardStatus& status);
    std::string TextFor(const char* text, const Card::CardProto& card,
                        const BuildingCardStatus& status) const;
    void ShowProgress(const Card::CardProto& card);
    void ShowBenefits(const Card::CardProto& card, const BuildingCardStatus& status);
    void Choose(int contributions);
    void Highlight();
    void PointAt(std::span<Node* const> plots);
    BuildingCardStatus StatusOf(const Card::CardProto& card) const;

    Task<> Confirm();
    void Back();
    void TapCard(int index);
    Task<> TeachRemoving();
    void OnVertexSelected(const HexVertSelectedSignal& signal);
    void OnFaceSelected(const HexFaceSelectedSignal& signal);
    Task<> Build(HexVertIndex plot);
    Task<> Contribute();
    // The cards leave the player's hand.
    Task<> PlayCards(int count);
    // What the player has done for the town, and whether something new stands there.
    struct Deed {
        std::string card, building;
        HexVertIndex plot;
        int cards = 1, level = 0;  // of the building before
        int pointsPerCard = 0;
    };
    Deed DeedWith(const Card::CardProto& card, int cards) const;
    Task<> Finish(Deed deed, int level);
    void AwardVictoryPoints(int points);
    void Record(const std::string& building);

    const Card::CardProto* Current() const;
    // The player's building of that card; null when there is none here.
    const Rpc::BuildPlotProto* PlotOf(const Card::CardProto& card) const;
    std::vector<std::string> Copies(const Card::CardProto& card) const;
    // Copies that are still needed for the next level.
    int Missing(const Card::CardProto& card) const;
    int LevelOf(const Card::CardProto& card) const;
    std::string TownHallCard() const;
    bool IsSoloSettlementComplete() const;

    Slot<Carousel> _carousel{this, "carousel"};
    Slot<Panel> _panel{this, "panel"};
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _count{this, "count"}, _hint{this, "hint"},
        _result{this, "result"};
    Slot<Node> _arrows{this, "arrows"};
    Slot<Row> _benefits{this, "benefits"}, _played{this, "played"};
    Slot<ProgressBar> _progress{this, "progress"};
    Slot<Button> _backButton{this, "backButton"}, _subtractButton{this, "subtractButton"},
        _confirmButton{this, "confirmButton"}, _addButton{this, "addButton"},
        _removeButton{this, "removeButton"}, _filterButton{this, "filterButton"},
        _achievementsButton{this, "achievementsButton"};

    Inject<SettlementModel> _model;
    Inject<SettlementScene> _scene;
    Inject<SettlementViewSceneDirector> _director;
    Inject<SettlementActions> _actions;
    Inject<BuildingCardSuggestionList> _list;
    Inject<BuildingApi> _buildings;
    Inject<BuildingTrackerApi> _tracker;
    Inject<BuildingBenefits> _tells;
    Inject<BuildingMappings> _looks;
    Inject<CraftingUtility> _crafting;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _player;
    Inject<Effects> _effects;
    Inject<ModuleSpawner> _guide;
    Inject<QuestChainController> _chain;
    Inject<InventoryManager> _features;
    Inject<SoundManager> _sound;
    Inject<OrvexTelemetry> _telemetry{Need::Optional};
    Inject<PlatformAPI::LocalizationManager> _texts;

    View _view = View::Empty;
    ConfirmButtonState _state = ConfirmButtonState::None;
    std::string _card;                  // the one in the middle
    std::optional<HexVertIndex> _plot;  // tapped before a card was chosen
    int _contributions = 1;
    Flow _lesson;
};

}  // namespace Orvex
