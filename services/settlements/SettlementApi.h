#pragma once

#include "rpc/BasePlatformApi.h"
#include "rpc/calls/Game.h"

namespace Orvex {

class SettlementApi : public BasePlatformApi {
public:
    // Who has contributed to a community settlement: its council, its leaders, and the latest gifts.
    ResponseTo<Method::GET_SETTLEMENT_CONTRIBUTIONS> GetContributions(const std::string& settlementId);
};

}  // namespace Orvex
