#pragma once

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"

namespace Engine {
class RigidBody;
}

// How the dice of a settlement lie and fly.
namespace Orvex::DiceHelper {

constexpr float DICE_REST_TIMEOUT = 5, RESTING_SQUARE_MAGNITUDE = 2;
constexpr float MAX_FORCE = 5000, VELOCITY_FACTOR = 4000, VEL_SCALAR = 1250;

// Turns it into one of six poses, from 0 to 5.
Tween RotateFaceToCamera(Node& die, int pose, float xOffset, float seconds);

// What a swipe by so much of the screen throws with, along each axis `maxForce` at most.
glm::vec3 GetForceVector(const glm::vec3& swipe, float maxForce, bool forceForwards);
float DeltaPositionToVelocity(float way, float scale, bool isHorizontal);
void TossDice(RigidBody& die, const glm::vec3& force);

// For each axis the one that is farther from 0.
glm::vec3 AbsVectorMax(const glm::vec3& a, const glm::vec3& b);
// How much farther away a camera has to be on a screen that is so many times as high as wide.
glm::vec3 CalculateCameraOffsetPosition(float aspect);
// 0 when either is 0.
float SaferDivision(float dividend, float divisor);

}  // namespace Orvex::DiceHelper
