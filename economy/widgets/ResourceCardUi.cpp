/*
 * Shows the balance of one good as a pile of up to three cards, a number and a bar for the next
 * card. Follow chooses the good; from then on enabling and currency signals pass its balance to
 * UpdateDisplay. SetHasEnough compares that balance with a price and colours the number.
 */
#include "economy/widgets/ResourceCardUi.h"

#include "economy/Goods.h"
#include "runtime/text/NumberText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void ResourceCardUi::Follow(const Good& good) {
    // Only the address is kept, so the good has to outlive this widget.
    _good = &good;
    for (Picture* card : {_cardStack2.Get(), _cardStack1.Get(), _mainCard.Get(), _noCardsIcon.Get()})
        card->SetIcon(good.icon);
    _noCardsIcon->SetAlpha(0.35f);
    UpdateDisplay(Amount(_inventory->Balances(), good.type));
}

void ResourceCardUi::OnEnable() {
    On<PlatformApiCurrencySignal>([this](const PlatformApiCurrencySignal& signal) {
        if (_good) UpdateDisplay(Amount(signal.Balances, _good->type));
    });
    if (_good) UpdateDisplay(Amount(_inventory->Balances(), _good->type));
}

int ResourceCardUi::Cards(int tokens) const {
    // Goods that don't come in pieces are counted as they are.
    return _good && IsInPieces(_good->type) ? WholeCards(tokens) : tokens;
}

void ResourceCardUi::UpdateDisplay(int totalTokens) {
    // A negative balance leaves the last display standing.
    if (totalTokens < 0) return;
    Tokens = totalTokens;
    const int count = CardCount();
    _cardStack1->Show(count > 1);
    _cardStack2->Show(count > 2);
    _noCardsIcon->Show(count == 0);
    _mainCard->Show(count > 0);
    _nextCard->Show(_good && IsInPieces(_good->type) && Tokens % kPiecesPerCard);
    _nextCard->SetValue(float(Tokens % kPiecesPerCard) / kPiecesPerCard);
    _cardCount->SetText(count < 100'000 ? NumberText(count)
                                        : Utils::FormatNumberAbbreviated(float(count), 1));
}

void ResourceCardUi::SetHasEnough(int requiredTokens) {
    // Price and balance are both turned into cards before they are compared, so loose pieces are
    // treated alike on both sides.
    CardCost = Cards(requiredTokens);
    _hasEnough = CardCount() >= CardCost;
    _cardCount->SetStyle(_hasEnough ? "amount" : "amount lacks");
}
// Only the colour goes back; HasEnough keeps its last answer.
void ResourceCardUi::Reset() { _cardCount->SetStyle("amount"); }

}  // namespace Orvex
