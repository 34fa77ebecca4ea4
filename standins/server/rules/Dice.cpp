/*
 * Runs the daily dice and the card minigames. Clients report what they rolled or scored, and the
 * handlers hold it against limits before paying out. DAILY_DICE_CHECK tells how many dice there
 * are and notes the number in World.Visitors; DAILY_DICE_TOSS uses that note, then stores the
 * streak and clears it. The two minigame handlers play the card first, look up its rule, give the
 * rewards and count the quest objectives.
 */
#include "protocol/inventory/MinigameActions.pb.h"
#include "services/inventory/CardRules.h"
#include "services/season/SeasonRewards.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace Inventory;

// Reached on the seventh day in a row: six normal dice and one special die.
constexpr int kMostDailyDice = 7;
constexpr int64_t kDay = 86400;

// One more for each day in a row.
static int DiceToday(const Player& player) {
    // The streak goes on if the last roll was yesterday or later. A streak of 3 rolled yesterday
    // gives 4 today, one from two days ago gives 1, and a streak of 7 stays at 7.
    const bool goesOn = player.Stats().last_dice_roll() >= player.World.Today() - kDay;
    return std::min(goesOn ? int(player.Stats().daily_dice_streak()) + 1 : 1, kMostDailyDice);
}

// As the client sends it; 0 for what can't be.
static int TimesOf(const std::string& key, int dice) {
    // No key means the plain reward. "3x" is possible only with all seven dice; with fewer it
    // gives 0, which callers refuse as an impossible roll.
    if (key.empty()) return 1;
    return key == "2x" ? 2 : key == "3x" && dice == kMostDailyDice ? 3 : 0;
}

// Sides 1 to 4 bring gold, 5 rare cards and 6 uncommon ones. The toss has already checked that the
// side is from 1 to 6.
static void GiveSpecial(Player& player, int side, int times) {
    constexpr int kGold[] = {0, 3, 5, 7, 10};
    // The entry at 0 only fills the index, since sides start at 1. Side 4 with "3x" gives 30 gold.
    if (side < int(std::size(kGold))) return player.Give(Resource::GOLD, times * kGold[side]);
    const auto rarity = side == 5 ? Rarity::RARE : Rarity::UNCOMMON;
    std::vector<std::string> cards;
    // Only cards that name a building can be won.
    for (const auto& card : player.World.Rules().card())
        if (card.rarity() == rarity && !card.building_id().empty()) cards.push_back(card.id());
    // Every draw is made from the whole list, so the same card can come twice; an empty list gives
    // nothing.
    for (int i = 0; i < times && !cards.empty(); ++i)
        player.GiveCard(cards[size_t(player.World.Draw(int(cards.size())))]);
}

Actions DiceRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::DAILY_DICE_CHECK>([](Player& player, const auto&, auto& reply) {
            auto& dice = *reply.mutable_dice_toss_info();
            const int count = DiceToday(player);
            const bool ready = player.Stats().last_dice_roll() < player.World.Today();
            dice.set_can_roll(ready);
            // A count of 3 means three normal dice and no special one; a count of 7 means six and
            // one.
            dice.set_num_normal_rolls(std::min(count, kMostDailyDice - 1));
            dice.set_num_special_rolls(count == kMostDailyDice);
            dice.set_seconds_until_next_roll(ready ? 0
                                                   : player.World.Today() + kDay - player.World.Seconds());
            // Noted only while a roll is open, so that looking again after the toss doesn't grant
            // the next day's dice early.
            if (ready) player.World.Visitors[player.Id].grantedDice = count;
            return reply.SUCCESS;
        }),

        On<Method::DAILY_DICE_TOSS>([](Player& player, const auto& request, auto& reply) {
            // Those that lie in somebody's hand while the day ends still count.
            int& granted = player.World.Visitors[player.Id].grantedDice;
            // A check at 23:59 on the fourth day notes 4. At 00:01 the streak would look broken
            // and DiceToday would say 1, but the note still gives 4. Without a note the count is
            // worked out now.
            const int count = granted ? granted : DiceToday(player), golden = request.has_special_value();
            if (player.Stats().last_dice_roll() >= player.World.Today()) return reply.TOO_SOON;
            // Fewer dice than granted are accepted, more are not; the special die needs the full
            // count.
            if (request.dice_values_size() > std::min(count, kMostDailyDice - 1) ||
                golden > (count == kMostDailyDice))
                return reply.TOO_MANY_ROLLS;
            const auto& special = request.special_value();
            const int specialTimes = TimesOf(special.reward_multiplier_key(), count);
            if (golden && (special.side() < 1 || special.side() > 6 || !specialTimes))
                return reply.IMPOSSIBLE_ROLL;
            // All dice are checked before anything is changed or given, so a bad one can't leave
            // half of the rewards behind.
            for (const auto& die : request.dice_values()) {
                if (!TimesOf(die.reward_multiplier_key(), count)) return reply.IMPOSSIBLE_ROLL;
                if ((die.resource() < Resource::GRAIN || die.resource() > Resource::ORE) &&
                    die.resource() != Resource::GOLD)
                    return reply.INVALID_RESOURCE;
            }
            auto& stats = player.Change<PlayerStatsProto>();
            // Stores the count that was used, which DiceToday raises by one tomorrow.
            stats.set_daily_dice_streak(count);
            stats.set_last_dice_roll(player.World.Seconds());
            // Clears the note through the reference, or the next day's toss could use the old
            // count.
            granted = 0;
            // Each die is noted apart, so the reply lists rewards in the order of the dice. Ore
            // with "2x" brings 200, gold with "2x" brings 2.
            for (const auto& die : request.dice_values())
                *reply.add_dice_rewards() = player.Noting([&] {
                    player.Give(die.resource(), TimesOf(die.reward_multiplier_key(), count) *
                                                    (die.resource() == Resource::GOLD ? 1 : 100));
                });
            if (golden)
                *reply.mutable_special_rewards() =
                    player.Noting([&] { GiveSpecial(player, special.side(), specialTimes); });
            return reply.SUCCESS;
        }),

        // The card says how many dice it has and what for; clients tell which tiles they came to lie on.
        On<Method::DICE_TOSS_MINIGAME>([](Player& player, const auto& request, auto& reply) {
            const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
            const auto card = player.PlayCard(request.card_uid());
            // The lookup comes before the test for a card and therefore has to cope with its
            // absence; NO_CARD is still decided first.
            const auto* data = player.World.Rule<Card::CardProto>(card ? card->id() : "");
            if (!card) return reply.NO_CARD;
            if (!data || !Card::IsDiceToss(data->minigame_type())) return reply.INVALID_CARD;
            // The list holds the number of dice by rarity. A rarity past the end uses the last
            // entry, so with three entries a rarity of 5 reads index 2; an empty list allows one
            // die.
            const auto& dice = rules.dice_per_minigame_rarity();
            if (request.rolls_size() >
                int(dice.empty() ? 1 : dice[std::min<int>(data->rarity(), dice.size() - 1)]))
                return reply.INCORRECT_NUMBER_OF_DICE;
            const auto& seasons = player.World.Settings<Gmt::SeasonPropertiesProto>();
            // The time left is passed in hours: 7200 seconds before the end gives 2.0.
            const float multiplier = CountdownMinigameMultiplier(
                seasons.season_end(),
                double(player.World.SeasonAfter().end_time() - player.World.Seconds()) / 3600);
            for (const auto& roll : request.rolls()) {
                constexpr int kMostTiles = 4;
                if (roll.resources_size() > kMostTiles) return reply.FORBIDDEN;
                for (const int type : roll.resources()) {
                    // Amounts are cut to whole numbers after multiplying. With a multiplier of 1.5
                    // and an amount of 5 a tile brings 7, and on a double 15.
                    const float times = multiplier * (roll.dice_value() == roll.DOUBLE ? 2 : 1);
                    if (type == Resource::GOLD)
                        player.GiveFoundGold(int(times * rules.dice_minigame_gold_amount()));
                    else if (type == Resource::RESEARCH_POINT)
                        player.Give(Resource::RESEARCH_POINT,
                                    int(times * rules.dice_minigame_research_amount()));
                    else if (type >= Resource::GRAIN && type <= Resource::ORE)
                        player.Give(Resource::ResourceType(type),
                                    int(times * rules.dice_minigame_resource_amount()));
                    else
                        return reply.FORBIDDEN;
                }
            }
            player.Rewards.set_has_rewards(true);
            reply.set_multiplier(multiplier);
            player.Did<Quest::PlayDiceTossMinigamesObjective>();
            player.Did<Quest::MinigamesPlayedObjective>();
            return reply.SUCCESS;
        }),

        On<Method::REPORT_RESOURCE_MINIGAME>([](Player& player, const auto& request, auto& reply) {
            constexpr int kMostPoints = 100;
            const auto& rules = player.World.Settings<Gmt::GamePropertiesProto>();
            const auto card = player.PlayCard(request.card_uid());
            const auto* data = player.World.Rule<Card::CardProto>(card ? card->id() : "");
            if (!card) return reply.NO_CARD;
            if (!data || data->type() != Card::MINIGAME_CARD) return reply.INVALID_CARD;
            // The score is multiplied into the reward below, so a negative one would take
            // resources away.
            if (request.score() < 0 || request.score() > kMostPoints) return reply.REWARD_OVER_LIMIT;
            player.Give(Card::MinigameResource(data->minigame_type()),
                        request.score() * rules.minigame_points_to_resource_ratio());
            // Gold above the rule's amount is cut down to it, whereas a score out of range is
            // refused.
            player.GiveFoundGold(std::min(int(request.gold()), rules.dice_minigame_gold_amount()));
            // The best score is kept for each card id, and a lower score leaves it as it is.
            auto& best = player.Change<MinigameHighScoreProto>(data->id());
            best.set_high_score(std::max(best.high_score(), request.score()));
            // Counts only for goals that ask for this card's kind of minigame; the objective after
            // it counts any.
            player.Did<Quest::PlayResourceMinigamesObjective>(
                1, [&](const auto& goal) { return goal.minigame_type() == data->minigame_type(); });
            player.Did<Quest::MinigamesPlayedObjective>();
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
