/*
 * Downloads wallet and inventory together and shares one download among the callers who waited for
 * it. Numbered requests decide who is served: call 1 downloads, calls 2 and 3 wait, call 2 then
 * starts a download that covers both, and call 3 returns its result. Signals go out only after the
 * new holdings are in place.
 */
#include "services/inventory/PlayerInventoryUpdate.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "rpc/RpcSignals.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

Task<bool> PlayerInventoryUpdate::RequestInventoryAndPoiCollection(bool fullRefresh) {
    const int request = ++_asked;
    _fullRefresh |= fullRefresh;
    while (_running) co_await NextFrame();
    if (_answered >= request) co_return _good;  // that download began after this call

    _running = true;
    // Taken before anything is sent, so a call that arrives during the download has a higher
    // number and needs the next one.
    _answered = _asked;
    const auto wallet = _currencyApi->RefreshCurrencies();  // both travel together
    const auto inventory = _inventoryApi->GetInventory(std::exchange(_fullRefresh, false));
    co_await inventory;
    co_await wallet;
    _running = false;
    const bool good = _good = inventory.Success() && wallet.Success();

    if (inventory->has_inventory_delta() && inventory.Success())
        _inventoryApi->UpdateInventory(inventory->inventory_delta());
    _hasInventory |= inventory.Success();

    // Whoever fails over the news keeps it from nobody else.
    const auto tell = [&](const auto& signal) { Log::Guard("inv-updated", [&] { Fire(signal); }); };
    tell(MimeoActionStatusSignal{StatusType::Player, "inv-updated", good});
    if (!inventory.Success()) co_return false;
    tell(PlayerStatsUpdatedSignal{Held().Get<Inventory::PlayerStatsProto>()});
    tell(InventoryApiUpdatedSignal{});
    co_return good;
}

}  // namespace Orvex
