/*
 * Moves a row left with the finger and runs Swiped at most once a drag, when it has come as far as
 * Distance. Let go, it glides back, unless Leave has sent it off; then it ignores the finger until
 * Reset.
 */
#include "app/widgets/SwipeAway.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Tweens.h"

namespace Orvex {

// Other ways than to the left are the list's.
bool SwipeAway::TakesDrag(const Touch& touch) const {
    const glm::vec2 moved = touch.Moved();
    return !Swiped.Empty() && !_glide.Running() && -moved.x > std::abs(moved.y);
}

void SwipeAway::OnDragBegin(const Touch& touch) {
    _start = touch.position.x;
    _hasTold = false;
}
void SwipeAway::OnDrag(const Touch& touch) {
    // A Swiped handler may call Leave with the finger still down, and the drag must not pull the
    // row back.
    if (_hasLeft) return;
    // Screen distance becomes canvas units: 300 to the left at a scale of 2 gives -150.
    const float x = std::min((touch.position.x - _start) / Host().GetInParents<Canvas>()->ScaleFactor(), 0.f);
    MoveTo(x);
    if (x <= -Distance && !std::exchange(_hasTold, true)) Swiped.Run();
}
void SwipeAway::OnDragEnd(const Touch&) {
    if (!_hasLeft) _glide = MoveAnchored(*this, {0, 0}, 1).SetEase(Ease::InOutBack);
}

void SwipeAway::Leave() {
    _hasLeft = true;
    _glide = MoveAnchored(*this, {-1100, 0}, 0.5f);
}
void SwipeAway::Reset() {
    _glide.Kill();
    _hasLeft = false;
    MoveTo(0);
}

}  // namespace Orvex
