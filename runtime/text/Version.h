#pragma once

#include <array>
#include <compare>
#include <optional>
#include <string_view>

namespace Orvex {

// "1.2", "1.2.3" or "1.2.3.4". A number left out stands below every other, so 1.2 comes before 1.2.0.
struct Version {
    std::array<int, 4> Parts{0, 0, -1, -1};

    static std::optional<Version> Parse(std::string_view text);

    auto operator<=>(const Version&) const = default;
};

// Whether a client must be updated where `lowest` is asked for; also when that is empty, unreadable or 0.0.0.
bool IsOutdated(const Version& client, std::string_view lowest);

}  // namespace Orvex
