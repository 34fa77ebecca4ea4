/*
 * Sells store items, more room for holdings and the clearing of garden tiles, and exchanges
 * resources with the bank or with a town's people. A purchase looks its item up, refuses what
 * can't be had, lets Pay take the price and record the time, and only then hands anything over.
 * IsSoldOut counts the very timestamps that Pay writes, so a sale that went around Pay would not
 * count towards a limit. Clothes and banner parts are also noted in player.Rewards, which the
 * tests read back as the reply's rewards.
 */
#include "protocol/inventory/PurchaseActions.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/Currency.h"
#include "services/inventory/StoreRules.h"
#include "standins/server/Actions.h"
#include "standins/server/Settlement.h"

namespace Orvex::StandIns {
namespace {

using namespace Inventory;
using Npc::StoreItemProto;

// An item is sold out once the purchases that count reach max_purchases; 0 means no limit, and a
// player without a history has bought nothing. For a DAILY item only timestamps from today on
// count, so a limit of 1 that was used up yesterday is open again today.
bool IsSoldOut(const Player& player, const StoreItemProto& item) {
    const auto* history = player.Find<PurchasedItemsProto>();
    if (!item.max_purchases() || !history) return false;
    const auto bought = ValueOr(history->purchased_items(), item.id()).timestamps();
    const int64_t since =
        item.tracking_refresh_interval() == StoreItemProto::DAILY ? player.World.Today() : 0;
    return std::ranges::count_if(bought, [&](int64_t time) { return time >= since; }) >=
           int64_t(item.max_purchases());
}

// Only items with a time gate can run out. Where SoldUntil gives no time the end counts as 0, long
// past, so a gated item without one isn't for sale. At the exact second of its end an item is
// already over.
bool IsOver(const Player& player, const StoreItemProto& item) {
    return item.availability_time_gate() &&
           SoldUntil(item, player.Stats()).value_or(0) <= player.World.Seconds();
}

// What an item costs, if the player can have it at all: taken, and written down.
bool Pay(Player& player, const StoreItemProto& item) {
    // The list of costs goes before the single cost, and only its first entry is charged.
    const auto& price = item.costs_size() ? item.costs(0) : item.cost();
    // Nothing is recorded unless the payment went through, so a failed attempt uses up no
    // purchase.
    if (!player.Pay(price.resource_bundle())) return false;
    auto& history = *player.Change<PurchasedItemsProto>().mutable_purchased_items();
    history[item.id()].add_timestamps(player.World.Seconds());
    // A goal without an item id counts any purchase, one with an id just that item.
    player.Did<Quest::PurchaseStoreItemsObjective>(
        1, [&](const auto& goal) { return goal.item_id().empty() || goal.item_id() == item.id(); });
    return true;
}

// Clothes and banners are whatever names the item as its price.
void HandOver(Player& player, const StoreItemProto& item) {
    const auto& goods = item.items();
    for (const std::string& card : goods.dev_cards()) player.GiveCard(card);
    // Ids that no quest in the rules answers to are skipped; a quest that is given remembers which
    // item brought it.
    for (const std::string& id : goods.quests())
        if (const auto* quest = player.World.Rule<Quest::QuestProto>(id))
            player.GiveQuest(*quest).set_store_item_id(item.id());
    if (goods.treasure_map()) player.GiveCard(Known::Cards.TreasureMap);
    player.GiveLoot(goods.lootpackage_id());
    // The item itself doesn't list these goods. The settings point back at it, so all of them are
    // looked through, and several may match one purchase.
    for (const auto& settings : player.World.Rules().settings()) {
        if (settings.clothing().store_item_id() == item.id()) {
            player.Change<ClothingItemProto>(settings.clothing().id());
            player.Rewards.add_clothing_ids(settings.clothing().id());
        }
        if (settings.banner_customization().store_item_id() == item.id()) {
            auto& banner = player.Change<Badge::BannerProto>();
            *banner.add_customizations() = settings.banner_customization();
            banner.set_available_badge_slots(banner.available_badge_slots() +
                                             settings.banner_customization().badge_slots());
            *player.Rewards.add_banner_customizations() = settings.banner_customization();
        }
    }
    player.Rewards.set_has_rewards(true);
}

}  // namespace

Actions StoreRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::PURCHASE_GENERAL_STORE_ITEM>([](Player& player, const auto& request, auto& reply) {
            const auto* item = player.World.Rule<StoreItemProto>(request.item_id());
            if (!item || item->disabled()) return reply.ITEM_NOT_FOUND;
            if (player.Stats().level() < int(item->min_level())) return reply.FORBIDDEN;
            if (IsOver(player, *item)) return reply.ITEM_NOT_FOUND;
            if (IsSoldOut(player, *item)) return reply.CANNOT_BUY_MORE;
            // Paying is the last step that can refuse, so nobody pays for an item that is then
            // withheld.
            if (!Pay(player, *item)) return reply.NOT_ENOUGH_RESOURCES;
            HandOver(player, *item);
            return reply.SUCCESS;
        }),

        // People sell only what they have with them; clothes and banners need nobody.
        On<Method::PURCHASE_NPC_STORE_ITEM>([](Player& player, const auto& request, auto& reply) {
            const auto* item = player.World.Rule<StoreItemProto>(request.item_id());
            const auto* npc = player.World.Rule<Npc::NpcProto>(request.npc_id());
            if (!item || item->disabled()) return reply.ITEM_NOT_FOUND;
            // Only items of type NPC need a person who has them among their offers. Others are
            // sold by their id alone, and an unknown npc is no obstacle.
            if (item->type() == StoreItemProto::NPC) {
                if (!npc) return reply.NPC_NOT_FOUND;
                if (!std::ranges::count(npc->inventory().offers(), item->id())) return reply.ITEM_NOT_FOUND;
            }
            if (IsSoldOut(player, *item)) return reply.CANNOT_BUY_MORE;
            if (!Pay(player, *item)) return reply.NOT_ENOUGH_RESOURCES;
            HandOver(player, *item);
            return reply.SUCCESS;
        }),

        On<Method::PURCHASE_INVENTORY_SPACE>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::PurchasePropertiesProto>();
            const auto* item = player.World.Rule<StoreItemProto>(request.item_id());
            if (!item) return reply.ITEM_NOT_FOUND;
            if (IsSoldOut(player, *item)) return reply.CANNOT_BUY_MORE;
            auto& limits = *player.Change<PlayerStatsProto>().mutable_limits();
            // Raises one limit by step, but not beyond most. Getter and setter come as member
            // pointers, so every kind of room shares the same order of checks: a limit at its top
            // returns maxed before Pay is reached and costs nothing. From 95, with a step of 10
            // and a top of 100, the player pays once and gets 100. The return type is deduced, so
            // maxed has to be of the reply's own result enum.
            const auto grow = [&](auto limit, auto set, int step, int most, auto maxed) {
                const int room = int((limits.*limit)());
                if (room >= most) return maxed;
                if (!Pay(player, *item)) return reply.NOT_ENOUGH_CASH;
                (limits.*set)(std::min(room + step, most));
                return reply.SUCCESS;
            };
            switch (item->type()) {
                case StoreItemProto::RESOURCE_SPACE:
                    return grow(&LimitsProto::resource_limit, &LimitsProto::set_resource_limit,
                                rules.resource_space_increase_interval(), rules.max_resource_space(),
                                reply.RESOURCE_MAXED);
                case StoreItemProto::CARD_SPACE:
                    return grow(&LimitsProto::dev_card_limit, &LimitsProto::set_dev_card_limit,
                                rules.card_space_increase_interval(), rules.max_card_space(),
                                reply.CARD_MAXED);
                case StoreItemProto::MINIGAME_CARD_SPACE:
                    return grow(&LimitsProto::minigame_card_limit, &LimitsProto::set_minigame_card_limit,
                                rules.minigame_card_space_increase_interval(),
                                rules.max_minigame_card_space(), reply.CARD_MAXED);
                case StoreItemProto::QUEST_SPACE:
                    return grow(&LimitsProto::quest_limit, &LimitsProto::set_quest_limit,
                                rules.quest_space_increase_interval(), rules.max_quest_space(),
                                reply.QUEST_MAXED);
                case StoreItemProto::BADGE_SPACE:
                    return grow(&LimitsProto::badge_limit, &LimitsProto::set_badge_limit,
                                rules.badge_space_increase_interval(), rules.max_badge_space(),
                                reply.BADGE_MAXED);
                case StoreItemProto::TRADEBOX_SPACE:
                    return grow(&LimitsProto::tradebox_limit, &LimitsProto::set_tradebox_limit,
                                rules.tradebox_space_increase_interval(), rules.max_tradeboxes(),
                                reply.TRADEBOX_MAXED);
                default:
                    return reply.INVALID_TYPE;
            }
        }),

        On<Method::CLEAR_PERSONAL_TILES>([](Player& player, const auto& request, auto& reply) {
            const auto* item = player.World.Rule<StoreItemProto>(request.item_id());
            const auto* gardens = player.Find<PersonalParkPlayTileContainerProto>();
            if (!item) return reply.ITEM_NOT_FOUND;
            if (item->type() != StoreItemProto::CLEAR_PPP_TILES) return reply.INVALID_TYPE;
            // Looked at before paying, or the player would be charged for clearing nothing.
            if (!gardens || gardens->tiles().empty()) return reply.NO_TILES;
            if (IsSoldOut(player, *item)) return reply.CANNOT_BUY_MORE;
            if (!Pay(player, *item)) return reply.NOT_ENOUGH_RESOURCES;
            player.Change<PersonalParkPlayTileContainerProto>().clear_tiles();
            return reply.SUCCESS;
        }),

        // A settlement has rates of its own, better ones where there is a market.
        On<Method::EXCHANGE_CURRENCY>([](Player& player, const auto& request, auto& reply) {
            const auto type = request.type_to();
            Resource::CurrencyProto price = request.currencies_from();
            if (request.has_type_from()) AddAmount(price, request.type_from(), request.amount_from());
            int rate = RateOf(player.World.Settings<Gmt::GamePropertiesProto>().world_exchange_rates(), type);
            if (!request.poi_id().empty()) {
                // A named place must be a settlement; otherwise the call is refused instead of
                // falling back to the world's rate. Settlements keep their rates by faction, so
                // two players can get different ones in the same town.
                const MapObject* place = player.World.Place(request.poi_id());
                if (!place || !place->object().static_object().has_settlement_info())
                    return reply.NO_SETTLEMENT;
                const auto& settlement = place->object().static_object().settlement_info();
                rate = RateOf(ValueOr(settlement.exchange_rates(), player.Account.player().faction()), type);
            }
            // The rate is how many pieces are given up for one, rounded down: 100 at a rate of 4
            // bring 25, and so do 103, which are paid in full. A rate of 0 must not reach the
            // division.
            const int amount = rate ? ResourceTotal(price) / rate : 0;
            // Turns away offers too small to bring anything, negative ones, and those that contain
            // the very resource asked for.
            if (!rate || amount <= 0 || Amount(price, type)) return reply.INVALID_TRADE_TO;
            if (!player.Pay(price)) return reply.NOT_ENOUGH_RESOURCES;
            player.Give(type, amount);
            player.Score(Leaderboard::RESOURCE_TRADED, amount);
            // A goal without a type counts any exchange; a POI goal needs one made in a town,
            // another type one made without a place.
            player.Did<Quest::TradeWithBankObjective>(1, [&](const auto& goal) {
                return !goal.type() || (goal.type() == goal.POI) == !request.poi_id().empty();
            });
            reply.set_type(type);
            reply.set_amount(amount);
            return reply.SUCCESS;
        }),

        // People take what is worth as much as they ask for, friends also a little less, and lose patience
        // with three bad offers a day.
        On<Method::TRADE_NPC_OFFER>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::NpcPropertiesProto>();
            const auto* npc = player.World.Rule<Npc::NpcProto>(request.npc_id());
            const auto* offer = player.World.Rule<Npc::NpcTradeProto>(request.offer_id());
            if (!npc) return reply.NPC_NOT_FOUND;
            if (!offer || !std::ranges::count(npc->inventory().trades(), offer->id()) ||
                request.amount_to() <= 0)
                return reply.OFFER_NOT_FOUND;
            Resource::CurrencyProto price = request.currencies_from().resource_bundle();
            if (request.has_type_from()) AddAmount(price, request.type_from(), request.amount_from());
            // The first contact founds the friendship with one point, even if the offer turns out
            // to be a bad one.
            if (!player.Find<NpcFriendshipProto>(npc->id())) player.GiveFriendship(npc->id(), 1);
            auto& friendship = player.Change<NpcFriendshipProto>(npc->id());
            // The count belongs to a day. It is reset by the first offer of a new day, not by
            // midnight itself.
            if (friendship.last_unfavorable_trade_time() < player.World.Today())
                friendship.set_unfavorable_trades_today(0);
            if (friendship.unfavorable_trades_today() == 3) return reply.SHUTDOWN;
            // The price per piece falls evenly from ratio at level 1 to best_trade_ratio at the
            // top level. Both sides of the comparison are multiplied by steps, the number of
            // level-ups, so that it stays in whole numbers.
            const int64_t steps = std::max(int(rules.max_friendship_level()) - 1, 1);
            const int64_t discount = std::max(int(offer->ratio()) - int(rules.best_trade_ratio()), 0) *
                                     int64_t(std::max(friendship.level() - 1, 0));
            // With a ratio of 3, a best ratio of 2 and five levels, steps is 4. For 100 pieces
            // level 1 has to reach 12 * 100 = 1200, which 300 * 4 just does. At level 5 the
            // discount is 4 and 800 is enough: 200 reaches it, 199 with 796 doesn't.
            if (ResourceTotal(price) * steps < (offer->ratio() * steps - discount) * request.amount_to()) {
                friendship.set_unfavorable_trades_today(friendship.unfavorable_trades_today() + 1);
                friendship.set_last_unfavorable_trade_time(player.World.Seconds());
                // A refusal that has to be remembered. RandomWalkTest expects refused calls to
                // leave the world as it was and makes an exception for this one.
                player.World.Keep();
                return reply.REJECTED;
            }
            if (!player.Pay(price)) return reply.NOT_ENOUGH_RESOURCES;
            player.Give(offer->resource_type(), request.amount_to());
            player.GiveFriendship(npc->id(), rules.base_xp_change_per_trade());
            player.GiveExperience(player.World.Settings<Gmt::XPPropertiesProto>().npc_trade_xp());
            player.Score(Leaderboard::RESOURCE_TRADED, request.amount_to());
            player.Did<Quest::TradeWithNpcsObjective>();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
