/*
 * Steps the registered animators round robin, a few each frame, and remembers for each when it was
 * last moved.
 */
#include "runtime/media/SmartAnimatorThrottler.h"

#include "engine/core/Node.h"

namespace Orvex {

void SmartAnimatorThrottler::Add(Animator& animator) {
    animator.SetEnabled(false);
    animator.movedByOthers = true;
    _animators.push_back({animator, Loop().clock.gameTime});
}

void SmartAnimatorThrottler::OnUpdate() {
    const double now = Loop().clock.gameTime;
    // Nine visits limit the search among dead and inactive entries, three moves the work itself.
    for (int visits = 0, moved = 0; visits < 9 && moved < 3 && !_animators.empty(); ++visits) {
        if (_next >= _animators.size()) _next = 0;
        const Ref<Animator> animator = _animators[_next].animator;
        if (!animator) {
            _animators.erase(_animators.begin() + static_cast<ptrdiff_t>(_next));
            // _next stays, as the following entry has moved into this place.
            continue;
        }
        double& last = _animators[_next++].lastUpdateTime;
        // Leaves the time alone, so the first step after a pause covers all of it.
        if (!animator->Host().ActiveInHierarchy()) continue;
        ++moved;
        const double missed = now - std::exchange(last, now);
        if (missed > 0.001) animator->Step(static_cast<float>(missed));
    }
}

}  // namespace Orvex
