#pragma once

#include "platform/promises/PromiseState.h"

namespace Corvane::Platform::Promises {

// Ends what it was given for, such as a subscription, if there is anything to end. The first call counts;
// copies share one receipt.
class Receipt {
public:
    explicit Receipt(std::function<void()> onComplete = {}) : _state(std::make_shared<State>()) {
        _state->onComplete = std::move(onComplete);
    }

    bool Completed() const { return _state->completed; }

    void Complete() const {
        if (std::exchange(_state->completed, true)) return;
        --PromisePoolUsageTracker::ReceiptActiveCount;
        // What it holds on to goes with it.
        if (const auto onComplete = std::exchange(_state->onComplete, {})) onComplete();
    }

private:
    struct State {
        State() { ++PromisePoolUsageTracker::ReceiptActiveCount; }
        ~State() {
            if (!completed) --PromisePoolUsageTracker::ReceiptActiveCount;
        }
        std::function<void()> onComplete;
        bool completed = false;
    };
    std::shared_ptr<State> _state;
};

}  // namespace Corvane::Platform::Promises
