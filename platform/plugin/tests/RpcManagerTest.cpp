/*
 * Drives an RpcManager through a Bridge whose plugin can be told to misbehave, and checks how each
 * request ends: how often its callback ran, with which status and with what text. Each test logs
 * in, sets the fault before the send it is meant for, sends, and then moves the loop on with Step
 * or StepUntil before it looks at the results. Most requests come from Answers, which also keeps
 * the replies. The helper tests work one layer up, where replies arrive as parsed values,
 * exceptions or cancellations.
 */
#include "platform/plugin/RpcManager.h"

#include "platform/plugin/Tasks.h"
#include "platform/plugin/tests/Bridge.h"
#include "platform/promises/RpcHelper.h"

namespace Corvane::Platform::Mimeo {
namespace {

using Orvex::StandIns::Fault;

// Keeps one Answer per request, in the order of sending, across several Requests calls. The
// callbacks hold a pointer to this object, so it must stay in place until the last of them has
// run.
struct Answers {
    struct Answer {
        int times = 0;
        RpcStatus status = RpcStatus::Undefined;
        std::string text;
    };

    std::vector<ActionRequest> Requests(const std::vector<std::string>& texts) {
        std::vector<ActionRequest> requests;
        for (const std::string& text : texts) {
            // An index stays good when a later Requests call makes the vector grow and move its
            // elements; a reference would dangle.
            const size_t place = answers.size();
            answers.emplace_back();
            requests.push_back(
                {7, std::make_shared<StringValue>(Text(text)), [this, place](const ActionResponse& reply) {
                     StringValue value;
                     // Zero bytes are a valid message with an empty value, so a reply without
                     // payload leaves "" and not "unreadable".
                     const bool readable = value.ParseFromArray(reply.Payload.data(), reply.Payload.size());
                     Answer& answer = answers[place];
                     ++answer.times;
                     answer.status = reply.RpcStatus;
                     answer.text = readable ? value.value() : "unreadable";
                 }});
        }
        return requests;
    }
    // Asks for at least one reply each, so a second one goes unnoticed here; the tests compare
    // times for that. True when nothing was requested.
    bool Complete() const {
        return std::all_of(answers.begin(), answers.end(),
                           [](const Answer& answer) { return answer.times > 0; });
    }
    std::vector<Answer> answers;
};

// The parameter goes to the constructor of Bridge, so every fault is tried in both of its modes.
class MisbehavingPluginTest : public testing::TestWithParam<bool> {};

TEST_P(MisbehavingPluginTest, EveryActionEndsExactlyOnce) {
    using enum RpcStatus;
    // Status and texts are those of the three requests sent under the fault. In the rows with
    // readable replies the second text is "" because that request carried "".
    const struct {
        Fault fault;
        RpcStatus status;
        std::vector<std::string> texts;
    } cases[] = {
        {Fault::None, Success, {"a", "", "c"}},
        {Fault::NoId, DispatchError, {"", "", ""}},
        {Fault::SameId, DispatchError, {"", "", ""}},
        {Fault::Refused, DispatchError, {"", "", ""}},
        {Fault::Late, Success, {"a", "", "c"}},
        {Fault::Twice, Success, {"a", "", "c"}},
        {Fault::ServerError, ServerError, {"", "", ""}},
        {Fault::Partial, Success, {"a", "", ""}},
        {Fault::Garbage, Success, {"unreadable", "unreadable", "unreadable"}},
        {Fault::BrokenRecord, BadResponse, {"", "", ""}},
        {Fault::GivenUp, DispatchError, {"", "", ""}},
        {Fault::AfterTheEnd, DispatchError, {"", "", ""}},
        {Fault::Silent, DispatchError, {"", "", ""}},
    };
    Bridge bridge(GetParam());
    ASSERT_TRUE(bridge.LogIn());
    for (const auto& [fault, status, texts] : cases) {
        SCOPED_TRACE(static_cast<int>(fault));
        Answers answers;
        RpcManager& rpc = bridge.client.RpcManager;
        if (fault == Fault::SameId) bridge.plugin.Misbehave(Fault::Late);  // so that the id is still in use
        rpc.Send(answers.Requests({"before"}));
        bridge.plugin.Misbehave(fault);
        // For Silent the patience is 3 while the three requests are sent; the other faults get
        // their old value back. The old value is restored before "after" is sent.
        const double patience = std::exchange(rpc.patience, fault == Fault::Silent ? 3 : rpc.patience);
        rpc.Send(answers.Requests({"a", "", "c"}));
        rpc.patience = patience;
        rpc.Send(answers.Requests({"after"}));
        ASSERT_TRUE(bridge.StepUntil([&] { return answers.Complete(); }, 1e6));
        // Complete is content with one reply each, so these further steps give a surplus reply the
        // time to show up before times is compared with 1.
        bridge.Step(50);

        for (const auto& answer : answers.answers) EXPECT_EQ(answer.times, 1);
        EXPECT_EQ(answers.answers.front().text, "before");
        EXPECT_EQ(answers.answers.back().text, "after");
        // Place 0 belongs to "before", so texts[0] is compared with answers[1] and texts[2] with
        // answers[3]; "after" is at place 4.
        for (size_t i = 0; i < texts.size(); ++i) {
            EXPECT_EQ(answers.answers[i + 1].status, status);
            EXPECT_EQ(answers.answers[i + 1].text, texts[i]);
        }
    }
    // Left by the Partial case: the third request still ends with Success, but with an empty text,
    // and the mismatch shows in the log.
    EXPECT_TRUE(bridge.Logged("Unexpected partial responses 3 vs 2"));
}

INSTANTIATE_TEST_SUITE_P(, MisbehavingPluginTest, testing::Bool(),
                         [](const auto& info) { return info.param ? "OwnThread" : "FrameByFrame"; });

// Calls off first one request of a batch by its token, then a whole batch by the id that Send
// returned.
TEST(RpcManagerTest, NobodyHearsOfACancelledBatch) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    Answers alone;
    auto requests = alone.Requests({"called off", "c"});
    const auto token = std::make_shared<CancellationToken>();
    // The token hangs on the first request alone, so the second one of the same batch must still
    // get its reply.
    requests[0].CancelToken = token;
    bridge.client.RpcManager.Send(std::move(requests));
    token->Cancel();
    bridge.Step(20);
    EXPECT_EQ(alone.answers[0].times, 0);
    EXPECT_EQ(alone.answers[1].times, 1);

    Answers answers;
    // Cancelled before any step, so neither callback may run.
    bridge.client.RpcManager.Cancel(bridge.client.RpcManager.Send(answers.Requests({"a", "b"})));
    bridge.Step(20);
    EXPECT_EQ(answers.answers[0].times + answers.answers[1].times, 0);
    EXPECT_EQ(bridge.client.RpcManager.Send({}), RpcManager::InvalidRpcId);
}

// As often as the client allows, and the server does it once.
TEST(RpcManagerTest, WhatGetsLostIsSentAgain) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    // The column handled tells the two kinds of loss apart: without retries, Lost ends with 0 and
    // Unanswered with 1, though the caller sees NoRetriesError both times. With retries,
    // Unanswered must stay at 1 although the request goes out again.
    const struct {
        Fault fault;
        int32_t retryDelayMs;
        double offline;
        RpcStatus status;
        int handled;
        double lossSeconds = 0;
    } cases[] = {
        {Fault::Lost, 1000, 0, RpcStatus::Success, 1},
        {Fault::Unanswered, 1000, 0, RpcStatus::Success, 1},
        {Fault::None, 1000, 8, RpcStatus::Success, 1},
        {Fault::None, 1000, 12, RpcStatus::NoRetriesError, 0},
        {Fault::Lost, RpcManager::NoRetry, 0, RpcStatus::NoRetriesError, 0},
        {Fault::Unanswered, RpcManager::NoRetry, 0, RpcStatus::NoRetriesError, 1},
        {Fault::Unanswered, 1000, 0, RpcStatus::Success, 1, 5},
        {Fault::Unanswered, 1000, 0, RpcStatus::NoRetriesError, 1, 20},
        {Fault::Lost, 1000, 0, RpcStatus::NoRetriesError, 0, 20},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(testing::Message() << int(one.fault) << " " << one.retryDelayMs << " " << one.offline);
        Answers answers;
        // The bridge serves all cases, so the count has to start afresh for each.
        bridge.server.handled = 0;
        bridge.plugin.Misbehave(one.fault, 7, one.lossSeconds);
        bridge.plugin.isOnline = !one.offline;
        bridge.client.RpcManager.Send(answers.Requests({"a"}), RpcManager::DefaultTimeoutMs,
                                      one.retryDelayMs);
        // Ten steps for each unit of the longer trouble: offline 8 gives 80 steps and still
        // succeeds, 12 gives 120 and ends with NoRetriesError.
        bridge.Step(int(std::max(one.offline, one.lossSeconds) * 10));
        bridge.plugin.isOnline = true;
        ASSERT_TRUE(bridge.StepUntil([&] { return answers.Complete(); }));
        EXPECT_EQ(answers.answers[0].status, one.status);
        EXPECT_EQ(bridge.server.handled, one.handled);
    }
}

// With the default timeout a Late reply counts as Success, as EveryActionEndsExactlyOnce shows.
// Here 1000 ms are too short for it and NoRetry allows no second attempt.
TEST(RpcManagerTest, ALateAnswerIsAFailureWhenTheTimeIsUp) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    Answers answers;
    bridge.plugin.Misbehave(Fault::Late);
    bridge.client.RpcManager.Send(answers.Requests({"a"}), 1000, RpcManager::NoRetry);
    ASSERT_TRUE(bridge.StepUntil([&] { return answers.Complete(); }, 1.5));
    EXPECT_EQ(answers.answers[0].status, RpcStatus::NoRetriesError);
}

TEST(RpcManagerTest, ACallOutlastsTheTimeInWhichTheGameStandsStill) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    Answers answers;
    bridge.plugin.Misbehave(Fault::Late);
    bridge.client.RpcManager.Send(answers.Requests({"a"}));
    bridge.Step();
    // The clock leaps between two steps while the call is open. If the timeout counted this leap,
    // the call would fail before its late reply could come.
    bridge.loop.clock.realTime += 3600;
    ASSERT_TRUE(bridge.StepUntil([&] { return answers.Complete(); }));
    EXPECT_EQ(answers.answers[0].status, RpcStatus::Success);
}

TEST(RpcManagerTest, AFailingCallbackStopsNoOther) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    Answers answers;
    auto requests = answers.Requests({"a", "b"});
    // Replaces the callback made by Answers, so answers[0] stays untouched and only the second
    // request can be checked by its count.
    requests[0].OnResponse = [](const ActionResponse&) { throw std::runtime_error("broken screen"); };
    bridge.client.RpcManager.Send(std::move(requests));
    bridge.Step(5);
    EXPECT_EQ(answers.answers[1].times, 1);
    EXPECT_TRUE(bridge.Logged("broken screen"));
}

struct Asker : Engine::Owner {
    // The text is taken by value because the coroutine goes on after the caller's temporary is
    // gone. The helper is only referred to and must outlive the wait. Each call adds one entry to
    // heard, the reply or the text of the failure.
    Engine::Task<> Ask(RpcExtensions::RpcHelper& helper, std::string text) {
        try {
            const StringValue reply = co_await helper.SendRpc<StringValue>(5045, Text(text));
            heard.push_back(reply.value());
        } catch (const std::exception& failure) {
            heard.push_back(failure.what());
        }
    }
    std::vector<std::string> heard;
};

TEST(RpcHelperTest, TasksWaitForTypedReplies) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    RpcExtensions::RpcHelper helper(bridge.client.RpcManager);
    Asker asker;
    // Two ways to fail: ServerError and NoId give a status other than Success, while Garbage comes
    // with Success and fails only when the payload is parsed.
    const std::pair<Fault, std::string> cases[] = {
        {Fault::None, "hello"},
        {Fault::ServerError, "RPC error (2): ServerError"},
        {Fault::Garbage,
         "Invalid response received for RPC '5045'. Unable to parse data to type "
         "'google::protobuf::StringValue'!"},
        {Fault::NoId, "RPC error (0): DispatchError"},
    };
    for (const auto& [fault, heard] : cases) {
        bridge.plugin.Misbehave(fault);
        asker.Ask(helper, "hello");
        bridge.Step(5);
        EXPECT_EQ(asker.heard.back(), heard);
    }
    EXPECT_EQ(asker.heard.size(), std::size(cases));

    // The future is dropped at once and no step follows, so the test ends with a call still open.
    helper.SendRpc<StringValue>(5045, Text("never answered"));
}

// Covers each way to cancel: by the future itself, by CancelAllRpcsInProgress, and by the end of
// the group. A call that was answered before keeps its value.
TEST(RpcHelperTest, CallsCanBeCalledOff) {
    Bridge bridge;
    ASSERT_TRUE(bridge.LogIn());
    RpcExtensions::RpcHelper helper(bridge.client.RpcManager);
    const auto alone = helper.SendRpc<StringValue>(5045, Text("alone"));
    alone.RequestCancel();

    auto group = std::make_unique<RpcExtensions::CancellableRpcGroup>(helper);
    const auto answered = group->SendRpc<StringValue>(5045, Text("answered"));
    bridge.Step(5);
    const auto first = group->SendRpc<StringValue>(5045, Text("first"));
    group->CancelAllRpcsInProgress();
    const auto second = group->SendRpc<StringValue>(5045, Text("second"));
    // The second call was sent after CancelAllRpcsInProgress, so only the destructor of the group
    // cancels it.
    group = nullptr;
    bridge.Step(5);
    EXPECT_EQ(answered.SucceededValue().value(), "answered");
    // The conversion gives all three elements one type, which the braced list needs, since alone
    // is a CancellableFuture.
    for (const Promises::Future<StringValue>& future : {Promises::Future<StringValue>(alone), first, second})
        EXPECT_THROW(std::rethrow_exception(future.FailedException()), Promises::PromiseCancelledException);
}

}  // namespace
}  // namespace Corvane::Platform::Mimeo
