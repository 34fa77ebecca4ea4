#pragma once

#include "services/Choices.h"
#include "services/inventory/Deals.h"

namespace Orvex {

// A choice that shows among what the player holds: all of that is read anew once the server has judged it.
//   SendHeldChoice(*_choices, *_deals, "wish", [&api = *_trades, wish] { return api.SetWish(wish); });
template <class Ask>
auto SendHeldChoice(Choices& choices, Deals& deals, std::string kind, Ask ask) -> Task<ReplyTo<Ask>> {
    const auto reply = co_await choices.Send(std::move(kind), std::move(ask));
    if (!reply.IsLost()) co_await deals.Follow(reply);
    co_return reply;
}

}  // namespace Orvex
