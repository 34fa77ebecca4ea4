#pragma once

#include <string>
#include <string_view>

#include "engine/text/DateTime.h"

namespace Engine {
class StoredSettings;
}

namespace Orvex::Utils {

// Game time: seconds since 1970-01-01 00:00 UTC, by the server's clock once it is known.
struct Epoch {
    static constexpr int32_t SECOND = 1, MINUTE = 60, HOUR = 3600, DAY = 86400, MONTH = 30 * DAY;
    static constexpr Engine::DateTime EpochTime{};

    // The server's seconds at this moment; an empty value returns to the device's clock.
    static void SetServerTime(std::optional<int64_t> seconds);

    // With its fraction.
    static Engine::DateTime CurrentDateTime();
    static int32_t Current() { return int32_t(CurrentLong()); }
    static int64_t CurrentLong();
    // Today's local midnight, its wall clock read as UTC.
    static int32_t Today() { return int32_t(ToEpochTime(Engine::DateTime::Now().Date())); }

    // The wall clock read as UTC, whatever its kind; a fraction is rounded toward today's midnight.
    static int64_t ToEpochTime(Engine::DateTime dateTime);
    // Kept within the years 1 to 9999.
    static Engine::DateTime FromEpochTime(int64_t seconds);
    static Engine::DateTime GetCurrentLocalTime() { return FromEpochTime(CurrentLong()).ToLocal(); }

    static int64_t SecondsElapsed(int64_t t1) { return SecondsElapsed(CurrentLong(), t1); }
    static int64_t SecondsElapsed(int64_t t1, int64_t t2) { return t1 < t2 ? t2 - t1 : t1 - t2; }
    // Negative when it has passed.
    static std::chrono::seconds TimeUntil(int64_t until);

    // Which of the nine phrases, from "seconds ago" to "long ago", tells of so many seconds.
    static size_t AgoPhrase(int64_t elapsed);
    // "minutes ago", in English.
    static std::string_view HumanizeTimespan(int64_t since);
    // "1 minute, 5 seconds", in English.
    static std::string HumanizeTimespan(Engine::Ticks duration);
};

// A date for each key of the stored settings, in whole seconds.
void SaveDate(Engine::StoredSettings& settings, Engine::DateTime date, std::string_view key);
// For a key that is missing or cleared, a little more than a day ago.
Engine::DateTime GetSavedDate(const Engine::StoredSettings& settings, std::string_view key);
void ClearSavedDate(Engine::StoredSettings& settings, std::string_view key);

struct UnitLetters {
    std::string_view Days = "d", Hours = "h", Minutes = "m", Seconds = "s";
};

// "1d 2h" with accuracy 2 and "{0} " around the letters. Minutes are always counted, seconds have two digits.
std::string ToShortDHMS(Engine::Ticks duration, int accuracy, std::string_view delimiterFormat,
                        const UnitLetters& letters = {});
// The largest unit and, unless it is zero, the one below: "1h 2m".
std::string FormatTime(int64_t seconds, const UnitLetters& letters);

}  // namespace Orvex::Utils
