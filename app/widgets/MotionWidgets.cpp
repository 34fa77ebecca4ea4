/*
 * Small behaviours that move, turn, scale or paint things, mostly independent of one another.
 * Several read the frame loop's clock and keep their own state between frames. RippleTimer drives
 * UIRipple: it adds rings at intervals, and UIRipple::Draw ages and removes them. The two
 * aspect-ratio components act once, in OnStart, through CalculateAspectRatio, so a screen size
 * that changes later does not reach them.
 */
#include "app/widgets/MotionWidgets.h"

#include "engine/core/Euler.h"
#include "engine/core/Node.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/Ui.h"
#include "runtime/math/Random.h"

namespace Orvex {

Task<> AutoScaleInOutAnimation::Breathe() {
    for (;;) {
        co_await Scale(Host(), glm::vec3(EndScale), Time / 2).SetEase(Ease::InQuad);
        co_await Scale(Host(), glm::vec3(StartScale), Time / 2).SetEase(Ease::OutQuad);
    }
}

void DragSpin::SetTarget(Node& target) {
    _target = target;
    _startRotation = target.LocalRotation();
}

void DragSpin::OnDrag(const Touch& touch) {
    if (!_target) return;
    // Clamp limits the degrees of one drag event: with Speed 0.5 and Clamp 10, a move of 30 gives
    // 15, cut to 10, and the target turns by -10 about its own y axis.
    const float turn = std::clamp(touch.Delta().x * Speed, -Clamp, Clamp);
    _target->SetLocalRotation(_target->LocalRotation() *
                              glm::angleAxis(glm::radians(-turn), glm::vec3(0, 1, 0)));
}

void DragSpin::OnUpdate() {
    if (_dragging || !_target || _target->LocalRotation() == _startRotation) return;
    // Covers a share of the remaining way, so it slows down near the end: Speed 2 and a delta of
    // 0.1 give 0.4. The cap at 1 prevents overshooting in a long frame, and normalize restores the
    // unit length that lerp loses.
    const float part = std::min(Speed * 2 * Loop().clock.delta, 1.f);
    _target->SetLocalRotation(glm::normalize(glm::lerp(_target->LocalRotation(), _startRotation, part)));
}

void BobbingEffect::OnStart() {
    if (auto* body = Host().Get<RigidBody>()) body->SetCenterOfMass(CenterOfMass);
}

void BobbingEffect::OnFixedUpdate() {
    auto* body = Host().Get<RigidBody>();
    if (!body || body->IsKinematic() || body->IsFrozen() || body->IsSleeping() || Ignore == IgnoreAxis::All)
        return;
    // The goals come from the rotation at the first step that gets this far, and are then kept.
    if (!Goals) Goals = AxisGoals::From(Host().Rotation());
    RotationTo(*body, Goals->Without(Ignore), ForceMode::Acceleration, RotateToTorque,
               DampenCurrentAngularVelocity);
}

void CardTilter::OnStart() {
    const bool turns[] = {RotateX, RotateY, RotateZ};
    // An axis that is switched on but still 0 draws again until it is not, so it surely tilts; a
    // value set beforehand stays.
    for (int axis = 0; axis < 3; ++axis)
        while (turns[axis] && Degrees[axis] == 0) Degrees[axis] = OrvRandom::Range(-2, 3);
    Host().SetLocalRotation(Host().LocalRotation() * FromEuler(Degrees));
}

void FakeChild::SetFakeParent(Node& parent) {
    _fakeParent = parent;
    // Stored relative to the parent, so OnUpdate can rebuild both from wherever it is then.
    _position = parent.ToLocal(Host().Position());
    _rotation = glm::inverse(parent.Rotation()) * Host().Rotation();
}

void FakeChild::OnUpdate() {
    if (!_fakeParent) return;
    Host().SetPosition(_fakeParent->ToWorld(_position));
    Host().SetRotation(_fakeParent->Rotation() * _rotation);
}

void UIRipple::CreateRipple(glm::vec2 position) {
    _rings.push_back({position, StartColor, EndColor, Loop().clock.gameTime});
}

void UIRipple::Draw(Painter& painter) {
    const double now = Loop().clock.gameTime;
    // Removing finished rings first keeps `age` below 1, and with Seconds at 0 no ring is left to
    // divide by it.
    std::erase_if(_rings, [&](const Ring& ring) { return now - ring.since >= Seconds; });
    const float reach = glm::length(Transform().Size()) / 2;
    for (const Ring& ring : _rings) {
        const float age = float(now - ring.since) / Seconds;
        painter.Ring(Transform().PaintArea().Center() + ring.position * glm::vec2(1, -1), reach * age, 8,
                     glm::mix(ring.from, ring.to, age));
    }
}

void RippleTimer::OnUpdate() {
    const double now = Loop().clock.gameTime;
    if (now < _next) return;
    _next = now + Rate;
    auto& ripple = Host().GetOrAdd<UIRipple>();
    ripple.CreateRipple(Offset);
    if (Colors.empty()) return;
    // Set after CreateRipple, and a ring stores its colours when it is made, so these apply to the
    // next one.
    ripple.StartColor = ripple.EndColor = Colors[_colorIndex % Colors.size()];
    ripple.EndColor.a = 0;
    ++_colorIndex;
}

void AnimateUITextureOffset::OnUpdate() {
    _offset = glm::fract(_offset + TexOffsetSpeed * Loop().clock.delta);
}

void AnimateUITextureOffset::Draw(Painter& painter) {
    const Rect area = Transform().PaintArea();
    auto scope = painter.Save();
    painter.Clip(area);
    // Four copies cover the area while it scrolls: with an x offset of 0.25 they start at 0.75 and
    // -0.25 of the width.
    for (float x : {1, 0})
        for (float y : {-1, 0}) {
            auto tile = painter.Save();
            painter.Translate((glm::vec2(x, y) + _offset * glm::vec2(-1, 1)) *
                              (area.Size() - 2.f));  // no seam
            Picture::Draw(painter);
        }
}

void PlayAnimationOnStart::Play(const std::string& state) {
    if (!state.empty()) Host().GetOrAdd<Animator>().Play(state);
}

void ScaleToFitParent::OnLateUpdate() {
    const RectTransform& rect = Transform();
    const glm::vec2 natural = NaturalSize == glm::vec2(0) ? rect.Size() : NaturalSize;
    if (Mode == AspectMode::None || !rect.Parent() || natural.x <= 0 || natural.y <= 0) return;
    const glm::vec2 ratio = rect.Parent()->Size() / natural;
    // Mode is the index, so this order has to match AspectMode. For 100 by 50 in a parent of 200
    // by 200 the entries are 1, 4, 2, 2 and 4.
    const float scales[] = {1, ratio.y, ratio.x, std::min(ratio.x, ratio.y), std::max(ratio.x, ratio.y)};
    const glm::vec3 scale(scales[int(Mode)]);
    if (Host().LocalScale() != scale) Host().SetLocalScale(scale);
}

float CalculateAspectRatio(glm::vec2 screen) {
    constexpr float kNormal = 1.875f, kTall = 2.165333f;
    // Height over width as a share between the two forms: 1080 by 2160 gives 2.0 and so about
    // 0.43.
    return std::clamp((screen.y / screen.x - kNormal) / (kTall - kNormal), 0.f, 1.f);
}

static float FormOfScreen(const Component& component) {
    return CalculateAspectRatio(Ui::In(component.Scope()).ScreenSize());
}
void PositionWithAspectRatio::OnStart() {
    Transform().SetAnchoredPosition(glm::mix(NormalPosition, TallPosition, FormOfScreen(*this)));
}
void ScaleWithAspectRatio::OnStart() {
    Host().SetLocalScale(glm::vec3(glm::mix(NormalScale, TallScale, FormOfScreen(*this))));
}

void ImageWrapper::OnUpdate() {
    RectTransform& rect = Transform();
    const auto wrap = [&](int axis, float period, HandlerList<>& wrapped) {
        if (period <= 0 || std::abs(rect.AnchoredPosition()[axis]) < period) return;
        CompleteTweensOf(&rect);
        glm::vec2 at = rect.AnchoredPosition();
        at[axis] = 0;
        rect.SetAnchoredPosition(at);
        wrapped.Run();
    };
    wrap(1, MaxPosY, WrappedY);
    wrap(0, MaxPosX, WrappedX);
}

void ScrollRectToSelection(ScrollView& scrollRect, RectTransform& selection, RectTransform& scrollPosition,
                           float duration) {
    scrollRect.ScrollUp(scrollPosition.WorldArea().Center().y - selection.WorldArea().Center().y, duration);
}

}  // namespace Orvex
