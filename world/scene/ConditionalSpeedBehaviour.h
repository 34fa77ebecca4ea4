#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Animator.h"

namespace Orvex {

// Belongs to a state of the animator beside it that stands for so many pieces: once that is left, the next
// animation runs the faster the more pieces there are, and back, twice as fast, when there are fewer.
class ConditionalSpeedBehaviour : public Component {
public:
    // From so many pieces to so many others.
    static constexpr float SpeedFor(int from, int to) {
        return float(to < from ? 2 * (to - from) : to - from);
    }

    std::string state;
    int value = 0;

    void OnCreate() override {
        Host().GetOrAdd<Animator>().stateExited.Add(*this, [this](const std::string& left, int) {
            if (left != state) return;
            Animator& animator = *Host().Get<Animator>();
            animator.SetFloat("SpeedMultiplier", SpeedFor(value, animator.GetInteger("Pieces")));
        });
    }
};

}  // namespace Orvex
