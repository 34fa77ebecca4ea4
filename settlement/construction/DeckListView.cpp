/*
 * Shows the build screen's cards as rows, each with the number of copies held and what can be done
 * next. Opening fills the list from what is at hand, then asks for the inventory and fills it
 * again when that succeeds. The switch and the sort picker go through the same CreateContainers. A
 * tap on a row either sends the card's id in a signal and leaves the screen, or slides in the
 * guide's hint.
 */
#include "settlement/construction/DeckListView.h"

#include "economy/Goods.h"
#include "economy/cards/CardKinds.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/settlements/BuildingApi.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementSignals.h"
#include "settlement/construction/CardProspects.h"

namespace Orvex {

static const ShownBy<DeckListView> kRow{kDeckList, {.music = std::nullopt}};

using Card::CardProto;

void DeckListView::OnCreate() {
    OnTap(_okayButton, &DeckListView::GoBack);
    OnTap(_wendraCollapse, &DeckListView::HideHint);
    // A new filter or order starts at the top. Refresh calls CreateContainers without this jump,
    // as the player may already be scrolling.
    const auto startAnew = [this] {
        CreateContainers();
        _scroll->SetNormalizedPosition({0, 1});
    };
    _showCardsOnly->Changed.Add(*this, [startAnew](bool) { startAnew(); });
    _sort->SetUp("Orv.Sort.Buildings", {"Best first", "A to Z"}, [this, startAnew](int order) {
        _order = order;
        startAnew();
    });
    // Must be read before the first ShowHint moves the panel, since HideHint brings it back to
    // this spot.
    _hintAway = _wendraModal->Transform().AnchoredPosition();
}

void DeckListView::OnOpen() {
    _title->SetTextKey(_model->Type() == SettlementType::Golden ? "All your cards"
                                                                : "Cards for this settlement");
    CreateContainers();
    Refresh();
}

Task<> DeckListView::Refresh() {
    const bool isRead = co_await _inventory->RequestInventoryAndPoiCollection(false);
    // When the request yields false, the rows from OnOpen stay.
    if (isRead) CreateContainers();
}

// By title as the player's language has it, and where that makes no difference, letter by letter.
static bool IsBefore(const CardProto* a, const CardProto* b) {
    const int order = Culture::Current().Compare(a->title(), b->title());
    return order ? order < 0 : a->title() < b->title();
}

void DeckListView::CreateContainers() {
    _shown = _list->AllCardProtos();
    if (_showCardsOnly->IsOn())
        std::erase_if(_shown, [this](const CardProto* card) { return !_collection->CountHeld(card->id()); });
    // Order 0 keeps the sequence in which the suggestion list gives the cards.
    if (_order == 1) std::ranges::stable_sort(_shown, IsBefore);
    _empty->Show(_shown.empty());
    _cards->Show<DeckListContent>(_shown.size(),
                                  [this](DeckListContent& row, size_t i) { Fill(row, *_shown[i]); });
}

void DeckListView::Fill(DeckListContent& row, const CardProto& card) {
    const auto* building = _buildings->GetBuildingProto(card.building_id());
    const bool isFabled = building && building->type() == Building::FABLED_BUILDING;
    const int held = _collection->CountHeld(card.id());
    const bool isLocked = !held && std::ranges::count(_crafting->CurrentResearchableCards(), &card);
    // Outside a golden settlement every card that isn't fabled counts as craftable; in a golden
    // one it must be researched too. An unheld, unresearched card there that can't be researched
    // now is left to be won and reads "Get one".
    const bool isCrafted = !isFabled && (_model->Type() != SettlementType::Golden ||
                                         std::ranges::count(_crafting->ResearchedBuildingCards(), &card));
    const bool isWon = !held && !isLocked && !isCrafted;
    row.picture->SetIcon(_prospects->PictureOf(card));
    row.title->SetTextKey(TitleOf(card));
    row.count->SetText("x " + NumberText(held));
    row.count->SetStyle(held ? "small muted" : "small lacks");
    row.use->SetStyle(held ? "chip good" : isWon ? "chip lacks" : "chip dark");
    row.use->SetIcon(isLocked ? "lock" : "");
    row.use->SetTextKey(held ? "Use" : isLocked ? "" : isCrafted ? "Craft" : "Get one");
    // A row that is filled a second time would otherwise still answer for its earlier card.
    row.face->Clicked.Clear();
    // The id is copied, so the handler doesn't lean on the card reference. Fabled cards are left
    // out of the hint: a tap on one goes to the carousel.
    row.face->Clicked.Add(*this, [this, id = card.id(), isAchievement = isWon && !isFabled] {
        if (isAchievement) return ShowHint();
        Fire(MoveCarouselToCardIdSignal{id});
        GoBack();
    });
}

void DeckListView::ShowHint() { MoveAnchored(*_wendraModal, {0, 24}, 0.3f).SetEase(Ease::OutCubic); }
void DeckListView::HideHint() { MoveAnchored(*_wendraModal, _hintAway, 0.3f).SetEase(Ease::InCubic); }

}  // namespace Orvex
