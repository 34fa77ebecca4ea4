/*
 * Shows a price as a row of labels, one for each priced good. They are all made hidden at
 * creation, and setting a cost then shows, fades or fills them.
 */
#include "economy/widgets/CostResourcesUi.h"

#include "economy/Goods.h"
#include "services/inventory/Currency.h"

namespace Orvex {

void CostResourcesUi::OnCreate() {
    _slots->Show<Label>(PricedGoods().size(), [this](Label& card, size_t i) {
        card.SetStyle("well tally");
        card.SetIcon(PricedGoods()[i].icon);
        card.Hide();
        // Kept in the order of PricedGoods, because SetCost uses a good's position there as the
        // index. OnCreate must therefore have run first.
        _cards.push_back(card);
    });
}

void CostResourcesUi::SetCost(const Resource::CurrencyProto& cost, int amount) {
    // An amount of 0 or less counts as 1, so the price of a single item is shown.
    for (const Good& good : PricedGoods()) SetCost(good.type, std::max(amount, 1) * Amount(cost, good.type));
}

void CostResourcesUi::SetCost(Resource::ResourceType type, int requiredTokens) {
    const auto goods = PricedGoods();
    const auto good = std::ranges::find(goods, type, &Good::type);
    // Goods without a price label are ignored.
    if (good == goods.end()) return;
    Label& card = *_cards[size_t(good - goods.begin())];
    card.Show(ShowEmptyCardSlot || requiredTokens > 0);
    const int count = IsInPieces(good->type) ? WholeCards(requiredTokens) : requiredTokens;
    card.SetAlpha(count > 0 ? 1 : 0.4f);
    card.SetText(count > 0 ? NumberText(count) + (SetBackgroundDark ? "x" : "") : "");
}

}  // namespace Orvex
