#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Animator.h"

namespace Orvex {

// Belongs to a state of the animator beside it that stands for so many pieces: once that is left, the next
// animation runs the faster the more pieces there are, and back, twice as fast, when there are fewer.
class ConditionalSpeedBehaviour : public Component {
public:
    std::string state;
    int value = 0;

    void OnCreate() override {
        Host().GetOrAdd<Animator>().stateExited.Add(*this, [this](const std::string& left, int) {
            if (left != state) return;
            Animator& animator = *Host().Get<Animator>();
            const int more = animator.GetInteger("Pieces") - value;
            animator.SetFloat("SpeedMultiplier", float(more < 0 ? 2 * more : more));
        });
    }
};

}  // namespace Orvex
