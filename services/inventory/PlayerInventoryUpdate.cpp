#include "services/inventory/PlayerInventoryUpdate.h"

#include "engine/core/FrameLoop.h"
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
    _answered = _asked;
    const auto wallet = _currencyApi->RefreshCurrencies();  // both travel together
    const auto inventory = _inventoryApi->GetInventory(std::exchange(_fullRefresh, false));
    co_await inventory;
    co_await wallet;
    _running = false;
    const bool good = _good = inventory.Success() && wallet.Success();

    Fire(MimeoActionStatusSignal{StatusType::Player, "inv-updated", good});
    if (!inventory.Success()) co_return false;
    if (inventory->has_inventory_delta()) _inventoryApi->UpdateInventory(inventory->inventory_delta());
    _hasInventory = true;
    Fire(PlayerStatsUpdatedSignal{Held().Get<Inventory::PlayerStatsProto>()});
    Fire(InventoryApiUpdatedSignal{});
    co_return good;
}

}  // namespace Orvex
