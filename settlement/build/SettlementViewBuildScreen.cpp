#include "settlement/build/SettlementViewBuildScreen.h"

#include "app/localization/LocalizationManager.h"
#include "economy/cards/CardView.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/board/BoardRules.h"
#include "settlement/scene/SettlementScene.h"
#include "settlement/scene/SettlementViewSceneDirector.h"

namespace Orvex {

static const ShownBy<SettlementViewBuildScreen> kBuildScreen{"SettlementViewUiBuildGrow"};

using Card::CardProto;
using enum ConfirmButtonState;

namespace {

// What the button says, if it can be pressed at all, and the line above it.
struct Offer {
    ConfirmButtonState state;
    const char *verb, *text;
};
constexpr Offer kOffers[] = {
    {Craft, "Craft", "825908311D926E35E204FFE559E33FA1"},
    {Build, "Build", "26BF4CF1BB518AD8151B8D6972EAD1C4"},
    {Upgrade, "Play", ""},
    {TownCenter, "To the town centre", ""},
    {Unlock, "Research", "6C49F98C476D27D05C2B9F6A2FAF83B1"},
    {NotEncountered, nullptr, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
    {MaxLevel, nullptr, ""},
    {BuildNoPlotsAvailable, "Grow the town", "DA63EE3E609435D30471805E8BE94CCC"},
    {CardMissing, nullptr, "05CD29C65E351F1B8EA0BDF310C733AF"},
    {FabledBuilding, nullptr, "D20BD236BEDDF83CCFD293BBC2CAA00B"},
};

bool Has(const auto& list, const auto& value) { return std::ranges::count(list, value) > 0; }

}  // namespace

void SettlementViewBuildScreen::OnCreate() {
    OnTap(_backButton, &SettlementViewBuildScreen::Back);
    OnTap(_subtractButton, [this] { Choose(_contributions - 1); });
    OnTap(_addButton, [this] { Choose(_contributions + 1); });
    OnTap(_confirmButton, &SettlementViewBuildScreen::Confirm);
    OnTap(_removeButton, &SettlementViewBuildScreen::Remove);
    _carousel->Centered.Add(*this, [this] { ShowCard(); });
    On(&SettlementViewBuildScreen::OnVertexSelected);
    On(&SettlementViewBuildScreen::OnFaceSelected);
    _result->Hide();
}

void SettlementViewBuildScreen::OnOpen(const OpenScreenSignal& signal) {
    std::string card = signal.CardId;
    if (const auto* plot = std::any_cast<HexVertIndex>(&signal.With)) {
        if (const CardProto* built = _list->GetCardProtoFromBuildPlotMatchingVertIndex(*plot))
            card = built->id();
        else
            _plot = *plot;
    }
    if (signal.With.type() == typeid(HexFaceIndex)) {
        const auto* hall = _buildings->GetBuildingProto(BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID);
        if (hall) card = hall->card_id();
    }
    if (card.empty() && _carousel->Count() && Current()) card = Current()->id();  // back from another screen
    ShowCards(card);
}

void SettlementViewBuildScreen::OnBackKey() { Back(); }
void SettlementViewBuildScreen::Back() {
    if (_actions->Running()) return;
    if (_view == View::Plots) return Show(View::Cards);
    GoBack();
}

// --- The cards

const CardProto* SettlementViewBuildScreen::Current() const {
    const auto& cards = _list->AllCardProtos();
    const auto index = size_t(_carousel->Current());
    return index < cards.size() ? cards[index] : nullptr;
}
const Rpc::BuildPlotProto* SettlementViewBuildScreen::PlotOf(const CardProto& card) const {
    const auto plots = _list->GetBuildPlots(card.building_id());
    return plots.empty() ? nullptr : plots[0];
}
std::vector<std::string> SettlementViewBuildScreen::Copies(const CardProto& card) const {
    std::vector<std::string> uids;
    for (const auto& item : _inventory->Held().All<Inventory::CardItemProto>())
        if (item.id() == card.id()) uids.push_back(item.uid());
    return uids;
}

void SettlementViewBuildScreen::ShowCards(const std::string& current) {
    _list->Refresh();
    const auto& cards = _list->AllCardProtos();
    const auto first = std::ranges::find(cards, current, [](const CardProto* card) { return card->id(); });
    _carousel->Carousel::Show<CardView>(
        int(cards.size()),
        [&](CardView& view, int index) {
            const CardProto& card = *cards[size_t(index)];
            view.Show(card);
            view.Host().AsRect()->SetWidth(300);
            view.SetCount(int(Copies(card).size()));
        },
        first == cards.end() ? 0 : int(first - cards.begin()));
    Show(View::Cards);
}

void SettlementViewBuildScreen::Show(View view) {
    _view = view;
    const bool hasCards = !_list->AllCardProtos().empty();
    _carousel->Element::Show(view == View::Cards && hasCards);
    _panel->Show(view == View::Cards);
    _hint->Show(view == View::Plots);
    _backButton->Show(view != View::Empty);
    _scene->highlightMode = HighlightMode::Build;
    if (view == View::Cards) ShowCard();
    if (view == View::Plots) Highlight();
}

BuildingCardStatus SettlementViewBuildScreen::StatusOf(const CardProto& card) const {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const Rpc::BuildPlotProto* plot = PlotOf(card);
    const bool isTownHall = card.type() == Card::TOWN_HALL_CARD;
    const int level = isTownHall ? _model->TownHall().level() : plot ? plot->level() : 0;
    return {.isHometown = _model->Type() == SettlementType::Golden,
            .isTownHall = isTownHall,
            .isFabled = card.type() == Card::FABLED_CARD,
            .isHeld = _list->CardInInventory(card),
            .isResearched = Has(_crafting->ResearchedBuildingCards(), &card),
            .isResearchable = Has(_crafting->CurrentResearchableCards(), &card),
            .isTierTooLow = building && building->tier() > _model->BuildingTierLevel(),
            .isBuiltHere = plot != nullptr,
            .isAtMaxLevel = building && (plot || isTownHall) && level >= building->max_level(),
            .hasOpenPlots = !BoardRules::BuildableVerts(*_model).empty()};
}

void SettlementViewBuildScreen::ShowCard() {
    const CardProto* card = Current();
    if (_view != View::Cards) return;
    if (!card) {
        _state = None;
        _title->SetText("No buildings yet");
        _text->SetText("People you meet and quests bring cards for them.");
        for (Element* part : std::initializer_list<Element*>{&*_progress, &*_count, &*_subtractButton,
                                                             &*_addButton, &*_confirmButton, &*_removeButton})
            part->Hide();
        return;
    }
    const BuildingCardStatus status = StatusOf(*card);
    _state = ConfirmStateOf(status);
    const auto offer = std::ranges::find(kOffers, _state, &Offer::state);
    const Rpc::BuildPlotProto* plot = PlotOf(*card);
    const std::string& title = TitleOf(*card);
    _title->SetText(_texts->GetTextByKey(title));
    _text->SetText(_texts->GetTextByKey(offer->text));
    if (_state == MaxLevel) _text->SetText("This building has reached its highest level.");
    if (_state == TownCenter) _text->SetText("Needs a larger town centre.");
    _confirmButton->Show(offer->verb);
    if (offer->verb) _confirmButton->SetText(offer->verb);
    _confirmButton->SetInteractable(true);
    _removeButton->Show(status.isHometown && status.isBuiltHere);
    const bool isUpgrade = _state == Upgrade;
    const bool hasSteps = isUpgrade && !status.isHometown;
    _progress->Show(hasSteps);
    _count->Show(hasSteps);
    _subtractButton->Show(hasSteps);
    _addButton->Show(hasSteps);
    if (hasSteps && status.isTownHall)
        ShowProgress(_model->TownHall().contributed(), _model->TownHall().required_contributions(),
                     _model->TownHall().level());
    else if (hasSteps)
        ShowProgress(plot->contributed(), plot->required_contributions(), plot->level());
    if (isUpgrade) Choose(status.isHometown ? 1 : std::min(int(Copies(*card).size()), Missing(*card)));
    if (status.isHometown && (isUpgrade || _state == ConfirmButtonState::Build)) {
        const int gold = _gameMaster->GetPersonalBuildingUpgradeCost(plot ? plot->level() : 0);
        _text->SetText("Costs " + std::to_string(gold) + " gold.");
        _confirmButton->SetText(isUpgrade ? "Improve" : "Build");
        _confirmButton->SetInteractable(_inventory->Balances().gold() >= gold);
    }
    Highlight();
}

void SettlementViewBuildScreen::ShowProgress(int made, int needed, int level) {
    needed = std::max(needed, 1);
    _progress->SetValue(float(made) / float(needed));
    _count->SetText(std::to_string(made) + "/" + std::to_string(needed));
    _text->SetText("Play more cards to reach level " + std::to_string(level + 1) + ".");
}

int SettlementViewBuildScreen::Missing(const CardProto& card) const {
    const Rpc::BuildPlotProto* plot = PlotOf(card);
    const auto of = [](const auto& record) { return record.required_contributions() - record.contributed(); };
    return std::max(card.type() == Card::TOWN_HALL_CARD ? of(_model->TownHall()) : plot ? of(*plot) : 1, 1);
}
void SettlementViewBuildScreen::Choose(int contributions) {
    const CardProto* card = Current();
    if (!card) return;
    const int most = std::min(int(Copies(*card).size()), Missing(*card));
    _contributions = std::clamp(contributions, 1, std::max(most, 1));
    _subtractButton->SetInteractable(_contributions > 1);
    _addButton->SetInteractable(_contributions < most);
    _confirmButton->SetInteractable(most > 0);
    _confirmButton->SetText("Play " + std::to_string(_contributions));
}

// The card's building stands out, or the plots where it could stand.
void SettlementViewBuildScreen::Highlight() {
    const CardProto* card = Current();
    const Rpc::BuildPlotProto* plot = card && _view == View::Cards ? PlotOf(*card) : nullptr;
    std::vector<Node*> nodes;
    std::vector<glm::vec3> places;
    const auto add = [&](const BoardPiece* piece) {
        if (!piece) return;
        nodes.push_back(&piece->Host());
        places.push_back(piece->RestingPlace());
    };
    auto shot = SettlementShot::FocusBuildingSelected;
    if (card && _view == View::Cards && card->type() == Card::TOWN_HALL_CARD) {
        add(_scene->GetTownHall());
        shot = SettlementShot::FocusTownhallSelected;
    } else if (plot) {
        add(_scene->GetBuilding(plot->index()));
    } else if (_plot && _view == View::Cards) {
        add(_scene->GetPlot(*_plot));
        shot = SettlementShot::FocusPlotSelected;
    } else {
        for (const BuildPlot* free : _scene->Plots()) add(free);
        shot =
            _view == View::Plots ? SettlementShot::FocusEmptyBuildPlots : SettlementShot::FocusPlotSelected;
    }
    _scene->Light().SetFocus(nodes);
    _director->Play(shot, places);
}

// --- What the player does

Task<> SettlementViewBuildScreen::Confirm() {
    const CardProto* card = Current();
    if (!card) co_return;
    switch (_state) {
        case Craft:
            Fire(OpenScreenSignal{.Screen = "CraftCardView", .PrevScreen = Id(), .CardId = card->id()});
            break;
        case Unlock:
            Fire(OpenScreenSignal{.Screen = "ResearchCardView", .PrevScreen = Id(), .CardId = card->id()});
            break;
        case ConfirmButtonState::Build:
            if (_plot && _scene->GetPlot(*_plot))
                co_await Build(*_plot);
            else
                Show(View::Plots);
            break;
        case Upgrade:
            co_await Contribute();
            break;
        case TownCenter:
            if (const auto* hall =
                    _buildings->GetBuildingProto(BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID))
                ShowCards(hall->card_id());
            break;
        case BuildNoPlotsAvailable:
            _scene->highlightMode = HighlightMode::Grow;  // the settlement's screen goes on with it
            GoBack();
            break;
        default:
            break;
    }
}

void SettlementViewBuildScreen::OnVertexSelected(const HexVertSelectedSignal& signal) {
    if (!Host().Active() || _view == View::Empty || _actions->Running()) return;
    if (_view == View::Plots) {
        if (signal.IsIndexEmpty) Build(signal.Vertex);
        return;
    }
    _plot.reset();
    const CardProto* card = _list->GetCardProtoFromBuildPlotMatchingVertIndex(signal.Vertex);
    if (signal.IsIndexEmpty) _plot = signal.Vertex;
    const auto& cards = _list->AllCardProtos();
    const auto found = std::ranges::find(cards, card);
    if (card && found != cards.end())
        _carousel->GlideTo(int(found - cards.begin()));
    else
        ShowCard();
}
void SettlementViewBuildScreen::OnFaceSelected(const HexFaceSelectedSignal& signal) {
    if (!Host().Active() || _view != View::Cards || signal.Face != HexFaceIndex()) return;
    if (const auto* hall = _buildings->GetBuildingProto(BuildingCardSuggestionList::TOWNCENTER_BUILDING_ID))
        ShowCards(hall->card_id());
}

int SettlementViewBuildScreen::PointsFor(const CardProto& card, int contributions, int newLevel) const {
    if (_model->Type() == SettlementType::Golden) return 0;
    int points = contributions * _gameMaster->GetContributionRarityVp(int(card.rarity()), &card);
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    if (!building || !newLevel) return points;
    for (const auto& effect : building->on_build())
        if (effect.has_grant_vp_effect()) points += EffectAmount(effect, newLevel);
    return points;
}

Task<> SettlementViewBuildScreen::Build(HexVertIndex plot) {
    const CardProto* card = Current();
    const auto copies = card ? Copies(*card) : std::vector<std::string>();
    if (copies.empty() || _actions->Running()) co_return Show(View::Cards);
    const std::string id = card->id(), title = _texts->GetTextByKey(TitleOf(*card));
    const int points = PointsFor(*card, 1, 1);
    Show(View::Empty);
    const bool isBuilt = co_await _actions->Build(plot, copies[0]);
    _plot.reset();
    if (isBuilt) co_await ShowResult(title + " is finished!", ToWorldPosition(plot), points);
    ShowCards(id);
}

Task<> SettlementViewBuildScreen::Contribute() {
    const CardProto* card = Current();
    auto copies = Copies(*card);
    if (copies.empty() || _actions->Running()) co_return;
    copies.resize(std::min(copies.size(), size_t(_contributions)));
    const bool isTownHall = card->type() == Card::TOWN_HALL_CARD;
    const Rpc::BuildPlotProto* plot = PlotOf(*card);
    if (!isTownHall && !plot) co_return;
    const HexVertIndex at = plot ? HexVertIndex(plot->index()) : HexVertIndex();
    const auto level = [&] {
        const Rpc::BuildPlotProto* now = _model->Plot(at);
        return isTownHall ? _model->TownHall().level() : now ? now->level() : 0;
    };
    const int before = level(), count = int(copies.size());
    const std::string id = card->id(), title = _texts->GetTextByKey(TitleOf(*card));
    const glm::vec3 place = isTownHall ? glm::vec3(0) : ToWorldPosition(at);
    Show(View::Empty);
    const bool isDone = isTownHall ? co_await _actions->ContributeToTownHall(copies)
                                   : co_await _actions->Contribute(at, copies);
    const int after = level();
    if (isDone) {
        const bool hasRisen = after > before;
        const std::string text = hasRisen ? title + " has reached level " + std::to_string(after) + "!"
                                          : "Thank you! " + title + " grows.";
        const CardProto* played = Current();
        const int points = played ? PointsFor(*played, count, hasRisen ? after : 0) : 0;
        co_await ShowResult(text, place, points);
    }
    ShowCards(id);
}

Task<> SettlementViewBuildScreen::ShowResult(std::string text, glm::vec3 place, int points) {
    _scene->Light().Clear();
    _result->SetText(std::move(text));
    _result->Show();
    if (points > 0)
        co_await _director->OnContributedVPVisuals(place, float(points));
    else
        co_await Seconds(1.5);
    _result->Hide();
    _director->Reset();
}

// Only at home; the card comes back.
Task<> SettlementViewBuildScreen::Remove() {
    const CardProto* card = Current();
    const Rpc::BuildPlotProto* plot = card ? PlotOf(*card) : nullptr;
    if (!plot) co_return;
    const std::string id = card->id();
    const HexVertIndex at = plot->index();
    Show(View::Empty);
    co_await _actions->Remove(at);
    ShowCards(id);
}

}  // namespace Orvex
