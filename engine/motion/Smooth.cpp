/*
 * Eases a value towards a target with the closed-form solution of a critically damped spring, so
 * steps may differ in length. The vector version does the work: the scalar one runs it along x,
 * and the angle one first moves the target to within half a turn.
 */
#include "engine/motion/Smooth.h"

namespace Engine {

glm::vec3 SmoothDamp(glm::vec3 current, glm::vec3 target, glm::vec3& velocity, float time, float delta,
                     float maxSpeed) {
    if (delta <= 0) return current;
    // The exact solution for a target that stands still, whatever the length of the step.
    time = std::max(time, 1e-4f);
    float omega = 2 / time;
    glm::vec3 away = current - target;
    // Keeps the speed limit by shortening the way left: with `maxSpeed` 5 and `time` 1, a target
    // 1000 away counts as 5 away.
    if (float far = glm::length(away), most = maxSpeed * time; far > most) away *= most / far;
    glm::vec3 goal = current - away;
    glm::vec3 push = velocity + omega * away;
    float fade = std::exp(-omega * delta);
    glm::vec3 result = goal + (away + push * delta) * fade;
    velocity = (velocity - omega * push * delta) * fade;
    if (glm::dot(target - current, result - target) > 0) {
        result = target;
        velocity = glm::vec3(0);
    }
    return result;
}

float SmoothDamp(float current, float target, float& velocity, float time, float delta, float maxSpeed) {
    glm::vec3 speed(velocity, 0, 0);
    float result = SmoothDamp({current, 0, 0}, {target, 0, 0}, speed, time, delta, maxSpeed).x;
    velocity = speed.x;
    return result;
}

float SmoothDampAngle(float current, float target, float& velocity, float time, float delta, float maxSpeed) {
    // From 350 to 10 the remainder of -340 is 20, so the target becomes 370; the result is not
    // wrapped back.
    return SmoothDamp(current, current + std::remainder(target - current, 360.0f), velocity, time, delta,
                      maxSpeed);
}

}  // namespace Engine
