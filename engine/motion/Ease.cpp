/*
 * Bends the progress of an animation by one of nine curve families. Evaluate takes family and form
 * from the enum's position after Linear, in threes, so `kFamilies` must keep the enum's order.
 * OutQuad has index 4: family 1, form 1.
 */
#include "engine/motion/Ease.h"

#include <glm/gtc/constants.hpp>

namespace Engine {

namespace {

// Each family by its "in" form; the others follow by symmetry.
using In = float (*)(float);
constexpr float kOvershoot = 1.70158f;

// The ball's four arcs, run backwards through u. At t = 0.5 the second arc gives 0.765625, so the
// result is 0.234375.
float Bounce(float t) {
    float u = 1 - t;
    float offset = 0, level = 0;
    if (u < 1 / 2.75f) return 1 - 7.5625f * u * u;
    if (u < 2 / 2.75f) {
        offset = 1.5f, level = 0.75f;
    } else if (u < 2.5f / 2.75f) {
        offset = 2.25f, level = 0.9375f;
    } else {
        offset = 2.625f, level = 0.984375f;
    }
    u -= offset / 2.75f;
    return 1 - (7.5625f * u * u + level);
}

constexpr In kFamilies[] = {
    [](float t) { return 1 - std::cos(t * glm::half_pi<float>()); },
    [](float t) { return t * t; },
    [](float t) { return t * t * t; },
    [](float t) { return t * t * t * t; },
    [](float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); },
    [](float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); },
    [](float t) { return t * t * ((kOvershoot + 1) * t - kOvershoot); },
    [](float t) {
        constexpr float kPeriod = 0.3f;
        // The formula misses 0 slightly at the start, so both ends are returned as they are.
        if (t <= 0 || t >= 1) return t;
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - kPeriod / 4) * glm::two_pi<float>() / kPeriod);
    },
    Bounce,
};

}  // namespace

float Evaluate(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    int index = static_cast<int>(ease) - 1;
    In in = kFamilies[index / 3];
    switch (index % 3) {
        case 0:
            return in(t);
        case 1:
            return 1 - in(1 - t);
        default:
            // Two half-size copies, the second one turned round: InOutQuad gives 0.125 at 0.25 and
            // 0.875 at 0.75.
            return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
}

}  // namespace Engine
