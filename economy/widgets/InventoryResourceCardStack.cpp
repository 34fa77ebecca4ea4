/*
 * Draws a balance as up to three cards, a count and a bar for the pieces of the next card. Follow,
 * OnEnable and currency signals all lead to UpdateDisplay. DealStackTo moves the cards away and
 * sets _isDealt, which holds signals back until Reset restores the pile and reads the balance
 * anew.
 */
#include "economy/widgets/InventoryResourceCardStack.h"

#include "economy/Goods.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void InventoryResourceCardStack::Follow(Resource::ResourceType type) {
    _type = type;
    if (const Good* good = GoodOf(type))
        for (Picture* card : {_mainCard.Get(), _secondCard.Get(), _thirdCard.Get(), _noCards.Get()})
            card->SetIcon(good->icon);
    _noCards->SetAlpha(0.35f);
    UpdateDisplay(Amount(_inventory->Balances(), type));
}

void InventoryResourceCardStack::OnEnable() {
    On<PlatformApiCurrencySignal>([this](const PlatformApiCurrencySignal& signal) {
        // A new balance during the deal would show or hide cards in mid-flight.
        if (!_isDealt) UpdateDisplay(Amount(signal.Balances, _type));
    });
    UpdateDisplay(Amount(_inventory->Balances(), _type));
}

void InventoryResourceCardStack::UpdateDisplay(int totalTokens) {
    const int cards = totalTokens / kPiecesPerCard;
    // Only the pieces beyond the last whole card count, so the bar is empty again with each full
    // card.
    _progress->SetValue(float(totalTokens - cards * kPiecesPerCard) / kPiecesPerCard);
    _noCards->Show(cards == 0);
    _mainCard->Show(cards >= 1);
    _secondCard->Show(cards >= 2);
    _thirdCard->Show(cards >= 3);
    _count->SetText(std::to_string(cards));
}

Task<> InventoryResourceCardStack::DealStackTo(glm::vec2 position, float duration, float interval, Ease ease,
                                               bool inSequence) {
    _isDealt = true;
    _count->Hide();
    Sequence moves(*this);
    float delay = 0;
    // In sequence the three cards share the duration: 0.6 seconds make 0.2 for each, starting at
    // 0, 0.2 and 0.4. Otherwise each takes all of it: with 0.5 and an interval of 0.1 the last
    // arrives at 0.7.
    const float seconds = inSequence ? duration / 3 : duration;
    for (Picture* card : {_secondCard.Get(), _thirdCard.Get(), _mainCard.Get()}) {
        moves.Insert(delay, MoveAnchored(*card, position, seconds).SetEase(ease));
        // Each card fades only once it has arrived.
        moves.Insert(delay + seconds, Fade(*card, 0, 0.3f));
        delay += inSequence ? seconds : interval;
    }
    co_await moves.Run();
}

void InventoryResourceCardStack::Reset() {
    _isDealt = false;
    _count->Show();
    for (Picture* card : {_secondCard.Get(), _thirdCard.Get(), _mainCard.Get()}) {
        card->Transform().SetAnchoredPosition({0, 0});
        card->SetAlpha(1);
    }
    UpdateDisplay(Amount(_inventory->Balances(), _type));
}

}  // namespace Orvex
