#pragma once

#include "engine/core/Flow.h"
#include "engine/ui/Tweens.h"
#include "guide/TutorialTarget.h"

namespace Orvex {

// The pointing hand, led step by step; it is invisible at first. Each step can be awaited:
//   hand.SetPosition(*die), co_await hand.FadeIn();
//   co_await hand.TapDown(), co_await hand.Move(*tray), co_await hand.TapUp();
// Without anything to go to it fades away.
class TutorialHandController : public Graphic {
public:
    glm::vec2 Position() const { return _at; }  // in pixels from the bottom left
    void SetPosition(const TutorialTarget& target);
    Tween Move(const TutorialTarget& target, float seconds = 0.5f);
    Tween FadeIn(float seconds = 0.5f) { return FadeTo(1, seconds); }
    Tween FadeOut(float seconds = 0.5f) { return FadeTo(0, seconds); }
    void StopAnimations() { _move.Kill(), _fade.Kill(), _press.Kill(); }

    Tween TapDown();
    Tween TapUp();
    Flow Click(int count = 1, float held = 0.25f) { return ClickInPlace(count, held); }
    // Drags from where it is.
    Flow Swipe(const TutorialTarget& to, float seconds = 0.5f) { return Drag(to, seconds); }

    // Glides there and then goes along with it.
    void Track(const TutorialTarget& target, float seconds = 0.5f);
    void StopTracking() { _tracked.reset(); }
    // It shows where the player's finger is, while one is down.
    void TrackCursor(bool tracks) { _tracksCursor = tracks; }

    void SetEffectColor(const Color& color) { _effectColor = color; }  // of ring, dot and trail
    void SetHandLeft(bool left = true) { _left = left; }
    void SetRotation(float degrees) { _rotation = degrees; }

    void OnJoin() override;
    void OnUpdate() override;
    bool BlocksTouches() const override { return false; }
    void Draw(Painter& painter) override;

private:
    Tween FadeTo(float alpha, float seconds);
    Tween PressTo(float pressed);
    Task<> ClickInPlace(int count, float held);
    Task<> Drag(TutorialTarget to, float seconds);
    void FollowFinger();

    glm::vec2 _at{0}, _last{0}, _trail{0}, _trackedFrom{0};
    std::optional<TutorialTarget> _tracked;
    float _glided = 0, _glide = 0.5f;
    float _pressed = 0, _ring = 1, _rotation = 0;
    bool _left = false, _tracksCursor = false, _touchDown = false;
    Color _effectColor = kWhite;
    Tween _move, _fade, _press, _ringing;
};

}  // namespace Orvex
