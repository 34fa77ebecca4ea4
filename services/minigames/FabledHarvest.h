#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "protocol/Forward.h"

// Where an event, a room and its players stand. `now` is the server's time in seconds.
namespace Orvex::FabledHarvest {

class FabledHarvestEventProto;
class FabledHarvestRoomProto;
class FabledHarvestStateProto;
using Settings = Gmt::FabledHarvestPropertiesProto;

// For trying the game out: the server knows nothing of it.
inline constexpr std::string_view kTrialGame = "fake_game_id";

bool HasEventStarted(const FabledHarvestEventProto& event, int64_t now);
int64_t EventEndTime(const FabledHarvestEventProto& event, const Settings& settings);
bool HasEventFinished(const FabledHarvestEventProto& event, const Settings& settings, int64_t now);

int TotemPlayerCount(const FabledHarvestRoomProto& room);
bool IsTotemNumberFull(const FabledHarvestRoomProto& room, const Settings& settings);

// How long a game lasts; nothing for a difficulty that the settings lack.
std::optional<int> GameSeconds(const Settings& settings, int difficulty);

// Both are false for a difficulty that the settings lack, and for a reply without a room.
bool IsGameOver(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty, int64_t now);
bool IsGameOver(const Rpc::FabledHarvestResponseProto& reply, const Settings& settings, int64_t now);
bool ReadyToRedeemRewards(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty,
                          int64_t now);
bool ReadyToRedeemRewards(const Rpc::FabledHarvestResponseProto& reply, const Settings& settings,
                          int64_t now);
// What the room has earned of its goal.
float RoomPercent(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty);
// That is enough for a reward.
bool HasWonRewards(const FabledHarvestRoomProto& room, const Settings& settings, int difficulty);

Resource::CurrencyProto TotalEarnedResources(const FabledHarvestStateProto& state);
Resource::CurrencyProto GetEarnedResourcesForPlayer(const FabledHarvestStateProto& state,
                                                    const std::string& playerId);
// From 0 to 1. What was earned beyond the goal of one resource makes up for another.
float PercentCompletion(const Resource::CurrencyProto& earned, const Resource::CurrencyProto& goal);

bool HasRedeemed(const Inventory::JoinedFabledHarvestGameProto& game);
bool FullyCompleted(const Inventory::JoinedFabledHarvestGameProto& game);

// Seconds between two batches of dice in a room of so many players.
float DiceBatchSeconds(const Settings& settings, int players);

}  // namespace Orvex::FabledHarvest
