#pragma once

#include <cmath>
#include <string>

namespace Orvex::NumberUtils {

// 1000, 1k, 2m; halves go to the even number.
inline std::string ShortAmountString(int amount) {
    if (amount <= 1000) return std::to_string(amount);
    auto in = [&](float unit) { return std::to_string(std::lrint(float(amount) / unit)); };
    return amount <= 1'000'000 ? in(1e3f) + "k" : in(1e6f) + "m";
}

}  // namespace Orvex::NumberUtils
