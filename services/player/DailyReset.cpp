#include "services/player/DailyReset.h"

#include "engine/text/Format.h"

namespace Orvex {

Engine::DateTime NextDailyReset(Engine::DateTime after, int startingHour) {
    const Engine::DateTime local = after.ToLocal();
    const Engine::DateTime reset = local.Date() + std::chrono::hours(startingHour);
    return local < reset ? reset : reset + std::chrono::days(1);
}

std::string DailyResetText(int startingHour) {
    return Engine::ToLower(Engine::FormatValue(Engine::DateTime{std::chrono::hours(startingHour)}, "htt"));
}

}  // namespace Orvex
