#pragma once

#include <vector>

#include "platform/promises/Promise.h"

namespace Corvane::Platform::Promises {

// Several operations failed; in the order in which they did.
struct AggregateException : std::exception {
    explicit AggregateException(std::vector<std::exception_ptr> failures) : Failures(std::move(failures)) {}
    const char* what() const noexcept override { return "several operations failed"; }
    std::vector<std::exception_ptr> Failures;
};

// Ends when all have ended: well, with the one failure, or with all of them.
Future<> WhenAll(const std::vector<Future<>>& futures);

template <class... T>
Future<T...> GetSucceededFuture(T... value) {
    Promise<T...> promise;
    promise.CompleteSucceeded(std::move(value)...);
    return promise.CreateFuture();
}

template <class... T, class Exception>
Future<T...> GetFailedFuture(Exception failure) {
    Promise<T...> promise;
    promise.CompleteFailed(std::move(failure));
    return promise.CreateFuture();
}

}  // namespace Corvane::Platform::Promises
