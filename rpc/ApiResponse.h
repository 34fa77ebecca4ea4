#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/HandlerList.h"
#include "engine/core/Task.h"
#include "platform/plugin/N2Api.h"

namespace google::protobuf {
class Message;
}

namespace Orvex {

using Corvane::Platform::Mimeo::RpcStatus;
using google::protobuf::Message;

// One call to the server, from the moment it is made. All responses to it share it.
struct ApiCall {
    int32_t Method = 0;
    std::string Label;  // the method's name
    std::shared_ptr<const Message> Request;

    bool InProgress = false;
    bool Success = false;
    bool TimedOut = false;  // no answer came; the status tells why
    RpcStatus Status = RpcStatus::Undefined;
    std::shared_ptr<const Message> Result;  // none without an answer that could be read

    HandlerList<const std::shared_ptr<ApiCall>&> OnEnd;
};

// How a call to the server goes. Copies tell of the same call; an empty one has failed without ever being
// made. Calls never throw: what became of them is read here.
class BasePlatformApiResponse {
public:
    BasePlatformApiResponse() : BasePlatformApiResponse(std::make_shared<ApiCall>()) {}
    explicit BasePlatformApiResponse(std::shared_ptr<ApiCall> call) : _call(std::move(call)) {}

    bool InProgress() const { return _call->InProgress; }
    bool Success() const { return _call->Success; }
    bool TimedOut() const { return _call->TimedOut; }
    RpcStatus Status() const { return _call->Status; }
    const std::string& Label() const { return _call->Label; }
    const Message* Result() const { return _call->Result.get(); }

    // The number in the reply's Result field.
    std::optional<int32_t> ResultCode() const;
    std::string_view ResultName() const;
    // What the player is shown of a failure: "r63e2"
    std::string GetErrorCode() const;

protected:
    std::shared_ptr<ApiCall> _call;
};

//   auto reply = co_await _players->GetPlayerInfo(ids);
//   if (reply.Success()) Show(reply->players());
template <class Reply>
class ApiResponse : public BasePlatformApiResponse {
public:
    using BasePlatformApiResponse::BasePlatformApiResponse;
    // An answer for which the server need not be asked.
    explicit ApiResponse(Reply known) {
        _call->Success = true;
        _call->Result = std::make_shared<Reply>(std::move(known));
    }

    // The reply; an empty one when none came.
    const Reply& operator*() const {
        return _call->Result ? static_cast<const Reply&>(*_call->Result) : Reply::default_instance();
    }
    const Reply* operator->() const { return &**this; }

    // Calls the handler with the response once the call has ended, which may be now; in the order in which
    // they were added. With an owner, as long as that lives: `Then(*this, &NewsApi::Keep)`.
    template <class F>
    const ApiResponse& Then(F handler) const {
        return Add([handler = std::move(handler)](const auto& call) mutable {
            if constexpr (std::is_invocable_v<F&, const ApiResponse&>)
                handler(ApiResponse(call));
            else
                handler();
        });
    }
    template <class O, class F>
    const ApiResponse& Then(O& owner, F handler) const {
        return Add(owner,
                   [&owner, handler](const auto& call) { std::invoke(handler, owner, ApiResponse(call)); });
    }

    // Waits for the end of the call.
    auto operator co_await() const { return Wait(_call); }

private:
    struct Wait {
        explicit Wait(std::shared_ptr<ApiCall> call) : call(std::move(call)) {}
        Wait(const Wait&) = delete;
        ~Wait() {
            if (waiting) call->OnEnd.Remove(waiting);
        }
        bool await_ready() const { return !call->InProgress; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> waiter) {
            waiting =
                call->OnEnd.Add([task = static_cast<TaskPromise*>(&waiter.promise())] { task->Resume(); });
        }
        ApiResponse await_resume() const { return ApiResponse(call); }

        std::shared_ptr<ApiCall> call;
        HandlerId waiting = 0;
    };

    template <class... Handler>
    const ApiResponse& Add(Handler&&... handler) const {
        if (InProgress()) {
            _call->OnEnd.Add(std::forward<Handler>(handler)...);
        } else {
            HandlerList<const std::shared_ptr<ApiCall>&> late;
            late.Add(std::forward<Handler>(handler)...);
            late(_call);
        }
        return *this;
    }
};

}  // namespace Orvex
