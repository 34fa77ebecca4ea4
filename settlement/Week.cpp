/*
 * Works out how long the current week still runs and turns spans of time into text. The three text
 * functions all split the span with Parts first, so a negative span reads as zero in each of them.
 */
#include "settlement/Week.h"

#include "engine/text/Format.h"

namespace Orvex::Week {

using namespace std::chrono;

Engine::Ticks TimeToEnd(Engine::DateTime now) {
    // The difference of two weekdays is 0 to 6 days, so on a Saturday it is 0. At 01:00 one hour
    // is left; at 02:00 sharp nothing is, and the next line makes that seven days.
    const days ahead = Saturday - now.Weekday();
    const Engine::Ticks left = now.Date() + (ahead + hours(2)) - now;
    return left > Engine::Ticks() ? left : left + days(7);
}

Parts::Parts(Engine::Ticks span) {
    // Fractions of a second are dropped. 90,061 seconds become 1 day, 1 hour, 1 minute and 1
    // second.
    const auto left = std::max<int64_t>(duration_cast<std::chrono::seconds>(span).count(), 0);
    days = int(left / 86400), hours = int(left / 3600 % 24);
    minutes = int(left / 60 % 60), seconds = int(left % 60);
}

std::string ShortText(Engine::Ticks span) {
    const Parts left(span);
    if (left.days) return Engine::Format("{0}d : {1}h", left.days, left.hours);
    if (left.hours) return Engine::Format("{0}h : {1}m", left.hours, left.minutes);
    return Engine::Format("{0}m : {1}s", left.minutes, left.seconds);
}

std::string TermText(Engine::Ticks span) {
    const Parts left(span);
    const std::string rest = Engine::Format("{0}h {1}m", left.hours, left.minutes);
    return left.days ? Engine::Format("{0}d ", left.days) + rest : rest;
}

std::string LongText(Engine::Ticks span, const std::function<std::string(std::string)>& translate) {
    const Parts left(span);
    // The plural is chosen before translating and the number put in afterwards; 0 takes the plural
    // too.
    const auto say = [&](int count, const std::string& unit) {
        return Engine::Format(translate("{0} " + unit + (count == 1 ? "" : "s")), count);
    };
    const auto both = [&](int large, const char* unit, int small, const char* below) {
        return say(large, unit) + (small ? ", " + say(small, below) : "");
    };
    if (left.days) return both(left.days, "day", left.hours, "hour");
    if (left.hours) return both(left.hours, "hour", left.minutes, "minute");
    return both(left.minutes, "minute", left.seconds, "second");
}

}  // namespace Orvex::Week
