#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

// How one language writes numbers and dates and orders texts. Each exists once, as long as the process.
struct Culture {
    struct CalendarNames {
        std::array<std::string, 12> months, shortMonths;
        std::array<std::string, 7> days, shortDays;  // from Sunday
        std::array<std::string, 2> dayHalves;        // AM, PM
    };

    std::string_view name;      // "de-DE"; empty for the invariant culture
    std::string_view language;  // "German"; empty when no player's language selects it
    std::string_view decimal, group, percent;
    std::string_view shortDate, longDate, shortTime, longTime;
    char dateSeparator;

    // For settings, links, files and logs.
    static const Culture& Invariant();
    // The player's, from any thread. English until a language is chosen.
    static const Culture& Current();
    static void SetCurrent(const Culture& culture);
    // By exact language name ("Chinese Traditional"); null when the game does not have it.
    static const Culture* OfLanguage(std::string_view language);
    static const Culture* Find(std::string_view name);

    const CalendarNames& Calendar() const;
    // Below, at or above zero, as this language sorts.
    int Compare(std::string_view a, std::string_view b, bool ignoreCase = false) const;
};

// None of the game's languages has casing rules of its own, so these need no culture.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
// Each word with a capital and small letters after it; words all in capitals stay.
std::string ToTitleCase(std::string_view text);

// Without the blanks and line breaks around it.
std::string_view Trimmed(std::string_view text);
// Whether a byte of UTF-8 belongs to the letter before it.
constexpr bool ContinuesLetter(char byte) { return (byte & 0xC0) == 0x80; }
size_t CountLetters(std::string_view text);

// The whole text, blanks around it allowed, as a number with the culture's separators.
std::optional<double> ParseNumber(std::string_view text, const Culture& culture);
std::optional<int64_t> ParseInteger(std::string_view text);

}  // namespace Engine
