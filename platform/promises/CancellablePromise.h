#pragma once

#include "platform/promises/Promise.h"

namespace Corvane::Platform::Promises {

// A future whose holder may ask for the operation to be called off. What happens then is the producer's
// choice.
template <class... T>
class CancellableFuture : public Future<T...> {
public:
    using Future<T...>::Future;

    void RequestCancel() const {
        const auto core = this->_core;
        if (core->Ended() || std::exchange(core->cancelRequested, true)) return;
        core->handlers[core->kCancelRequested](*core);
    }
};

template <class... T>
class CancellablePromise : public Promise<T...> {
public:
    CancellableFuture<T...> CreateFuture() const { return CancellableFuture<T...>(this->_core); }
    bool IsCancelRequested() const { return this->_core->cancelRequested; }

    // The handler takes this promise, which it could not hold without keeping it for ever.
    template <class F>
    void OnCancelRequested(F handler) const {
        if (this->IsCompleted()) return;
        if (IsCancelRequested()) return handler(*this);
        this->_core->handlers[this->_core->kCancelRequested].Add(
            [handler = std::move(handler), core = std::weak_ptr(this->_core)]() mutable {
                CancellablePromise promise;
                promise._core = core.lock();
                handler(promise);
            });
    }
};

}  // namespace Corvane::Platform::Promises
