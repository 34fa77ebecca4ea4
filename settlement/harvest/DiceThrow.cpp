/*
 * Does the arithmetic of a throw: one half judges a swipe by direction, speed and length, the
 * other finds the launch velocity of a flight over a given apex.
 */
#include "settlement/harvest/DiceThrow.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace Orvex {

SwipeData SwipeData::Between(glm::vec2 start, glm::vec2 earlier, glm::vec2 end, glm::vec2 screen) {
    constexpr float kLeastPixels = 50, kWidestAngle = 60, kLowestEnd = 0.125f;
    const glm::vec2 way = end - start;
    SwipeData swipe;
    // With x first, 0 is straight up: a way of (10, 10) gives 45, one of (-10, 10) gives -45.
    swipe.Angle = glm::degrees(std::atan2(way.x, way.y));
    swipe.RelativeMagnitude = std::clamp(glm::distance(end, earlier) / glm::length(screen), 0.f, 1.f);
    swipe.IsValid = end.y / screen.y >= kLowestEnd && std::abs(swipe.Angle) < kWidestAngle &&
                    glm::length(way) >= kLeastPixels;
    return swipe;
}

ThrowData ThrowData::To(glm::vec3 from, glm::vec3 target, float height, float gravity) {
    const float up = std::sqrt(-2 * height / gravity);
    // The fall starts at the apex. From y 5 to 0 with height 4 and gravity -60 it is 9 deep and
    // takes sqrt(18 / 60), about 0.55.
    const float down = std::sqrt(2 * std::min(target.y - from.y - height, 0.f) / gravity);
    const glm::vec3 way(target.x - from.x, 0, target.z - from.z);
    return {way / (up + down) + glm::vec3(0, std::sqrt(-2 * gravity * height), 0), up + down};
}

}  // namespace Orvex
