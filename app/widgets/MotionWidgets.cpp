#include "app/widgets/MotionWidgets.h"

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "engine/physics/RigidBody.h"
#include "runtime/math/Random.h"

namespace Orvex {

Task<> AutoScaleInOutAnimation::Breathe() {
    for (;;) {
        co_await Scale(Host(), glm::vec3(EndScale), Time / 2).SetEase(Ease::InQuad);
        co_await Scale(Host(), glm::vec3(StartScale), Time / 2).SetEase(Ease::OutQuad);
    }
}

void DragSpin::OnDrag(glm::vec2 delta) {
    _dragging = true;
    const float turn = std::clamp(delta.x * Speed, -Clamp, Clamp);
    Host().SetLocalRotation(Host().LocalRotation() * glm::angleAxis(glm::radians(-turn), glm::vec3(0, 1, 0)));
}

void DragSpin::OnUpdate() {
    if (_dragging) return;
    const float part = std::min(Speed * 2 * Loop().clock.delta, 1.f);
    Host().SetLocalRotation(glm::normalize(glm::lerp(Host().LocalRotation(), _startRotation, part)));
}

void BobbingEffect::OnFixedUpdate() {
    auto* body = Host().Get<RigidBody>();
    if (!body || body->IsKinematic() || body->IsFrozen() || body->IsSleeping() || Ignore == IgnoreAxis::All)
        return;
    if (!Goals) Goals = AxisGoals::From(Host().Rotation());
    RotationTo(*body, Goals->Without(Ignore), ForceMode::Acceleration, RotateToTorque,
               DampenCurrentAngularVelocity);
}

void CardTilter::OnStart() {
    const bool turns[] = {RotateX, RotateY, RotateZ};
    for (int axis = 0; axis < 3; ++axis)
        while (turns[axis] && Degrees[axis] == 0) Degrees[axis] = OrvRandom::Range(-2, 3);
    Host().SetLocalRotation(Host().LocalRotation() * glm::quat(glm::radians(glm::vec3(Degrees))));
}

void FakeChild::SetFakeParent(Node& parent) {
    _fakeParent = parent;
    _position = parent.ToLocal(Host().Position());
    _rotation = glm::inverse(parent.Rotation()) * Host().Rotation();
}

void FakeChild::OnUpdate() {
    if (!_fakeParent) return;
    Host().SetPosition(_fakeParent->ToWorld(_position));
    Host().SetRotation(_fakeParent->Rotation() * _rotation);
}

float CalculateAspectRatio(glm::vec2 screen) {
    constexpr float kNormal = 1.875f, kTall = 2.165333f;
    return std::clamp((screen.y / screen.x - kNormal) / (kTall - kNormal), 0.f, 1.f);
}

void ScrollRectToSelection(ScrollView& scrollRect, RectTransform& selection, RectTransform& scrollPosition,
                           float duration) {
    scrollRect.ScrollUp(scrollPosition.WorldArea().Center().y - selection.WorldArea().Center().y, duration);
}

}  // namespace Orvex
