#include "settlement/board/BuildingYield.h"

#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "services/inventory/Holdings.h"

namespace Orvex {

using Building::BuildingEffect;

static bool IsCharged(const BuildingEffect& effect) {
    return effect.has_charged_grant_resource_effect() || effect.has_charged_contribute_to_town_hall_effect();
}

BuildingYield YieldOf(const Building::BuildingProto& building, const Holdings& held, const std::string& guid,
                      int64_t now) {
    if (!building.on_tap().empty()) {
        const auto* clock = held.Find<Rpc::BuildingTimestampProto>(guid);
        const int64_t left = clock ? std::max<int64_t>(clock->can_collect_timestamp() - now, 0) : 0;
        const float whole = clock ? float(std::max<int64_t>(clock->building_cooldown(), 1)) : 1;
        return {.Produces = true,
                .Progress = left ? std::clamp(1 - float(left) / whole, 0.f, 0.999f) : 1,
                .SecondsLeft = left};
    }
    if (std::ranges::none_of(building.on_roll(), IsCharged)) return {};
    const auto* meter = held.Find<Rpc::BuildingMeterProto>(guid);
    const int limit = std::max(meter ? meter->limit() : 1, 1);
    return {.Produces = true, .Progress = std::min(meter ? float(meter->meter()) / float(limit) : 0.f, 1.f)};
}

}  // namespace Orvex
