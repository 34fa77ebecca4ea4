#pragma once

#include <glm/vec3.hpp>
#include <limits>

namespace Engine {

// One step of a critically damped spring towards the target. `velocity` is the caller's to keep between the
// steps; the spring is nearly there after `time` seconds and never swings beyond the target.
float SmoothDamp(float current, float target, float& velocity, float time, float delta,
                 float maxSpeed = std::numeric_limits<float>::infinity());
glm::vec3 SmoothDamp(glm::vec3 current, glm::vec3 target, glm::vec3& velocity, float time, float delta,
                     float maxSpeed = std::numeric_limits<float>::infinity());
// In degrees, the short way round.
float SmoothDampAngle(float current, float target, float& velocity, float time, float delta,
                      float maxSpeed = std::numeric_limits<float>::infinity());

}  // namespace Engine
