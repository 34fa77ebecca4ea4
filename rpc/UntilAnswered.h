#pragma once

#include "engine/core/FrameLoop.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

// Makes the call again and again until the server has judged it: for what can be asked as often as one likes.
//   const auto reply = co_await UntilAnswered(*this, [&] { return _players->GetPlayer(); });
template <class Ask>
auto UntilAnswered(Owner&, Ask ask) -> Task<std::invoke_result_t<Ask&>> {
    auto reply = co_await ask();
    while (reply.IsLost()) {
        co_await RealSeconds(2);
        reply = co_await ask();
    }
    co_return reply;
}

}  // namespace Orvex
