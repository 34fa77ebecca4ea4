#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>

#include "platform/promises/Handlers.h"

namespace Corvane::Promises {

// Callback promises with texts as errors, for the thread that made them. Copies share one promise.
//
//   Promise<>            ends without a value
//   Promise<T>           ends with a value, which also selects When() handlers
//   Promise<Key, Value>  the key selects When() handlers, the value is what handlers get
//
// A promise may end more than once, also in both ways: its handlers then run again, but for Finally().
template <class... T>
class Promise {
    static_assert(sizeof...(T) <= 2);

public:
    bool Completed() const { return _state->Value || _state->Failure; }

    // Handlers take the value or nothing; those that take nothing run first.
    template <class F>
    const Promise& Then(F handler) const {
        RequireHandler(handler, "onComplete");
        return Add(std::is_invocable_v<F&> ? kThen : kThenValue,
                   [handler = std::move(handler)](const State& state) mutable { PassValue(handler, state); });
    }

    template <class Key, class F>
    const Promise& When(Key key, F handler) const {
        RequireHandler(handler, "onComplete");
        return Add(kWhen, [key = std::move(key), handler = std::move(handler)](const State& state) mutable {
            if (std::get<0>(*state.Value) == key) PassValue(handler, state);
        });
    }

    template <class F>
    requires std::is_invocable_v<F&, const std::string&>
    const Promise& Error(F handler) const {
        RequireHandler(handler, "onError");
        return Add(kError,
                   [handler = std::move(handler)](const State& state) mutable { handler(*state.Failure); });
    }

    template <class F>
    const Promise& Finally(F handler) const {
        RequireHandler(handler, "onFinally");
        return Add(kFinally, [handler = std::move(handler)](const State&) mutable { handler(); });
    }

    void Complete(T... value) const {
        const bool first = !Completed();
        _state->Value.emplace(std::move(value)...);
        Run({kWhen, kThen, kThenValue}, first);
    }

    void Error(std::string message) const {
        const bool first = !Completed();
        _state->Failure = std::move(message);
        Run({kError}, first);
    }

private:
    enum Phase { kWhen, kThen, kThenValue, kError, kFinally };

    struct State {
        std::optional<std::tuple<T...>> Value;
        std::optional<std::string> Failure;
        Handlers<State> Waiting;
    };

    template <class F>
    static void PassValue(F& handler, const State& state) {
        if constexpr (sizeof...(T) == 0)
            handler();
        else
            CallWith(handler, std::get<sizeof...(T) - 1>(*state.Value));
    }

    const Promise& Add(Phase phase, typename Handlers<State>::Handler handler) const {
        const bool due = phase == kFinally ? Completed()
                         : phase == kError ? !!_state->Failure
                                           : !!_state->Value;
        if (due) handler(*_state);
        _state->Waiting.Add(phase, std::move(handler));
        return *this;
    }

    // A failing handler stops no later phase; the latest failure reaches the caller.
    void Run(std::initializer_list<Phase> phases, bool first) const {
        const std::shared_ptr<State> state = _state;
        std::exception_ptr failure;
        const auto run = [&](Phase phase) {
            try {
                state->Waiting.Run(phase, *state);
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
        if (first) run(kFinally);
        if (failure) std::rethrow_exception(failure);
    }

    std::shared_ptr<State> _state = std::make_shared<State>();
};

}  // namespace Corvane::Promises
