/*
 * Works out from an event, a room and the settings where a harvest game stands: whether it runs,
 * what has been earned and whether that wins a reward. The functions keep no state and take the
 * time as an argument, so the same input gives the same answer. Earnings go from the players'
 * states through a sum and a percentage to the reward check, and the difficulty selects the
 * duration and the goal.
 */
#include "services/minigames/FabledHarvest.h"

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "services/inventory/Currency.h"

namespace Orvex::FabledHarvest {

namespace {

using Resource::CurrencyProto;

// The complete flag is read first and needs neither clock nor settings. Otherwise the comparison
// is strict: with a start at 1000, 60 seconds and a grace of 5, the game has not ended at 1065 but
// has at 1066.
bool HasEnded(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty, int grace,
              int64_t now) {
    if (room.game_complete()) return true;
    const auto seconds = GameSeconds(settings, difficulty);
    return seconds && room.start_time_s() + *seconds + grace < now;
}

// The keys are plain integers, so they are filtered before the cast; PVP and whatever lies above
// EXPLORER add nothing to the sum.
void AddEarned(const PlayerFabledHarvestStateProto& player, CurrencyProto& sum) {
    for (const auto& [type, amount] : player.resources_collected())
        if (type != Resource::PVP && type <= Resource::EXPLORER)
            AddAmount(sum, Resource::ResourceType(type), amount);
}

}  // namespace

bool HasEventStarted(const FabledHarvestEventProto& event, int64_t now) {
    return now >= event.start_time_s();
}

int64_t EventEndTime(const FabledHarvestEventProto& event, const Settings& settings) {
    return event.start_time_s() + settings.spawn_properties().harvest_duration_s();
}

// The end itself no longer belongs to the event: with a start at 1000 and a duration of 600, it
// runs from 1000 to 1599.
bool HasEventFinished(const FabledHarvestEventProto& event, const Settings& settings, int64_t now) {
    return now >= EventEndTime(event, settings);
}

int TotemPlayerCount(const FabledHarvestRoomProto& room) {
    return int(std::ranges::count_if(room.players(), &PlayerFabledHarvestStateProto::is_totem));
}

// A room without players is never full, even if the settings allow 0 totems.
bool IsTotemNumberFull(const FabledHarvestRoomProto& room, const Settings& settings) {
    return room.players_size() && TotemPlayerCount(room) >= settings.max_totems_per_room();
}

std::optional<int> GameSeconds(const Settings& settings, int difficulty) {
    const auto rewards = settings.difficulty_rewards().find(difficulty);
    if (rewards == settings.difficulty_rewards().end()) return {};
    return int(rewards->second.game_time_seconds());
}

bool IsGameOver(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty, int64_t now) {
    return HasEnded(room, settings, difficulty, 0, now);
}

// Differs from IsGameOver only by the grace time, so between the two a game is over but not yet
// ready to redeem. A room marked complete skips that wait.
bool ReadyToRedeemRewards(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty,
                          int64_t now) {
    return HasEnded(room, settings, difficulty, settings.game_end_grace_timer_seconds(), now);
}

bool IsGameOver(const Rpc::FabledHarvestResponseProto& reply, const Settings& settings, int64_t now) {
    return reply.has_room() && IsGameOver(reply.room(), settings, reply.difficulty(), now);
}

bool ReadyToRedeemRewards(const Rpc::FabledHarvestResponseProto& reply, const Settings& settings,
                          int64_t now) {
    return reply.has_room() && ReadyToRedeemRewards(reply.room(), settings, reply.difficulty(), now);
}

CurrencyProto TotalEarnedResources(const FabledHarvestStateProto& state) {
    CurrencyProto sum;
    for (const auto& [id, player] : state.player_states()) AddEarned(player, sum);
    return sum;
}

// An unknown player gets an empty sum, the same as one who has earned nothing.
CurrencyProto GetEarnedResourcesForPlayer(const FabledHarvestStateProto& state, const std::string& playerId) {
    CurrencyProto sum;
    if (const auto player = state.player_states().find(playerId); player != state.player_states().end())
        AddEarned(player->second, sum);
    return sum;
}

// The check of each resource comes first also for the sake of an empty goal: earnings of 0 meet
// it, so the division by its total isn't reached.
float PercentCompletion(const CurrencyProto& earned, const CurrencyProto& goal) {
    if (earned.grain() >= goal.grain() && earned.lumber() >= goal.lumber() && earned.wool() >= goal.wool() &&
        earned.brick() >= goal.brick() && earned.ore() >= goal.ore())
        return 1;
    return std::min(float(ResourceTotal(earned)) / float(ResourceTotal(goal)), 1.f);
}

float RoomPercent(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty) {
    const auto goal = settings.difficulty_rewards().find(difficulty);
    if (goal == settings.difficulty_rewards().end()) return 0;
    return 100 *
           PercentCompletion(TotalEarnedResources(room.state()), goal->second.target_amount_per_resource());
}

// RoomPercent runs from 0 to 100, the scale of the thresholds. A threshold of 0 is passed over,
// since otherwise a room without earnings would win.
bool HasWonRewards(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty) {
    const auto goal = settings.difficulty_rewards().find(difficulty);
    if (goal == settings.difficulty_rewards().end()) return false;
    const float percent = RoomPercent(room, settings, difficulty);
    return std::ranges::any_of(goal->second.rewards(), [&](const FabledHarvestRewardProto& reward) {
        return reward.min_percentage() > 0 && float(reward.min_percentage()) <= percent;
    });
}

// A fully complete game counts as redeemed too, so the two answers can both be true.
bool HasRedeemed(const Inventory::JoinedFabledHarvestGameProto& game) {
    return game.state() == game.REDEEMED || FullyCompleted(game);
}

bool FullyCompleted(const Inventory::JoinedFabledHarvestGameProto& game) {
    return game.state() == game.FULLY_COMPLETE;
}

// Takes the entry with the highest player count that doesn't exceed `players`; the map has no
// order, hence the full pass. With entries 2: 4 s and 4: 3 s, three players get 4 s, and one
// player gets the default of 5 s.
float DiceBatchSeconds(const Settings& settings, int players) {
    std::pair<int, float> best{-1, 5.f};
    for (const auto& [count, seconds] : settings.dice_batch_cooldown_seconds_map())
        if (count > best.first && count <= players) best = {count, seconds};
    return best.second;
}

}  // namespace Orvex::FabledHarvest
