/*
 * Records the way of one finger and turns it into a swipe when that finger lifts. A trail that
 * isn't empty is what marks a swipe as running.
 */
#include "dice/SwipeManager.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

// Straight up is 0 degrees, and a way of (100, 100) is 45. Strength is a share of the diagonal:
// 300 pixels on a screen of 1200 by 900 give 0.2.
SwipeData SwipeManager::Between(glm::vec2 start, glm::vec2 earlier, glm::vec2 end, glm::vec2 screen) const {
    constexpr float kLowestEnd = 0.125f;  // of the screen's height
    const glm::vec2 way = end - start;
    SwipeData swipe{.StartPoint = start, .EndPoint = end, .Delta = -way};
    swipe.Angle = way == glm::vec2(0) ? 0 : glm::degrees(std::atan2(way.x, way.y));
    swipe.RelativeMagnitude = std::clamp(glm::distance(end, earlier) / glm::length(screen), 0.f, 1.f);
    swipe.IsValid = end.y / screen.y >= kLowestEnd && std::abs(swipe.Angle) <= maximumSwipeAngle &&
                    glm::length(way) >= minimumSwipeDelta;
    return swipe;
}

void SwipeManager::OnUpdate() {
    const std::vector<Touch>& touches = Ui::In(Scope()).input->Touches();
    if (IsSwiping()) {
        const auto finger = std::ranges::find(touches, _finger, &Touch::id);
        if (finger == touches.end()) return End();
        _pointer = finger->position;
    } else {
        if (touches.empty()) return;
        _finger = touches.front().id;
        _pointer = touches.front().position;
        Begin();
    }
    const double now = Loop().clock.realTime;
    // Added before old samples are dropped: its own age is 0, so the trail can't run empty.
    _trail.emplace_back(now, _pointer);
    while (now - _trail.front().first > std::max(_angleDelay, _magnitudeDelay)) _trail.pop_front();
}

// Gives the oldest sample within that time, so a swipe shorter than it counts from its start.
glm::vec2 SwipeManager::Before(float seconds) const {
    const double then = Loop().clock.realTime - seconds;
    return std::ranges::find_if(_trail, [then](const auto& sample) { return sample.first >= then; })->second;
}

void SwipeManager::Begin() {
    _start = Loop().clock.realTime;
    _trail.emplace_back(_start, _pointer);
    OnSwipeStarted.Run({.StartPoint = _pointer, .EndPoint = _pointer, .StartTime = _start});
}

void SwipeManager::End() {
    // The finger may have rested since the last sample.
    _trail.emplace_back(Loop().clock.realTime, _pointer);
    SwipeData swipe =
        Between(Before(_angleDelay), Before(_magnitudeDelay), _pointer, Ui::In(Scope()).ScreenSize());
    swipe.StartTime = _start;
    swipe.EndTime = Loop().clock.realTime;
    // Emptied before the handlers run: for them the swipe is over, and Before has no samples left.
    _trail.clear();
    OnSwipeCompleted.Run(swipe);
}

}  // namespace Orvex
