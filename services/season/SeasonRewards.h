#pragma once

#include "protocol/Forward.h"

namespace Orvex {

// What the dice mini-game multiplies its rewards by in the last hours of a season.
float CountdownMinigameMultiplier(const Gmt::SeasonEndSettings& settings, double hoursLeft);

// The best band of rewards that a player reaches who did better than `percentile` percent; null for none.
const Gmt::SeasonStatThreshold* FindSeasonStatThreshold(const Gmt::SeasonEndSettings& settings,
                                                        double percentile);

// Whether it may be taken along into the next season. `types` names those that may: "DEV_CARD,VP_CARD".
bool IsTransferable(const Card::CardProto& card, std::string_view types);

}  // namespace Orvex
