#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/HandlerList.h"
#include "engine/core/Task.h"
#include "engine/text/DateTime.h"
#include "platform/plugin/N2Api.h"

namespace google::protobuf {
class Message;
}

namespace Orvex {

using Corvane::Platform::Mimeo::RpcStatus;
using google::protobuf::Message;

// How much of a call's log its response tells; each level adds to the one before.
NAMED_ENUM(BaseApiLoggingLevel, int32_t, None, Minimal, Moderate, Verbose)

// Judges a reply, by a number if need be.
struct ReplyTest {
    bool operator()(const Message& reply) const { return passes && passes(reply, number); }
    bool (*passes)(const Message& reply, int32_t number) = nullptr;
    int32_t number = 0;
};

// One call to the server, from the moment it is made. All responses to it share it.
struct ApiCall {
    int32_t Method = 0;
    std::string Label;  // the method's name
    std::shared_ptr<const Message> Request;

    bool InProgress = false;
    bool Success = false;
    bool TimedOut = false;  // no answer came; the status tells why
    RpcStatus Status = RpcStatus::Undefined;
    std::exception_ptr RpcException;        // the same to be raised
    std::shared_ptr<const Message> Result;  // none without an answer that could be read
    std::shared_ptr<Message> Blank;         // a reply with nothing in it, as long as there is none

    DateTime Started = DateTime::Now(), Ended = Started - std::chrono::milliseconds(1);
    std::string ErrorLogs, EventLogs, GeneralLogs;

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

    double DurationMs() const {
        return std::chrono::duration<double, std::milli>(_call->Ended - _call->Started).count();
    }

    // Neither done nor refused, as far as anybody knows.
    bool IsLost() const { return !Success() && !ResultCode().value_or(0); }

    // Something else has told that the server did it all the same. Returns the reply, for what is known of
    // it.
    Message* CountAsSuccess() const {
        _call->Success = true;
        _call->Result = _call->Blank;
        return _call->Blank.get();
    }

    // Each adds a line.
    void AppendToErrorLog(std::string_view line) const { (_call->ErrorLogs += line) += '\n'; }
    void AppendToEventLog(std::string_view line) const { (_call->EventLogs += line) += '\n'; }
    void AppendToLog(std::string_view line) const { (_call->GeneralLogs += line) += '\n'; }
    // Errors, events, then the rest, as far as the level goes.
    std::string Logs() const;
    BaseApiLoggingLevel LoggingLevel = BaseApiLoggingLevel::None;

protected:
    std::shared_ptr<ApiCall> _call;
};

//   auto reply = co_await _playerApi->GetPlayerInfo(ids);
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
    auto operator co_await() const { return Wait(*this); }
    // A failed call fails the waiting task, if it is to: with what kept the answer away, or with the message.
    auto Await(bool throwErrorOnFail, const std::string& errorMsg) const {
        return Wait(*this,
                    throwErrorOnFail ? std::make_exception_ptr(std::runtime_error(errorMsg)) : nullptr);
    }

private:
    struct Wait {
        explicit Wait(const ApiResponse& response, std::exception_ptr failure = nullptr)
            : response(response), failure(std::move(failure)) {}
        Wait(const Wait&) = delete;
        ~Wait() {
            if (waiting) response._call->OnEnd.Remove(waiting);
        }
        bool await_ready() const { return !response.InProgress(); }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> waiter) {
            waiting = response._call->OnEnd.Add(
                [task = static_cast<TaskPromise*>(&waiter.promise())] { task->Resume(); });
        }
        ApiResponse await_resume() const {
            const std::exception_ptr& unanswered = response._call->RpcException;
            if (failure && !response.Success()) std::rethrow_exception(unanswered ? unanswered : failure);
            return response;
        }

        const ApiResponse response;
        const std::exception_ptr failure;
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

// A refusal that the caller deals with: `{.IgnoreErrorMessage = Expected(Reply::NOT_NOW)}`
ReplyTest Expected(int32_t result);
// The caller tells of each, or tries again.
inline constexpr ReplyTest kAnyRefusal{[](const Message&, int32_t) { return true; }};

}  // namespace Orvex
