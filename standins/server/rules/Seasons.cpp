#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Totem.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

Actions SeasonRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_CURRENT_SEASON, Anybody>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_current_season() = player.World.SeasonAfter();
            return reply.SUCCESS;
        }),
        On<Method::GET_NEXT_SEASON, Anybody>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_next_season() = player.World.SeasonAfter(1);
            return reply.SUCCESS;
        }),
        On<Method::GET_PREVIOUS_SEASON, Anybody>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_previous_season() = player.World.SeasonAfter(-1);
            return reply.SUCCESS;
        }),

        // Players keep everything from one season to the next, so they need not choose what to take along.
        On<Method::TRANSFER_SEASONAL_DATA>([](Player& player, const auto&, auto& reply) {
            const std::string season = player.World.SeasonAfter().id();
            if (player.Stats().season_id() == season) return reply.ALREADY_TRANSFERRED;
            player.Change<PlayerStatsProto>().set_season_id(season);
            return reply.SUCCESS;
        }),

        // One region takes part, so its scores are those of the whole world.
        On<Method::GET_FACTION_SCORES>([](Player& player, const auto& request, auto& reply) {
            const std::string season =
                request.season_id().empty() ? player.World.SeasonAfter().id() : request.season_id();
            auto& scores = *reply.mutable_faction_scores() = ValueOr(player.World.State().scores(), season);
            for (const auto faction : {Faction::RED, Faction::BLUE, Faction::YELLOW})
                (*scores.mutable_faction_scores())[FactionColor_Name(faction)];
            scores.set_season_id(season);
            scores.set_region_id(request.region_id());
            scores.set_last_aggregated_time(player.World.Seconds());
            return reply.SUCCESS;
        }),

        // What the place of their faction in the last season brings its players.
        On<Method::COLLECT_SEASON_END_REWARD>([](Player& player, const auto& request, auto& reply) {
            const auto last = player.World.SeasonAfter(-1);
            const auto& rules = player.World.Settings<Gmt::SeasonPropertiesProto>().season_end();
            const auto& record = player.Account.player();
            if (request.season_id() == player.World.SeasonAfter().id()) return reply.TOO_EARLY;
            if (request.season_id() != last.id() || record.creation_time_ms() / 1000 >= last.end_time())
                return reply.SEASON_NOT_FOUND;
            if (!AddOnce(*player.Change<PlayerStatsProto>().mutable_season_end_reward_collected(), last.id()))
                return reply.ALREADY_CLAIMED;
            const uint32_t place = player.World.PlaceOf(record.faction(), last.id());
            player.GiveLoot(ValueOr(rules.local_faction_reward_loot_id_map(), place));
            player.GiveLoot(ValueOr(rules.global_faction_reward_loot_id_map(), place));
            return reply.SUCCESS;
        }),

        On<Method::DAILY_DICE_CHECK>([](Player& player, const auto&, auto& reply) {
            auto& dice = *reply.mutable_dice_toss_info();
            const bool ready = player.Stats().last_dice_roll() < player.World.Today();
            dice.set_can_roll(ready);
            dice.set_num_normal_rolls(2 + player.Stats().daily_dice_streak() % 5);
            dice.set_num_special_rolls(1);
            dice.set_seconds_until_next_roll(ready ? 0
                                                   : player.World.Today() + 86400 - player.World.Seconds());
            return reply.SUCCESS;
        }),

        On<Method::DAILY_DICE_TOSS>([](Player& player, const auto& request, auto& reply) {
            auto& stats = player.Change<PlayerStatsProto>();
            if (stats.last_dice_roll() >= player.World.Today()) return reply.TOO_SOON;
            if (request.dice_values_size() > int(2 + stats.daily_dice_streak() % 5))
                return reply.TOO_MANY_ROLLS;
            stats.set_last_dice_roll(player.World.Seconds());
            stats.set_daily_dice_streak(stats.daily_dice_streak() + 1);
            for (const auto& die : request.dice_values())
                *reply.add_dice_rewards() = player.Noting([&] { player.Give(die.resource(), 100); });
            if (request.has_special_value())
                *reply.mutable_special_rewards() = player.Noting([&] { player.Give(Resource::GOLD, 3); });
            return reply.SUCCESS;
        }),

        // An empty id calls it to the player.
        On<Method::PLACE_TOTEM>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::TotemPropertiesProto>();
            const MapObject* goal = player.World.Place(request.poi_id());
            if (!goal && !request.poi_id().empty()) return reply.NOT_FOUND;
            if (!player.Pay(Resource::TOTEM, rules.totem_currency_move_cost()))
                return reply.NOT_ENOUGH_TOKENS;
            const std::string& id = player.Find<PersonalTotemProto>()->totem_id();
            auto& totem = *player.World.Put(id, goal ? goal->place() : player.Here())
                               .mutable_object()
                               ->mutable_totem_object();
            totem.set_id(id);
            totem.set_poi_id(request.poi_id());
            totem.set_start_time(player.World.Seconds());
            *totem.mutable_goal_location() = player.World.Place(id)->place();
            *reply.mutable_totem() = totem;
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
