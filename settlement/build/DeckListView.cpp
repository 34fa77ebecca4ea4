/*
 * Lists the cards of the build screen, with a filter for held cards and a choice of order. The
 * toggle, the sort picker and opening the screen all lead to Refresh, which rebuilds _shown and
 * refills the rows. Tapping a row signals the card's id and closes the list.
 */
#include "settlement/build/DeckListView.h"

#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "economy/cards/DevCardCollection.h"
#include "engine/text/Culture.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/CraftingUtility.h"
#include "settlement/BuildingCardSuggestionList.h"

namespace Orvex {

static const ShownBy<DeckListView> kDeckList{"SettlementViewUiDeckList"};

using Card::CardProto;

void DeckListView::OnCreate() {
    OnTap(_okayButton, &DeckListView::GoBack);
    _showCardsOnly->Changed.Add(*this, [this](bool) { Refresh(); });
    _sort->SetUp("Orv.Sort.Buildings", {"BEST", "ABC"}, [this](int order) {
        _order = order;
        Refresh();
    });
}

void DeckListView::OnOpen(const OpenScreenSignal&) {
    _title->SetTextKey(_model->Type() == SettlementType::Golden ? "A8B139A1DA39158EB62852D3D676E6C1"
                                                                : "19674D63311D5E911C9CC3ACB6F5E522");
    Refresh();
}

void DeckListView::Refresh() {
    // Starts from the full list each time, so cards that the filter removed return when it is
    // switched off.
    _shown = _list->AllCardProtos();
    if (_showCardsOnly->IsOn())
        std::erase_if(_shown, [this](const CardProto* card) { return !_collection->CountHeld(card->id()); });
    // Order 1 is "ABC"; order 0 leaves the list's own sequence. The sort is stable, so cards with
    // equal titles also keep that sequence.
    if (_order == 1)
        std::ranges::stable_sort(_shown, [](const CardProto* a, const CardProto* b) {
            return Culture::Current().Compare(a->title(), b->title()) < 0;
        });
    _empty->Show(_shown.empty());
    _cards->Show<DeckListContent>(_shown.size(),
                                  [this](DeckListContent& row, size_t i) { Fill(row, *_shown[i]); });
}

void DeckListView::Fill(DeckListContent& row, const CardProto& card) {
    const int held = _collection->CountHeld(card.id());
    // Compares addresses, not contents: a card counts only if the crafting lists point to the very
    // same object. Holding a copy outranks both lists when the text is chosen below.
    const bool isLocked = !held && std::ranges::count(_crafting->CurrentResearchableCards(), &card);
    const bool isKnown = std::ranges::count(_crafting->ResearchedBuildingCards(), &card);
    row.picture->SetIcon(LookOf(card, *_buildings).picture);
    row.title->SetTextKey(TitleOf(card));
    row.use->SetTextKey(held       ? "E6D4587BE307CAFD57A6974EA136EA4E"
                        : isLocked ? "Research"
                        : isKnown  ? "2AC0ED3F00FA0069D39782C633E29D17"
                                   : "83DBFA76669CF48BCAD7F2F2E530B38E");
    row.count->SetText("x " + NumberText(held));
    row.count->SetStyle(held ? "heading right fixed" : "heading right fixed lacks");
    row.face->Clicked.Clear();
    // The id is captured by value, because the row and _shown may be refilled before the tap.
    row.face->Clicked.Add(*this, [this, id = card.id()] {
        Fire(MoveCarouselToCardIdSignal{id});
        GoBack();
    });
}

}  // namespace Orvex
