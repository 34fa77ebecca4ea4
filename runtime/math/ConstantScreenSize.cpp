/*
 * Scales an object in proportion to its distance from a camera.
 */
#include "runtime/math/ConstantScreenSize.h"

namespace Orvex {

void ConstantScreenSize::OnUpdate() {
    if (!camera) camera = Camera::Main(Scope());
    float scale = 0;
    if (camera) {
        const float distance = glm::distance(Host().Position(), camera->Host().Position());
        // The view's height at that distance, over 1080: 90 degrees at 10 units give 20 / 1080,
        // about 0.0185.
        scale = ScaleFactor * 2 * distance * std::tan(glm::radians(camera->fieldOfView) / 2) / 1080;
        if (maxScale != 0) scale = std::min(scale, maxScale);
    }
    Host().SetLocalScale(glm::vec3(scale));
}

}  // namespace Orvex
