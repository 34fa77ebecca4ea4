#include "guide/TutorialHighlightController.h"

#include "engine/ui/Tweens.h"

namespace Orvex {

void TutorialHighlightController::ToTarget(Ref<Node> target, float seconds) {
    const bool first = !_target;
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
    if (!_target || !_target->AsRect()) return _from;
    const Rect area = Transform().PaintArea(), pixels = Transform().WorldArea(),
               at = _target->AsRect()->WorldArea();
    const float unit = area.width / pixels.width;
    const Rect to =
        Rect{area.x + (at.x - pixels.x) * unit, area.y + (pixels.y + pixels.height - at.y - at.height) * unit,
             at.width * unit, at.height * unit}
            .Inset(-20);
    return {glm::mix(_from.x, to.x, _way), glm::mix(_from.y, to.y, _way),
            glm::mix(_from.width, to.width, _way), glm::mix(_from.height, to.height, _way)};
}

void TutorialHighlightController::Draw(Painter& painter) {
    // A frame so thick that it covers the rest.
    constexpr float kFar = 4000, kRadius = 48;
    const Rect hole = Hole();
    painter.Outline(hole.Inset(-kFar), Rgb(0x14263A, 0.72f), kFar, kFar + kRadius);
    painter.Outline(hole.Inset(-6), kWhite, 8, kRadius + 6);
}

}  // namespace Orvex
