#pragma once

#include "engine/core/Component.h"
#include "engine/ui/ScrollView.h"
#include "runtime/math/AxisGoals.h"

// Small movements of the things they stand on.
namespace Orvex {

class AutoScaleInOutAnimation : public Component {
public:
    float StartScale = 1, EndScale = 1.1f, Time = 1;
    void OnStart() override { Breathe(); }

private:
    Task<> Breathe();
};

// Turns with a finger's sideways way, and back when that lets go.
class DragSpin : public Component {
public:
    float Speed = 0.4f, Clamp = 12;
    void OnStart() override { _startRotation = Host().LocalRotation(); }
    void OnDrag(glm::vec2 delta);
    void OnDragEnd() { _dragging = false; }
    void OnUpdate() override;

private:
    glm::quat _startRotation{1, 0, 0, 0};
    bool _dragging = false;
};

// Keeps a floating body upright.
class BobbingEffect : public Component {
public:
    IgnoreAxis Ignore = IgnoreAxis::None;
    float RotateToTorque = 0.2f, DampenCurrentAngularVelocity = 0.5f;
    std::optional<AxisGoals> Goals;  // as it stands at the first step
    void OnFixedUpdate() override;
};

// Lies a little askew, as cards on a table do: 1 or 2 degrees to either side.
class CardTilter : public Component {
public:
    bool RotateX = false, RotateY = false, RotateZ = true;
    glm::ivec3 Degrees{0};  // 0 is drawn
    void OnStart() override;
};

// Follows another as a child would.
class FakeChild : public Component {
public:
    void SetFakeParent(Node& parent);
    void OnUpdate() override;

private:
    Ref<Node> _fakeParent;
    glm::vec3 _position{0};
    glm::quat _rotation{1, 0, 0, 0};
};

// 0 on screens of 15:8 and wider, 1 on very tall ones.
float CalculateAspectRatio(glm::vec2 screen);

// Scrolls until the selection stands where the marker does.
void ScrollRectToSelection(ScrollView& scrollRect, RectTransform& selection, RectTransform& scrollPosition,
                           float duration);

}  // namespace Orvex
