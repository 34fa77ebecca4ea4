#pragma once

#include "protocol/inventory/Resource.pb.h"
#include "rpc/CachedCall.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"

namespace Orvex {

// The player's balances, and what resources can be traded for. Amounts are in pieces, 100 to a card.
class CurrencyApi : public BasePlatformApi {
public:
    // As the server last told them.
    const Resource::CurrencyProto& Balances() const { return _balances; }
    // Whoever asks meanwhile shares the call.
    ResponseTo<PlatformClientAction::GET_WALLET> RefreshCurrencies();

    // With the bank of a settlement of any kind; without one, from the bag.
    ResponseTo<Method::EXCHANGE_CURRENCY> TradeResourceCards(const std::string& settlementId,
                                                             Resource::ResourceType bankResource,
                                                             const Resource::CurrencyProto& playerResources,
                                                             bool isTotem = false);
    ResponseTo<Method::TRADE_NPC_OFFER> TradeResourceCardsWithNPC(
        const std::string& npcId, const std::string& offerId, const Resource::CurrencyProto& playerResources,
        int32_t traderAmount);

    ResponseTo<Method::GET_ALL_NPCS> GetAllNpcs();
    ResponseTo<Method::GET_ALL_NPC_TRADES> GetNpcTrades();
    CachedCall<Method::GET_ALL_NPCS> AllNpcs;
    CachedCall<Method::GET_ALL_NPC_TRADES> AllNpcTrades;

private:
    void Populate(const ResponseTo<PlatformClientAction::GET_WALLET>& wallet);

    Resource::CurrencyProto _balances;
    ResponseTo<PlatformClientAction::GET_WALLET> _wallet;
};

}  // namespace Orvex
