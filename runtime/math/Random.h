#pragma once

#include <algorithm>
#include <random>
#include <stdexcept>
#include <vector>

namespace Orvex {

// The generator that everything shares which needs no sequence of its own. Main thread only.
inline std::mt19937& SharedRandom() {
    static std::mt19937 generator{std::random_device{}()};
    return generator;
}

namespace OrvRandom {

inline float Range(float min, float max) {
    return min + (max - min) * std::generate_canonical<float, 24>(SharedRandom());
}

// `max` itself is never drawn, unless it is all there is.
inline int Range(int min, int max) {
    return max <= min ? min : std::uniform_int_distribution(min, max - 1)(SharedRandom());
}

}  // namespace OrvRandom

// One key of a map from items to whole weights, as likely as its weight.
template <class Weights>
const typename Weights::key_type& TakeWeighted(const Weights& weights,
                                               std::mt19937& random = SharedRandom()) {
    if (weights.empty()) throw std::out_of_range("No item to take");
    int total = 0;
    for (const auto& [item, weight] : weights) total += weight;
    int left = total > 0 ? std::uniform_int_distribution(0, total - 1)(random) : 0;
    for (const auto& [item, weight] : weights) {
        if (left < weight) return item;
        left -= weight;
    }
    return weights.begin()->first;
}

// The items with their weights, the lightest first.
template <class Weights>
auto SortByWeight(const Weights& weights) {
    using Pair = std::pair<typename Weights::key_type, typename Weights::mapped_type>;
    std::vector<Pair> sorted(weights.begin(), weights.end());
    std::ranges::stable_sort(sorted, {}, &Pair::second);
    return sorted;
}

template <class List>
void Shuffle(List& list) {
    std::ranges::shuffle(list, SharedRandom());
}

// Raises std::out_of_range when there is none.
template <class List>
auto& PickRandom(List& list) {
    return list.at(list.empty() ? 0 : size_t(OrvRandom::Range(0, int(list.size()))));
}

}  // namespace Orvex
