#pragma once

#include <ranges>

namespace Orvex {

// Some maps tell something by their order as well. Their schema is a list of entries, with the same bytes. The
// entry of a key, the last one if there are several; null without one.
template <class List>
auto* EntryOf(List& entries, const auto& key) {
    auto reversed = std::views::reverse(entries);
    const auto found = std::ranges::find_if(reversed, [&](const auto& entry) { return entry.key() == key; });
    return found == reversed.end() ? nullptr : &*found;
}

}  // namespace Orvex
