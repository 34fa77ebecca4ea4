/*
 * Runs an endless pair of tweens on the host's scale.
 */
#include "app/widgets/AutoScaleInOutAnimation.h"

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

namespace Orvex {

Task<> AutoScaleInOutAnimation::Breathe() {
    for (;;) {
        // Time covers a whole breath, so each way gets half. The first growth starts from whatever
        // scale the host has.
        co_await Scale(Host(), glm::vec3(EndScale), Time / 2).SetEase(Ease::InQuad);
        co_await Scale(Host(), glm::vec3(StartScale), Time / 2).SetEase(Ease::OutQuad);
    }
}

}  // namespace Orvex
