#pragma once

#include "engine/text/Format.h"

namespace Orvex::Utils {

// "a,b,c". Optional values that hold nothing leave their place empty.
template <class Items>
std::string Join(std::string_view separator, const Items& items) {
    std::string joined;
    bool first = true;
    for (const auto& item : items) {
        if (!std::exchange(first, false)) joined += separator;
        if constexpr (requires { item.has_value(); }) {
            if (item) joined += Engine::FormatValue(*item);
        } else {
            joined += Engine::FormatValue(item);
        }
    }
    return joined;
}

}  // namespace Orvex::Utils
