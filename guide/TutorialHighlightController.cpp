/*
 * Darkens the canvas but for a hole around the current target. ToTarget keeps the present hole as
 * the start, and Hole blends from there to the target's area by _way. The area is read afresh at
 * each draw, so a moving target stays framed.
 */
#include "guide/TutorialHighlightController.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

void TutorialHighlightController::SetTargets(std::vector<HighlightTarget> targets) {
    _targets = std::move(targets);
    _index = 0;
    if (!_targets.empty()) ToTarget(_targets.front());
}

void TutorialHighlightController::CycleTargets(bool forward) {
    if (_targets.empty()) return;
    // Adding size - 1 steps back without going below zero: of three targets, 0 leads to (0 + 2) %
    // 3 = 2.
    _index = (_index + (forward ? 1 : _targets.size() - 1)) % _targets.size();
    ToTarget(_targets[_index]);
}

void TutorialHighlightController::ToTarget(const HighlightTarget& target, float seconds) {
    const bool first = !_target;
    // Taken before _target changes, so a move cut short goes on from where the hole is now.
    _from = Hole();
    _target = target;
    _move.Kill();
    _way = first ? 1 : 0;
    if (first)
        SetAlpha(0), Fade(*this, 1, 0.5f);
    else
        _move = Animate(*this, 0.f, 1.f, seconds, [this](float way) { _way = way; });
}

void TutorialHighlightController::End() {
    _ending = true;
    Fade(*this, 0, 0.5f).OnComplete([this] { Host().Destroy(); });
}

// In units of the canvas, y downwards.
Rect TutorialHighlightController::Hole() const {
    constexpr float kMargin = 20, kThing = 150;  // things in the world have no size of their own
    const auto area = _target ? _target->target.Area() : std::nullopt;
    if (!area) return _from;
    const Rect at = ToPaint(Transform(), *area);
    const bool sized = at.width > 0 && !_target->overrideRect;
    // With no mask offset, an area of 100 by 60 gives a hole of 140 by 100.
    const glm::vec2 size =
        _target->maskOffset + (sized ? glm::vec2(at.width, at.height) + 2 * kMargin : glm::vec2(kThing));
    const glm::vec2 corner = at.Center() + _target->positionOffset * glm::vec2(1, -1) - size / 2.f;
    return {glm::mix(_from.x, corner.x, _way), glm::mix(_from.y, corner.y, _way),
            glm::mix(_from.width, size.x, _way), glm::mix(_from.height, size.y, _way)};
}

void TutorialHighlightController::Draw(Painter& painter) {
    // A frame so thick that it covers the rest.
    constexpr float kFar = 4000, kRadius = 48;
    const Rect hole = Hole();
    painter.Outline(hole.Inset(-kFar), Rgb(0x14263A, 0.72f), kFar, kFar + kRadius);
    // Reaches 6 outside the hole and 2 inside, so it covers the edge of the dark.
    painter.Outline(hole.Inset(-6), kWhite, 8, kRadius + 6);
}

}  // namespace Orvex
