/*
 * Holds what both building panels share: showing a building, asking for its card and paying with
 * gold at home. Away from home a full swiper leads straight into the base view's handling. At home
 * it only unlocks the gold button, and OnPurchase then sets the collecting of the cards going.
 */
#include "settlement/focus/BuildingPanel.h"

#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "settlement/construction/CardProspects.h"

namespace Orvex {

void BuildingPanel::OnCreate() {
    FocusedView::OnCreate();
    _action->opensResults = false;
    OnTap(_goldButton, &BuildingPanel::OnPurchase);
}

bool BuildingPanel::IsHome() const { return _prospects->IsHometown(); }

void BuildingPanel::ShowBuilding(const Building::BuildingProto& building) {
    _effects->UpdateList(building);
    _progress->SetIcon(&building);
}

void BuildingPanel::AskFor(const Card::CardProto& card) {
    // At home the swiper asks for the card alone, with an empty cost, since the price is paid
    // through the gold button.
    _cardSwiper->Initialize(IsHome() ? Resource::CurrencyProto() : card.cost().resource_bundle(), &card);
    _goldButton->SetAmount(_prospects->GoldCost(card));
    // Opens only in OnCardSwiperCompleted, so gold can't be spent before the card lies there.
    _goldButton->SetInteractable(false);
    _gold->SetText(NumberText(_inventory->Balances().gold()));
    if (_cardSwiper->WarningResourcesNotEnough() || (IsHome() && !_goldButton->HasEnough()))
        ShowToastWarning(Text("Resources Missing"));
}

// At home the card lies there until it is paid for.
void BuildingPanel::OnCardSwiperCompleted() {
    if (!IsHome()) return FocusedView::OnCardSwiperCompleted();
    ++_contributionsSubmitted;
    _goldButton->SetInteractable(_goldButton->HasEnough());
}
void BuildingPanel::OnPurchase() {
    if (!_goldButton->HasEnough()) return;
    // Closed before the cards are collected, so that a second tap can't start the payment again.
    _goldButton->SetInteractable(false);
    PlayCollectCards();
}

void BuildingPanel::OnInfoClicked() {
    if (!Card()) return;
    SetUsable(false);
    Open(kCardDetails, Card()->id());
}

}  // namespace Orvex
