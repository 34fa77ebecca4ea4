/*
 * Exercises promises and the futures made from them: the order of handlers, failures,
 * cancellation, WhenAll, awaiting in tasks, and receipts. Handlers and tasks note what they did in
 * `calls`, while a log stream gathers what the library reports in `lines`; each case then compares
 * one or both with the exact sequence expected. The stream is shared by the whole process, so the
 * fixture empties it before a case begins. Usage counters are shared too and are compared with a
 * value read at the start of the case.
 */
#include "platform/promises/Promise.h"

#include <gtest/gtest.h>

#include "platform/promises/CancellablePromise.h"
#include "platform/promises/PromiseUtil.h"
#include "platform/promises/Receipt.h"
#include "runtime/log/Log.h"
#include "runtime/promises/Promise.h"

namespace Corvane::Platform::Promises {
namespace {

using Texts = std::vector<std::string>;

// The log keeps its streams for ever.
struct Recorder : Debugging::ILogStream {
    void LogMessage(std::string_view, Debugging::LogLevel, std::string_view text) override {
        lines.emplace_back(text);
    }
    Texts lines;
};

class PromiseTest : public testing::Test {
protected:
    PromiseTest() { lines.clear(); }

    static Recorder& TheRecorder() {
        static const auto recorder = std::make_shared<Recorder>();
        // The comma expression ties the registration to the initialisation of a static, so it
        // happens once however many cases ask for the recorder. A second registration would put
        // each message into `lines` twice.
        static const bool registered = (Debugging::LogService::RegisterLogStream(recorder), true);
        return (void)registered, *recorder;
    }

    // Bound before the constructor's body runs, which is why that body may already clear it.
    Texts& lines = TheRecorder().lines;
    Texts calls;
};

// Needs a failure that is not null, since rethrowing a null pointer is undefined. Anything not
// derived from std::exception passes through to the caller.
std::string What(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& exception) {
        return exception.what();
    }
}

// The handler for completion is added first yet runs last: those for success come before it, in
// the order in which they were added.
TEST_F(PromiseTest, HandlersOfTheEndRunInOrderAndLateOnesAtOnce) {
    const Promise<int> promise;
    const Future<int> future = promise.CreateFuture();
    future.OnCompleted([&] { calls.push_back("completed"); })
        .OnFailed([&](const std::exception_ptr&) { calls.push_back("failed"); })
        .OnSucceeded([&](int value) {
            calls.push_back("succeeded " + std::to_string(value));
            // The future has already ended when this is added, so it runs inside the current
            // handler and lands before "again".
            future.OnCompleted([&] { calls.push_back("at once"); });
        })
        .OnSucceeded([&] { calls.push_back("again"); });
    EXPECT_EQ(future.Status(), PromiseStatus::InProgress);
    promise.CompleteSucceeded(1);
    // The first ending stands. Neither the second value nor the late failure changes the future,
    // and the failure leaves no line in the log.
    promise.CompleteSucceeded(2);
    promise.CompleteFailed(std::runtime_error("late"));
    EXPECT_EQ(calls, (Texts{"succeeded 1", "at once", "again", "completed"}));
    EXPECT_EQ(future.SucceededValue(), 1);
    EXPECT_EQ(promise.CreateFuture().Status(), PromiseStatus::CompletedSucceeded);
    EXPECT_TRUE(lines.empty());
}

TEST_F(PromiseTest, FuturesEndOneAfterTheOther) {
    const auto& tracker = PromisePoolUsageTracker();
    // Counted relative to what is alive already, so that leftovers of other cases do no harm.
    const int promises = tracker.PromiseActiveCount, futures = tracker.FutureActiveCount;
    {
        const Promise<int> promise;
        const auto note = [&](const char* text) { return [=, this] { calls.push_back(text); }; };
        const Future<int> first = promise.CreateFuture();
        first.OnCompleted(note("first completed")).OnFailed([&](const std::exception_ptr& failure) {
            calls.push_back(failure ? "reason" : "no reason");
            // This future is made while the first one's handlers are running. It has to wait its
            // turn: "third completed" comes after the handlers of the first and of the clone.
            promise.CreateFuture().OnCompleted(note("third completed"));
        });
        first.Clone().OnCompleted(note("second completed"));
        EXPECT_EQ(tracker.PromiseActiveCount, promises + 1);
        EXPECT_EQ(tracker.FutureActiveCount, futures + 2);
        promise.CompleteFailed(std::exception_ptr());
        // The promise stops counting when it ends, though the object itself lives until the block
        // closes.
        EXPECT_EQ(tracker.PromiseActiveCount, promises);
    }
    EXPECT_EQ(tracker.FutureActiveCount, futures);
    EXPECT_EQ(calls, (Texts{"no reason", "first completed", "second completed", "third completed"}));
    // One line for each of the three futures: the first, its clone and the one made in the
    // handler. A null reason is logged as "none".
    EXPECT_EQ(lines, Texts(3, "Platform promise failed with exception: none"));
}

TEST_F(PromiseTest, AFailingHandlerKeepsNobodyWaiting) {
    const Promise<> promise;
    promise.CreateFuture()
        .OnFailed([](const std::exception_ptr&) { throw std::logic_error("handler"); })
        .OnFailed([&](const std::exception_ptr& failure) { calls.push_back(What(failure)); })
        .OnCompleted([&] { calls.push_back("completed"); });
    // The first handler's exception comes out of the call that ends the promise, but only after
    // the remaining handlers have run with the original failure.
    EXPECT_THROW(promise.CompleteFailed(std::runtime_error("no answer")), std::logic_error);
    EXPECT_EQ(calls, (Texts{"no answer", "completed"}));
    EXPECT_EQ(lines, (Texts{"Platform promise failed with exception: no answer"}));
}

TEST_F(PromiseTest, CancellationIsARequest) {
    const CancellablePromise<int> promise;
    const CancellableFuture<int> future = promise.CreateFuture();
    promise.OnCancelRequested([&](const auto&) { calls.push_back("requested"); });
    future.RequestCancel();
    // The same promise is asked a second time through another future, and the handler still runs
    // only once.
    promise.CreateFuture().RequestCancel();
    // A request has been made by now, so a handler that comes later is called immediately.
    promise.OnCancelRequested([&](const auto&) { calls.push_back("late"); });
    EXPECT_EQ(calls, (Texts{"requested", "late"}));
    // Asking ends nothing; the future stays open until the promise's holder decides.
    EXPECT_FALSE(future.IsCompleted());

    promise.CompleteCancelled();
    EXPECT_THROW(std::rethrow_exception(future.FailedException()), PromiseCancelledException);
    EXPECT_EQ(lines, Texts(2, "Platform promise was force cancelled with exception"));
    // Once the promise has ended, a new handler for requests is dropped without a call.
    promise.OnCancelRequested([&](const auto&) { calls.push_back("never"); });
    EXPECT_EQ(calls.size(), 2u);
}

TEST_F(PromiseTest, WhenAllWaitsForEverybody) {
    enum End { kWell, kBadly, kCancelled };
    // Expected outcomes: no failure gives none, a single one is passed on, cancellations alone
    // stay a cancellation, and a mixture becomes a general message. In the third case the promise
    // at index 1 fails, hence "bad 1".
    const struct {
        std::vector<End> ends;
        std::string failure;
    } cases[] = {
        {{}, ""},
        {{kWell, kWell}, ""},
        {{kWell, kBadly, kWell}, "bad 1"},
        {{kCancelled, kCancelled}, "cancelled"},
        {{kCancelled, kBadly}, "several operations failed"},
    };
    for (const auto& [ends, failure] : cases) {
        std::vector<Promise<int>> promises(ends.size());
        std::vector<Future<>> futures;
        for (const auto& promise : promises) futures.push_back(promise.CreateFuture());
        const Future<> all = WhenAll(futures);
        for (size_t i = 0; i < ends.size(); ++i) {
            // Checked before each ending, so a failure in the middle must not end the whole early.
            // With no futures the loop is skipped and the result must be complete at once.
            EXPECT_FALSE(all.IsCompleted());
            if (ends[i] == kWell) promises[i].CompleteSucceeded(0);
            if (ends[i] == kBadly) promises[i].CompleteFailed(std::runtime_error("bad " + std::to_string(i)));
            if (ends[i] == kCancelled) promises[i].CompleteCancelled();
        }
        ASSERT_TRUE(all.IsCompleted());
        EXPECT_EQ(all.FailedException() ? What(all.FailedException()) : "", failure);
    }
}

struct Waiter : Engine::Owner {
    // A template, so that one body can await both a Future and the runtime's own Promise. `calls`
    // is held by reference and must outlive the task.
    template <class Awaited>
    Engine::Task<> Await(Awaited awaited, Texts& calls) {
        try {
            const int value = co_await awaited;
            calls.push_back("got " + std::to_string(value));
        } catch (const std::exception& failure) {
            calls.push_back(failure.what());
        }
    }
};

TEST_F(PromiseTest, TasksGoOnAfterTheCallThatEndsThePromise) {
    Engine::FrameLoop loop;
    Waiter waiter;
    // A future that has already ended lets the task run through without a step of the loop.
    waiter.Await(GetSucceededFuture(1), calls);
    EXPECT_EQ(calls, (Texts{"got 1"}));

    const Promise<int> promise, failing, hollow;
    const Corvane::Promises::Promise<int> legacy;
    waiter.Await(promise.CreateFuture(), calls);
    waiter.Await(failing.CreateFuture(), calls);
    waiter.Await(hollow.CreateFuture(), calls);
    waiter.Await(legacy, calls);
    {
        // Its tasks end with it. Both were still waiting for a step, so neither "refused" nor "got
        // 2" appears a second time.
        Waiter gone;
        gone.Await(promise.CreateFuture(), calls);
        gone.Await(legacy, calls);
        legacy.Error("refused");
    }
    promise.CompleteSucceeded(2);
    failing.CompleteFailed(std::runtime_error("lost"));
    hollow.CompleteFailed(std::exception_ptr());
    // Ending a promise only makes its tasks ready; none of them has gone on inside those calls.
    EXPECT_EQ(calls.size(), 1u);
    loop.Step(0.1);
    // The order is that in which the promises ended, not that of awaiting: `legacy` was awaited
    // last but ended first.
    EXPECT_EQ(calls, (Texts{"got 1", "refused", "got 2", "lost", "failed for no known reason"}));
}

TEST_F(PromiseTest, ReceiptsCountOnce) {
    const auto held = std::make_shared<int>(0);
    const int active = PromisePoolUsageTracker::ReceiptActiveCount;
    const Receipt receipt([held] { ++*held; }), empty;
    EXPECT_EQ(PromisePoolUsageTracker::ReceiptActiveCount, active + 2);
    for (int i = 0; i < 2; ++i) {
        receipt.Complete();
        empty.Complete();
    }
    EXPECT_EQ(*held, 1);
    // Completing also lets go of the action and what it captured, leaving `held` as the only
    // owner.
    EXPECT_EQ(held.use_count(), 1);
    // Both receipts have left the count while the objects are still in scope.
    EXPECT_EQ(PromisePoolUsageTracker::ReceiptActiveCount, active);
}

}  // namespace
}  // namespace Corvane::Platform::Promises
