#pragma once

#include "engine/core/FrameLoop.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

// What awaiting a call brings, be it a response or a task.
template <class Made>
struct Awaited {
    using Type = Made;
};
template <class T>
struct Awaited<Task<T>> {
    using Type = T;
};
template <class Ask>
using ReplyTo = typename Awaited<std::invoke_result_t<Ask&>>::Type;

// Makes the call again and again until the server has judged it: for what can be asked as often as one likes.
//   const auto reply = co_await UntilAnswered(*this, [&] { return _players->GetPlayer(); });
template <class Ask>
auto UntilAnswered(Owner&, Ask ask) -> Task<ReplyTo<Ask>> {
    auto reply = co_await ask();
    while (reply.IsLost()) {
        co_await RealSeconds(2);
        reply = co_await ask();
    }
    co_return reply;
}

}  // namespace Orvex
