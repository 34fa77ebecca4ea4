/*
 * Lists the balances of six resources and marks those that fall short of a price set with
 * SetHasEnough. Refresh works out the labels and _hasEnough together, so HasEnough tells the state
 * of the last refresh. Without a price nothing lacks.
 */
#include "world/hud/ResourcesUi.h"

#include "economy/Goods.h"
#include "protocol/inventory/Resource.pb.h"
#include "runtime/text/NumberText.h"
#include "services/inventory/Currency.h"
#include "services/inventory/PlayerInventoryUpdate.h"

namespace Orvex {

static constexpr Resource::ResourceType kShown[] = {Resource::GRAIN, Resource::LUMBER, Resource::WOOL,
                                                    Resource::BRICK, Resource::ORE,    Resource::GOLD};

void ResourcesUi::OnCreate() {
    On<PlatformApiCurrencySignal>(&ResourcesUi::Refresh);
    Refresh();
}

void ResourcesUi::SetHasEnough(const Resource::CurrencyProto& cost, int amount) {
    // A copy, since later currency signals compare against it again.
    _cost = std::make_shared<Resource::CurrencyProto>(cost);
    _times = amount;
    Refresh();
}
void ResourcesUi::Reset() {
    _cost.reset();
    Refresh();
}

int ResourcesUi::GetMax(const Resource::CurrencyProto& cost) const {
    int most = 0;
    // The largest balance shown serves as the upper limit for the count.
    for (const auto type : kShown) most = std::max(most, Shown(*GoodOf(type), _inventory->Balances()));
    return CountAffordable(cost, _inventory->Balances(), most);
}

void ResourcesUi::Refresh() {
    const auto& owned = _inventory->Balances();
    _hasEnough = true;
    _amounts->Show<Label>(std::size(kShown), [&](Label& label, size_t i) {
        const Good& good = *GoodOf(kShown[i]);
        const int count = Shown(good, owned);
        // A cost of 2 taken 3 times needs 6, so 5 owned lack and 6 suffice.
        const bool lacks = _cost && Shown(good, *_cost) * _times > count;
        _hasEnough &= !lacks;
        label.SetStyle(lacks ? "amount lacks" : "amount");
        label.SetIcon(good.icon);
        label.SetText(count < 100'000 ? NumberText(count) : Utils::FormatNumberAbbreviated(float(count), 1));
    });
}

}  // namespace Orvex
