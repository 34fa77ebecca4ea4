/*
 * Plays a named state on the node's Animator, adding one if missing; an empty name does nothing.
 */
#include "app/widgets/PlayAnimationOnStart.h"

#include "engine/core/Node.h"
#include "engine/motion/Animator.h"

namespace Orvex {

void PlayAnimationOnStart::Play(const std::string& state) {
    if (!state.empty()) Host().GetOrAdd<Animator>().Play(state);
}

}  // namespace Orvex
