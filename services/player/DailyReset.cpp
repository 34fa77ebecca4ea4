/*
 * Works out when the player's next day begins and how that hour is written.
 */
#include "services/player/DailyReset.h"

#include "engine/text/Format.h"

namespace Orvex {

DateTime NextDailyReset(DateTime after, int startingHour) {
    const DateTime local = after.ToLocal();
    const DateTime reset = local.Date() + std::chrono::hours(startingHour);
    // At the very moment of a reset the next one is a day away: with hour 5, 03:00 gives 05:00
    // today, 05:00 gives tomorrow.
    return local < reset ? reset : reset + std::chrono::days(1);
}

std::string DailyResetText(int startingHour) {
    const bool hasHalves = Culture::Current().shortTime.find('t') != std::string_view::npos;
    return ToLower(FormatValue(DateTime{std::chrono::hours(startingHour)}, hasHalves ? "htt" : "t"));
}

}  // namespace Orvex
