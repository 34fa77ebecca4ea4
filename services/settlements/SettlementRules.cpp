/*
 * Works out from plain numbers which faction leads and what a road costs, without keeping any
 * state.
 */
#include "services/settlements/SettlementRules.h"

#include <google/protobuf/map.h>

#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {

Faction::FactionColor LeadingFaction(const google::protobuf::Map<int32_t, int64_t>& vpAmounts) {
    auto leader = Faction::UNSET_FACTION;
    int64_t most = 0;
    for (auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        const auto vp = vpAmounts.find(faction);
        if (vp == vpAmounts.end() || vp->second < most) continue;
        // A tie clears the leader but keeps the amount to beat: 5, 5, 3 gives UNSET_FACTION, while
        // 5, 5, 7 gives the third.
        leader = vp->second > most ? faction : Faction::UNSET_FACTION;
        most = vp->second;
    }
    return leader;
}

uint32_t RoadCost(int64_t paces, uint32_t roadCostPaces, uint32_t maxRoads) {
    int64_t cost = maxRoads;
    if (paces) cost = roadCostPaces ? paces / roadCostPaces : 0;
    // The upper limit is applied last: 250 paces at 100 each cost 2, 50 cost 1, and with maxRoads
    // 0 the cost is 0.
    return uint32_t(std::min<int64_t>(std::max<int64_t>(cost, 1), maxRoads));
}

}  // namespace Orvex
