/*
 * Pins how promises and receipts treat their handlers: order, repetition, choice by key, failures
 * and lifetime. Handlers write to a log or a counter that is compared with the exact result. No
 * frame loop is needed, because they run inside the call that ends the promise or, if it has
 * ended, inside the one that adds them.
 */
#include <gtest/gtest.h>

#include "runtime/promises/Promise.h"
#include "runtime/promises/Receipt.h"

namespace Corvane::Promises {
namespace {

using Log = std::vector<std::string>;

TEST(LegacyPromiseTest, HandlersRunAtEveryEndAndFinallyOnce) {
    Log log;
    Promise<int> promise;
    promise.Finally([&] { log.push_back("finally"); })
        .Then([&](int value) { log.push_back("value " + std::to_string(value)); })
        .Then([&] { log.push_back("then"); })
        .When(2, [&] { log.push_back("two"); })
        .When(2, [&] { log.push_back("two again"); })
        .Error([&](const std::string& message) { log.push_back(message); });
    EXPECT_FALSE(promise.Completed());

    promise.Error("lost");
    EXPECT_TRUE(promise.Completed());
    promise.Complete(1);
    promise.Complete(2);
    // Only the first end brings "finally". "then" comes before "value 1" although it was added
    // later, and Complete(2) runs the handlers of its key before both.
    EXPECT_EQ(log, (Log{"lost", "finally", "then", "value 1", "two", "two again", "then", "value 2"}));

    log.clear();
    promise.Then([&](int value) { log.push_back("late " + std::to_string(value)); })
        .Error([&](const std::string& message) { log.push_back("late " + message); })
        .Finally([&] { log.push_back("late finally"); })
        .When(1, [&] { log.push_back("late one"); });
    // Late handlers run at once with the latest value, 2, and with the failure, which a later
    // success does not erase. Key 1 was an earlier value and no longer matches.
    EXPECT_EQ(log, (Log{"late 2", "late lost", "late finally"}));
}

TEST(LegacyPromiseTest, KeySelectsAndValueIsHandedOut) {
    Log log;
    Promise<int, std::string> promise;
    promise.Then([&](const std::string& value) { log.push_back("then " + value); })
        .When(1, [&](const std::string& value) { log.push_back("when " + value); })
        .When(2, [&](const std::string&) { log.push_back("never"); });
    promise.Complete(1, "x");
    EXPECT_EQ(log, (Log{"when x", "then x"}));

    const Promise<std::optional<int>> none;
    // The key and the value are both empty and would compare equal, but an empty key selects
    // nothing.
    none.When(std::optional<int>(), [&] { log.push_back("never"); });
    none.Complete(std::nullopt);
    EXPECT_EQ(log.size(), 2u);
}

TEST(LegacyPromiseTest, FailingHandlersStopNobodyElse) {
    Log log;
    Promise<> promise;
    promise.Then([] { throw std::runtime_error("first"); }).Then([&] { log.push_back("then"); }).Finally([&] {
        log.push_back("finally");
        throw std::runtime_error("last");
    });
    try {
        promise.Complete();
        FAIL();
    } catch (const std::runtime_error& failure) {
        // Both failures are wrapped with the name of their phase and the later one is thrown, with
        // the original nested inside.
        EXPECT_STREQ(failure.what(), "Promise.Finally threw an exception");
        EXPECT_THROW(std::rethrow_if_nested(failure), std::runtime_error);
    }
    EXPECT_EQ(log, (Log{"then", "finally"}));
    EXPECT_THROW(promise.Then(std::function<void()>()), std::invalid_argument);
}

TEST(LegacyPromiseTest, HandlersMayAddHandlersAndDropThePromise) {
    int calls = 0;
    auto promise = std::make_unique<Promise<>>();
    promise->Then([&] {
        // The promise has its value already, so each of the ten runs as it is added, and the round
        // under way does not run it again.
        for (int i = 0; i < 10; ++i) promise->Then([&] { ++calls; });
        promise.reset();
    });
    promise->Complete();
    EXPECT_EQ(calls, 10);

    auto ended = std::make_unique<Promise<std::shared_ptr<int>>>();
    ended->Complete(std::make_shared<int>(7));
    ended->Then([&](const std::shared_ptr<int>& value) {
        const std::weak_ptr<int> watched = value;
        // Drops the last promise from inside its own handler; the value lives on because Add holds
        // the shared state until it returns.
        ended.reset();
        EXPECT_FALSE(watched.expired());
    });
}

TEST(LegacyReceiptTest, RunsItsActionAtEveryCall) {
    int calls = 0;
    const Receipt receipt([&] { ++calls; });
    const Receipt copy = receipt;
    receipt.Complete();
    copy.Complete();
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(receipt.Completed());

    // A receipt made without an action gets one that does nothing, whereas an empty function is
    // refused.
    const Receipt empty;
    empty.Complete();
    EXPECT_TRUE(empty.Completed());
    EXPECT_THROW(Receipt(std::function<void()>()), std::invalid_argument);
}

}  // namespace
}  // namespace Corvane::Promises
