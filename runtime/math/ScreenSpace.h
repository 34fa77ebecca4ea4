#pragma once

#include <glm/glm.hpp>

namespace Orvex {

// Keeps an object's size on screen whatever its distance to the camera; a maximum of 0 is none.
inline float ConstantScreenScale(float scaleFactor, float distance, float fieldOfView, float maxScale = 0) {
    float scale = scaleFactor * 2 * distance * std::tan(glm::radians(fieldOfView) / 2) / 1080;
    return maxScale != 0 ? glm::min(scale, maxScale) : scale;
}

// Fits content with these bounds into a radius around its anchor.
inline float ScaleToRadius(float radius, const glm::vec3& anchor, const glm::vec3& min,
                           const glm::vec3& max) {
    return radius / glm::max(glm::distance(anchor, min), glm::distance(anchor, max));
}

}  // namespace Orvex
