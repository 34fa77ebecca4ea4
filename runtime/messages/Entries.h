#pragma once

#include <ranges>
#include <string_view>

namespace Orvex {

// Some maps tell something by their order as well. Their schema is a list of entries, with the same bytes. The
// entry of a key, the last one if there are several; null without one.
template <class List>
auto* EntryOf(List& entries, const auto& key) {
    auto reversed = std::views::reverse(entries);
    const auto found = std::ranges::find_if(reversed, [&](const auto& entry) { return entry.key() == key; });
    return found == reversed.end() ? nullptr : &*found;
}

// The first record with that id; null without one.
template <class List>
auto* FindById(List& records, std::string_view id) {
    const auto found = std::ranges::find_if(records, [&](const auto& record) { return record.id() == id; });
    return found == records.end() ? nullptr : &*found;
}

}  // namespace Orvex
