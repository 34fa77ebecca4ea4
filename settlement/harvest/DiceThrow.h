#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace Orvex {

// A flick of the finger across the screen.
struct SwipeData {
    float Angle = 0;              // degrees from straight up, to the right
    float RelativeMagnitude = 0;  // of the screen's diagonal
    bool IsValid = false;         // enough for a throw

    // From where the finger was shortly before it left the screen, and somewhat earlier. In pixels from the
    // bottom left.
    static SwipeData Between(glm::vec2 start, glm::vec2 earlier, glm::vec2 end, glm::vec2 screen);
};

// How something flies over an apex, so far above where it starts, to its target.
struct ThrowData {
    glm::vec3 InitialVelocity{0};
    float TimeToTarget = 0;

    // `gravity` is below 0, the target below the apex.
    static ThrowData To(glm::vec3 from, glm::vec3 target, float height, float gravity);
};

}  // namespace Orvex
