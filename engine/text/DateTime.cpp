/*
 * Reads the device's clock and moves readings between UTC and local time by the C library's time
 * zone rules. Now() goes through UtcNow() and ToLocal(), so a clock stopped with StopClock() stops
 * both. ToUtc() subtracts what UtcOffset() finds.
 */
#include "engine/text/DateTime.h"

#include <ctime>

namespace Engine {

using namespace std::chrono;

DateTime DateTime::FromDate(int y, int m, int d, Ticks timeOfDay, Kind zone) {
    return {sys_days(year(y) / m / d).time_since_epoch() + timeOfDay, zone};
}

static constexpr int64_t kRunning = std::numeric_limits<int64_t>::min();
static std::atomic<int64_t> stoppedAt = kRunning;

DateTime DateTime::UtcNow() {
    // Read once, so that a StopClock() on another thread cannot come between the test and the use.
    const int64_t stopped = stoppedAt;
    return {stopped == kRunning ? duration_cast<Ticks>(system_clock::now().time_since_epoch())
                                : Ticks(stopped)};
}

void DateTime::StopClock(std::optional<DateTime> utc) { stoppedAt = utc ? utc->Reading.count() : kRunning; }

DateTime DateTime::ToLocal() const {
    if (Zone == Kind::Local) return *this;
    const time_t moment = floor<seconds>(Reading).count();
    tm local{};
    localtime_r(&moment, &local);
    return {Reading + seconds(local.tm_gmtoff), Kind::Local};
}

DateTime DateTime::ToUtc() const { return Zone == Kind::Utc ? *this : DateTime{Reading - UtcOffset()}; }

minutes DateTime::UtcOffset() const {
    if (Zone == Kind::Utc) return minutes(0);
    const auto day = Calendar();
    tm local{};
    local.tm_year = int(day.year()) - 1900;
    local.tm_mon = int(unsigned(day.month())) - 1;
    local.tm_mday = int(unsigned(day.day()));
    // The whole time of day goes in as seconds, 13:30 as 48600; mktime carries them over into
    // hours and minutes.
    local.tm_sec = int(floor<seconds>(TimeOfDay()).count());
    // Negative lets mktime find out whether summer time holds then.
    local.tm_isdst = -1;
    mktime(&local);
    return duration_cast<minutes>(seconds(local.tm_gmtoff));
}

}  // namespace Engine
