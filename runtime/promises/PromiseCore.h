#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>

#include "engine/core/FrameLoop.h"

namespace Corvane::Promises {

// What both kinds of promises are built on: how the operation ended and who waits for that.
template <class Failure, class... T>
struct PromiseCore {
    enum Phase { kWhen, kThen, kThenValue, kError, kFinally, kCancelRequested, kPhases };
    using Handler = std::function<void(const PromiseCore&)>;

    // For a promise that several threads use: nobody else changes it meanwhile.
    std::unique_lock<std::recursive_mutex> Hold() const {
        return lock ? std::unique_lock(*lock) : std::unique_lock<std::recursive_mutex>();
    }
    bool Ended() const { return value || failure; }
    bool Reached(Phase phase) const {
        return phase == kFinally ? Ended() : phase == kError ? !!failure : !!value;
    }

    // Hands a handler the value if it takes one.
    template <class F>
    void Pass(F& handler) const {
        if constexpr (std::is_invocable_v<F&>)
            handler();
        else
            handler(std::get<sizeof...(T) - 1>(*value));
    }

    std::optional<std::tuple<T...>> value;
    std::optional<Failure> failure;
    bool cancelRequested = false;
    Engine::HandlerList<const PromiseCore&> handlers[kPhases];
    std::unique_ptr<std::recursive_mutex> lock;  // only if several threads use it
};

// Pointers and optional values may hold nothing.
template <class T>
bool IsNone(const T& value) {
    if constexpr (requires { *value; })
        return !value;
    else
        return false;
}

template <class F>
void RequireHandler(const F& handler, const char* name) {
    if constexpr (std::is_constructible_v<bool, const F&>)
        if (!static_cast<bool>(handler)) throw std::invalid_argument(name);
}

// Lets a task wait for a promise. It goes on in the frame in which the promise ended, never inside the call
// that ended it; a failure is raised where it waits.
template <class Failure, class... T>
class PromiseAwaiter {
public:
    using Core = PromiseCore<Failure, T...>;

    explicit PromiseAwaiter(std::shared_ptr<Core> core) : _core(std::move(core)) {}
    PromiseAwaiter(const PromiseAwaiter&) = delete;
    ~PromiseAwaiter() {
        const auto hold = _core->Hold();
        if (_waiting) _core->handlers[Core::kFinally].Remove(_waiting);
    }

    bool await_ready() const {
        const auto hold = _core->Hold();
        return _core->Ended();
    }
    template <class Task>
    void await_suspend(std::coroutine_handle<Task> waiter) {
        const auto hold = _core->Hold();
        _frame.task = &waiter.promise();
        _waiting = _core->handlers[Core::kFinally].Add(
            [this] { _frame.InsertBefore(Engine::FrameLoop::Current().*_frame.moment); });
    }
    auto await_resume() const {
        if (!_core->value) Raise(*_core->failure);
        if constexpr (sizeof...(T) > 0) return std::get<sizeof...(T) - 1>(*_core->value);
    }

private:
    [[noreturn]] static void Raise(const std::exception_ptr& failure) {
        if (!failure) throw std::runtime_error("failed for no known reason");
        std::rethrow_exception(failure);
    }
    [[noreturn]] static void Raise(const std::string& failure) { throw std::runtime_error(failure); }

    std::shared_ptr<Core> _core;
    Engine::FrameWait _frame = Engine::FrameWait::Update();
    Engine::HandlerId _waiting = 0;
};

}  // namespace Corvane::Promises
