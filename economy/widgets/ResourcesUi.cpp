/*
 * Lays out one ResourceCardUi for each priced good and puts questions about a price to all of
 * them. Card i always belongs to entry i of PricedGoods, which is how each finds its part of the
 * cost.
 */
#include "economy/widgets/ResourcesUi.h"

#include "economy/Goods.h"
#include "services/inventory/Currency.h"

namespace Orvex {

void ResourcesUi::OnCreate() {
    _amounts->Show<ResourceCardUi>(PricedGoods().size(), [this](ResourceCardUi& card, size_t i) {
        card.Follow(PricedGoods()[i]);
        _cards.push_back(card);
    });
}

void ResourcesUi::SetHasEnough(const Resource::CurrencyProto& cost, int amount) {
    for (size_t i = 0; i < _cards.size(); ++i)
        _cards[i]->SetHasEnough(amount * Amount(cost, PricedGoods()[i].type));
}
bool ResourcesUi::HasEnough() const {
    return std::ranges::all_of(_cards, [](const auto& card) { return card->HasEnough(); });
}
void ResourcesUi::Reset() {
    for (const auto& card : _cards) card->Reset();
}

bool ResourcesUi::CheckIfEnough(const Resource::CurrencyProto& cost, int amount) const {
    for (size_t i = 0; i < _cards.size(); ++i)
        if (!_cards[i]->CheckIfEnough(amount * Amount(cost, PricedGoods()[i].type))) return false;
    return true;
}

int ResourcesUi::GetMostResourceCardCount() const {
    int most = 0;
    for (const auto& card : _cards) most = std::max(most, card->CardCount());
    return most;
}

// Halves the range between what is known to be covered and the most that is possible. With 5 cards
// and a price of 2 it tries 3, which fails, then 1 and 2, and returns 2.
int ResourcesUi::GetMax(const Resource::CurrencyProto& cost) const {
    int covered = 0, most = GetMostResourceCardCount();
    while (covered < most) {
        // Rounded up, as otherwise covered could equal middle and the loop would never end.
        const int middle = most - (most - covered) / 2;
        if (CheckIfEnough(cost, middle))
            covered = middle;
        else
            most = middle - 1;
    }
    return covered;
}

}  // namespace Orvex
