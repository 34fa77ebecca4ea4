/*
 * Fills a ring with the pieces towards the next card, starting empty again at each whole one.
 * Gains are animated over a second, losses are drawn at once.
 */
#include "economy/widgets/ResourceHexProgressBar.h"

#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

void ResourceHexProgressBar::OnEnable() {
    if (AutoUpdate) UpdateDisplay(Amount(_inventory->Balances(), _type));
}

void ResourceHexProgressBar::Fill(float count) {
    SetFillAmount(std::fmod(count, float(kPiecesPerCard)) / kPiecesPerCard);
}

void ResourceHexProgressBar::UpdateDisplay(int newCount) {
    _filling.Kill();
    if (newCount <= _shown) {
        _shown = newCount;
        return Fill(float(newCount));
    }
    // Skips whole rounds: if a card had 10 pieces, going from 3 to 27 would start at 20.
    if (newCount > _shown + kPiecesPerCard) _shown = newCount - newCount % kPiecesPerCard;
    _filling = Animate(*this, float(_shown), float(newCount), 1, [this](float count) { Fill(count); });
    _filling.OnComplete([this, newCount] { _shown = newCount; });
}

}  // namespace Orvex
