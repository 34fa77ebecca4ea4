/*
 * Lets players take on, finish and drop quests that come from NPCs, from the client's guide or
 * from the daily offer. A quest in progress is a QuestStatusProto, looked up by quest id followed
 * by NPC id, or by the quest id alone if no NPC gave it. The daily offer takes two steps:
 * DrawDailyQuests stores two quests in DailyChoicesProto, and ACCEPT_DAILY_QUEST then starts one
 * of them or gives loot instead. Whether that record is still current is judged by comparing its
 * times with World.Today().
 */
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using Quest::QuestProto;

// Favours for friends take none.
bool HasRoomFor(const QuestProto& quest, const Player& player) {
    // Only NORMAL quests count and only they are limited. With a limit of 3 and three of them
    // held, a fourth is refused, while any other type still passes. A status whose quest is no
    // longer in the rules takes up no room.
    const auto held = std::ranges::count_if(player.All<QuestStatusProto>(), [&](const auto* status) {
        const auto* other = player.World.Rule<QuestProto>(status->id());
        return other && other->type() == "NORMAL";
    });
    return quest.type() != "NORMAL" || held < player.Stats().limits().quest_limit();
}

// What the story opens later than the daily quests.
bool CanBegin(const Player& player, const QuestProto& quest) {
    using Objective = Quest::QuestObjectiveProto;
    // Pairs a kind of objective with the unlock it can't be done without. Kinds that aren't listed
    // need nothing.
    static constexpr std::pair<Objective::ObjectiveCase, const char*> kNeeded[] = {
        {Objective::kRevealMapObjectObjective, "MAP_VIEW_SHRUBS"},
        {Objective::kSalvageCardsObjective, "BACKPACK_SALVAGE"},
        {Objective::kContributeTownCentersObjective, "SETTLEMENT_GROW"},
        {Objective::kContributeResourcesObjective, "SETTLEMENT_GROW"},
        {Objective::kContributeResourcesToRevealTileObjective, "SETTLEMENT_GROW"}};
    // Having finished this tutorial step overrides the table. For everybody else a single
    // objective without its unlock rules out the whole quest: one that asks for salvaging cards
    // needs BACKPACK_SALVAGE, however simple its other objectives are.
    const bool isOld = std::ranges::count(player.Stats().completed_tutorial_steps(), "INTRO_TUTORIAL_V2");
    return isOld || std::ranges::none_of(kNeeded, [&](const auto& row) {
               return std::ranges::count(quest.objectives(), row.first, &Objective::objective_case) &&
                      !player.Find<ClientUiUnlockInventoryProto>(row.second);
           });
}

// One quest that is done soon and one that takes longer, anew each day.
void DrawDailyQuests(Player& player) {
    // The map sorts by xp, so its first group is worth least and its last one most. With A and B
    // at 100, C at 200 and D at 500, the offer is A or B together with D, and C is never drawn.
    std::map<int, std::vector<const QuestProto*>> quests;  // by what they are worth
    for (const QuestProto& quest : player.World.Rules().quest())
        if (quest.type() == "DAILY" && !quest.disabled() && CanBegin(player, quest))
            quests[quest.rewards().xp()].push_back(&quest);
    auto& choices = player.Change<DailyChoicesProto>();
    // Cleared before the check below, so a failed draw leaves an empty offer, which the handlers
    // report as NO_DAILY_QUESTS.
    choices.clear_available_quests();
    // With a single group both draws would come from it and could pick the same quest twice. The
    // reset time isn't set on this path, so the next request tries again.
    if (quests.size() < 2) return;
    // A group exists only because a quest was put into it, so there is always one to pick.
    const auto draw = [&](const auto& alike) { return alike[size_t(player.World.Draw(int(alike.size())))]; };
    // Braces evaluate from left to right, so the lesser quest is offer 0 and the greater one offer
    // 1, the numbers that quest_index refers to.
    for (const QuestProto* quest : {draw(quests.begin()->second), draw(quests.rbegin()->second)}) {
        auto& offer = *choices.add_available_quests();
        offer.set_id(quest->id());
        offer.set_uid(player.World.NewId());
        offer.set_daily(true);
        offer.set_completion_order(quest->completion_order());
        *offer.mutable_objectives() = quest->objectives();
    }
    choices.set_loot_package_id("daily-choice");
    choices.set_last_quest_reset_time(player.World.Seconds());
}

// Expects the status to be out of the inventory already. Both callers get it with Take, so that it
// can't be paid for a second time.
void PayFor(const QuestStatusProto& done, const QuestProto& quest, Player& player) {
    player.FinishQuest(quest);
    if (!done.npc_id().empty()) player.GiveFriendship(done.npc_id(), int(quest.rewards().friendship_xp()));
    player.Did<Quest::CompleteQuestsObjective>();
}

// Yesterday's is over; one that was done in time waits until its reward is taken.
void BeginDailyQuest(const QuestProto& quest, Player& player) {
    // Unfinished daily quests have to go first, or the next step could pay for one that was never
    // done.
    for (const auto* status : player.All<QuestStatusProto>())
        if (status->daily() && !status->completed()) player.Remove<QuestStatusProto>(status->id());
    // The same quest may be drawn again while its finished copy still waits. Both would have the
    // same key, so the old one is paid before the new one is given.
    if (const auto same = player.Take<QuestStatusProto>(quest.id())) PayFor(*same, quest, player);
    player.GiveQuest(quest).set_daily(true);
}

}  // namespace

Actions QuestRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::MEET_NEW_NPC>([](Player& player, const auto& request, auto& reply) {
            if (!player.World.Rule<Npc::NpcProto>(request.npc_id())) return reply.NPC_NOT_FOUND;
            // The friendship record is the sign of having met, which is why a first meeting grants
            // a point.
            if (player.Find<NpcFriendshipProto>(request.npc_id())) return reply.ALREADY_MET;
            player.GiveFriendship(request.npc_id(), 1);
            return reply.SUCCESS;
        }),

        On<Method::ACCEPT_NPC_QUEST>([](Player& player, const auto& request, auto& reply) {
            // Both kinds of quest pass through the same checks below; quest_id wins if both are
            // set.
            const std::string& id =
                request.has_quest_id() ? request.quest_id() : request.friendship_quest_id();
            const auto* npc = player.World.Rule<Npc::NpcProto>(request.npc_id());
            const auto* quest = player.World.Rule<QuestProto>(id);
            if (!npc) return reply.NPC_NOT_FOUND;
            if (!quest) return reply.QUEST_NOT_FOUND;
            // The client names both the NPC and the quest, so the pair has to be confirmed in one
            // of the NPC's two lists.
            if (!std::ranges::count(npc->inventory().quest_ids(), id) &&
                !EntryOf(npc->inventory().friendship_quest_ids(), id))
                return reply.QUEST_NOT_IN_NPC_INVENTORY;
            // The NPC is part of this key, so the same quest from two NPCs counts as two. The
            // completed quest is looked up by its id alone, so finishing it for one NPC bars it
            // with all of them unless it is repeatable.
            if (player.Find<QuestStatusProto>(id + npc->id())) return reply.DUPLICATE;
            if (player.Find<CompletedQuestProto>(id) && !quest->is_repeatable()) return reply.NO_REPEAT;
            if (!HasRoomFor(*quest, player)) return reply.TOO_MANY_QUESTS;
            player.GiveQuest(*quest, npc->id());
            return reply.SUCCESS;
        }),

        // What the client's own guide hands out.
        On<Method::ACCEPT_QUEST>([](Player& player, const auto& request, auto& reply) {
            const auto* quest = player.World.Rule<QuestProto>(request.quest_id());
            if (!quest) return reply.QUEST_NOT_FOUND;
            // The request must say TUTORIAL and the quest must agree, so no other type can be
            // taken this way.
            if (request.type() != "TUTORIAL") return reply.TYPE_NOT_ALLOWED;
            if (quest->type() != request.type()) return reply.QUEST_WRONG_TYPE;
            if (player.Find<QuestStatusProto>(quest->id())) return reply.DUPLICATE;
            if (player.Find<CompletedQuestProto>(quest->id())) return reply.NO_REPEAT;
            player.GiveQuest(*quest).set_tutorial(true);
            return reply.SUCCESS;
        }),

        On<Method::COMPLETE_QUEST>([](Player& player, const auto& request, auto& reply) {
            // Without an npc_id in the request the key is the bare quest id, which fits daily and
            // tutorial quests.
            const auto status = player.Take<QuestStatusProto>(request.quest_id() + request.npc_id());
            const auto* quest = player.World.Rule<QuestProto>(request.quest_id());
            if (!status || !quest) return reply.QUEST_NOT_FOUND;
            if (!status->completed()) return reply.QUEST_NOT_COMPLETE;
            PayFor(*status, *quest, player);
            return reply.SUCCESS;
        }),

        On<Method::DROP_QUEST>([](Player& player, const auto& request, auto& reply) {
            const auto status = player.Take<QuestStatusProto>(request.quest_id() + request.npc_id());
            if (!status) return reply.QUEST_NOT_FOUND;
            return status->is_deletable() ? reply.SUCCESS : reply.CANNOT_DROP;
        }),

        On<Method::GET_DAILY_QUEST>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::PurchasePropertiesProto>();
            const auto* choices = player.Find<DailyChoicesProto>();
            const int64_t today = player.World.Today();
            if (choices && choices->last_redemption_time() >= today) return reply.ALREADY_CHOSEN;
            // The first look of the day draws for free, even if the request asks for a reroll, and
            // starts the count of rolls at zero.
            if (!choices || choices->last_quest_reset_time() < today) {
                player.Change<DailyChoicesProto>().set_num_rolls_today(0);
                DrawDailyQuests(player);
            } else if (request.reroll()) {
                // Paid before anything is drawn, so a player short of gold keeps the present
                // offer. Without the reroll flag the stored offer is simply shown again.
                if (!player.Pay(Resource::GOLD, int(rules.daily_quest_reroll_cost())))
                    return reply.NOT_ENOUGH_RESOURCES;
                auto& rolled = player.Change<DailyChoicesProto>();
                rolled.set_num_rolls_today(rolled.num_rolls_today() + 1);
                DrawDailyQuests(player);
            }
            player.Change<DailyChoicesProto>().set_next_roll_cost(rules.daily_quest_reroll_cost());
            // Looked up again, because on a player's first visit the pointer from above is still
            // null.
            choices = player.Find<DailyChoicesProto>();
            if (choices->available_quests().empty()) return reply.NO_DAILY_QUESTS;
            *reply.mutable_quests() = choices->available_quests();
            *reply.mutable_quest() = *player.World.Rule<QuestProto>(choices->available_quests(0).id());
            reply.set_loot_package_id(choices->loot_package_id());
            return reply.SUCCESS;
        }),

        // One of the quests, or a small gift at once.
        On<Method::ACCEPT_DAILY_QUEST>([](Player& player, const auto& request, auto& reply) {
            const auto* held = player.Find<DailyChoicesProto>();
            const int64_t today = player.World.Today();
            // Accepting works without GET_DAILY_QUEST having been called that day. The draw also
            // creates a missing record, so `held` isn't null below.
            if (!held || held->last_quest_reset_time() < today) {
                DrawDailyQuests(player);
                held = player.Find<DailyChoicesProto>();
            }
            if (held->available_quests().empty()) return reply.NO_DAILY_QUESTS;
            if (held->last_redemption_time() >= today) return reply.DUPLICATE;
            // Checked before the choice between quest and loot, so a request for loot needs a
            // valid index too.
            if (request.quest_index() < 0 || request.quest_index() >= held->available_quests_size())
                return reply.INDEX_OUT_OF_RANGE;
            // A copy, since the record itself is changed in the next step.
            const DailyChoicesProto choices = *held;
            // Uses up the day for quest and loot alike: until tomorrow this handler answers
            // DUPLICATE and GET_DAILY_QUEST answers ALREADY_CHOSEN.
            player.Change<DailyChoicesProto>().set_last_redemption_time(player.World.Seconds());
            if (request.loot_package()) {
                player.GiveLoot(choices.loot_package_id());
                return reply.SUCCESS;
            }
            const std::string& id = choices.available_quests(request.quest_index()).id();
            BeginDailyQuest(*player.World.Rule<QuestProto>(id), player);
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
