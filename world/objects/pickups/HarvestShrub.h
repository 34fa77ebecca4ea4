#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "protocol/Forward.h"
#include "rpc/ApiResponse.h"
#include "world/objects/MapEntity.h"

namespace Orvex {

class Deals;
class HarvestApi;
class InventoryManager;
class PlayerInventoryUpdate;
class TotemsController;

enum class ShrubResponseCode { Success, Fail, InventoryFull };
struct HarvestResponse {
    ShrubResponseCode Code = ShrubResponseCode::Fail;
    bool IsGone = false;                                               // nobody can have it any more
    std::shared_ptr<const Inventory::RewardsProto> Rewards = nullptr;  // null for nothing
};

// What the server is asked when the player picks something up. That depends on what it is.
class HarvestShrub : public Service {
public:
    Task<HarvestResponse> Harvest(MapEntity entity);
    // The store's item that makes room for it.
    static const char* RoomOffer(const Rpc::Entity& entity);
    // Without room for what is in it, a bundle can't be opened.
    bool HasRoom(const Rpc::Entity& entity) const;
    // How many different cards may be in a bundle.
    int PotentialCards(const Rpc::Entity& entity) const;

private:
    template <class Reply>
    Task<HarvestResponse> Ask(ApiResponse<Reply> reply);
    Task<HarvestResponse> HarvestTreasureMap();

    Inject<Deals> _deals;
    Inject<HarvestApi> _harvestApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<TotemsController> _totems;
};

}  // namespace Orvex
