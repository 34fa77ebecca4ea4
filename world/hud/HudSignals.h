#pragma once

#include <string>

// What the buttons around the map ask for, wherever they stand.
namespace Orvex {

struct RankingButtonSignal {};  // the rankings, with the map of all regions
struct TradeButtonSignal {};    // trade with the bank
struct DiceButtonSignal {};     // the dice of a settlement
// A note about a quest has left.
struct ToastResignedSignal {
    std::string Key;
};
// A season has begun while the player looks at the map, which has its buttons again.
struct BetweenSeasonsUIWorldViewLoaded {};
// The player may be told of golden settlements now.
struct GoldenSettlementIntroSignal {};

}  // namespace Orvex
