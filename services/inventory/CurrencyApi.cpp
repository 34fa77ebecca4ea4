/*
 * Keeps the player's balances as the platform's wallet tells them, and sends trades with banks and
 * NPCs to the game server. RefreshCurrencies leads to Populate, which overwrites _balances and
 * announces them along with what has changed. A trade leaves _balances alone, so its effect shows
 * there only after another refresh.
 */
#include "services/inventory/CurrencyApi.h"

#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "services/inventory/Currency.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

using Resource::CurrencyProto;

ResponseTo<PlatformClientAction::GET_WALLET> CurrencyApi::RefreshCurrencies() {
    // A finished response is replaced by a new call, so asking again later brings fresh amounts.
    if (!_wallet.InProgress())
        _wallet = Call<PlatformClientAction::GET_WALLET>().Then(*this, &CurrencyApi::Populate);
    return _wallet;
}

void CurrencyApi::Populate(const ResponseTo<PlatformClientAction::GET_WALLET>& wallet) {
    // After a failure the old balances stay, and no signal is sent.
    if (!wallet.Success()) return;
    // Has to be copied before PopulateBalances writes over it. The differences are new less old:
    // 500 gold before and 300 now gives -200, and a kind that the wallet left out gives 0.
    const CurrencyProto before = _balances;
    PopulateBalances(_balances, *wallet);
    CurrencyProto deltas = _balances;
    AddAmounts(deltas, before, -1);
    Fire(PlatformApiCurrencySignal{_balances, deltas});
}

ResponseTo<Method::EXCHANGE_CURRENCY> CurrencyApi::TradeResourceCards(const std::string& settlementId,
                                                                      Resource::ResourceType bankResource,
                                                                      const CurrencyProto& playerResources,
                                                                      bool isTotem) {
    return Call<Method::EXCHANGE_CURRENCY>([&](auto& request) {
        request.set_poi_id(settlementId);
        // What the player wants from the bank; currencies_from is what they give for it.
        request.set_type_to(bankResource);
        *request.mutable_currencies_from() = playerResources;
        request.set_is_totem(isTotem);
    });
}

ResponseTo<Method::TRADE_NPC_OFFER> CurrencyApi::TradeResourceCardsWithNPC(
    const std::string& npcId, const std::string& offerId, const CurrencyProto& playerResources,
    int32_t traderAmount) {
    const auto fill = [&](auto& request) {
        request.set_npc_id(npcId);
        request.set_offer_id(offerId);
        request.set_amount_to(traderAmount);
        *request.mutable_currencies_from()->mutable_resource_bundle() = playerResources;
        request.mutable_currencies_from()->set_amount(1);
    };
    // They answer themselves.
    return Call<Method::TRADE_NPC_OFFER>(fill, {.IgnoreErrorMessage = kAnyRefusal});
}

ResponseTo<Method::GET_ALL_NPCS> CurrencyApi::GetAllNpcs() { return AllNpcs.Get(*this); }
ResponseTo<Method::GET_ALL_NPC_TRADES> CurrencyApi::GetNpcTrades() { return AllNpcTrades.Get(*this); }

}  // namespace Orvex
