/*
 * Reads progress out of quest and achievement records by protobuf reflection, so that a new kind
 * of objective needs no code of its own here. An objective leads to the message set in its oneof,
 * and ProgressIn finds the counters there by the endings of their names. Achievements take the
 * same path after ShownLevel has picked the level.
 */
#include "services/quests/ObjectiveProgress.h"

#include "protocol/inventory/OrvexInventory.pb.h"

namespace Orvex {

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

int32_t Count(const Message& message, const FieldDescriptor& field) {
    const auto& access = *message.GetReflection();
    // A list counts by its length, so this has to come before the switch, which reads single
    // values.
    if (field.is_repeated()) return access.FieldSize(message, &field);
    switch (field.cpp_type()) {
        case FieldDescriptor::CPPTYPE_INT32:
            return access.GetInt32(message, &field);
        case FieldDescriptor::CPPTYPE_UINT32:
            return int32_t(access.GetUInt32(message, &field));
        case FieldDescriptor::CPPTYPE_DOUBLE:
            // Cuts off the fraction: 2.9 counts as 2.
            return int32_t(access.GetDouble(message, &field));
        default:
            return 0;
    }
}

}  // namespace

float ObjectiveProgress::Fraction() const {
    // Ruling out a goal below 1 also avoids dividing by 0. Beyond the goal it stays at 1: 7 of 5
    // is 1.
    return Current < 1 || Goal < 1 ? 0 : float(std::min(Current, Goal)) / float(Goal);
}

ObjectiveProgress ProgressOf(const Quest::QuestObjectiveProto& objective) {
    const auto& access = *objective.GetReflection();
    const FieldDescriptor* kind =
        access.GetOneofFieldDescriptor(objective, objective.GetDescriptor()->FindOneofByName("objective"));
    // No kind is set when the oneof is empty. What gets past here must be a message, as GetMessage
    // can't read plain fields.
    if (!kind || objective.has_roll_dice_number_objective() || objective.has_level_up_objective()) return {};
    return ProgressIn(access.GetMessage(objective, kind));
}

// Every kind names its counters ..._goal and ..._current, the goal's number before its list.
ObjectiveProgress ProgressIn(const Message& counters) {
    ObjectiveProgress progress;
    const auto& type = *counters.GetDescriptor();
    // Goes backwards so that the field declared first has the last word: where a goal has a number
    // and then a list, the number wins.
    for (int i = type.field_count() - 1; i >= 0; --i) {
        const FieldDescriptor& field = *type.field(i);
        if (field.name().ends_with("_goal")) progress.Goal = Count(counters, field);
        if (field.name().ends_with("_current")) progress.Current = Count(counters, field);
    }
    return progress;
}

uint32_t ShownLevel(const Inventory::AchievementStatusProto& status) {
    // Of 3 levels the last is 2: with 1 reached it shows 1, with 3 reached it shows 2.
    return std::min(status.achievement().max_level() - 1, status.level_reached());
}

ObjectiveProgress ProgressOf(const Inventory::AchievementStatusProto& status) {
    const auto& levels = status.achievement().achievement_level();
    const auto level = levels.find(ShownLevel(status));
    if (level == levels.end()) return {};
    ObjectiveProgress progress = ProgressOf(level->second);
    progress.Current = std::min(progress.Current, progress.Goal);
    return progress;
}

const Achievement::AchievementRewardProto* ShownReward(const Inventory::AchievementStatusProto& status) {
    const auto& rewards = status.achievement().reward_level();
    const bool isSingleRank = status.achievement().max_level() < 2;
    // Rewards are keyed from 0: 3 levels reached give key 2, and both 0 and 1 give key 0.
    const auto reward = rewards.find(isSingleRank ? 0 : std::max(status.level_reached(), 1u) - 1);
    return reward == rewards.end() ? nullptr : &reward->second;
}

}  // namespace Orvex
