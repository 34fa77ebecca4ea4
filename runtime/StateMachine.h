#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>

namespace Orvex::Utils {

// States are labels with optional actions; the owner changes them and calls Update from its own.
template <class TLabel>
class StateMachine {
public:
    using Action = std::function<void()>;

    // Replaces a state of the same label; if that is the current one, it keeps its actions until it is left.
    void AddState(TLabel label, Action onStart = {}, Action onUpdate = {}, Action onStop = {}) {
        _states[label] =
            std::make_shared<State>(label, std::move(onStart), std::move(onUpdate), std::move(onStop));
    }
    // Each time it is entered, the inner machine starts anew at the given state. The inner machine must live
    // as long as this one.
    template <class TInner>
    void AddState(TLabel label, StateMachine<TInner>& subMachine, std::type_identity_t<TInner> startState) {
        AddState(
            label, [&subMachine, startState] { subMachine.ChangeState(startState); },
            [&subMachine] { subMachine.Update(); });
    }

    // Leaves the current state, even for the same label, and enters the new one. Throws std::out_of_range for
    // a label that was never added; the old state has then been stopped and stays.
    void ChangeState(TLabel newState) {
        Run(&State::OnStop);
        ChangeStateWithoutEvents(newState);
        Run(&State::OnStart);
    }
    void ChangeStateWithoutEvents(TLabel newState) { _current = _states.at(newState); }

    // None before the first change.
    std::optional<TLabel> CurrentState() const {
        return _current ? std::optional(_current->Label) : std::nullopt;
    }

    void Update() { Run(&State::OnUpdate); }

private:
    struct State {
        State(TLabel label, Action onStart, Action onUpdate, Action onStop)
            : Label(label),
              OnStart(std::move(onStart)),
              OnUpdate(std::move(onUpdate)),
              OnStop(std::move(onStop)) {}
        TLabel Label;
        Action OnStart, OnUpdate, OnStop;
    };

    void Run(Action State::*action) {
        const auto state = _current;  // the action may change the state or replace it
        if (state && (*state).*action) ((*state).*action)();
    }

    std::map<TLabel, std::shared_ptr<State>> _states;
    std::shared_ptr<State> _current;
};

}  // namespace Orvex::Utils
