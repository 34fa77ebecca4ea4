/*
 * Answers what a player asks about their holdings: lists of inventory and balances, and the
 * redeeming of what they are still owed, from rewards that found no room to letters, level rewards
 * and tutorial loot. The handlers work on records kept with the player and answer with a status,
 * so a repeated request is recognised by what an earlier one left there. Level rewards and letters
 * share one record: both handlers look at the letter's read status before they give its loot.
 */
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerDebugRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "rpc/calls/Platform.h"
#include "services/inventory/Currency.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Event;
using namespace Inventory;

Actions HoldingRules() {
    static constexpr ActionRow kRows[] = {
        On<PlatformClientAction::GET_INVENTORY, Anybody>([](Player& player, const auto& request,
                                                            auto& reply) {
            // Who has seen less than the server remembers gets everything.
            const int64_t remembered = player.Account.remembers_since();
            // If the server remembers back to 5000, a client at 3000 may have missed deletions and
            // starts from 0, while one at 7000 gets only what changed after 7000.
            const int64_t since = request.timestamp_millis() < remembered ? 0 : request.timestamp_millis();
            auto& delta = *reply.mutable_inventory_delta();
            delta.set_original_timestamp(since);
            // This stamp stands if no holding has changed since; otherwise the loop replaces it.
            delta.set_new_timestamp(std::max(since, remembered));
            for (const Holding& holding : player.Account.inventory()) {
                if (holding.changed() <= since) continue;
                // The last holding passed decides the stamp the client comes back with, so the
                // inventory has to be in order of change.
                delta.set_new_timestamp(holding.changed());
                // A client that starts from nothing has nothing to delete. The stamp was moved on
                // first, so it covers the deletions left out here.
                if (!since && holding.has_deleted()) continue;
                auto& change = *delta.add_inventory_item();
                change.set_modified_timestamp(holding.changed());
                if (holding.has_item())
                    change.set_item(MessageBytes(holding.item()));
                else
                    change.set_deleted_item_key(MessageBytes(holding.deleted()));
            }
            if (!since) player.ForgetDeletions();
            return true;
        }),

        On<PlatformClientAction::GET_WALLET, Anybody>([](Player& player, const auto&, auto& reply) {
            // Starts at 1 to leave out the enum's zero value. Currencies the player has none of
            // are listed too, with their amount.
            for (int type = 1; type < Resource::ResourceType_ARRAYSIZE; ++type) {
                auto& balance = *reply.add_balances();
                balance.set_currency(ResourceType_Name(Resource::ResourceType(type)));
                balance.set_amount(Amount(player.Account.balances(), Resource::ResourceType(type)));
            }
            return true;
        }),

        On<Method::DISCARD_PLAYER_ITEM>([](Player& player, const auto& request, auto& reply) {
            if (!player.Remove<TradeBoxProto>(request.key().trade_box_uid())) return reply.INVALID_ITEM;
            return reply.SUCCESS;
        }),

        // What they had no room for: as much as fits by now, or research points for all of it.
        On<Method::COLLECT_FORFEITING_REWARDS>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
            // Everything below works on this one record, so both ways of collecting settle all of
            // it at once.
            const auto lost = player.Take<ForfeitingRewardsProto>({});
            if (!lost) return reply.NO_REWARD;
            if (request.salvage()) {
                // Pieces are turned into cards before the rate per card applies: at 10 pieces a
                // card and a rate of 5, 40 pieces bring 20 points. Cards bring salvage by their
                // rarity instead.
                player.Give(Resource::RESEARCH_POINT,
                            ResourceTotal(lost->currencies()) / kPiecesPerCard *
                                int(rules.research_point_per_salvaged_resource_card()));
                for (const auto& card : lost->dev_cards()) player.GiveSalvage(card.rarity());
                for (const auto& card : lost->minigame_cards()) player.GiveSalvage(card.rarity());
                return reply.SUCCESS;
            }
            player.Give(lost->currencies());
            for (const auto& card : lost->dev_cards()) player.GiveCard(card.id());
            for (const auto& card : lost->minigame_cards()) player.GiveCard(card.id());
            // What still doesn't fit shows up again in the player's rewards, and the client then
            // gets the whole list of what came and what didn't.
            if (!player.Rewards.has_forfeiting_rewards()) return reply.SUCCESS;
            *reply.mutable_rewards() = player.Rewards;
            player.World.Keep();  // clients take this for a failure, but show what came
            return reply.SUCCESS_INVENTORY_FULL;
        }),

        // News and letters. What they bring is handed out once.
        On<Method::SET_MESSAGE_STATUS>([](Player& player, const auto& request, auto& reply) {
            // Serves posts and letters alike, whose records differ in type but have the same
            // status fields. It fails only when something already redeemed is to be redeemed
            // again; a mere change to another status gives no loot.
            const auto mark = [&](auto& message, const std::string& lootId) {
                if (request.read_status() == REDEEMED) {
                    if (message.read_status() == REDEEMED) return false;
                    player.GiveLoot(lootId);
                }
                message.set_read_status(request.read_status());
                message.set_last_update_time(player.World.Seconds());
                return true;
            };
            if (request.has_post_id()) {
                const auto* post = player.World.Rule<PostProto>(request.post_id());
                if (!post) return reply.POST_NOT_FOUND;
                // A post belongs to the world's rules and is the same for all players, so the
                // status is kept in a record of the player's own under the post's id.
                if (!mark(player.Change<RedeemedPostRewardProto>(post->id()), post->loot_package_id()))
                    return reply.ALREADY_REDEEMED;
            } else {
                const std::string& uid = request.private_message_uid();
                // Looked up before Change is called, so that an unknown uid is answered as not
                // found and never edited.
                if (!player.Find<PrivateMessageProto>(uid)) return reply.MESSAGE_NOT_FOUND;
                auto& letter = player.Change<PrivateMessageProto>(uid);
                if (!mark(letter, letter.loot_package_id())) return reply.ALREADY_REDEEMED;
            }
            return reply.SUCCESS;
        }),

        On<Method::REMOVE_MESSAGE>([](Player& player, const auto& request, auto& reply) {
            if (!player.Remove<PrivateMessageProto>(request.private_message_uid()))
                return reply.MESSAGE_NOT_FOUND;
            return reply.SUCCESS;
        }),

        // The same as the letter that came with the level.
        On<Method::REDEEM_LEVEL_UP_REWARDS>([](Player& player, const auto& request, auto& reply) {
            // The request names only a level, so the letter is found by the level in its contents.
            const auto letters = player.All<PrivateMessageProto>();
            const auto letter = std::ranges::find_if(letters, [&](const PrivateMessageProto* entry) {
                return entry->additional_contents().has_level() &&
                       entry->additional_contents().level() == request.level();
            });
            // Comes before the look at the letter: a level not yet reached is invalid, whether or
            // not there is a letter for it.
            if (int(request.level()) > player.Stats().level()) return reply.INVALID_LEVEL;
            if (letter == letters.end() || (*letter)->read_status() == REDEEMED)
                return reply.ALREADY_REDEEMED;
            // The list gives read-only entries, so the letter is fetched again by its uid to be
            // changed.
            auto& redeemed = player.Change<PrivateMessageProto>((*letter)->uid());
            redeemed.set_read_status(REDEEMED);
            player.Change<PlayerStatsProto>().add_redeemed_reward_levels(request.level());
            player.GiveLoot(redeemed.loot_package_id());
            return reply.SUCCESS;
        }),

        // The client replaces its list of steps by the whole one in the reply.
        On<Method::ADD_COMPLETED_TUTORIAL_STEP>([](Player& player, const auto& request, auto& reply) {
            // The step has to be learnt before the list is copied, or the client would replace its
            // own list by one without it.
            player.Learn(request.completed_step());
            *reply.mutable_completed_steps() = player.Stats().completed_tutorial_steps();
            return reply.SUCCESS;
        }),

        // Some callers name the loot as the step.
        On<Method::GRANT_TUTORIAL_LOOT>([](Player& player, const auto& request, auto& reply) {
            const std::string& id =
                request.tutorial_loot_id().empty() ? request.tutorial_step() : request.tutorial_loot_id();
            // An unknown name is turned down before it could be written among the collected loot.
            const auto* loot = player.World.Rule<Loot::LootPackageProto>(id);
            if (!loot) return reply.LOOT_NOT_FOUND;
            // The id is noted before the loot is given, and finding it there already ends the
            // request. It is the name that was used for the lookup, be it a loot id or a step.
            if (!AddOnce(*player.Change<PlayerStatsProto>().mutable_tutorial_loot_collected(), id))
                return reply.LOOT_ALREADY_GRANTED;
            player.Give(*loot);
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
