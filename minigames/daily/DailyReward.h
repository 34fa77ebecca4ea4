#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// What one die of the day has brought: a resource, else gold, else cards. A single one needs no number.
class DailyReward : public Label {
public:
    void Show(const Inventory::RewardsProto& rewards);
    using Element::Show;
};

}  // namespace Orvex
