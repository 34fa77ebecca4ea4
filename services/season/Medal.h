#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "protocol/Forward.h"

namespace Orvex {

struct ScoreTypeMappings;

// What a day's deeds are worth.
struct Medal {
    enum Type : uint8_t { Unset, Bronze, Silver, Gold };
    struct Task {
        Leaderboard::ScoreType score;
        int64_t amount;
        float points;
    };
    struct Step {
        Type type;
        float points;
        std::string loot;
    };
    std::array<Step, 3> steps;  // the way up
    std::vector<Task> tasks;
    float points = 0;

    // Only what the recap has a name for counts.
    Medal(const Gmt::DailyRecapRewardPropertiesProto& rules, const ScoreTypeMappings& known,
          const Inventory::DailyStatsProto* day);
    // The best that so many points reach; null below bronze.
    const Step* At(float reached) const;
};

}  // namespace Orvex
