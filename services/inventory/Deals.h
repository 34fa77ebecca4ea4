#pragma once

#include "engine/core/Log.h"
#include "engine/core/Scoped.h"
#include "protocol/Forward.h"
#include "rpc/ApiResponse.h"
#include "services/inventory/Belongings.h"

namespace Orvex {

class PlayerInventoryUpdate;

// How the player sees what a deal has brought.
enum class RewardsShown {
    OverScreen,
    OverMap,  // they fly to the player there; with victory points it is the whole screen all the same
    Later     // whoever made the deal says when
};

// What shows that something was done although no answer came. Most things cost something.
enum class Proof { Payment, Gain };

// Whatever the player does goes one way: ask the server, read anew what is owned, celebrate, hand out what it
// brought. An answer may get lost although the server has done it: then too the holdings are read until that
// works, and what has come and gone tells whether the deal is made. All of it outlives the screen that asked.
class Deals : public Service {
    struct Nothing {
        void operator()() const {}
    };

public:
    // From the first tap until the inventory shows what came of it.
    bool Running() const { return _running; }

    // `send` makes the call, at once or as soon as the holdings are known. Nothing is taken from the screen
    // before: views follow the inventory. Once the server has agreed, `agreed` changes what the reply changes
    // at once, or celebrates; the rewards wait for the task that it may return. The screen may be gone by
    // then: `agreed` holds neither its `this` nor anything of it but a Ref. One at a time: an empty response,
    // if another deal is running. Where the answer got lost, a success has a reply with nothing but the
    // rewards.
    //   const auto reply = co_await _deals->Make([&] { return _cards->CraftCard(ids); });
    template <class Send, class Agreed = Nothing>
    auto Make(Send send, Agreed agreed = {}, RewardsShown shown = RewardsShown::OverScreen,
              Proof proof = Proof::Payment) {
        return Begin(this, std::move(send), std::move(agreed), shown, proof);
    }
    // For whoever has no words of their own: a call that got lost, and nothing was done.
    void TellIfLost(const BasePlatformApiResponse& reply);

    // For a call that may be made beside others, such as for finds on the map: ends when the holdings show
    // what came of it. All that is seen of it is the caller's.
    //   const auto reply = _harvestApi->CollectDevCard(point);
    //   Task<> reading = _deals->Follow(reply);
    template <class Reply>
    Task<> Follow(ApiResponse<Reply> call) {
        const auto change = Change();
        co_await call;
        if constexpr (requires { call->rewards(); })
            if (call.Success()) _arrived->Note(call->rewards());
        co_await ReadHoldings();
    }

    // Whether a lost call was made all the same, as the holdings tell that were read since. Then it counts
    // as a success, and its reply has what it brought.
    //   const auto before = co_await _deals->KnowHoldings();
    //   const auto change = _deals->Change();
    bool Settle(const BasePlatformApiResponse& call, const Belongings& before, Proof proof);
    // Waits until what is known of the holdings is what the server has, but not for long.
    Task<Belongings> KnowHoldings();
    // The server is changing them as long as somebody keeps this.
    std::shared_ptr<void> Change();

private:
    // Belongs to whoever awaits it: who is gone before the call doesn't make it any more.
    template <class Send, class Agreed>
    static auto Begin(Deals* self, Send send, Agreed agreed, RewardsShown shown, Proof proof)
        -> Task<std::decay_t<std::invoke_result_t<Send&>>> {
        using Response = std::decay_t<std::invoke_result_t<Send&>>;
        if (self->_running) co_return Response();
        std::shared_ptr<void> end = self->Open();
        const auto before = co_await self->KnowHoldings();
        co_return co_await self->Carry(std::move(send), std::move(agreed), shown, proof, std::move(end),
                                       before);
    }
    template <class Send, class Agreed>
    auto Carry(Send send, Agreed agreed, RewardsShown shown, Proof proof, std::shared_ptr<void> end,
               Belongings before) -> Task<std::decay_t<std::invoke_result_t<Send&>>> {
        std::shared_ptr<void> change = Change();
        const auto reply = send();
        Task<> reading = Follow(reply), celebration;
        co_await reply;
        const auto tell = [&] { celebration = Tell(agreed, reply); };
        if (reply.Success()) Log::Guard("a deal", tell);
        co_await reading;
        const bool isLost = reply.IsLost();
        if (isLost && Settle(reply, before, proof)) Log::Guard("a deal", tell);
        co_await EndOf(celebration);
        change = end = nullptr;
        if constexpr (requires { reply->rewards(); })
            if (reply.Success() && (!isLost || reply->has_rewards())) HandOut(reply->rewards(), shown);
        co_return reply;
    }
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
    std::shared_ptr<void> Open();
    Task<> ReadHoldings();
    Task<> EndOf(const Task<>& celebration);
    void HandOut(const Inventory::RewardsProto& rewards, RewardsShown shown);

    Inject<PlayerInventoryUpdate> _inventory;
    bool _running = false;
    int _changes = 0;
    const std::unique_ptr<Arrivals> _arrived = std::make_unique<Arrivals>();
};

}  // namespace Orvex
