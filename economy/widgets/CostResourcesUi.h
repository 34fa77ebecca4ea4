#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"

namespace Orvex {

// What something costs, in whole cards of each resource.
class CostResourcesUi : public Component {
public:
    bool ShowEmptyCardSlot = true;   // also of what it doesn't cost
    bool SetBackgroundDark = false;  // "3x", on pictures

    // So many times, at least once.
    void SetCost(const Resource::CurrencyProto& cost, int amount = 1);
    void SetCost(Resource::ResourceType type, int requiredTokens);

    void OnCreate() override;

private:
    Slot<Grid> _slots{this, "slots"};
    std::vector<Ref<Label>> _cards;
};

}  // namespace Orvex
