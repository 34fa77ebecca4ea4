#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

namespace Engine {

// Any std::chrono duration is a time span; this one covers the years 1 to 9999 in steps of 100 ns.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

// A wall-clock reading and whose clock it is. Differences compare the readings and ignore the kinds.
struct DateTime {
    enum class Kind : uint8_t { Utc, Local };

    Ticks Reading{};  // since 1970-01-01 00:00 on that clock
    Kind Zone = Kind::Utc;

    static DateTime FromDate(int year, int month, int day, Ticks timeOfDay = {}, Kind zone = Kind::Utc);
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocal(); }
    // Stops the device's clock at a moment, for tests that step it; an empty value lets it run again.
    static void StopClock(std::optional<DateTime> utc);

    DateTime ToLocal() const;
    DateTime ToUtc() const;
    DateTime Date() const { return {std::chrono::floor<std::chrono::days>(Reading), Zone}; }
    Ticks TimeOfDay() const { return Reading - Date().Reading; }
    // What this clock shows more than the UTC clock at the same moment.
    std::chrono::minutes UtcOffset() const;

    std::chrono::year_month_day Calendar() const {
        return std::chrono::sys_days(std::chrono::floor<std::chrono::days>(Reading));
    }
    std::chrono::weekday Weekday() const {
        return std::chrono::sys_days(std::chrono::floor<std::chrono::days>(Reading));
    }

    DateTime operator+(Ticks span) const { return {Reading + span, Zone}; }
    DateTime operator-(Ticks span) const { return {Reading - span, Zone}; }
    Ticks operator-(DateTime other) const { return Reading - other.Reading; }
    bool operator==(DateTime other) const { return Reading == other.Reading; }
    auto operator<=>(DateTime other) const { return Reading <=> other.Reading; }
};

}  // namespace Engine
