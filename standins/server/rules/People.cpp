/*
 * Handles dealings with the characters on the map: trading resources, and accepting and completing
 * their quests. Accepting a quest creates a status record under the quest's id joined with the
 * character's, and completing takes that same record, so both have to build the key alike. Trades
 * keep their count of bad offers in the friendship record.
 */
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "services/inventory/Currency.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

Actions PeopleRules() {
    static constexpr ActionRow kRows[] = {
        // They take what is worth as much as they ask for, and lose patience with three bad offers a day.
        On<Method::TRADE_NPC_OFFER>([](Player& player, const auto& request, auto& reply) {
            const auto* offer = player.World.Rule<Npc::NpcTradeProto>(request.offer_id());
            const auto& price = request.currencies_from().resource_bundle();
            if (!offer) return reply.OFFER_NOT_FOUND;
            auto& friendship = player.Change<NpcFriendshipProto>(request.npc_id());
            // The count is reset only when a new offer comes in, if the last bad one was made
            // before today.
            if (friendship.last_unfavorable_trade_time() < player.World.Today())
                friendship.set_unfavorable_trades_today(0);
            // After the third bad offer even a good one is turned away until the next day.
            if (friendship.unfavorable_trades_today() == 3) return reply.SHUTDOWN;
            // Only the total counts, not the mix: at a ratio of 3, an amount of 2 needs 6
            // resources of whatever type.
            if (ResourceTotal(price) < offer->ratio() * request.amount_to()) {
                friendship.set_unfavorable_trades_today(friendship.unfavorable_trades_today() + 1);
                friendship.set_last_unfavorable_trade_time(player.World.Seconds());
                // The bad offer has to stay counted although the reply is not a success.
                player.World.Keep();
                return reply.REJECTED;
            }
            // An offer that is fair but can't be paid doesn't count as a bad one.
            if (!player.Pay(price)) return reply.NOT_ENOUGH_RESOURCES;
            player.Give(offer->resource_type(), request.amount_to());
            player.Did<Quest::TradeWithNpcsObjective>();
            return reply.SUCCESS;
        }),

        On<Method::ACCEPT_NPC_QUEST>([](Player& player, const auto& request, auto& reply) {
            const std::string& id =
                request.has_quest_id() ? request.quest_id() : request.friendship_quest_id();
            const auto* npc = player.World.Rule<Npc::NpcProto>(request.npc_id());
            const auto* quest = player.World.Rule<Quest::QuestProto>(id);
            if (!npc) return reply.NPC_NOT_FOUND;
            if (!quest) return reply.QUEST_NOT_FOUND;
            // The open quest is looked up per character, but the completed one by quest alone:
            // once done for one character, it is refused by the others too unless it is
            // repeatable.
            if (player.Find<QuestStatusProto>(id + npc->id())) return reply.DUPLICATE;
            if (player.Find<CompletedQuestProto>(id) && !quest->is_repeatable()) return reply.NO_REPEAT;
            player.GiveQuest(*quest, npc->id());
            return reply.SUCCESS;
        }),

        On<Method::COMPLETE_QUEST>([](Player& player, const auto& request, auto& reply) {
            const auto status = player.Take<QuestStatusProto>(request.quest_id() + request.npc_id());
            const auto* quest = player.World.Rule<Quest::QuestProto>(request.quest_id());
            if (!status || !quest) return reply.QUEST_NOT_FOUND;
            if (!status->completed()) return reply.QUEST_NOT_COMPLETE;
            // This record is what makes a later attempt to accept the same quest end in NO_REPEAT.
            player.Change<CompletedQuestProto>(quest->id()).set_last_completed_time(player.World.Seconds());
            player.Give(quest->rewards());
            player.Did<Quest::CompleteQuestsObjective>();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
