#pragma once

#include "platform/promises/Promise.h"

namespace Corvane::Platform::Promises {

// A future whose holder may ask for the operation to be called off. What happens then is the producer's
// choice.
template <class... T>
class CancellableFuture : public Future<T...> {
public:
    using Future<T...>::Future;

    CancellableFuture Clone() const { return CancellableFuture(this->_promise); }
    void RequestCancel() const {
        const auto promise = this->_promise;
        if (this->IsCompleted() || std::exchange(promise->cancelRequested, true)) return;
        promise->handlers[promise->kCancelRequested](*promise);
    }
};

template <class... T>
class CancellablePromise : public Promise<T...> {
public:
    CancellablePromise() = default;
    CancellableFuture<T...> CreateFuture() const { return CancellableFuture<T...>(this->_state); }
    bool IsCancelRequested() const { return this->_state->cancelRequested; }

    // The handler takes this promise, which it could not hold without keeping it for ever.
    template <class F>
    void OnCancelRequested(F handler) const {
        if (this->IsCompleted()) return;
        if (IsCancelRequested()) return handler(*this);
        this->_state->handlers[this->_state->kCancelRequested].Add(
            [handler = std::move(handler), state = std::weak_ptr(this->_state)]() mutable {
                handler(CancellablePromise(state.lock()));
            });
    }

private:
    explicit CancellablePromise(std::shared_ptr<PromiseState<T...>> state)
        : Promise<T...>(std::move(state)) {}
};

}  // namespace Corvane::Platform::Promises
