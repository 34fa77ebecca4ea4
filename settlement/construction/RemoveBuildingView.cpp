#include "settlement/construction/RemoveBuildingView.h"

#include "economy/cards/CardView.h"
#include "settlement/BuildingCardSuggestionList.h"
#include "settlement/SettlementActions.h"

namespace Orvex {

static const ShownBy<RemoveBuildingView> kRemoveBuilding{"SettlementViewUiRemoveBuilding"};

void RemoveBuildingView::OnCreate() {
    OnTap(_closeButton, &RemoveBuildingView::Leave);
    OnTap(_removeCardButton, &RemoveBuildingView::Remove);
    _refund->Hide();
}

void RemoveBuildingView::OnOpen(const OpenScreenSignal& signal) {
    const auto* plot = std::any_cast<HexVertIndex>(&signal.With);
    const Card::CardProto* card = plot ? _list->GetCardProtoFromBuildPlotMatchingVertIndex(*plot) : nullptr;
    if (!card) return GoBack();
    _plot = *plot;
    _card->Show(*card);
}

void RemoveBuildingView::Leave() {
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
