/*
 * Moves, presses and paints the pointing hand. Animations and tracking write its position and
 * press values, OnUpdate derives the trail from how far it moved since the last frame, and Draw
 * paints from these. Following the finger takes precedence over tracking a target. SetPosition and
 * Move fade the hand out when their target has no area.
 */
#include "guide/TutorialHandController.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Orvex {

// Beside the middle of wide buttons: what stands above them can be read.
static glm::vec2 PointOn(const Rect& area) {
    // An area 500 by 100 is pointed at 375 from its left, one 300 by 100 at 150.
    return {area.x + area.width * (area.width > 4 * area.height ? 0.75f : 0.5f), area.Center().y};
}

void TutorialHandController::OnJoin() {
    Graphic::OnJoin();
    Transform().Fill();
    SetAlpha(0);
}

void TutorialHandController::SetPosition(const TutorialTarget& target) {
    _move.Kill();
    // Position and last position are set together, so the jump draws no trail.
    if (const auto area = target.Area())
        _at = _last = PointOn(*area);
    else
        FadeOut();
}

Tween TutorialHandController::Move(const TutorialTarget& target, float seconds) {
    const auto area = target.Area();
    // The stop comes first, since afterwards it would kill the new fade too.
    if (!area) return StopAnimations(), FadeOut();
    _move.Kill();
    _move = Animate(*this, _at, PointOn(*area), seconds, [this](glm::vec2 at) { _at = at; });
    return _move.SetEase(Ease::InOutQuad);
}

Tween TutorialHandController::FadeTo(float alpha, float seconds) {
    _fade.Kill();
    return _fade = Fade(*this, alpha, seconds);
}

Tween TutorialHandController::PressTo(float pressed) {
    _press.Kill();
    return _press = Animate(*this, _pressed, pressed, 0.25f, [this](float value) { _pressed = value; });
}
Tween TutorialHandController::TapDown() {
    _ringing.Kill();
    _ringing = Animate(*this, 0.f, 1.f, 0.5f, [this](float way) { _ring = way; });
    return PressTo(1);
}
Tween TutorialHandController::TapUp() { return PressTo(0); }

Task<> TutorialHandController::ClickInPlace(int count, float held) {
    for (int i = 0; i < count; ++i) {
        TapDown();
        co_await Seconds(held);
        TapUp();
        co_await Seconds(held);
    }
}

Task<> TutorialHandController::Drag(TutorialTarget to, float seconds) {
    // Checked before pressing: Move without an area stops the press tween, which would leave the
    // hand half pressed.
    if (!to.Area()) {
        co_await Move(to);
        co_return;
    }
    // Not awaited, so the hand sinks while it already moves.
    TapDown();
    co_await Move(to, seconds);
    co_await TapUp();
}

// --- Following

void TutorialHandController::Track(const TutorialTarget& target, float seconds) {
    _move.Kill();
    _tracked = target;
    _trackedFrom = _at;
    _glide = seconds, _glided = 0;
}

void TutorialHandController::FollowFinger() {
    const auto& touches = _ui.input->Touches();
    const auto finger = std::ranges::find_if(touches, &Touch::isDown);
    const bool isDown = finger != touches.end();
    if (isDown) _at = _last = finger->position;
    // Past this line a finger has just come down or gone up, so a held finger doesn't restart the
    // animations each frame.
    if (std::exchange(_touchDown, isDown) == isDown) return;
    StopAnimations();
    if (isDown)
        FadeIn(0.05f), TapDown();
    else
        FadeOut().SetDelay(0.33f), TapUp();
}

void TutorialHandController::OnUpdate() {
    if (_tracksCursor) return FollowFinger();
    if (const auto area = _tracked ? _tracked->Area() : std::nullopt) {
        _glided += Loop().clock.delta;
        // The lower bound keeps the edges of smoothstep apart when the glide is 0. After half the
        // time the hand is halfway; once the time is up the factor stays 1 and the hand goes along
        // with the target.
        _at = glm::mix(_trackedFrom, PointOn(*area), glm::smoothstep(0.f, std::max(_glide, 1e-3f), _glided));
    }
    // Longer the faster it goes.
    const glm::vec2 step = _at - std::exchange(_last, _at);
    const float length = glm::length(step);
    // A step of 10 gives a trail of 50, one of 60 is capped at 200. Tiny steps give none, which
    // also avoids dividing by zero.
    _trail = length > 0.01f ? step / length * std::min(length * 5, 200.f) : glm::vec2(0);
}

void TutorialHandController::Draw(Painter& painter) {
    const Rect area = Transform().PaintArea();
    const glm::vec2 at = ToPaint(Transform(), {_at.x, _at.y, 0, 0}).Center();
    const auto effect = [this](float alpha) {
        Color color = _effectColor;
        color.a *= alpha;
        return color;
    };
    if (_trail != glm::vec2(0)) painter.Line(at, at - glm::vec2(_trail.x, -_trail.y), 28, effect(0.35f));
    if (_pressed > 0) painter.Circle(at, 22, effect(_pressed));
    // At 1 the ring is at rest and isn't drawn; on the way there it widens from 30 to 120 and
    // fades.
    if (_ring < 1) painter.Ring(at, 30 + 90 * _ring, 14, effect(1 - _ring));

    const float size = 200 - 24 * _pressed;
    const auto scope = painter.Save();
    painter.Translate(at);
    painter.Rotate(_rotation);
    // From another side near an edge, so that all of it shows.
    const bool mirrored = at.x > area.x + area.width - 140 || (_left && at.x > area.x + 140);
    // In an area 1000 wide from 0 it mirrors past 860, or with _left set already past 140.
    painter.Scale({mirrored ? -1 : 1, at.y > area.y + area.height - 180 ? -1 : 1});
    // Fully pressed, the tip lies on the point; unpressed, it hovers 24 off on both axes.
    const glm::vec2 tip = glm::vec2(0.375f, 0.14f) * size - 24 * (1 - _pressed);
    painter.Icon("hand", {-tip.x, -tip.y, size, size}, kWhite);
}

}  // namespace Orvex
