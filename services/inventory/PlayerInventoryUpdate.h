#pragma once

#include "engine/core/Task.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/BasePlatformApi.h"
#include "services/inventory/Holdings.h"

namespace Orvex {

struct PlatformApiCurrencySignal {
    const Resource::CurrencyProto& Balances;
};

// What the player holds, as the server last told it.
class PlayerInventoryUpdate : public BasePlatformApi {
public:
    const Holdings& Held() const { return _held; }
    const Resource::CurrencyProto& Balances() const { return _balances; }

    // Ends when everything is at least as new as this call. Who asks while another download runs shares the next.
    Task<bool> RequestInventoryAndPoiCollection(bool fullRefresh = false);

private:
    Holdings _held;
    Resource::CurrencyProto _balances;
    int64_t _position = 0;
    int _asked = 0, _answered = 0;
    bool _running = false, _good = false;
};

}  // namespace Orvex
