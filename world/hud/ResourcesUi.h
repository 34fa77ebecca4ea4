#pragma once

#include "engine/ui/Widgets.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

class PlayerInventoryUpdate;

// What the player owns, in whole cards. A price can be held against it: what doesn't suffice turns red.
class ResourcesUi : public Component {
public:
    void SetHasEnough(const Resource::CurrencyProto& cost, int amount = 1);
    bool HasEnough() const { return _hasEnough; }
    void Reset();
    // How many times the price can be paid.
    int GetMax(const Resource::CurrencyProto& cost) const;

    void OnCreate() override;

private:
    void Refresh();

    Slot<Row> _amounts{this, "amounts"};
    Inject<PlayerInventoryUpdate> _inventory;
    std::shared_ptr<Resource::CurrencyProto> _cost;
    int _times = 1;
    bool _hasEnough = true;
};

}  // namespace Orvex
