/*
 * Answers what players ask about seasons and hands out what seasons and days bring them. Scores
 * come from the tallies that every account keeps by season id; percentiles are worked out from
 * them on each request rather than stored. Entering a season writes its id into the player's
 * stats, and the daily gifts of the season are refused until that has happened. Each reward leaves
 * a mark in the player's records, which is how a second claim is recognised.
 */
#include "progression/season/StatCell.h"
#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "services/season/SeasonRewards.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

// Scores by account, of those who took part that season.
static std::map<std::string, int64_t> ScoresOf(const GameWorld& world, const std::string& season, int type) {
    // Keyed by account id, so the entries come in the order of the ids, which GET_PLAYER_SCORES
    // relies on for ties. An account with a tally for the season but no score of this type is
    // still listed and counts among the others.
    std::map<std::string, int64_t> scores;
    for (const auto& [id, account] : world.State().accounts())
        if (const auto tally = account.tallies().find(season); tally != account.tallies().end())
            scores[id] = ValueOr(tally->second.scores(), type);
    return scores;
}

// How many percent of the others did worse.
static double PercentileOf(const std::map<std::string, int64_t>& scores, const std::string& player) {
    // Equal scores are not worse. Among 10, 20, 20, 30 and 40 a player with 20 beats one of four
    // others and gets 25; the one with 40 beats all four and gets 100. A player alone gets 100,
    // which also keeps the division from having 0 below it.
    const int64_t own = ValueOr(scores, player);
    const auto worse = std::ranges::count_if(scores, [&](const auto& other) { return other.second < own; });
    return scores.size() < 2 ? 100 : 100. * double(worse) / double(scores.size() - 1);
}

static void TellStats(const Player& player, const std::string& season,
                      Rpc::GetPlayerSeasonStatsResponseProto& stats) {
    // Goes by the types in the player's own tally, so a type without an entry there has neither a
    // score nor a percentile. Each type walks through all accounts once more.
    const auto tally = ValueOr(player.Account.tallies(), season);
    for (const auto& [type, score] : tally.scores()) {
        const std::string& name = ScoreType_Name(Leaderboard::ScoreType(type));
        (*stats.mutable_scores())[name] = score;
        auto& percentile = *stats.add_percentile();
        percentile.set_key(name);
        percentile.set_value(PercentileOf(ScoresOf(player.World, season, type), player.Id));
    }
    // Protobuf maps have no fixed order; sorting by name makes the list come out the same each
    // time.
    std::ranges::sort(*stats.mutable_percentile(), {}, [](const auto& entry) { return entry.key(); });
}

// The last one that they took part in, however many have come and gone since.
static Season::SeasonProto EndedSeasonOf(const Player& player) {
    // Say the last season ended at 300. Someone whose season ended at 100 gets that one; someone
    // who has joined the running season, which ends at 400, gets the last one. The comparison of
    // ids makes sure that the season found is really the one in the stats.
    const auto last = player.World.EndedSeason(), joined = player.World.SeasonOf(player.Stats().season_id());
    return joined.id() == player.Stats().season_id() && joined.end_time() < last.end_time() ? joined : last;
}

Actions SeasonRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_CURRENT_SEASON, Anybody>([](Player& player, const auto&, auto& reply) {
            if (!player.World.IsSeasonRunning()) return reply.NO_SEASON;
            *reply.mutable_current_season() = player.World.SeasonAfter();
            return reply.SUCCESS;
        }),
        On<Method::GET_NEXT_SEASON, Anybody>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_next_season() = player.World.SeasonAfter(1);
            return reply.SUCCESS;
        }),
        On<Method::GET_PREVIOUS_SEASON, Anybody>([](Player& player, const auto&, auto& reply) {
            *reply.mutable_previous_season() = EndedSeasonOf(player);
            return reply.SUCCESS;
        }),

        // Players keep everything from one season to the next. The cards that they choose begin it with them.
        On<Method::TRANSFER_SEASONAL_DATA>([](Player& player, const auto& request, auto& reply) {
            // The season id in the player's stats tells whether this was done. It is compared
            // before the season is checked for running, so a repeated call is told
            // ALREADY_TRANSFERRED even when the season is over.
            const std::string season = player.World.SeasonAfter().id();
            const auto& rules = player.World.Settings<Gmt::CardPropertiesProto>();
            if (player.Stats().season_id() == season) return reply.ALREADY_TRANSFERRED;
            if (!player.World.IsSeasonRunning()) return reply.NO_SEASON_FOUND;
            if (request.card_ids_size() > int(rules.max_card_transfers())) return reply.TOO_MANY_CARDS;
            // A card must exist in the rules, be in the player's catalog and be of a type that may
            // be transferred.
            for (const std::string& id : request.card_ids()) {
                const auto* card = player.World.Rule<Card::CardProto>(id);
                if (!card) return reply.CARD_NOT_FOUND;
                if (!player.Find<CatalogCardProto>(id)) return reply.CARD_NOT_IN_CATALOG;
                if (!IsTransferable(
                        *card, player.World.Settings<Gmt::GamePropertiesProto>().transferable_card_types()))
                    return reply.INVALID_CARD;
                player.GiveCard(id);
            }
            // Set after the last card has passed, so a refused card does not mark the player as
            // having entered.
            player.Change<PlayerStatsProto>().set_season_id(season);
            // Brings the season's login record into being; REDEEM_SEASON_REWARD notes its days
            // under the same id.
            player.Change<SeasonalLoginsProto>(season);
            player.Did<Quest::PlaySeasonsObjective>(1, {}, season);
            return reply.SUCCESS;
        }),

        On<Method::GET_FACTION_SCORES>([](Player& player, const auto& request, auto& reply) {
            const std::string season =
                request.season_id().empty() ? player.World.SeasonAfter().id() : request.season_id();
            using Where = GameWorld::Where;
            // The assignment replaces the whole message, so the ids and the time have to be set
            // after it.
            auto& scores = *reply.mutable_faction_scores() =
                player.World.ScoresOf(season, request.global() ? Where::Everywhere : Where::Here);
            scores.set_season_id(season);
            scores.set_region_id(request.region_id());
            scores.set_last_aggregated_time(player.World.Seconds());
            return reply.SUCCESS;
        }),

        // The place of their faction in a season that has ended brings something to players who have helped
        // it, and each number of their own does, as the page of results promises.
        On<Method::COLLECT_SEASON_END_REWARD>([](Player& player, const auto& request, auto& reply) {
            const auto ended = player.World.SeasonOf(request.season_id());
            const auto& rules = player.World.Settings<Gmt::SeasonPropertiesProto>().season_end();
            const auto& record = player.Account.player();
            // The running season has a reply of its own; other seasons that are not over fall to
            // the next check.
            if (request.season_id() == player.World.SeasonAfter().id() && player.World.IsSeasonRunning())
                return reply.TOO_EARLY;
            // Besides unknown and unfinished seasons this turns away players who came too late. An
            // account made at 5,000,000 ms counts as second 5000 and has no part in a season that
            // ended at 5000.
            if (request.season_id() != ended.id() || ended.end_time() > player.World.Seconds() ||
                record.creation_time_ms() / 1000 >= ended.end_time())
                return reply.SEASON_NOT_FOUND;
            // Adding the id is both the test and the mark, and it stands before any loot is given.
            if (!AddOnce(*player.Change<PlayerStatsProto>().mutable_season_end_reward_collected(),
                         ended.id()))
                return reply.ALREADY_CLAIMED;
            // Two rankings of the same faction: here is its place in this world, place the one
            // across all of them. Each has its own table of loot.
            const uint32_t here = player.World.PlaceOf(record.faction(), ended.id());
            const uint32_t place =
                player.World.PlaceOf(record.faction(), ended.id(), GameWorld::Where::Everywhere);
            // Winning counts by the wider ranking, and does not ask for the least number of points
            // that the loot below needs.
            if (place == 1) player.Did<Quest::WinSeasonObjective>();
            const auto tally = ValueOr(player.Account.tallies(), ended.id());
            if (ValueOr(tally.scores(), Leaderboard::VP_GAINED) >= rules.min_player_vp_for_ep()) {
                player.GiveLoot(ValueOr(rules.local_faction_reward_loot_id_map(), here));
                player.GiveLoot(ValueOr(rules.global_faction_reward_loot_id_map(), place));
            }
            // The same numbers that GET_PLAYER_SEASON_STATS sends, built in a message of its own
            // because they are not part of this reply.
            Rpc::GetPlayerSeasonStatsResponseProto stats;
            TellStats(player, ended.id(), stats);
            // The thresholds are looked up from the bottom, the rank counts from the top: a player
            // in the top 10 is looked up as 90. A result that reaches no threshold brings nothing.
            for (const auto& result : StatCell::Of(stats, true))
                if (const auto* threshold = FindSeasonStatThreshold(rules, 100 - result.rank.top))
                    player.GiveLoot(threshold->loot_id());
            return reply.SUCCESS;
        }),

        // The gift that the season has for everybody who comes that day.
        On<Method::REDEEM_SEASON_REWARD>([](Player& player, const auto&, auto& reply) {
            const auto season = player.World.SeasonAfter();
            if (!player.World.IsSeasonRunning() || player.Stats().season_id() != season.id())
                return reply.NOT_IN_SEASON;
            if (season.rewards().empty()) return reply.NO_REWARD;
            // Days run from the moment the season began, not from midnight. 200,000 seconds after
            // the start is day 2, since 200,000 / 86400 is 2 and a bit.
            const int day = int((player.World.Seconds() - season.start_time()) / 86400);
            auto& logins = player.Change<SeasonalLoginsProto>(season.id());
            // The number of the day is remembered, so each day can be claimed once. A day that was
            // missed is not made up for later.
            if (std::ranges::count(logins.login_days(), day)) return reply.ALREADY_CLAIMED;
            logins.add_login_days(day);
            // The gifts start over when the season outlasts them: with 5 of them, day 7 brings the
            // one at index 2. The check for an empty list above keeps the remainder from dividing
            // by 0.
            const auto& reward = season.rewards(day % season.rewards_size());
            player.Give(reward.currencies());
            player.GiveCard(reward.card_id());
            for (const std::string& card : reward.card_ids()) player.GiveCard(card);
            return reply.SUCCESS;
        }),

        On<Method::GET_PLAYER_SEASON_STATS>([](Player& player, const auto& request, auto& reply) {
            TellStats(player, request.season_id(), reply);
            return reply.SUCCESS;
        }),

        On<Method::GET_PLAYER_SCORE_BY_TYPE>([](Player& player, const auto& request, auto& reply) {
            const std::string season =
                request.season_id().empty() ? player.World.SeasonAfter().id() : request.season_id();
            const auto tally = ValueOr(player.Account.tallies(), season);
            // Every type that was asked for gets an entry, also one in which the player has no
            // score.
            for (const int type : request.score_type())
                (*reply.mutable_player_scores())[ScoreType_Name(Leaderboard::ScoreType(type))] =
                    ValueOr(tally.scores(), type);
            return reply.SUCCESS;
        }),

        On<Method::GET_PLAYER_SCORES>([](Player& player, const auto& request, auto& reply) {
            const std::string season =
                request.season_id().empty() ? player.World.SeasonAfter().id() : request.season_id();
            if (!Leaderboard::ScoreType_IsValid(request.score_type())) return reply.INVALID_SCORE_TYPE;
            for (const auto& [id, score] : ScoresOf(player.World, season, request.score_type())) {
                // The ids come from the same accounts, so at() finds each of them.
                const auto& person = player.World.State().accounts().at(id).player();
                auto& entry = *reply.add_player_scores();
                entry.set_score_type(ScoreType_Name(request.score_type()));
                entry.set_player_id(id);
                entry.set_player_name(person.nickname());
                entry.set_faction_color(FactionColor_Name(person.faction()));
                entry.set_score(score);
                entry.set_region_id(request.region_id());
                entry.set_season_id(season);
            }
            auto& scores = *reply.mutable_player_scores();
            // Highest first. The sort is stable, so equal scores stay in the order of their
            // account ids and a shortened list keeps the same people.
            std::ranges::stable_sort(scores, std::greater(), &Leaderboard::PlayerScoreProto::score);
            // 0 or less asks for all. With 50 entries and a limit of 10, the 40 from index 10 on
            // are removed.
            if (request.max_records() > 0 && scores.size() > request.max_records())
                scores.DeleteSubrange(request.max_records(), scores.size() - request.max_records());
            return reply.SUCCESS;
        }),

        // A medal for what was done that day.
        On<Method::COLLECT_DAILY_RECAP_REWARD>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::DailyRecapRewardPropertiesProto>();
            const auto* day = player.Find<DailyStatsProto>(request.recap_timestamp());
            // A day can be claimed once it is over.
            if (int64_t(request.recap_timestamp()) >= player.World.Today()) return reply.TOO_EARLY;
            // One timestamp stands for all claims, so claiming a day also closes every earlier
            // one: after day 5 has been collected, day 4 is refused as well.
            if (player.Stats().last_daily_recap_reward_collected_timestamp() >= request.recap_timestamp())
                return reply.ALREADY_CLAIMED;
            // A day without a record stays at 0 points. Otherwise each activity adds its count
            // times its worth: 3 at 2 points and 5 at 1.5 make 13.5.
            double points = 0;
            if (day)
                for (const auto& entry : day->player_daily_stats())
                    points +=
                        double(entry.value()) * ValueOr(rules.activity_points_conversion(), entry.key());
            // Returns before the timestamp is moved, so a day that earned too little closes
            // nothing.
            if (points < rules.bronze_points()) return reply.NO_REWARD;
            // The best medal that was reached, and just that one. With thresholds of 10, 20 and
            // 30, a day of 25 points brings silver.
            player.GiveLoot(points >= rules.gold_points()     ? rules.gold_reward_loot_id()
                            : points >= rules.silver_points() ? rules.silver_reward_loot_id()
                                                              : rules.bronze_reward_loot_id());
            player.Change<PlayerStatsProto>().set_last_daily_recap_reward_collected_timestamp(
                request.recap_timestamp());
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
