#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// What each level of a building costs, in whole cards; hidden when that is nothing.
class ResourceCardsUIContainer : public Component {
public:
    void Init(const Resource::CurrencyProto& price);

private:
    Slot<Row> _cards{this, "cards"};
};

}  // namespace Orvex
