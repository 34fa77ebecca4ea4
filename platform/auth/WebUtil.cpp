/*
 * Sends a single HTTP request and looks at it once a frame until it is done or its time is up, so
 * the caller's task waits without blocking the frame loop.
 */
#include "platform/auth/WebUtil.h"

#include "engine/core/FrameLoop.h"
#include "platform/auth/LogApi.h"

namespace Corvane::Platform::Auth::WebUtil {

Task<SentRequest> SendRequest(Http& http, HttpRequest request, double timeout) {
    const Clock& clock = FrameLoop::Current().clock;
    const double end = clock.realTime + timeout;
    Task<HttpReply> exchange = http.Send(std::move(request));
    SentRequest sent;
    while (!exchange.Done()) {
        if (clock.realTime > end) {
            exchange.Stop();
            LogApi::Error("Request timed out.");
            sent.Result = SendRequestResult::TimedOutError;
            co_return sent;
        }
        co_await NextFrame();
    }
    sent.Reply = exchange.Take();
    // A refusal such as status 500 is not a network error: Result stays Success and the caller has
    // to look at the status.
    if (sent.Reply.NetworkError()) {
        LogApi::Error("Request Error: {0}", sent.Reply.error);
        sent.Result = SendRequestResult::NetworkError;
    }
    co_return sent;
}

}  // namespace Corvane::Platform::Auth::WebUtil
