#pragma once

#include "economy/EconomySignals.h"
#include "engine/core/Scoped.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

class CardApi;
class Deals;
class InventoryApi;
class InventoryManager;
class PingApi;
class PlayerInventoryUpdate;

// What can be done with cards. Everybody hears of it, also when the screen that asked is gone by then.
class CardDeals : public Service {
public:
    using Done = Task<BasePlatformApiResponse>;
    using Celebrate = std::function<Task<>()>;  // between the server's yes and the rewards
    static Task<> Quietly() { return {}; }

    Done Research(std::string cardId, Celebrate celebrate = Quietly);
    Done Craft(std::string cardId, int amount, Celebrate celebrate = Quietly);
    Done Salvage(std::vector<std::string> uids);
    // Shows what card that is.
    Done Reveal(std::string uid, Celebrate celebrate = Quietly);
    // For the player or, where there is one, for the place.
    Done Boost(std::string uid, PlaceEntity place = nullptr, Celebrate celebrate = Quietly);
    // The first card for a town center brings a game. Who has quit before it came gets it later.
    Task<> GiveFirstGame();

private:
    Inject<CardApi> _cardApi;
    Inject<Deals> _deals;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<PingApi> _pingApi;
    Inject<PlayerInventoryUpdate> _inventory;
};

}  // namespace Orvex
