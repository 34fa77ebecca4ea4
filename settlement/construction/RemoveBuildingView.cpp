/*
 * Looks up the card of the building on the given plot and shows it; a tap then has
 * SettlementActions remove that building. A plot with no matching card sends the player straight
 * back.
 */
#include "settlement/construction/RemoveBuildingView.h"

#include "economy/cards/CardView.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"
#include "settlement/SettlementSignals.h"

namespace Orvex {

static const ShownBy<RemoveBuildingView> kRow{kRemoveBuilding, {.music = std::nullopt}};

void RemoveBuildingView::OnCreate() {
    OnTap(_closeButton, &RemoveBuildingView::Leave);
    OnTap(_removeCardButton, &RemoveBuildingView::Remove);
    _refund->Hide();
}

void RemoveBuildingView::OnOpen(const HexVertIndex& plot) {
    const Card::CardProto* card = _list->GetCardProtoFromBuildPlotMatchingVertIndex(plot);
    if (!card) return GoBack();
    _plot = plot;
    _card->Show(*card);
}

void RemoveBuildingView::Leave() {
    // While an action runs the screen can't be left this way; Remove() calls GoBack() itself at
    // its end.
    if (!_actions->Running()) GoBack();
}

Task<> RemoveBuildingView::Remove() {
    _panel->Hide();
    const bool isDone = co_await _actions->Remove(_plot);
    if (isDone) {
        _refund->Show();
        co_await Seconds(2);
    }
    GoBack();
}

}  // namespace Orvex
