#pragma once

#include "platform/promises/PromiseState.h"

namespace Corvane::Platform::Promises {

enum class PromiseStatus { InProgress, CompletedFailed, CompletedSucceeded };

// The failure of an operation that was called off.
struct PromiseCancelledException : std::exception {
    const char* what() const noexcept override { return "cancelled"; }
};

void LogPromiseException(const std::exception_ptr& failure);

// The result of an operation that ends later, for the main thread. Copies share one future; letting go of
// them removes no handler. Handlers that come too late run at once. It is what the platform's packages
// hand out; whoever gets one waits for it in an Engine::Task.
//
//   Reply reply = co_await helper.SendRpc<Reply>(method, request);
template <class... T>
class Future {
protected:
    using Core = Corvane::Promises::PromiseCore<std::exception_ptr, T...>;

public:
    Future() = default;
    explicit Future(std::shared_ptr<PromiseState<T...>> promise)
        : _promise(std::move(promise)), _core(_promise->AddFuture()) {}

    // Another future of the same promise, with handlers of its own.
    Future Clone() const { return Future(_promise); }

    // An untyped future ends with any other, so that different ones can be kept together.
    operator Future<>() const requires(sizeof...(T) > 0);

    explicit operator bool() const { return !!_core; }
    PromiseStatus Status() const {
        return _core->value     ? PromiseStatus::CompletedSucceeded
               : _core->failure ? PromiseStatus::CompletedFailed
                                : PromiseStatus::InProgress;
    }
    bool IsCompleted() const { return _core->Ended(); }
    // The default value unless it has succeeded.
    const auto& SucceededValue() const {
        static const std::tuple<T...> kNone;
        return std::get<0>(_core->value ? *_core->value : kNone);
    }
    std::exception_ptr FailedException() const { return _core->failure.value_or(nullptr); }

    // The handler takes the value or nothing.
    template <class F>
    const Future& OnSucceeded(F handler) const {
        return Add(Core::kThen,
                   [handler = std::move(handler)](const Core& core) mutable { core.Pass(handler); });
    }
    template <class F>
    const Future& OnFailed(F handler) const {
        return Add(Core::kError,
                   [handler = std::move(handler)](const Core& core) mutable { handler(*core.failure); });
    }
    template <class F>
    const Future& OnCompleted(F handler) const {
        return Add(Core::kFinally, [handler = std::move(handler)](const Core&) mutable { handler(); });
    }

    auto operator co_await() const { return Corvane::Promises::PromiseAwaiter(_core); }

protected:
    const Future& Add(typename Core::Phase phase, typename Core::Handler handler) const {
        if (!_core->Ended())
            _core->handlers[phase].Add(std::move(handler));
        else if (_core->Reached(phase))
            handler(*_core);
        return *this;
    }

    std::shared_ptr<PromiseState<T...>> _promise;
    std::shared_ptr<Core> _core;
};

// The producer's side. The first end counts, later ones are ignored.
template <class... T>
class Promise {
protected:
    using Core = Corvane::Promises::PromiseCore<std::exception_ptr, T...>;

public:
    Promise() = default;

    Future<T...> CreateFuture() const { return Future<T...>(_state); }
    // Everybody has been told.
    bool IsCompleted() const { return _state->completed; }

    void CompleteSucceeded(T... value) const {
        if (_state->Ended()) return;
        _state->value.emplace(std::move(value)...);
        Run(Core::kThen);
    }
    // The failure may be empty.
    void CompleteFailed(std::exception_ptr failure) const {
        if (_state->Ended()) return;
        _state->failure = failure;
        Run(Core::kError);
    }
    template <class Exception>
    requires std::is_base_of_v<std::exception, Exception>
    void CompleteFailed(Exception failure) const {
        CompleteFailed(std::make_exception_ptr(std::move(failure)));
    }
    void CompleteCancelled() const { CompleteFailed(PromiseCancelledException()); }

protected:
    explicit Promise(std::shared_ptr<PromiseState<T...>> state) : _state(std::move(state)) {}

    // Future by future, also those that a handler adds. Everybody is told, whoever fails; the first failure
    // of a handler reaches the caller.
    void Run(typename Core::Phase phase) const {
        const auto state = _state;
        std::exception_ptr failure;
        for (size_t i = 0; i < state->futures.size(); ++i) {
            const auto future = state->futures[i];
            state->EndLike(*state, *future);
            if (future->failure) LogPromiseException(*future->failure);
            for (const auto part : {phase, Core::kFinally}) {
                try {
                    future->handlers[part](*future);
                } catch (...) {
                    if (!failure) failure = std::current_exception();
                }
            }
            for (auto& handlers : future->handlers) handlers.Clear();
        }
        state->futures.clear();
        state->handlers[Core::kCancelRequested].Clear();
        state->completed = true;
        --PromisePoolUsageTracker::PromiseActiveCount;
        if (failure) std::rethrow_exception(failure);
    }

    std::shared_ptr<PromiseState<T...>> _state = std::make_shared<PromiseState<T...>>();
};

template <class... T>
Future<T...>::operator Future<>() const requires(sizeof...(T) > 0) {
    Promise<> untyped;
    OnSucceeded([untyped] { untyped.CompleteSucceeded(); });
    OnFailed([untyped](const std::exception_ptr& failure) { untyped.CompleteFailed(failure); });
    return untyped.CreateFuture();
}

}  // namespace Corvane::Platform::Promises
