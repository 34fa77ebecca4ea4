/*
 * Lists the resources a price asks for, one label each with icon and whole cards. Resources that
 * come to no card are left out, and with none left the whole host is hidden.
 */
#include "economy/widgets/ResourceCardsUIContainer.h"

#include "economy/Goods.h"
#include "protocol/inventory/Resource.pb.h"

namespace Orvex {

void ResourceCardsUIContainer::Init(const Resource::CurrencyProto& price) {
    using namespace Resource;
    std::vector<const Good*> parts;
    // The order here is the order on screen.
    for (const auto type : {LUMBER, BRICK, WOOL, GRAIN, ORE})
        if (const Good* good = GoodOf(type); Shown(*good, price) > 0) parts.push_back(good);
    Host().SetActive(!parts.empty());
    _cards->Show<Label>(parts.size(), [&](Label& card, size_t i) {
        card.SetStyle("well tally");
        card.SetIcon(parts[i]->icon);
        card.SetText(NumberText(Shown(*parts[i], price)));
    });
}

}  // namespace Orvex
