/*
 * Turns the player's quests into a sorted row of bubbles and a list of news, by comparing them
 * with the last call. Follow drives it: for each quest it counts the steps, lets TellProgress
 * report them, derives the state and compares that with the stored one. States and stamps are kept
 * in the settings, whereas the counts in _known last as long as this object, so its first call
 * tells no progress.
 */
#include "quests/sidebar/QuestBubbles.h"

#include <algorithm>
#include <tuple>

#include "engine/device/StoredSettings.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "quests/QuestObjectives.h"
#include "runtime/Epoch.h"
#include "services/player/DailyReset.h"

namespace Orvex {

using State = QuestSidebarBubbleState;

// These names belong to what is already stored: with another spelling each quest would count as
// never seen and be announced again.
static std::string StateKey(const std::string& uid) { return "Orvex_QuestBubbleState_" + uid; }
static std::string StampKey(const std::string& uid) { return "Orvex_QuestBubbleProgressStamp_" + uid; }

State QuestBubbles::StateOf(const std::string& uid, const StoredSettings& settings, State otherwise) {
    // Clamped, so that a number outside the enum can't become a state: 7 turns into 4,
    // Uninitialized, and -1 into 0, Completed.
    return State(std::clamp(settings.GetInt(StateKey(uid), int(otherwise)), 0, int(State::Uninitialized)));
}
void QuestBubbles::Save(const std::string& uid, State state, StoredSettings& settings, int64_t now) {
    settings.SetInt(StateKey(uid), int(state));
    settings.SetInt(StampKey(uid), int(now));
}

int64_t QuestBubbles::DailyEnd(int64_t start, int resetHour) {
    using Utils::Epoch;
    return Epoch::ToEpochTime(NextDailyReset(Epoch::FromEpochTime(start), resetHour).ToUtc());
}

bool QuestBubbles::IsOver(const Quest& quest, int64_t now, int resetHour) {
    // The end itself already counts as over, and a completed daily quest doesn't expire however
    // late it is.
    return quest.definition.type() == "DAILY" && !quest.status.completed() &&
           now >= DailyEnd(quest.status.start_time(), resetHour);
}

static State StateNow(const QuestBubbles::Quest& quest, const StoredSettings& settings, int64_t now,
                      int resetHour) {
    const auto& status = quest.status;
    // Completion outranks expiry, and both outrank what is stored. The fallback depends on the
    // giver: New without one, otherwise Normal.
    if (status.completed()) return State::Completed;
    if (QuestBubbles::IsOver(quest, now, resetHour)) return State::Expired;
    return QuestBubbles::StateOf(status.uid(), settings,
                                 status.npc_id().empty() ? State::New : State::Normal);
}

// Resources in whole cards, and not each piece of them.
static ObjectiveProgress StepsOf(const Orvex::Quest::QuestObjectiveProto& objective) {
    const ObjectiveProgress progress = ProgressOf(objective);
    // The goal is rounded up and the current count down. For 250 pieces in cards of 100 the goal
    // is 3; 240 pieces make 2 cards, and at 250 the full goal is returned.
    const int unit = UnitOf(objective), goal = (progress.Goal + unit - 1) / unit;
    return {progress.Current < progress.Goal ? progress.Current / unit : goal, goal};
}

// Not each of a thousand steps, but half of the way and all near its end.
void QuestBubbles::TellProgress(const Quest& quest, const std::vector<ObjectiveProgress>& before,
                                const std::vector<ObjectiveProgress>& now, StoredSettings& settings,
                                int64_t seconds, std::vector<QuestNews>& news) const {
    constexpr int kNearTheEnd = 9;
    for (size_t i = 0; i < std::min(now.size(), before.size()); ++i) {
        const ObjectiveProgress &is = now[i], &was = before[i];
        // Both counts are capped at the goal, so going from 5 to 7 of 5 is no news.
        if (std::min(is.Current, is.Goal) == std::min(was.Current, was.Goal)) continue;
        // With a goal of 100 this lets 50 pass and everything from 91 on; a jump from 49 to 51
        // stays untold. Up to a goal of 9, every change is told.
        if (is.Goal - is.Current > kNearTheEnd && is.Current != is.Goal / 2) continue;
        const bool isDone = is.Current >= is.Goal;
        const auto& objective = quest.status.objectives(int(i));
        news.push_back({quest.status.uid(), isDone ? "" : CountText(objective), IconOf(objective)});
        settings.SetInt(StampKey(quest.status.uid()), int(seconds));
    }
}

std::vector<QuestNews> QuestBubbles::Follow(const std::vector<Quest>& quests, StoredSettings& settings,
                                            int64_t now, int resetHour) {
    std::vector<QuestNews> news;
    // Starting from an empty map drops the counts of quests that the player no longer has.
    const auto before = std::exchange(_known, {});
    struct Ranked {
        QuestBubble bubble;
        bool isSide;
        int stamp;
    };
    std::vector<Ranked> ranked;
    for (const Quest& quest : quests) {
        const auto& status = quest.status;
        const std::string& uid = status.uid();
        auto& progress = _known[uid];
        for (const auto& objective : status.objectives()) progress.push_back(StepsOf(objective));
        // Nothing is stored for a quest seen for the first time. Saving right here keeps the next
        // call from announcing it again.
        if (StateOf(uid, settings) == State::Uninitialized) {
            const bool isOfGuide = status.npc_id().empty();
            news.push_back({uid, isOfGuide ? "New Quest!" : "Quest Started!"});
            Save(uid, isOfGuide ? State::New : State::Normal, settings, now);
        }
        if (const auto last = before.find(uid); last != before.end())
            TellProgress(quest, last->second, progress, settings, now, news);

        const State state = StateNow(quest, settings, now, resetHour);
        // The new state is saved along with the news, so the next call finds both equal and each
        // change is told once.
        if (state != StateOf(uid, settings)) {
            if (state == State::Completed) news.push_back({uid, "Quest Completed!", "", true});
            if (state == State::Expired) news.push_back({uid, "Quest Expired"});
            Save(uid, state, settings, now);
        }
        // An expired quest has had its news and its state saved by now, but gets no bubble.
        if (state == State::Expired) continue;
        const auto& type = quest.definition.type();
        // Read after TellProgress and Save, which may have renewed it: fresh progress moves a
        // quest up among its equals. Zero counts as no stamp, and the start time steps in.
        const int stamp = settings.GetInt(StampKey(uid));
        ranked.push_back(
            {{uid, quest.definition.id(), status.npc_id(), state,
              type == "DAILY" ? DailyEnd(status.start_time(), resetHour) : 0, type == "FRIENDSHIP"},
             type != "MAIN",
             stamp ? stamp : int(status.start_time())});
    }
    // By state number, then main quests first, then the latest stamp. A New side quest (1, true)
    // thus stands before a Normal main quest (3, false); full ties keep the order they came in.
    std::ranges::stable_sort(ranked, {}, [](const Ranked& quest) {
        return std::tuple(quest.bubble.state, quest.isSide, -quest.stamp);
    });
    _shown.clear();
    for (Ranked& quest : ranked) _shown.push_back(std::move(quest.bubble));
    return news;
}

}  // namespace Orvex
