#include "services/inventory/PlayerInventoryUpdate.h"

#include "engine/core/FrameLoop.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/IInventoryManager.h"

namespace Orvex {

Task<bool> PlayerInventoryUpdate::RequestInventoryAndPoiCollection(bool fullRefresh) {
    const int request = ++_asked;
    if (fullRefresh) _position = 0;
    while (_running) co_await NextFrame();
    if (_answered >= request) co_return _good;  // that download began after this call

    _running = true;
    _answered = _asked;
    const auto wallet = Call<PlatformClientAction::GET_WALLET>();  // both travel together
    const auto inventory = co_await Call<PlatformClientAction::GET_INVENTORY>(
        [&](auto& message) { message.set_timestamp_millis(_position); });
    co_await wallet;
    _running = false;
    _good = wallet.Success() && inventory.Success();
    if (!_good) co_return false;  // the last good state stays

    _held.Apply(inventory->inventory_delta());
    _position = inventory->inventory_delta().new_timestamp();
    _balances = BalancesOf(*wallet);
    Fire(PlatformApiCurrencySignal{_balances});
    Fire(InventoryApiUpdatedSignal{});
    co_return true;
}

}  // namespace Orvex
