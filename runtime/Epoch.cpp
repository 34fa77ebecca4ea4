/*
 * Keeps the server's time as a difference from the device's clock and turns times and spans into
 * text. SetServerTime stores the difference, and CurrentDateTime adds it at each reading, so time
 * goes on between answers. Until the server's time is known, the device's clock is used as it is.
 * Saved dates pass through ToEpochTime and FromEpochTime as whole seconds, and the formatters of
 * spans share Parts.
 */
#include "runtime/Epoch.h"

#include "engine/core/Log.h"
#include "engine/device/StoredSettings.h"
#include "engine/text/Format.h"

namespace Orvex::Utils {

using namespace std::chrono;
using Engine::DateTime, Engine::Ticks;

namespace {

// Holding this in place of a difference lets one atomic tell both whether the server's time is
// known and what it is.
constexpr int64_t kUnknown = std::numeric_limits<int64_t>::min();
std::atomic<int64_t> serverAhead = kUnknown;  // ticks before the device's clock

// Hours and below are remainders, rounded toward zero, so a negative span gives negative parts:
// -90 s is -1 minute and -30 seconds.
struct Parts {
    explicit Parts(Ticks span)
        : Days(duration_cast<days>(span).count()),
          Hours(span / hours(1) % 24),
          Minutes(span / minutes(1) % 60),
          Seconds(span / seconds(1) % 60) {}
    int64_t Days, Hours, Minutes, Seconds;
};

}  // namespace

void Epoch::SetServerTime(std::optional<int64_t> seconds) {
    serverAhead = seconds ? (FromEpochTime(*seconds) - DateTime::UtcNow()).count() : kUnknown;
}

DateTime Epoch::CurrentDateTime() {
    // Read once, so that the check and the sum use the same value even if it is set in between.
    const int64_t ahead = serverAhead;
    return DateTime::UtcNow() + Ticks(ahead == kUnknown ? 0 : ahead);
}

int64_t Epoch::CurrentLong() { return duration_cast<seconds>(CurrentDateTime().Reading).count(); }

int64_t Epoch::ToEpochTime(DateTime dateTime) {
    // Counting from midnight drops fractions toward it: 10.7 s after gives 10 after, 10.7 s before
    // gives 10 before.
    const DateTime midnight = DateTime::Now().Date();
    return duration_cast<seconds>(midnight.Reading).count() -
           duration_cast<seconds>(midnight - dateTime).count();
}

DateTime Epoch::FromEpochTime(int64_t time) {
    static constexpr int64_t kFirst = -62'135'596'800, kLast = 253'402'300'799;
    return {seconds(std::clamp(time, kFirst, kLast))};
}

seconds Epoch::TimeUntil(int64_t until) {
    return duration_cast<seconds>(FromEpochTime(until) - FromEpochTime(CurrentLong()));
}

size_t Epoch::AgoPhrase(int64_t elapsed) {
    static constexpr int64_t kBounds[] = {MINUTE,    10 * MINUTE, 60 * MINUTE, 90 * MINUTE,
                                          24 * HOUR, 48 * HOUR,   7 * DAY,     14 * DAY};
    // Finds the first bound above elapsed, so a value equal to a bound falls in the next group:
    // exactly MINUTE gives 1. The result runs from 0 to 8 and picks one of nine phrases, so both
    // tables must change together.
    return std::upper_bound(std::begin(kBounds), std::end(kBounds), elapsed) - kBounds;
}

std::string_view Epoch::HumanizeTimespan(int64_t since) {
    static constexpr std::string_view kPhrases[] = {"seconds ago", "moments ago",   "minutes ago",
                                                    "hours ago",   "earlier today", "yesterday",
                                                    "this week",   "weeks ago",     "long ago"};
    return kPhrases[AgoPhrase(SecondsElapsed(since))];
}

std::string Epoch::HumanizeTimespan(Ticks duration) {
    const Parts parts(duration);
    // Parts would give 0 minutes at exactly one hour; counting over the whole span gives 60, and a
    // negative span gives 0.
    const int64_t minutesInAll = std::clamp<int64_t>(duration / minutes(1), 0, 60);
    struct Form {
        int64_t First, Second;
        std::string_view FirstUnit, SecondUnit;
    };
    const Form form = duration <= hours(1)
                          ? Form{minutesInAll, std::max<int64_t>(parts.Seconds, 0), "minute", "second"}
                      : duration <= days(1) ? Form{duration / hours(1), parts.Minutes, "hr", "min"}
                                            : Form{parts.Days, parts.Hours, "day", "hour"};
    auto unit = [](int64_t count, std::string_view name) {
        return Engine::Format("{0} {1}{2}", count, name, count == 1 ? "" : "s");
    };
    std::string text = unit(form.First, form.FirstUnit);
    if (form.Second >= 1) text += ", " + unit(form.Second, form.SecondUnit);
    return text;
}

// 1444 minutes are four more than a day, so a date that was not saved reads as over a day past.
static DateTime LongAgo() { return DateTime::Now() - minutes(1444); }

void SaveDate(Engine::StoredSettings& settings, DateTime date, std::string_view key) {
    Engine::Log::Guard("Saving a date", [&] {
        settings.SetInt(key, int32_t(Epoch::ToEpochTime(date)));
        settings.Save();
    });
}

DateTime GetSavedDate(const Engine::StoredSettings& settings, std::string_view key) {
    return settings.HasKey(key) ? Epoch::FromEpochTime(settings.GetInt(key)) : LongAgo();
}

void ClearSavedDate(Engine::StoredSettings& settings, std::string_view key) {
    // The key stays and holds a date fixed at this moment, whereas an absent key gives a date that
    // moves with the clock.
    SaveDate(settings, LongAgo(), key);
}

std::string ToShortDHMS(Ticks duration, int accuracy, std::string_view delimiterFormat,
                        const UnitLetters& letters) {
    const Parts parts(duration);
    std::string text;
    int count = 0;
    auto append = [&](int64_t value, int64_t least, std::string_view letter, std::string_view format = {}) {
        // The first unit is let in whatever the accuracy. One left out as too small isn't counted:
        // 1 day, 0 hours, 5 minutes at accuracy 2 shows days and minutes.
        if (value < least || (count && count >= accuracy)) return;
        text += Engine::FormatValue(value, format) + Engine::FormatForeign(delimiterFormat, letter);
        ++count;
    };
    append(parts.Days, 1, letters.Days);
    // Without this a span under a day would go on to show its hours, since nothing has been
    // counted yet.
    if (accuracy < 1) return text;
    append(parts.Hours, 1, letters.Hours);
    append(parts.Minutes, 0, letters.Minutes);
    append(std::max<int64_t>(parts.Seconds, 0), 0, letters.Seconds, "D2");
    return text;
}

std::string FormatTime(int64_t total, const UnitLetters& letters) {
    const Parts parts{seconds(total)};
    const std::pair<int64_t, std::string_view> units[] = {{parts.Days, letters.Days},
                                                          {parts.Hours, letters.Hours},
                                                          {parts.Minutes, letters.Minutes},
                                                          {parts.Seconds, letters.Seconds}};
    // Stops at the seconds even if they are 0, so there is always a unit to show. Only the very
    // next one may follow: 3605 s shows 1 hour alone, as its minutes are 0.
    size_t largest = 0;
    while (largest < 3 && units[largest].first < 1) ++largest;
    std::string text = Engine::Format("{0}{1}", units[largest].first, units[largest].second);
    if (largest < 3 && units[largest + 1].first >= 1)
        text += Engine::Format(" {0}{1}", units[largest + 1].first, units[largest + 1].second);
    return text;
}

}  // namespace Orvex::Utils
