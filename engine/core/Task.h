#pragma once

#include <coroutine>
#include <exception>
#include <optional>
#include <utility>

#include "engine/core/Owner.h"

namespace Engine {

class TaskBase;

// What all coroutines share: a member coroutine belongs to its object, a free one whose first argument is an
// Owner& to that; their frames are recycled.
class CoroutinePromise : public Owned {
public:
    CoroutinePromise() = default;
    template <class First, class... Rest>
    explicit CoroutinePromise(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Owner, std::remove_cv_t<First>>) {
            _owner = &first;
            BelongTo(const_cast<std::remove_cv_t<First>&>(first));
        }
    }

    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

protected:
    const Owner* _owner = nullptr;  // only to be compared
};

// The running side of a task. Awaitables keep a pointer to it and call Resume when the wait is over.
class TaskPromise : public CoroutinePromise {
public:
    // A task without an owner belongs to whoever awaits it; if nobody does, it runs until the frame loop
    // ends.
    template <class... Args>
    explicit TaskPromise(Args&... args) : CoroutinePromise(args...) {
        if (!_owner && homeless) BelongTo(*homeless);
    }

    void Resume();
    // Ends the task where it waits. Who awaits it never goes on: it is dropped as well.
    void Drop();

    auto initial_suspend() noexcept {
        struct Start {
            TaskPromise* promise;
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) noexcept { promise->Resume(); }
            void await_resume() noexcept {}
        };
        return Start{this};
    }
    auto final_suspend() noexcept {
        _ended = true;
        return std::suspend_always{};
    }
    void unhandled_exception() noexcept { _failure = std::current_exception(); }

    // Owner of tasks that belong to nobody; the frame loop sets itself.
    static thread_local Owner* homeless;

protected:
    void OnOwnerEnded() override { Drop(); }
    std::coroutine_handle<> _self;

private:
    friend class TaskBase;
    void Destroy();

    TaskBase* _task = nullptr;
    TaskPromise* _awaitedBy = nullptr;
    std::exception_ptr _failure;
    bool _endsWithWaiter = false, _running = false, _again = false, _ended = false, _dropped = false;
};

// What the caller of a coroutine holds. Letting go of it does not stop the coroutine; but one that ends while
// it awaits another of the same object takes that with it.
class TaskBase {
public:
    TaskBase() = default;
    explicit TaskBase(TaskPromise& promise) : _promise(&promise) { promise._task = this; }
    TaskBase(TaskBase&& other) noexcept { *this = std::move(other); }
    TaskBase& operator=(TaskBase&& other) noexcept {
        if (this == &other) return *this;
        Release();
        _promise = std::exchange(other._promise, nullptr);
        if (_promise) _promise->_task = this;
        return *this;
    }
    ~TaskBase() { Release(); }

    // Ended with a result or a failure.
    bool Done() const { return _promise && _promise->_ended; }
    bool Running() const { return _promise && !_promise->_ended; }
    void Stop() {
        if (Running()) _promise->Drop();
    }
    // The same, but whoever awaits it is not dropped with it.
    void Abandon() {
        if (!Running()) return;
        _promise->_awaitedBy = nullptr;
        _promise->Drop();
    }

    bool await_ready() const { return Done(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiter) {
        AwaitBy(waiter.promise());
    }

protected:
    void RaiseFailure() const {
        if (auto failure = std::exchange(_promise->_failure, nullptr)) std::rethrow_exception(failure);
    }
    TaskPromise* _promise = nullptr;

private:
    friend class TaskPromise;
    void AwaitBy(TaskPromise& waiter);
    void Release();
};

template <class T = void>
class TaskOf;

template <class T>
class TaskOf : public TaskBase {
public:
    struct promise_type : TaskPromise {
        using TaskPromise::TaskPromise;
        TaskOf get_return_object() {
            _self = std::coroutine_handle<promise_type>::from_promise(*this);
            return TaskOf(*this);
        }
        template <class U>
        void return_value(U&& value) {
            result.emplace(std::forward<U>(value));
        }
        std::optional<T> result;
    };

    TaskOf() = default;
    T await_resume() { return Take(); }
    // The result of a task that is done.
    T Take() {
        RaiseFailure();
        return std::move(*static_cast<promise_type*>(_promise)->result);
    }

private:
    explicit TaskOf(promise_type& promise) : TaskBase(promise) {}
};

template <>
class TaskOf<void> : public TaskBase {
public:
    struct promise_type : TaskPromise {
        using TaskPromise::TaskPromise;
        TaskOf get_return_object() {
            _self = std::coroutine_handle<promise_type>::from_promise(*this);
            return TaskOf(*this);
        }
        void return_void() {}
    };

    TaskOf() = default;
    void await_resume() { Take(); }
    void Take() { RaiseFailure(); }

private:
    explicit TaskOf(promise_type& promise) : TaskBase(promise) {}
};

// A coroutine: its first segment runs inside the call; it can await other tasks, frames, seconds, tweens,
// server replies and futures, and ends where it waits when its owner is destroyed.
template <class T = void>
using Task = TaskOf<T>;

}  // namespace Engine
