/*
 * A tap on the frame flips the selection and then runs Toggled, while Select called from code
 * changes it without telling anyone.
 */
#include "settlement/focus/ContributionBuildingCard.h"

#include "economy/Goods.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void ContributionBuildingCard::OnCreate() {
    _group->SetShown(false);
    _recommendedIcon->Hide();
    _miniResources->Element::Hide();
    _card->frame->Clicked.Add(*this, [this] {
        Select(!_isSelected);
        Toggled.Run();
    });
}

void ContributionBuildingCard::SetCard(const Card::CardProto& card) {
    _cardProto = &card;
    _card->Show(card);
    _group->SetShown(true);
}

void ContributionBuildingCard::SetRecommended(bool recommended) {
    _isRecommended = recommended;
    _recommendedIcon->Show(recommended);
}

void ContributionBuildingCard::SetAmount(int amount, bool evil) {
    // Zero goes before evil: amount 0 is muted even when evil is true, while amount 3 with evil
    // true gets the lacking style.
    _amount->SetStyle(amount == 0 ? "chip muted" : evil ? "chip lacks" : "chip");
    _amount->SetText(amount == 0 ? "0" : "<b>" + NumberText(amount));
}

void ContributionBuildingCard::Select(bool select) {
    _isSelected = select;
    // Call SetCard first: the price row is filled only here, from the balances of this moment, and
    // stays hidden while there is no card.
    _miniResources->Element::Show(select && _cardProto);
    if (select && _cardProto)
        ShowPrice(*_miniResources, _cardProto->cost().resource_bundle(), _inventory->Balances());
}

}  // namespace Orvex
