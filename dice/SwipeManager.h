#pragma once

#include <deque>
#include <glm/vec2.hpp>

#include "engine/core/Component.h"

namespace Orvex {

// A flick of the finger across the screen. Points are in pixels from the bottom left, times are real ones.
struct SwipeData {
    glm::vec2 StartPoint{0}, EndPoint{0}, Delta{0};  // from the end back to the start
    double StartTime = 0, EndTime = 0;
    float Angle = 0;              // degrees from straight up, to the right
    float RelativeMagnitude = 0;  // of the screen's diagonal, up to 1
    bool IsValid = false;         // enough for a throw
};

// Follows the first finger on the screen. What counts of its way is where it was shortly before it left.
class SwipeManager : public Component {
public:
    HandlerList<const SwipeData&> OnSwipeStarted, OnSwipeCompleted;

    float minimumSwipeDelta = 50;  // pixels
    float maximumSwipeAngle = 60;  // degrees
    // How long before the end the way begins that gives the direction, and the one that gives the strength.
    void SetAngleTrackingDelay(float seconds) { _angleDelay = std::clamp(seconds, 0.f, 1.f); }
    void SetMagnitudeTrackingDelay(float seconds) { _magnitudeDelay = std::clamp(seconds, 0.f, 1.f); }

    float AngleTrackingDelay() const { return _angleDelay; }
    float MagnitudeTrackingDelay() const { return _magnitudeDelay; }

    bool IsSwiping() const { return !_trail.empty(); }
    glm::vec2 Pointer() const { return _pointer; }
    glm::vec2 Before(float seconds) const;  // where it was then; only while swiping

    SwipeData Between(glm::vec2 start, glm::vec2 earlier, glm::vec2 end, glm::vec2 screen) const;

    void OnUpdate() override;
    void OnDisable() override { _trail.clear(); }

private:
    void Begin();
    void End();

    float _angleDelay = 0.3f, _magnitudeDelay = 0.75f;
    std::deque<std::pair<double, glm::vec2>> _trail;  // where the finger was, and when; the newest last
    glm::vec2 _pointer{0};
    double _start = 0;
    int _finger = 0;
};

}  // namespace Orvex
