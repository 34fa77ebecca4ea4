/*
 * Turns swipes into forces on dice and offers small vector and camera sums for the dice scenes.
 * GetForceVector shapes a swipe through DeltaPositionToVelocity, and TossDice puts a force on a
 * body. The functions keep no state of their own.
 */
#include "dice/DiceHelper.h"

#include "engine/core/Euler.h"
#include "engine/physics/RigidBody.h"

namespace Orvex::DiceHelper {

Tween RotateFaceToCamera(Node& die, int pose, float xOffset, float seconds) {
    static constexpr glm::vec3 kPoses[] = {{90, 180, 0}, {270, 90, 90}, {180, 0, 0},
                                           {0, 0, 0},    {180, 90, 0},  {0, 270, 0}};
    const glm::vec3 angles =
        kPoses[pose > 0 && pose < int(std::size(kPoses)) ? pose : 0] + glm::vec3(xOffset, 0, 0);
    return RotateLocal(die, FromEuler(angles), seconds);
}

float DeltaPositionToVelocity(float way, float scale, bool isHorizontal) {
    if (isHorizontal) return way * scale;
    // Sideways the force is linear, while this curve is logarithmic and ignores the scale: a way
    // of 1 gives 5000, since ln 1 is 0, and 0.5 gives about 2227. The limit at 0.1 also keeps zero
    // and negative ways out of the logarithm.
    return way <= 0.1f ? MAX_FORCE : std::log(way) * VELOCITY_FACTOR + MAX_FORCE;
}

glm::vec3 GetForceVector(const glm::vec3& swipe, float maxForce, bool forceForwards) {
    glm::vec3 force(swipe.x * VEL_SCALAR, DeltaPositionToVelocity(swipe.y, VEL_SCALAR, false),
                    DeltaPositionToVelocity(std::abs(swipe.y), VEL_SCALAR, false));
    // The curve drops below zero for ways under about 0.29: 0.2 gives about -1438, which becomes
    // 1438 here. The sideways part keeps its sign.
    if (forceForwards) force = {force.x, std::abs(force.y), std::abs(force.z)};
    return glm::clamp(force, -maxForce, maxForce);
}

void TossDice(RigidBody& die, const glm::vec3& force) {
    // The body has to be handed to the simulation before the force is added, as forces do not move
    // a kinematic one.
    die.SetKinematic(false);
    die.AddForce(force);
}

glm::vec3 AbsVectorMax(const glm::vec3& a, const glm::vec3& b) {
    // The choice is made per axis and keeps the sign: (-3, 1, 2) and (2, 1, -4) give (-3, 1, -4).
    // On a tie b is taken.
    return glm::mix(b, a, glm::greaterThan(glm::abs(a), glm::abs(b)));
}

glm::vec3 CalculateCameraOffsetPosition(float aspect) {
    constexpr float kLow = 1.875f, kHigh = 2.165333f;
    // Blends from nothing at 1.875 to the full offset at 2.165333; about 2.02 lies halfway and
    // gives (0, 4, -4). Aspects beyond either end are clamped.
    return glm::vec3(0, 8, -8) * ((std::clamp(aspect, kLow, kHigh) - kLow) / (kHigh - kLow));
}

float SaferDivision(float dividend, float divisor) {
    return dividend == 0 || divisor == 0 ? 0 : dividend * (1 / divisor);
}

}  // namespace Orvex::DiceHelper
