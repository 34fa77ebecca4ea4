// What players do counts in several places at once: this is the only one that knows them.
#include "protocol/progression/Leaderboard.pb.h"
#include "services/quests/ObjectiveProgress.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace Inventory;
using namespace Leaderboard;
using namespace Quest;

const struct {
    const Descriptor* objective;
    ScoreType score;
} kScores[] = {
    {WalkObjective::descriptor(), PACE_WALKED},
    {UncoverPoisObjective::descriptor(), POI_DISCOVERED},
    {UncoverSettlementsObjective::descriptor(), SETTLEMENT_DISCOVERED},
    {UncoverResourceCentersObjective::descriptor(), RESOURCE_CENTER_DISCOVERED},
    {ContributeBuildingsObjective::descriptor(), CONTRIBUTIONS_MADE},
    {TradeWithNpcsObjective::descriptor(), NPC_TRADED},
    {TradeWithBankObjective::descriptor(), BANK_TRADED},
    {PlayDiceTossMinigamesObjective::descriptor(), MINIGAME_PLAYED},
    {CompleteQuestsObjective::descriptor(), QUESTS_COMPLETED},
    {RevealMapObjectObjective::descriptor(), MAP_OBJECT_REVEALED},
    {BuildRoadsObjective::descriptor(), ROADS_BUILT},
    {CraftCardObjective::descriptor(), CARD_CRAFTED},
    {UnlockCardObjective::descriptor(), CARD_UNLOCKED},
    {PlacePPPTilesObjective::descriptor(), PARKPLAY_TILES_PLACED},
    {CollectParkPlayTilesObjective::descriptor(), PARKPLAY_TILES_POPPED},
    {ScoreVPObjective::descriptor(), VP_GAINED},
};

// Adds to the objective's count if it asks for this kind of deed. True when that changed it.
bool Advance(QuestObjectiveProto& objective, const Descriptor& kind, int times,
             const std::function<bool(const Message&)>& fits) {
    const Reflection& fields = *objective.GetReflection();
    const auto* set = fields.GetOneofFieldDescriptor(objective, objective.GetDescriptor()->oneof_decl(0));
    if (!set || set->message_type() != &kind || objective.goal_reached()) return false;
    Message& counters = *fields.MutableMessage(&objective, set);
    if (!fits(counters)) return false;
    for (int i = 0; i < kind.field_count(); ++i) {
        const FieldDescriptor* field = kind.field(i);
        const Reflection& access = *counters.GetReflection();
        if (!field->name().ends_with("_current")) continue;
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32 && !field->is_repeated())
            access.SetInt32(&counters, field, access.GetInt32(counters, field) + times);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_UINT32 && !field->is_repeated())
            access.SetUInt32(&counters, field, access.GetUInt32(counters, field) + times);
    }
    const ObjectiveProgress progress = ProgressOf(objective);
    objective.set_goal_reached(progress.Current >= progress.Goal);
    return true;
}

}  // namespace

void Player::Count(const Descriptor& kind, int times, const std::function<bool(const Message&)>& fits) {
    for (const auto& [objective, score] : kScores)
        if (objective == &kind)
            (*Edit(&Account::mutable_tallies)[World.SeasonAfter().id()].mutable_scores())[score] += times;
    for (const QuestStatusProto* held : All<QuestStatusProto>()) {
        QuestStatusProto status = *held;
        bool changed = false, done = true;
        for (QuestObjectiveProto& objective : *status.mutable_objectives()) {
            if (done || status.completion_order() != SEQUENTIAL)
                changed |= Advance(objective, kind, times, fits);
            done &= objective.goal_reached();
        }
        status.set_completed(done);
        if (changed) Change<QuestStatusProto>(status.id() + status.npc_id()) = status;
    }
}

}  // namespace Orvex::StandIns
