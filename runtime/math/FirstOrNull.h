#pragma once

namespace Orvex {

// The first element that passes, or null.
template <class Range, class Test>
auto* FirstOrNull(Range& range, Test&& test) {
    for (auto& element : range)
        if (test(element)) return &element;
    return static_cast<decltype(&*std::begin(range))>(nullptr);
}

}  // namespace Orvex
