#include "services/season/Medal.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

Medal::Medal(const Gmt::DailyRecapRewardPropertiesProto& rules, const Inventory::DailyStatsProto* day)
    : steps{Step{Bronze, float(rules.bronze_points()), rules.bronze_reward_loot_id()},
            Step{Silver, float(rules.silver_points()), rules.silver_reward_loot_id()},
            Step{Gold, float(rules.gold_points()), rules.gold_reward_loot_id()}} {
    if (!day) return;
    for (const auto& entry : day->player_daily_stats()) {
        const auto worth = rules.activity_points_conversion().find(entry.key());
        if (worth == rules.activity_points_conversion().end()) continue;
        const float earned = worth->second * float(entry.value());
        if (earned <= 0) continue;
        tasks.push_back({entry.key(), entry.value(), earned});
        points += earned;
    }
}

const Medal::Step* Medal::At(float reached) const {
    const Step* best = nullptr;
    for (const Step& step : steps)
        if (reached >= step.points) best = &step;
    return best;
}

}  // namespace Orvex
