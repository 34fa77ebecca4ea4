#pragma once

#include <string>

#include "engine/text/DateTime.h"

namespace Orvex {

// Daily quests, free gold, the recap, the shop and friend trades start anew at one hour of the player's day.

// The first such moment after another one, in local time. What began at `after` is over once it has come.
DateTime NextDailyReset(DateTime after, int startingHour);
// "5am", or "05:00" where days have 24 hours.
std::string DailyResetText(int startingHour);

}  // namespace Orvex
