#pragma once

#include "engine/core/Log.h"
#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

class PlayerInventoryUpdate;

// How the player sees what a deal has brought.
enum class RewardsShown {
    OverScreen,
    OverMap,  // they fly to the player there; with victory points it is the whole screen all the same
    Later     // whoever made the deal says when
};

// Whatever the player does goes one way: ask the server, read anew what is owned, celebrate, hand out what it
// brought. An answer may get lost although the server has done it: then too the holdings are read until that
// works, and whoever has paid has made the deal. All of it outlives the screen that asked.
class Deals : public Service {
    struct Nothing {
        void operator()() const {}
    };

public:
    // From the first tap until the inventory shows what came of it.
    bool Running() const { return _running; }

    // `send` makes the call. Nothing is taken from the screen before: views follow the inventory. Once the
    // server has agreed, `agreed` changes what the reply changes at once, or celebrates; the rewards wait for
    // the task that it may return. The screen may be gone by then. One at a time: an empty response, if
    // another deal is running. Where the answer got lost, a success has an empty reply.
    //   const auto reply = co_await _deals->Make([&] { return _cards->CraftCard(ids); });
    template <class Send, class Agreed = Nothing>
    auto Make(Send send, Agreed agreed = {}, RewardsShown shown = RewardsShown::OverScreen)
        -> Task<std::decay_t<std::invoke_result_t<Send&>>> {
        using Response = std::decay_t<std::invoke_result_t<Send&>>;
        if (_running) co_return Response();
        const std::function<bool()> hasPaid = WatchPayment();
        const Response reply = send();
        _running = true;
        Task<> reading = Follow(reply), celebration;
        co_await reply;
        if (reply.Success()) Log::Guard("a deal", [&] { celebration = Tell(agreed, reply); });
        co_await reading;
        const bool isLost = reply.IsLost();
        if (isLost && hasPaid()) {
            reply.CountAsSuccess();
            Log::Guard("a deal", [&] { celebration = Tell(agreed, reply); });
        }
        co_await EndOf(celebration);
        _running = false;
        if constexpr (requires { reply->rewards(); })
            if (reply.Success() && !isLost) HandOut(reply->rewards(), shown);
        co_return reply;
    }

    // The same for a call that may be made beside others, such as for finds on the map: ends when the
    // holdings show what came of it. All that is seen of it is the caller's.
    //   const auto reply = _harvestApi->CollectDevCard(point);
    //   Task<> reading = _deals->Follow(reply);
    template <class Reply>
    Task<> Follow(ApiResponse<Reply> call) {
        co_await call;
        co_await ReadHoldings();
    }

private:
    template <class Agreed, class Reply>
    static Task<> Tell(Agreed& agreed, const ApiResponse<Reply>& reply) {
        const auto tell = [&] {
            if constexpr (std::is_invocable_v<Agreed&, const ApiResponse<Reply>&>)
                return agreed(reply);
            else
                return agreed();
        };
        if constexpr (std::is_void_v<decltype(tell())>)
            return tell(), Task<>();
        else
            return tell();
    }
    // Asked later, whether something has been bought, or what one could pay with has become less since.
    std::function<bool()> WatchPayment() const;
    Task<> ReadHoldings();
    Task<> EndOf(const Task<>& celebration);
    void HandOut(const Inventory::RewardsProto& rewards, RewardsShown shown);

    Inject<PlayerInventoryUpdate> _inventory;
    bool _running = false;
};

}  // namespace Orvex
