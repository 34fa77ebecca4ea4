#pragma once

#include "services/Choices.h"
#include "services/inventory/Deals.h"

namespace Orvex {

// A choice that shows among what the player holds: it is on its way until all of that has been read anew.
//   SendHeldChoice(*_choices, *_deals, "wish", [&api = *_trades, wish] { return api.SetWish(wish); }, wish);
template <class Ask>
auto SendHeldChoice(Choices& choices, Deals& deals, std::string kind, Ask ask, std::any chosen) {
    const auto send = [&deals, ask = std::move(ask)]() -> Task<ReplyTo<Ask>> {
        const auto reply = co_await ask();
        if (!reply.IsLost()) co_await deals.Follow(reply);
        co_return reply;
    };
    return choices.Send(std::move(kind), send, std::move(chosen));
}

}  // namespace Orvex
