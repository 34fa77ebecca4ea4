#pragma once

#include <chrono>
#include <thread>

namespace Orvex {

// Steps until that holds, for at most ten seconds: for tests of what other threads do.
template <class Step, class Done>
bool Eventually(Step step, Done done) {
    using Clock = std::chrono::steady_clock;
    for (const auto end = Clock::now() + std::chrono::seconds(10); !done(); std::this_thread::yield()) {
        if (Clock::now() > end) return false;
        step();
    }
    return true;
}

}  // namespace Orvex
