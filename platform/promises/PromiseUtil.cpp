/*
 * Joins untyped futures into one that ends after the last of them, through a count and a list of
 * failures which all their handlers share.
 */
#include "platform/promises/PromiseUtil.h"

namespace Corvane::Platform::Promises {

namespace {

bool IsCancellation(const std::exception_ptr& failure) {
    if (!failure) return false;
    try {
        std::rethrow_exception(failure);
    } catch (const PromiseCancelledException&) {
        return true;
    } catch (...) {
        return false;
    }
}

}  // namespace

Future<> WhenAll(const std::vector<Future<>>& futures) {
    struct Wait {
        size_t left;
        std::vector<std::exception_ptr> failures;
        Promise<> promise;
    };
    // Counts all futures from the start, so those that have already ended and run their handlers
    // at once cannot finish the wait early.
    auto wait = std::make_shared<Wait>(Wait{futures.size()});
    // Without futures no handler would ever end the promise.
    if (futures.empty()) wait->promise.CompleteSucceeded();
    for (const Future<>& future : futures) {
        // Runs before OnCompleted of the same future, so the last failure is listed when the count
        // reaches 0.
        future.OnFailed([wait](const std::exception_ptr& failure) { wait->failures.push_back(failure); });
        future.OnCompleted([wait] {
            if (--wait->left > 0) return;
            auto& failures = wait->failures;
            if (failures.empty())
                wait->promise.CompleteSucceeded();
            else if (failures.size() == 1)
                wait->promise.CompleteFailed(failures[0]);
            else if (std::all_of(failures.begin(), failures.end(), IsCancellation))
                wait->promise.CompleteCancelled();
            else
                wait->promise.CompleteFailed(AggregateException(std::move(failures)));
        });
    }
    return wait->promise.CreateFuture();
}

}  // namespace Corvane::Platform::Promises
