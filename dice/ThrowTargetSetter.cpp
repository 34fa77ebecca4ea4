/*
 * Turns a valid swipe into a point ahead of the origin, further off the stronger it was, and
 * passes it to whoever listens for targets.
 */
#include "dice/ThrowTargetSetter.h"

#include "engine/core/Euler.h"
#include "engine/core/Node.h"

namespace Orvex {

void ThrowTargetSetter::OnCreate() {
    throwOrigin = Host();
    Host().GetOrAdd<SwipeManager>().OnSwipeCompleted.Add(*this, [this](const SwipeData& swipe) {
        if (swipe.IsValid && std::abs(swipe.Angle) < maxAngle) SetTarget(CalculateTargetData(swipe));
    });
}

void ThrowTargetSetter::SetThrowRange(float min, float max) {
    _minDistance = std::clamp(min, 0.f, 100.f);
    _maxDistance = std::clamp(max, min, min + 500);
}

TargetData ThrowTargetSetter::CalculateTargetData(const SwipeData& swipe) const {
    // A strength of 0.25 in a range of 5 to 17 goes 8 far.
    const float distance = glm::mix(_minDistance, _maxDistance, swipe.RelativeMagnitude);
    const glm::vec3 way = FromEuler({0, swipe.Angle, 0}) * throwOrigin->Forward();
    const glm::vec3 point = throwOrigin->Position() + way * distance;
    // The point is as high as the origin, so the board is sought below it; where none is found,
    // the target stays in the air.
    const auto board = _physics->Raycast(point, {0, -1, 0}, _maxDistance, layers, false);
    return {swipe.Angle, distance, board ? board->point : point};
}

}  // namespace Orvex
