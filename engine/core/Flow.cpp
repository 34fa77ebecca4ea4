/*
 * Polls two flows once a frame; returns 0 once the first has stopped, otherwise 1.
 */
#include "engine/core/Flow.h"

namespace Engine {

Task<int> Either(Flow a, Flow b) {
    while (a.Running() && b.Running()) co_await NextFrame();
    co_return a.Running() ? 1 : 0;
}

}  // namespace Engine
