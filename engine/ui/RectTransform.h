#pragma once

#include <array>

#include "engine/core/Node.h"
#include "engine/render/Rect.h"

namespace Engine {

class Element;
class Painter;
struct Style;

// The rectangle of a UI element. Positions grow to the right and upwards, in units of the canvas; the node's
// own position is that of the pivot. A stack above places its children itself; all others hang on anchors,
// fractions of the parent's rectangle. Whoever has no size given takes that of its content.
class RectTransform final : public Component {
public:
    ~RectTransform() override;

    void SetAnchors(glm::vec2 min, glm::vec2 max);
    void SetAnchor(glm::vec2 anchor) { SetAnchors(anchor, anchor); }
    void SetPivot(glm::vec2 pivot);
    // As large as the parent, less a margin.
    void Fill(float margin = 0);
    // Words such as "top left", "bottom", "center", "fill" or "fill top": anchors and pivot in one. False if
    // one is unknown.
    bool Place(std::string_view where);
    // Somebody gave it anchors or a size.
    bool IsPlaced() const;
    glm::vec2 AnchorMin() const { return _anchorMin; }
    glm::vec2 AnchorMax() const { return _anchorMax; }
    glm::vec2 Pivot() const { return _pivot; }

    // From the anchors to the pivot; in a stack, from the place that it gives.
    glm::vec2 AnchoredPosition() const;
    void SetAnchoredPosition(glm::vec2 position);

    // As laid out; what changed is laid out first.
    glm::vec2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    void SetSize(glm::vec2 size);
    void SetWidth(float width) { SetLength(0, width); }
    void SetHeight(float height) { SetLength(1, height); }
    // The size less that of the anchors' rectangle.
    glm::vec2 SizeDelta() const;
    void SetSizeDelta(glm::vec2 delta);
    // Takes the size of its content again.
    void SetAutoSize();
    // What it would take by itself, at most that wide.
    glm::vec2 PreferredSize(float width = std::numeric_limits<float>::infinity());

    // What a stack above respects.
    void SetMinSize(glm::vec2 size);
    // Shares of what is left over; across the stack's direction any share fills it.
    void SetGrow(glm::vec2 grow);
    glm::vec2 Grow() const { return _grow; }
    void SetIgnoresLayout(bool ignores);
    bool IgnoresLayout() const { return _ignoresLayout; }
    // Its content keeps off the notch and the system's bars.
    void SetSafe(const glm::vec4& sides);

    // Left, top, right, bottom: room around the content.
    void SetPadding(const glm::vec4& padding);
    const glm::vec4& Padding() const { return _padding; }
    // The padding and what the safe area adds.
    glm::vec4 Insets() const;
    // Children show only inside, or so far beyond the sides as their shadows need.
    void SetClips(bool clips, glm::vec2 beyond = {0, 0}) {
        _clips = clips;
        _beyond = beyond;
    }
    bool Clips() const { return _clips; }

    // In the world, which for UI is the screen in pixels from the bottom left: bottom left, top left, top
    // right, bottom right.
    std::array<glm::vec3, 4> WorldCorners() const;
    Rect WorldArea() const;
    bool Contains(glm::vec2 screen) const;
    // Around the pivot; upwards is positive.
    Rect Area() const;
    glm::vec2 ToLocal(glm::vec2 screen) const;
    // The opposite way up, as painters have it.
    Rect PaintArea() const;

    RectTransform* Parent() const;
    // To call when a child's size, the children's order or their number has changed.
    void Invalidate();
    // Lays out now whatever changed around here.
    void ForceLayout() const;

    void Apply(const Style& style);
    const std::vector<Element*>& Elements() const { return _elements; }

    // Draws this and all below. `alpha` is that of the groups above.
    void Paint(Painter& painter, float alpha);

    void OnJoin() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnChildrenChanged() override { Invalidate(); }

private:
    friend class Element;
    friend class Stack;
    friend class Grid;
    friend class Canvas;
    friend class Control;
    friend class Graphic;
    friend class ListSection;

    bool Stretched(int axis) const { return _anchorMin[axis] != _anchorMax[axis]; }
    bool Fixed(int axis) const { return !_auto[axis] && !Stretched(axis); }
    void SetLength(int axis, float length);
    template <class T>
    void Change(T& field, const T& value);
    glm::vec2 Wanted(float width);
    bool Takes() const { return IsLive() && !_ignoresLayout; }
    // Gives it its size and the place of its pivot in the parent, and lays out what is inside.
    void Put(glm::vec2 size, glm::vec2 position);
    // Inside a stack: the rectangle's top left corner counted downwards from the parent's.
    void PutAt(glm::vec2 topLeft, glm::vec2 size);
    void PutFree(const Rect& parent);
    void Solve();
    void PaintInParent(Painter& painter, float alpha);

    glm::vec2 _anchorMin{0.5f}, _anchorMax{0.5f}, _pivot{0.5f};
    glm::vec2 _position{0}, _delta{0}, _size{0}, _minSize{0}, _grow{1, 0}, _beyond{0};
    glm::vec2 _placed{0};  // where the layout put the node; what differs was moved by others
    glm::vec4 _padding{0}, _safe{0};
    std::array<bool, 2> _auto{true, true};
    bool _ignoresLayout = false, _clips = false, _dirty = true, _settled = false;
    float _maxWidth = std::numeric_limits<float>::infinity(), _side = 0.5f;
    float _share = 0;  // of its stack, while that lays out
    float _margin = 0;
    float _press = 1, _sunk = 0;  // under the finger it shrinks a little, or sinks onto its side

    struct Measured {
        float width = -1;
        glm::vec2 size;
    };
    std::array<Measured, 3> _measured;
    int _nextMeasured = 0;
    std::vector<Element*> _elements;
};

}  // namespace Engine
