#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/inventory/CurrencyApi.h"
#include "services/inventory/InventoryApi.h"

namespace Orvex {

// What the player holds, as the server last told it, and the one way to ask for it anew: after whatever may
// have changed it.
class PlayerInventoryUpdate : public Service {
public:
    const Holdings& Held() const { return _inventoryApi->Held(); }
    const Resource::CurrencyProto& Balances() const { return _currencyApi->Balances(); }

    // Ends when everything is at least as new as this call; false if the server could not be reached, and
    // what was there before stays. Who asks while another download runs shares the next.
    Task<bool> RequestInventoryAndPoiCollection(bool fullRefresh = false);
    bool IsReading() const { return _running; }
    bool HasInventory() const { return _hasInventory; }

private:
    Inject<InventoryApi> _inventoryApi;
    Inject<CurrencyApi> _currencyApi;
    int _asked = 0, _answered = 0;
    bool _fullRefresh = false, _running = false, _good = false, _hasInventory = false;
};

}  // namespace Orvex
