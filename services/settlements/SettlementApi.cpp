/*
 * Asks the game server for the contributions to one settlement, named by its id, and hands the
 * response back.
 */
#include "services/settlements/SettlementApi.h"

#include "protocol/settlement/HexSettlementRpc.pb.h"

namespace Orvex {

ResponseTo<Method::GET_SETTLEMENT_CONTRIBUTIONS> SettlementApi::GetContributions(
    const std::string& settlementId) {
    return Call<Method::GET_SETTLEMENT_CONTRIBUTIONS>(
        [&](auto& request) { request.set_settlement_id(settlementId); });
}

}  // namespace Orvex
