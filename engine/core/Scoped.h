#pragma once

#include "engine/core/Container.h"
#include "engine/core/Owner.h"

namespace Engine {

class FrameLoop;

// What components and services have in common: they are made in a scope, which fills their Inject fields,
// they take part in the frame and they speak through signals.
class Scoped : public Owner {
public:
    Scoped();
    ~Scoped() override;

    Container& Scope() const { return *_scope; }
    FrameLoop& Loop() const;

    // Hears a signal: `On(&Screen::OnInventoryUpdated)`; or `On<InventoryUpdated>(...)` with anything
    // callable or a member function without arguments.
    template <class Self, class Result, class Signal>
    HandlerId On(Result (Self::*method)(const Signal&)) {
        return SignalHandlers<Signal>().Add(static_cast<Self&>(*this), method);
    }
    template <class Signal, class Self, class Result>
    HandlerId On(Result (Self::*method)()) {
        return SignalHandlers<Signal>().Add(static_cast<Self&>(*this), method);
    }
    template <class Signal, class F>
    HandlerId On(F&& handler) {
        return SignalHandlers<Signal>().Add(*this, std::forward<F>(handler));
    }
    template <class Signal>
    void Fire(const Signal& signal) {
        Scope().SignalsFor<Signal>().Fire(signal);
    }

    // Injected fields are filled; for components so are the parts, also on a hidden node.
    virtual void OnCreate() {}
    virtual void OnFixedUpdate();
    virtual void OnUpdate();
    virtual void OnLateUpdate();
    virtual void OnDestroy() {}

    virtual void OnFocus(bool /*focused*/) {}
    virtual void OnPause(bool /*paused*/) {}
    virtual void OnQuit() {}

protected:
    bool _stepping = false;  // takes part in the frame now
    bool _created = false;

private:
    friend class FrameLoop;
    friend class Container;
    friend class Component;
    friend struct EndThenDelete;

    template <class Signal>
    HandlerList<const Signal&>& SignalHandlers() {
        return _scope->SignalsFor<Signal>().template Handlers<Signal>();
    }
    void Create();  // OnCreate, then part of every frame
    void LeavePass(int pass);

    Container* _scope;
    struct Place : Link {
        Scoped* self;
    } _place;
    int _steps[3] = {-1, -1, -1};
};

// One instance for a scope: game areas, managers, controllers.
class Service : public Scoped {};

}  // namespace Engine
