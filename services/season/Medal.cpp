/*
 * Turns a day's activity counts into points by the server's rules and finds the medal that they
 * reach. The constructor does all the weighing, and At only compares, so it can be asked about any
 * number of points.
 */
#include "services/season/Medal.h"

#include "engine/text/EnumNames.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/progression/Leaderboard.pb.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

Medal::Medal(const Gmt::DailyRecapRewardPropertiesProto& rules, const ScoreTypeMappings& known,
             const Inventory::DailyStatsProto* day)
    : steps{Step{Bronze, float(rules.bronze_points()), rules.bronze_reward_loot_id()},
            Step{Silver, float(rules.silver_points()), rules.silver_reward_loot_id()},
            Step{Gold, float(rules.gold_points()), rules.gold_reward_loot_id()}} {
    // The steps are filled in even so, with no tasks and 0 points.
    if (!day) return;
    for (const auto& entry : day->player_daily_stats()) {
        const auto worth = rules.activity_points_conversion().find(entry.key());
        if (worth == rules.activity_points_conversion().end()) continue;
        // At a worth of 2.5, an activity done 4 times earns 10.
        const float earned = worth->second * float(entry.value());
        const auto score = ParseEnum<Leaderboard::ScoreType>(entry.key());
        if (earned <= 0 || !score || !known.contains(*score)) continue;
        tasks.push_back({*score, entry.value(), earned});
        // Adds up just what is listed in tasks, so the list and the sum agree.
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
