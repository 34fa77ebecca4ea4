/*
 * Reads dotted versions number by number and decides whether a client is below the lowest one
 * allowed.
 */
#include "runtime/text/Version.h"

#include <charconv>

namespace Orvex {

std::optional<Version> Version::Parse(std::string_view text) {
    Version version;
    const char *at = text.data(), *end = at + text.size();
    for (size_t i = 0; i < version.Parts.size(); ++i) {
        int& part = version.Parts[i];
        const auto [rest, error] = std::from_chars(at, end, part);
        // The sign is tested too, because "-0" reads as 0 and would pass as not negative.
        if (error != std::errc() || part < 0 || *at == '-') return std::nullopt;
        // A single number is not a version; at least two are needed.
        if (rest == end) return i ? std::optional(version) : std::nullopt;
        if (*rest != '.') return std::nullopt;
        at = rest + 1;
    }
    // Reached when a dot follows the fourth number.
    return std::nullopt;
}

bool IsOutdated(const Version& client, std::string_view lowest) {
    const auto version = Version::Parse(lowest);
    return !version || *version == Version{{0, 0, 0, -1}} || client < *version;
}

}  // namespace Orvex
