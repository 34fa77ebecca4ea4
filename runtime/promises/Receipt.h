#pragma once

#include <memory>

#include "runtime/promises/PromiseCore.h"

namespace Corvane::Promises {

// Tells whoever handed it out that its holder is done. Copies share one receipt.
class Receipt {
public:
    Receipt() : Receipt([] {}) {}

    explicit Receipt(std::function<void()> onComplete) : _state(std::make_shared<State>()) {
        RequireHandler(onComplete, "onComplete");
        _state->OnComplete = std::move(onComplete);
    }

    bool Completed() const { return _state->Completed; }

    void Complete() const {
        const std::shared_ptr<State> state = _state;
        state->Completed = true;
        state->OnComplete();
    }

private:
    struct State {
        std::function<void()> OnComplete;
        bool Completed = false;
    };
    std::shared_ptr<State> _state;
};

}  // namespace Corvane::Promises
