/*
 * Tests the NativeProxy in both directions over a passer that records what is sent. For outgoing
 * requests the test plays the other side and feeds in answers, which find their promise by the
 * request's id. For incoming ones it registers handlers and checks the responses, which carry the
 * id of the request.
 */
#include "platform/plugin/NativeProxy.h"

#include <gtest/gtest.h>

#include "platform/promises/PromiseUtil.h"

namespace Corvane::Platform::NativeUtil {
namespace {

struct Passer : INativeProxyMessagePasser {
    void SendMessageToNative(const ProxyMessageInfo& message) override { sent.push_back(message); }
    std::vector<ProxyMessageInfo> sent;
};

std::string Text(const ProxyMessageInfo& message) {
    return message.MessageMode + " " + message.RequestName + " " + std::to_string(message.RequestId) + " " +
           message.ContentsJson;
}

TEST(NativeProxyTest, MatchesAnswersWithRequests) {
    Passer passer;
    auto proxy = std::make_unique<NativeProxy>(passer);
    proxy->SendOneWayNativeRequest("Open");
    const auto name = proxy->SendTwoWayNativeRequest<std::string>("Name", 7);
    const auto count = proxy->SendTwoWayNativeRequest<int>("Count");
    // Gets no valid answer, so it is still open when the proxy is destroyed.
    const auto open = proxy->SendTwoWayNativeRequest<int>("Never");
    ASSERT_EQ(passer.sent.size(), 4u);
    // Ids count from 1, and a one-way request uses one up too. Without an argument the contents
    // stay empty.
    EXPECT_EQ(Text(passer.sent[0]), "OneWayRequest Open 1 ");
    EXPECT_EQ(Text(passer.sent[1]), "TwoWayRequest Name 2 7");

    // A mode may come as a number: "2" counts as an answer, and its unreadable contents fail the
    // promise. The rest are ignored but for "ann": a second answer to id 2, an unknown id, a mode
    // in the wrong case and an unknown number.
    for (const ProxyMessageInfo& message : std::vector<ProxyMessageInfo>{{"2", "Count", 3, "not json"},
                                                                         {"Response", "Name", 2, "\"ann\""},
                                                                         {"Response", "Name", 2, "\"bob\""},
                                                                         {"Response", "Name", 99, "1"},
                                                                         {"response", "Never", 4, "1"},
                                                                         {"7", "Never", 4, "1"}})
        passer.ReceivedMessageFromNative(message);
    EXPECT_EQ(name.SucceededValue(), "ann");
    EXPECT_EQ(count.Status(), Promises::PromiseStatus::CompletedFailed);
    EXPECT_FALSE(open.IsCompleted());

    // The end of the proxy cancels what is open, and the passer, which lives on, may still receive
    // a late answer.
    proxy = nullptr;
    EXPECT_THROW(std::rethrow_exception(open.FailedException()), Promises::PromiseCancelledException);
    passer.ReceivedMessageFromNative({"Response", "Never", 4, "1"});
}

TEST(NativeProxyTest, AnswersRequestsOfTheOtherSide) {
    Passer passer;
    NativeProxy proxy(passer);
    // Completed only after a later request has been answered, so response 5 goes out before 4:
    // answers follow completion, not arrival.
    const Promises::Promise<int> later;
    proxy.RegisterTwoWayManagedRequestHandler<int>(
        "Double", [](int value) { return Promises::GetSucceededFuture(2 * value); });
    proxy.RegisterTwoWayManagedRequestHandler<int>("Later", [&](int) { return later.CreateFuture(); });
    // The first handler of a name stays, so 21 gives 42 and not 63.
    proxy.RegisterTwoWayManagedRequestHandler<int>(
        "Double", [](int value) { return Promises::GetSucceededFuture(3 * value); });
    // Contents that can't be parsed get no response, whereas the empty contents of the next
    // request still reach the handler.
    passer.ReceivedMessageFromNative({"TwoWayRequest", "Double", 3, "not json"});
    passer.ReceivedMessageFromNative({"TwoWayRequest", "Later", 4, ""});
    passer.ReceivedMessageFromNative({"TwoWayRequest", "Double", 5, "21"});
    later.CompleteSucceeded(1);
    proxy.UnregisterManagedRequestHandler("Double");
    // Nobody handles the name any more, so this goes unanswered and two responses remain.
    passer.ReceivedMessageFromNative({"TwoWayRequest", "Double", 6, "21"});
    ASSERT_EQ(passer.sent.size(), 2u);
    EXPECT_EQ(Text(passer.sent[0]), "Response Double 5 42");
    EXPECT_EQ(Text(passer.sent[1]), "Response Later 4 1");
}

}  // namespace
}  // namespace Corvane::Platform::NativeUtil
