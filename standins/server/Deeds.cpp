// What players do counts in several places at once: this is the only one that knows them.
#include <google/protobuf/reflection.h>

#include "services/quests/ObjectiveProgress.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace Inventory;
using namespace Leaderboard;
using namespace Quest;
using PrivateGameRecord = Event::PrivateGamePlayerRecordProto;

// Which score a kind of deed adds to. A kind without a row here still moves quests and
// achievements, but no score. The descriptors are fetched by calls at run time, so the table can't
// be constexpr like the next one.
const struct {
    const Descriptor* objective;
    ScoreType score;
} kScores[] = {
    {WalkObjective::descriptor(), PACE_WALKED},
    {UncoverPoisObjective::descriptor(), POI_DISCOVERED},
    {UncoverSettlementsObjective::descriptor(), SETTLEMENT_DISCOVERED},
    {UncoverResourceCentersObjective::descriptor(), RESOURCE_CENTER_DISCOVERED},
    {ContributeBuildingsObjective::descriptor(), CONTRIBUTIONS_MADE},
    {ContributeResourcesObjective::descriptor(), RESOURCE_CONTRIBUTED},
    {TradeWithNpcsObjective::descriptor(), NPC_TRADED},
    {TradeWithBankObjective::descriptor(), BANK_TRADED},
    {PlayDiceTossMinigamesObjective::descriptor(), MINIGAME_PLAYED},
    {CompleteQuestsObjective::descriptor(), QUESTS_COMPLETED},
    {CompleteTreasureMapsObjective::descriptor(), TREASURE_FOUND},
    {RevealMapObjectObjective::descriptor(), MAP_OBJECT_REVEALED},
    {BuildRoadsObjective::descriptor(), ROADS_BUILT},
    {CraftCardObjective::descriptor(), CARD_CRAFTED},
    {UnlockCardObjective::descriptor(), CARD_UNLOCKED},
    {PlacePPPTilesObjective::descriptor(), PARKPLAY_TILES_PLACED},
    {CollectParkPlayTilesObjective::descriptor(), PARKPLAY_TILES_POPPED},
    {ScoreVPObjective::descriptor(), VP_GAINED},
};

// What private games keep of each player.
constexpr struct {
    ScoreType score;
    // Getter and setter as member pointers, so that Score can add to whichever number belongs to
    // the type. No row of kScores gives RESOURCE_TRADED, so Count doesn't move that number; it
    // needs a direct call of Score.
    int32_t (PrivateGameRecord::*get)() const;
    void (PrivateGameRecord::*set)(int32_t);
} kGameNumbers[] = {
    {ROADS_BUILT, &PrivateGameRecord::roads_built, &PrivateGameRecord::set_roads_built},
    {RESOURCE_TRADED, &PrivateGameRecord::resources_traded, &PrivateGameRecord::set_resources_traded},
    {CONTRIBUTIONS_MADE, &PrivateGameRecord::contributions_made, &PrivateGameRecord::set_contributions_made},
    {PARKPLAY_TILES_POPPED, &PrivateGameRecord::park_play_tiles_popped,
     &PrivateGameRecord::set_park_play_tiles_popped},
    {MINIGAME_PLAYED, &PrivateGameRecord::minigames_played, &PrivateGameRecord::set_minigames_played},
    {POI_DISCOVERED, &PrivateGameRecord::pois_discovered, &PrivateGameRecord::set_pois_discovered},
};

// The field that is set in the first oneof, or null when none is. The kinds have to stay the first
// oneof of the message, or this looks at the wrong one.
const FieldDescriptor* KindOf(const QuestObjectiveProto& objective) {
    return objective.GetReflection()->GetOneofFieldDescriptor(objective,
                                                              objective.GetDescriptor()->oneof_decl(0));
}
// Each message type has one descriptor, so comparing addresses compares types. An objective whose
// goal is reached wants nothing more, which stops its count there.
bool Wants(const QuestObjectiveProto& objective, const Player::Deed& deed) {
    const FieldDescriptor* kind = KindOf(objective);
    return kind && kind->message_type() == &deed.kind && !objective.goal_reached();
}

// Adds to the objective's count, or the name to its list, if it wants this deed. True when that changed it.
bool Advance(QuestObjectiveProto& objective, const Player::Deed& deed) {
    if (!Wants(objective, deed)) return false;
    // Wants has made sure that a kind is set, so this reaches the message that is already there.
    Message& counters = *objective.GetReflection()->MutableMessage(&objective, KindOf(objective));
    const Reflection& access = *counters.GetReflection();
    // Asked after the kind is known to match, so fits can count on getting a message of the deed's
    // kind.
    if (deed.fits && !deed.fits(counters)) return false;
    for (int i = 0; i < deed.kind.field_count(); ++i) {
        const FieldDescriptor* field = deed.kind.field(i);
        // What counts is found by the end of its name; goals and conditions stay untouched.
        // Numbers grow by deed.times, while a list takes a name once, so meeting the same one
        // again brings the goal no nearer.
        if (!field->name().ends_with("_current")) continue;
        if (field->is_repeated()) {
            const auto names = access.GetRepeatedFieldRef<std::string>(counters, field);
            if (std::find(names.begin(), names.end(), deed.name) == names.end())
                access.AddString(&counters, field, deed.name);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) {
            access.SetInt32(&counters, field, access.GetInt32(counters, field) + deed.times);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_UINT32) {
            access.SetUInt32(&counters, field, access.GetUInt32(counters, field) + deed.times);
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_DOUBLE) {
            access.SetDouble(&counters, field, access.GetDouble(counters, field) + deed.times);
        }
    }
    // A goal of 0 isn't reached, though 0 >= 0 would say so. What goes beyond the goal is kept: 4
    // of 5 and a deed of 3 times gives 7, and the goal is reached.
    const ObjectiveProgress progress = ProgressIn(counters);
    objective.set_goal_reached(progress.Goal && progress.Current >= progress.Goal);
    return true;
}

}  // namespace

// Carries one deed to the scores, then to the quests, then to the achievements. Statuses are
// changed in a copy, and Change is called only after Advance has reported a change, so what the
// deed doesn't concern stays alone.
void Player::Count(const Deed& deed) {
    for (const auto& [objective, score] : kScores)
        if (objective == &deed.kind) Score(score, deed.times);

    const auto wants = [&](const QuestObjectiveProto& objective) { return Wants(objective, deed); };
    for (const QuestStatusProto* held : All<QuestStatusProto>()) {
        if (std::ranges::none_of(held->objectives(), wants)) continue;
        QuestStatusProto status = *held;
        bool changed = false, done = true;
        for (QuestObjectiveProto& objective : *status.mutable_objectives()) {
            // Here done still speaks of the objectives before this one, so a sequential quest
            // passes the deed on only when they are all reached. With two walks of 5 and 10, a
            // deed of 5 times completes the first and brings the second to 5.
            if (done || status.completion_order() != SEQUENTIAL) changed |= Advance(objective, deed);
            done &= objective.goal_reached();
        }
        // A quest without objectives doesn't get this far, because none_of skips it; otherwise it
        // would count as completed at once.
        status.set_completed(done);
        if (changed) Change<QuestStatusProto>(status.id() + status.npc_id()) = status;
    }

    for (const AchievementStatusProto* held : All<AchievementStatusProto>()) {
        if (std::ranges::none_of(held->achievement().achievement_level(),
                                 [&](const auto& level) { return wants(level.second); }))
            continue;
        AchievementStatusProto status = *held;
        bool changed = false;
        // Each level has an objective with its own count, so the deed goes to all of them, not
        // just to the next level.
        for (auto& [level, objective] : *status.mutable_achievement()->mutable_achievement_level())
            changed |= Advance(objective, deed);
        if (!changed) continue;
        const uint32_t before = status.level_reached();
        const auto& levels = status.achievement().achievement_level();
        // level_reached is both the number of levels done and the key of the next. With goals of
        // 10, 20 and 50, counts at 8 and a deed of 15 times, the counts stand at 23: it goes from
        // 0 to 2, and levels 1 and 2 are announced below. The check of max_level comes first,
        // because at() fails on a missing key.
        while (status.level_reached() < status.achievement().max_level() &&
               levels.at(status.level_reached()).goal_reached())
            status.set_level_reached(status.level_reached() + 1);
        // Stored before ReachedLevel, which reports a deed of its own; storing this copy
        // afterwards could overwrite what that deed changed.
        Change<AchievementStatusProto>(status.achievement_status_id()) = status;
        for (uint32_t level = before + 1; level <= status.level_reached(); ++level)
            ReachedLevel(status, level);
    }
}

// Here level counts from 1, but the rewards from 0, so reaching level 1 takes the reward with key
// 0. Rewards keeps the count from 1, and just the last level when several come at once.
void Player::ReachedLevel(const AchievementStatusProto& status, uint32_t level) {
    const auto reward = ValueOr(status.achievement().reward_level(), level - 1);
    auto& contents = *SendLetter(status.achievement().title(), reward.loot_package_id())
                          .mutable_additional_contents()
                          ->mutable_achievement_reward();
    contents.set_achievement_status_uid(status.achievement_status_id());
    contents.set_level(level - 1);  // counted from 0
    (*Rewards.mutable_leveled_up_achievements())[status.achievement_status_id()] = level;
    Did<UnlockAchievementsObjective>();
}

// Adds to the tally of the season, to the stats of the day and to each private game that is
// running. In the break after a season this is still that season's tally, because SeasonAfter
// moves on only when the break is over.
void Player::Score(ScoreType score, int times) {
    (*Edit(&Account::mutable_tallies)[World.SeasonAfter().id()].mutable_scores())[score] += times;

    // Runs at the first score of a day, before today's entry is made below. A day that began
    // exactly 86400 seconds before today stays; older ones go.
    if (!Find<DailyStatsProto>(World.Today()))  // only yesterday still counts
        for (const auto* day : All<DailyStatsProto>())
            if (int64_t(day->timestamp()) < World.Today() - 86400) Remove<DailyStatsProto>(day->timestamp());
    auto& today = *Change<DailyStatsProto>(World.Today()).mutable_player_daily_stats();
    const std::string& name = ScoreType_Name(score);
    auto* entry = EntryOf(today, name);
    if (!entry) (entry = today.Add())->set_key(name);
    entry->set_value(entry->value() + times);

    for (const auto* status : All<PrivateGameStatusProto>()) {
        if (status->status() != Event::ACCEPTED) continue;
        auto& game = World.Edit(&World::mutable_private_games, status->private_game_id());
        // The first second of a game counts, its last moment doesn't: a game from 100 to 200 takes
        // scores from 100 to 199.
        if (game.start_time() > World.Seconds() || game.end_time() <= World.Seconds()) continue;
        auto* record = FirstOrNull(*game.mutable_sorted_player_records(),
                                   [&](const auto& entry) { return entry.player_id() == Id; });
        if (!record) continue;
        for (const auto& [type, get, set] : kGameNumbers)
            if (type == score) (record->*set)((record->*get)() + times);
        if (score == VP_GAINED) record->set_score(record->score() + times);
        // Highest score first. The sort is stable, so whoever catches up with another stays behind
        // them until they have more. Afterwards record may point at someone else's entry and
        // mustn't be used again.
        std::ranges::stable_sort(*game.mutable_sorted_player_records(), std::greater(),
                                 &PrivateGameRecord::score);
    }
}

}  // namespace Orvex::StandIns
