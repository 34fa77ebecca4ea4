#pragma once

#include "runtime/promises/PromiseCore.h"

namespace Corvane::Platform::Promises {

// How many are in use, for those who look for operations that never end.
struct PromisePoolUsageTracker {
    static inline int32_t PromiseActiveCount = 0, FutureActiveCount = 0, ReceiptActiveCount = 0;
};

// One future: its outcome and who waits for that.
template <class... T>
struct FutureState : Corvane::Promises::PromiseCore<std::exception_ptr, T...> {
    FutureState() { ++PromisePoolUsageTracker::FutureActiveCount; }
    FutureState(const FutureState&) = delete;
    ~FutureState() { --PromisePoolUsageTracker::FutureActiveCount; }
};

// One promise: its outcome, its futures until they have ended, and the producer's handlers.
template <class... T>
struct PromiseState : Corvane::Promises::PromiseCore<std::exception_ptr, T...> {
    PromiseState() { ++PromisePoolUsageTracker::PromiseActiveCount; }
    PromiseState(const PromiseState&) = delete;
    ~PromiseState() {
        if (!completed) --PromisePoolUsageTracker::PromiseActiveCount;
    }

    // Ends with the others; at once when they have ended.
    std::shared_ptr<FutureState<T...>> AddFuture() {
        auto future = std::make_shared<FutureState<T...>>();
        if (!completed)
            futures.push_back(future);
        else
            EndLike(*this, *future);
        return future;
    }
    static void EndLike(const PromiseState& promise, FutureState<T...>& future) {
        future.value = promise.value;
        future.failure = promise.failure;
    }

    std::vector<std::shared_ptr<FutureState<T...>>> futures;
    bool completed = false;
};

}  // namespace Corvane::Platform::Promises
