/*
 * Keeps an ordered list of callbacks and calls them with the same arguments, tolerating changes to
 * the list from inside a call. Add wraps the callable in a reference-counted Handler, which may
 * belong to an Owner and removes itself when that owner ends. During a run, removal leaves a null
 * in place so that indexes stay valid, and the outermost run closes the gaps. A flag on the stack
 * of each run tells it when the list itself has been destroyed.
 */
#pragma once

#include <functional>
#include <vector>

#include "engine/core/Owner.h"

namespace Engine {

using HandlerId = uint64_t;

// Handlers in the order they were added. A handler may add, remove, run the list again or destroy it.
// One that is added during a run is first called by the next; one that is removed is not called any more.
template <class... Args>
class HandlerList {
public:
    HandlerList() = default;
    HandlerList(const HandlerList&) = delete;
    HandlerList& operator=(const HandlerList&) = delete;
    ~HandlerList() {
        // Tells the innermost run that its list is gone, so that it stops and no longer touches
        // the members.
        if (_gone) *_gone = true;
        Clear();
    }

    // Until removed.
    template <class F>
    requires(!std::is_base_of_v<Owner, std::remove_cvref_t<F>>) HandlerId Add(F&& handler) {
        return Insert(Wrap(std::forward<F>(handler)), nullptr);
    }
    // Until the owner ends. The handler is anything callable, or a member function of the owner; it may take
    // fewer arguments than the list gives.
    template <class O, class F>
    HandlerId Add(O& owner, F&& handler) {
        if constexpr (std::is_member_function_pointer_v<std::remove_cvref_t<F>>)
            return Insert(WrapMember(owner, handler), &owner);
        else
            return Insert(Wrap(std::forward<F>(handler)), &owner);
    }

    void Remove(HandlerId id) {
        for (auto* handler : _handlers)
            if (handler && handler->id == id) return Remove(handler);
    }
    void Clear() {
        for (size_t i = _handlers.size(); i-- > 0;)
            if (_handlers[i]) Remove(_handlers[i]);
    }
    bool Empty() const {
        for (auto* handler : _handlers)
            if (handler) return false;
        return true;
    }

    // Calls everybody; afterwards raises the first failure of a handler.
    void Run(Args... args) {
        std::exception_ptr failure;
        // Runs can nest. Each puts its own flag in _gone and remembers the outer one, to restore
        // it or to pass the news outward.
        bool gone = false, *outer = std::exchange(_gone, &gone);
        ++_running;
        for (size_t i = 0, count = _handlers.size(); i < count && !gone; ++i) {
            Handler* handler = _handlers[i];
            if (!handler) continue;
            // Holds the handler during its call. One that removes itself would otherwise delete
            // the function that is still executing.
            ++handler->references;
            try {
                handler->call(args...);
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
            // Uses nothing of the list, so it also works after the call has destroyed the list.
            handler->Release();
        }
        if (!gone) {
            _gone = outer;
            // An inner run leaves the nulls alone, because the outer one still counts by index.
            if (--_running == 0 && _holes) {
                std::erase(_handlers, nullptr);
                _holes = false;
            }
        } else if (outer) {
            *outer = true;
        }
        if (failure) std::rethrow_exception(failure);
    }
    void operator()(Args... args) { Run(args...); }

private:
    using Function = std::function<void(Args...)>;

    struct Handler final : Owned {
        Handler(HandlerList* list, HandlerId id, Function call) : list(list), id(id), call(std::move(call)) {}
        void OnOwnerEnded() override { list->Remove(this); }
        void Release() {
            if (--references == 0) delete this;
        }
        HandlerList* list;
        HandlerId id;
        Function call;
        int references = 1;
    };

    template <class F>
    static Function Wrap(F&& handler) {
        // A handler that can't take the arguments is called with none; this is decided at compile
        // time.
        if constexpr (std::is_invocable_v<F&, Args...>)
            return [handler = std::forward<F>(handler)](Args... args) mutable { (void)handler(args...); };
        else
            return [handler = std::forward<F>(handler)](Args...) mutable { (void)handler(); };
    }
    template <class O, class F>
    static Function WrapMember(O& owner, F method) {
        if constexpr (std::is_invocable_v<F, O&, Args...>)
            return [&owner, method](Args... args) { (void)(owner.*method)(args...); };
        else
            return [&owner, method](Args...) { (void)(owner.*method)(); };
    }

    HandlerId Insert(Function call, Owner* owner) {
        // Ids begin at 1, so a HandlerId of 0 matches no handler before the counter wraps.
        auto* handler = new Handler(this, ++_lastId, std::move(call));
        if (owner) handler->BelongTo(*owner);
        _handlers.push_back(handler);
        return handler->id;
    }
    void Remove(Handler* handler) {
        auto place = std::find(_handlers.begin(), _handlers.end(), handler);
        // A handler that is no longer listed has already given up the list's reference; releasing
        // it twice would delete it too early.
        if (place == _handlers.end()) return;
        if (_running) {
            *place = nullptr;
            _holes = true;
        } else {
            _handlers.erase(place);
        }
        handler->Leave();
        handler->Release();
    }

    std::vector<Handler*> _handlers;
    HandlerId _lastId = 0;
    int _running = 0;
    bool _holes = false;
    bool* _gone = nullptr;
};

}  // namespace Engine
