#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Widgets.h"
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

// Turns something with a finger's sideways way, and back when that lets go.
class DragSpin : public TouchArea {
public:
    float Speed = 0.4f, Clamp = 12;
    void SetTarget(Node& target);  // itself at first
    bool TakesDrag(const Touch&) const override { return true; }
    void OnDragBegin(const Touch&) override { _dragging = true; }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { _dragging = false; }
    void OnStart() override {
        if (!_target) SetTarget(Host());
    }
    void OnUpdate() override;

private:
    Ref<Node> _target;
    glm::quat _startRotation{1, 0, 0, 0};
    bool _dragging = false;
};

// Keeps a floating body upright.
class BobbingEffect : public Component {
public:
    IgnoreAxis Ignore = IgnoreAxis::None;
    glm::vec3 CenterOfMass{0};
    float RotateToTorque = 0.2f, DampenCurrentAngularVelocity = 0.5f;
    std::optional<AxisGoals> Goals;  // as it stands at the first step
    void OnStart() override;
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

// Rings that spread from points of its element.
class UIRipple : public Element {
public:
    Color StartColor = kWhite, EndColor{1, 1, 1, 0};  // of the next ones
    float Seconds = 1;
    void CreateRipple(glm::vec2 position);
    void Draw(Painter& painter) override;

private:
    struct Ring {
        glm::vec2 position;
        Color from, to;
        double since;
    };
    std::vector<Ring> _rings;
};

// Starts one again and again, each in the next colour.
class RippleTimer : public Component {
public:
    glm::vec2 Offset{0};
    float Rate = 1;
    std::vector<Color> Colors;
    void OnUpdate() override;

private:
    double _next = 0;
    size_t _colorIndex = 0;
};

// Fills its element with its picture, which moves on for ever.
class AnimateUITextureOffset : public Picture {
public:
    AnimateUITextureOffset() { SetFit(Fit::Stretch); }
    glm::vec2 TexOffsetSpeed{0, -0.35f};  // widths and heights a second, to the left and down
    void OnUpdate() override;
    void Draw(Painter& painter) override;

private:
    glm::vec2 _offset{0};
};

class PlayAnimationOnStart : public Component {
public:
    std::string StartAnimation, EnableAnimation;  // none when empty
    void OnStart() override { Play(StartAnimation.empty() ? EnableAnimation : StartAnimation); }
    void OnEnable() override { Play(EnableAnimation); }

private:
    void Play(const std::string& state);
};

// Scales its element to its parent, whatever size that has.
class ScaleToFitParent : public Element {
public:
    enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
    AspectMode Mode = AspectMode::FitInParent;
    glm::vec2 NaturalSize{0};  // its own at first
    void OnLateUpdate() override;
};

// 0 on screens of 15:8 and wider, 1 on very tall ones.
float CalculateAspectRatio(glm::vec2 screen);

// Stands where the form of the screen wants it.
class PositionWithAspectRatio : public Element {
public:
    glm::vec2 NormalPosition{0}, TallPosition{0};
    void OnStart() override;
};
class ScaleWithAspectRatio : public Component {
public:
    float NormalScale = 1, TallScale = 1;
    void OnStart() override;
};

// Brings a panned background that repeats itself back by whole periods.
class ImageWrapper : public Element {
public:
    float MaxPosX = 0, MaxPosY = 0;    // the periods
    HandlerList<> WrappedX, WrappedY;  // what moves along goes back too
    void OnUpdate() override;
};

// Scrolls until the selection stands where the marker does.
void ScrollRectToSelection(ScrollView& scrollRect, RectTransform& selection, RectTransform& scrollPosition,
                           float duration);

}  // namespace Orvex
