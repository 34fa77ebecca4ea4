#pragma once

#include <glm/gtc/quaternion.hpp>

namespace Engine {

// Degrees about the axes; z turns first, then x, then y.
inline glm::quat FromEuler(const glm::vec3& degrees) {
    const glm::vec3 angles = glm::radians(degrees);
    return glm::angleAxis(angles.y, glm::vec3(0, 1, 0)) * glm::angleAxis(angles.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(angles.z, glm::vec3(0, 0, 1));
}

}  // namespace Engine
