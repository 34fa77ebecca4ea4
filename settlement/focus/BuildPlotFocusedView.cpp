/*
 * Runs the panel of a free plot, from paging through cards to founding the building. OnOpen keeps
 * the plot's index and Initialize looks up the plot, the card list and the starting card. After
 * that _suggestedIndex alone decides what shows: paging and the quick select change it and call
 * Reinitialize, which redraws everything for that card. While a card's building is previewed the
 * real plot is hidden, so each way out has to go through StopBuildingPreview. Finish sends the
 * build once the cards have been collected.
 */
#include "settlement/focus/BuildPlotFocusedView.h"

#include "app/localization/LocalizationManager.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

using Card::CardProto;

static constexpr const char* kBeingBuilt = "92D4A363704E8E4EBC8E90CBBF1377F8";  // "Building"

void BuildPlotFocusedView::OnCreate() {
    BuildingPanel::OnCreate();
    OnTap(_navigateLeftButton, [this] { OnNavigate(true); });
    OnTap(_navigateRightButton, [this] { OnNavigate(false); });
    On(&BuildPlotFocusedView::OnQuickSelectBuild);
}

void BuildPlotFocusedView::OnOpen(const InFocus& plot) {
    _index = *std::get<ToBuild>(plot).plot;
    Initialize(std::get<ToBuild>(plot).CardId);
}

// The preview goes first, while the scene is still used by this view; otherwise the plot that
// PreviewBuilding hid would stay hidden.
void BuildPlotFocusedView::OnDestroy() {
    StopBuildingPreview();
    BuildingPanel::OnDestroy();
}

void BuildPlotFocusedView::Initialize(const std::string& suggestedCardId) {
    const BuildPlot* plot = _scene->GetPlot(_index);
    // The plot may be gone by now. Nothing below runs then, so no card is shown and no preview is
    // made.
    if (!plot) return GoBack();
    FocusOn(plot->Host(), plot->RestingPlace());
    _list->Refresh();
    const auto suggested = std::ranges::find(Cards(), suggestedCardId, [](auto* card) { return card->id(); });
    // The position in Cards() is kept, not the card: the third card gives 2. An id that isn't in
    // the list falls back to the first card.
    _suggestedIndex = suggested == Cards().end() ? 0 : int(suggested - Cards().begin());
    _goldButton->Show(IsHome());
    _gold->Show(IsHome());
    if (_list->IsEmpty() && !IsHome())
        ShowToastWarning(Text("There is no free plot. Grow the settlement first."));
    Reinitialize();
}

// At home only the suggested cards can be paged through. Elsewhere the list also holds cards that
// can't be built here, and WhyInvalid explains those.
const std::vector<const CardProto*>& BuildPlotFocusedView::Cards() const {
    return IsHome() ? _list->SuggestedCardProtos() : _list->AllCardProtos();
}
const CardProto* BuildPlotFocusedView::Card() const {
    // The cast turns a negative index into a huge one, so a single comparison covers both ends. An
    // empty list gives null, which Reinitialize passes on to ShowNoCard.
    return size_t(_suggestedIndex) < Cards().size() ? Cards()[size_t(_suggestedIndex)] : nullptr;
}

void BuildPlotFocusedView::Reinitialize() {
    // Another card starts from nothing, and a single contribution is enough to found a building,
    // hence the maximum of 1.
    _baseContributions = _contributionsSubmitted = 0;
    _maxContributions = 1;
    const CardProto* card = Card();
    for (Node* part : {&_effects->Host(), &_cardSwiper->Host(), &_progress->Host()}) part->SetActive(card);
    _infoButton->Show(card);
    _quickSelectButton->Show(card);
    _navigateLeftButton->SetInteractable(Cards().size() > 1);
    _navigateRightButton->SetInteractable(Cards().size() > 1);
    card ? ShowCard(*card) : ShowNoCard();
}

std::string BuildPlotFocusedView::WhyInvalid(const CardProto& card) const {
    // This compares pointers, not ids, so the card has to be the very object that the suggestion
    // list handed out, as those from Cards() are.
    if (std::ranges::count(_list->InvalidBuildingCardsAlreadyConstructed(), &card))
        return Text("This building already stands here.");
    // Rarity counts from one below the level that is named: a card of rarity 2 asks for level 3.
    if (std::ranges::count(_list->InvalidBuildingCardsTierTooLow(), &card))
        return Text("The town center must reach level") + " " + std::to_string(card.rarity() + 1) + ".";
    return "";
}

void BuildPlotFocusedView::ShowCard(const CardProto& card) {
    const std::string invalid = IsHome() ? "" : WhyInvalid(card);
    ShowToastRecommended(!IsHome() && _suggestedIndex == 0);
    _invalidBuild->Show(!invalid.empty());
    _invalidBuild->SetText(invalid);
    _cardSwiper->Host().SetActive(invalid.empty());
    // A card that can't stand here isn't asked for, and its swiper is hidden, but its building is
    // still shown and previewed below.
    if (invalid.empty()) AskFor(card);
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    if (!building) return;
    ShowBuilding(*building);
    SetTitle(Text(IsHome() ? "Create a new" : kBeingBuilt), NameOf(*building));
    _progress->SetProgress(0);
    _progress->SetLevel(0);
    _progress->SetContributions(-1);
    PreviewBuilding(*building);
}

void BuildPlotFocusedView::ShowNoCard() {
    _invalidBuild->Hide();
    _goldButton->Hide();
    SetTitle(Text(IsHome() ? "Create a new" : kBeingBuilt), Text("Building"));
    StopBuildingPreview();
}

// --- How it would look

void BuildPlotFocusedView::PreviewBuilding(const Building::BuildingProto& building) {
    Rpc::BuildPlotProto preview;
    *preview.mutable_index() = ToProto(_index);
    preview.set_faction(_model->DisplayPlayerFaction());
    preview.set_building_id(building.id());
    preview.set_required_contributions(3);
    _scene->Light().AddFocus(_scene->PreviewBuilding(preview).Host());
    // The preview takes the place of the plot, so the plot is hidden until StopBuildingPreview
    // shows it again.
    if (BuildPlot* plot = _scene->GetPlot(_index)) plot->Host().SetActive(false);
}
void BuildPlotFocusedView::StopBuildingPreview() {
    _scene->RemovePreviewBuilding();
    if (BuildPlot* plot = _scene->GetPlot(_index)) plot->Host().SetActive(true);
}

// --- Which card

void BuildPlotFocusedView::OnNavigate(bool isLeft) {
    const int count = int(Cards().size());
    if (count <= 1) return;
    // Going left adds count - 1 instead of subtracting 1, so the remainder never gets negative.
    // With 5 cards, left from 0 gives 4 % 5 = 4, and right from 4 gives 5 % 5 = 0.
    _suggestedIndex = (_suggestedIndex + (isLeft ? count - 1 : 1)) % count;
    Reinitialize();
}

void BuildPlotFocusedView::OnQuickSelectClicked() {
    SetUsable(false);
    Open(kQuickSelect);
}
// Sent by the quick select when its build button is tapped. The card is found by its id, and one
// that isn't in Cards() leaves the present choice as it is.
void BuildPlotFocusedView::OnQuickSelectBuild(const QuickSelectBuild& signal) {
    const auto chosen =
        std::ranges::find(Cards(), signal.Card.id(), [](const CardProto* card) { return card->id(); });
    if (chosen == Cards().end()) return;
    _suggestedIndex = int(chosen - Cards().begin());
    Reinitialize();
}

// --- Building

Task<> BuildPlotFocusedView::Finish() {
    // Taken before the wait, so that the card that is sent is also the one that is concluded
    // below. It must not be null here.
    const CardProto* card = Card();
    PlayHide();
    StopBuildingPreview();
    const bool isBuilt = co_await _action->Build(*card, _index);
    _scene->Unselect();
    // After a refusal the panel is already hidden, so it waits a moment and then closes instead of
    // concluding.
    if (!isBuilt) {
        co_await Seconds(2.5f);
        GoBack();
        co_return;
    }
    _scene->Light().Lighten(1);
    Conclude(*_buildings->GetBuildingProto(card->building_id()), IsHome() ? 2.5f : 30);
}

}  // namespace Orvex
