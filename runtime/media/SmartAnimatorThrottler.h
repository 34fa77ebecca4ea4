#pragma once

#include "engine/core/Scoped.h"
#include "engine/motion/Animator.h"

namespace Orvex {

// Moves many animators in turn, at most three a frame, each by all the time it has missed.
class SmartAnimatorThrottler : public Service {
public:
    // From now on only this moves it.
    void Add(Animator& animator);

    void OnUpdate() override;

private:
    struct Registration {
        Ref<Animator> animator;
        double lastUpdateTime;
    };
    std::vector<Registration> _animators;
    size_t _next = 0;
};

}  // namespace Orvex
