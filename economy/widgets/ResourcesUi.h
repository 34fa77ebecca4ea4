#pragma once

#include "economy/widgets/ResourceCardUi.h"
#include "protocol/Forward.h"

namespace Orvex {

// What the player owns, in whole cards. A price can be held against it, as many times as it is to be paid:
// what doesn't suffice turns red.
class ResourcesUi : public Component {
public:
    void SetHasEnough(const Resource::CurrencyProto& cost, int amount = 1);
    bool HasEnough() const;
    void Reset();
    // The same without any colour.
    bool CheckIfEnough(const Resource::CurrencyProto& cost, int amount = 1) const;
    int GetMostResourceCardCount() const;
    // How many times the price can be paid.
    int GetMax(const Resource::CurrencyProto& cost) const;

    void OnCreate() override;

private:
    Slot<Row> _amounts{this, "amounts"};
    std::vector<Ref<ResourceCardUi>> _cards;
};

}  // namespace Orvex
