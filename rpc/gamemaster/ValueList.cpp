/*
 * Cuts numbers out of comma-separated setting texts, anew on each call and without keeping any
 * state. Split and Entry find the piece of text, Parse turns it into an integer or nothing, and
 * the public functions decide what stands in for nothing: a lower level in LevelValue, otherwise
 * 0.
 */
#include "rpc/gamemaster/ValueList.h"

#include "engine/core/Owner.h"
#include "engine/text/Culture.h"

namespace Orvex {

namespace {

// Returns at least one entry, so callers may use back() unchecked: an empty text gives one empty
// entry, and "1,,2" gives three. The views point into the caller's text and must not outlive it.
std::vector<std::string_view> Split(std::string_view text) {
    std::vector<std::string_view> entries;
    for (size_t end; (end = text.find(',')) != text.npos; text.remove_prefix(end + 1))
        entries.push_back(text.substr(0, end));
    entries.push_back(text);
    return entries;
}

// Finds one entry without building the list. It stops skipping when no comma is left, so index 9
// in "1,2,3" gives "3"; a negative index gives the first entry.
std::string_view Entry(std::string_view text, int32_t index) {
    for (size_t end; index > 0 && (end = text.find(',')) != text.npos; --index) text.remove_prefix(end + 1);
    return text.substr(0, text.find(','));
}

// A number that does not fit 32 bits counts as no number instead of being cut down to some other
// value.
std::optional<int32_t> Parse(std::string_view entry) {
    const auto value = ParseInteger(entry);
    return value && std::in_range<int32_t>(*value) ? std::optional(int32_t(*value)) : std::nullopt;
}

}  // namespace

// With "5,,7", level 1 gives 5, level 2 is empty and falls back to 5, and level 9 gives 7. Level 0
// and below give 0.
int32_t LevelValue(std::string_view text, int32_t level) {
    const auto entries = Split(text);
    // Has to come before the loop, which would otherwise read past the end of the entries. The
    // signed size keeps the comparison right for negative levels.
    if (level > std::ssize(entries)) return Parse(entries.back()).value_or(0);
    for (; level > 0; --level)
        if (const auto value = Parse(entries[level - 1])) return *value;
    return 0;
}

// Does not look at neighbours as LevelValue does: index 1 in "5,,7" gives 0.
int32_t ListValue(std::string_view text, int32_t index) { return Parse(Entry(text, index)).value_or(0); }

// The invariant culture makes the point the decimal sign whatever language the player has chosen;
// the comma is already taken as the separator.
float ListNumber(std::string_view text, int32_t index) {
    return float(ParseNumber(Entry(text, index), Culture::Invariant()).value_or(0));
}

// An entry that is no number still takes its place as 0, so later values keep their index. An
// empty text gives a single 0, not an empty list.
std::vector<int32_t> ListValues(std::string_view text) {
    std::vector<int32_t> values;
    for (const auto entry : Split(text)) values.push_back(Parse(entry).value_or(0));
    return values;
}

}  // namespace Orvex
