#pragma once

#include <initializer_list>

#include "runtime/promises/PromiseCore.h"

namespace Corvane::Promises {

// Callback promises with texts as errors, for the main thread. Copies share one promise. They are what
// signing in and background jobs hand out; whoever gets one waits for it in an Engine::Task.
//
//   Promise<>            ends without a value
//   Promise<T>           ends with a value, which also selects When() handlers
//   Promise<Key, Value>  the key selects When() handlers, the value is what handlers get
//
// A promise may end more than once, also in both ways: its handlers then run again, but for Finally().
// A task can wait for it: `AuthResult result = co_await service.Login(id);`
template <class... T>
class Promise {
    static_assert(sizeof...(T) <= 2);
    using Core = PromiseCore<std::string, T...>;
    using Phase = typename Core::Phase;

public:
    // One that any thread may ask and add handlers to; late handlers run on the thread that adds them.
    static Promise ForThreads() {
        Promise promise;
        promise._core->lock = std::make_unique<std::recursive_mutex>();
        return promise;
    }

    bool Completed() const {
        const auto hold = _core->Hold();
        return _core->Ended();
    }

    // Handlers take the value or nothing; those that take nothing run first.
    template <class F>
    const Promise& Then(F handler) const {
        RequireHandler(handler, "onComplete");
        return Add(std::is_invocable_v<F&> ? Core::kThen : Core::kThenValue,
                   [handler = std::move(handler)](const Core& core) mutable { core.Pass(handler); });
    }

    // With a key that is none the handler never runs.
    template <class Key, class F>
    const Promise& When(Key key, F handler) const {
        RequireHandler(handler, "onComplete");
        return Add(Core::kWhen,
                   [key = std::move(key), handler = std::move(handler)](const Core& core) mutable {
                       if (!IsNone(key) && std::get<0>(*core.value) == key) core.Pass(handler);
                   });
    }

    template <class F>
    requires std::is_invocable_v<F&, const std::string&>
    const Promise& Error(F handler) const {
        RequireHandler(handler, "onError");
        return Add(Core::kError,
                   [handler = std::move(handler)](const Core& core) mutable { handler(*core.failure); });
    }

    template <class F>
    const Promise& Finally(F handler) const {
        RequireHandler(handler, "onFinally");
        return Add(Core::kFinally, [handler = std::move(handler)](const Core&) mutable { handler(); });
    }

    void Complete(T... value) const {
        const std::shared_ptr<Core> core = _core;
        const auto hold = core->Hold();
        const bool first = !core->Ended();
        core->value.emplace(std::move(value)...);
        Run(core.get(), {Core::kWhen, Core::kThen, Core::kThenValue}, first);
    }

    void Error(std::string message) const {
        const std::shared_ptr<Core> core = _core;
        const auto hold = core->Hold();
        const bool first = !core->Ended();
        core->failure = std::move(message);
        Run(core.get(), {Core::kError}, first);
    }

    auto operator co_await() const { return PromiseAwaiter(_core); }

private:
    const Promise& Add(Phase phase, typename Core::Handler handler) const {
        const std::shared_ptr<Core> core = _core;  // the handler may let go of the promise
        const auto hold = core->Hold();
        if (core->Reached(phase)) handler(*core);
        core->handlers[phase].Add(std::move(handler));
        return *this;
    }

    // A failing handler stops no later phase; the latest failure reaches the caller.
    static void Run(Core* core, std::initializer_list<Phase> phases, bool first) {
        std::exception_ptr failure;
        const auto run = [&](Phase phase) {
            try {
                core->handlers[phase](*core);
            } catch (...) {
                static constexpr const char* kClasses[] = {"Promise", "Promise<T>", "Promise<T, U>"};
                static constexpr const char* kPhases[] = {
                    ".When", ".Then", sizeof...(T) == 1 ? ".Then<T>" : ".Then", ".Error", ".Finally"};
                try {
                    std::throw_with_nested(std::runtime_error(std::string(kClasses[sizeof...(T)]) +
                                                              kPhases[phase] + " threw an exception"));
                } catch (...) {
                    failure = std::current_exception();
                }
            }
        };
        for (const Phase phase : phases) run(phase);
        if (first) run(Core::kFinally);
        if (failure) std::rethrow_exception(failure);
    }

    std::shared_ptr<Core> _core = std::make_shared<Core>();
};

}  // namespace Corvane::Promises
