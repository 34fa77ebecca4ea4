#pragma once

#include "app/screens/ScreenSignals.h"
#include "engine/core/Node.h"
#include "engine/motion/Animator.h"

namespace Orvex {

// Leads back to the world once the animator of its node leaves that state.
class ReturnToMenuStateBehaviour : public Component {
public:
    std::string State;

    void OnCreate() override {
        Host().GetOrAdd<Animator>().stateExited.Add(*this, [this](const std::string& state, int) {
            if (state == State) Fire(OpenScreenSignal{kWorldView});
        });
    }
};

}  // namespace Orvex
