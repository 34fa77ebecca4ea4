#pragma once

#include <cstdint>

#include "protocol/Forward.h"

namespace google::protobuf {
class Message;
}  // namespace google::protobuf

namespace Orvex {

struct ObjectiveProgress {
    int32_t Current = 0, Goal = 0;

    // How much of the goal is done, from 0 to 1.
    float Fraction() const;
    bool operator==(const ObjectiveProgress&) const = default;
};

// What an objective's own record counts, whatever its kind.
ObjectiveProgress ProgressIn(const google::protobuf::Message& counters);
// The server's count for an objective of any kind. Dice numbers, level-ups and earlier play are not counted.
ObjectiveProgress ProgressOf(const Quest::QuestObjectiveProto& objective);

// The level being worked on, from 0; the last one when all are reached.
uint32_t ShownLevel(const Inventory::AchievementStatusProto& status);
// Toward that level, not beyond its goal.
ObjectiveProgress ProgressOf(const Inventory::AchievementStatusProto& status);
// Of the level reached last, or else of the first.
const Achievement::AchievementRewardProto* ShownReward(const Inventory::AchievementStatusProto& status);

}  // namespace Orvex
