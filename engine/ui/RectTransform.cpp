/*
 * Lays out rectangles by anchors, pivots and stacks, and paints them with their children. Setters
 * only mark a node and all those above it as dirty; the first question for a size or an area runs
 * ForceLayout from the topmost rectangle. Sizes are then asked for through Wanted, which remembers
 * a few answers, and handed down through Put and Solve, which skips what is neither dirty nor
 * resized. Layout has y pointing up from the pivot, while painting has it pointing down, so the
 * paint functions turn the signs around.
 */
#include "engine/ui/RectTransform.h"

#include "engine/paint/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Stack.h"
#include "engine/ui/Style.h"

namespace Engine {

namespace {
// Passed as a width when nothing limits it.
constexpr float kUnlimited = std::numeric_limits<float>::infinity();
}

// Clears the pointer only if it is still its own.
RectTransform::~RectTransform() {
    if (Host()._rect == this) Host()._rect = nullptr;
}

void RectTransform::OnJoin() {
    Host()._rect = this;
    // Plain nodes between elements have rectangles too.
    Node* parent = Host().Parent();
    // Parent() looks just one level up, so a gap would cut Invalidate and ForceLayout off from the
    // rectangles above. The new rectangle joins the same way and closes the next gap.
    if (parent && !parent->AsRect() && parent->GetInParents<RectTransform>()) parent->Add<RectTransform>();
}
// The parent is what has to measure and arrange again, with or without this child.
void RectTransform::OnEnable() {
    if (auto* parent = Parent()) parent->Invalidate();
}
void RectTransform::OnDisable() { OnEnable(); }

RectTransform* RectTransform::Parent() const { return Host().Parent() ? Host().Parent()->AsRect() : nullptr; }

// A child can change the size of everything above it, so all of those forget their measures.
// Siblings keep theirs.
void RectTransform::Invalidate() {
    for (auto* rect = this; rect; rect = rect->Parent()) {
        rect->_measured.fill({});
        rect->_dirty = true;
    }
}

// Setting the value that is already there costs no new layout.
template <class T>
void RectTransform::Change(T& field, const T& value) {
    if (field == value) return;
    field = value;
    Invalidate();
}

// On a stretched axis _delta is a difference from the parent, such as -20, which would be nonsense
// as a length. So the axis sizes itself once its anchors meet. This is checked before the old
// anchors are overwritten.
void RectTransform::SetAnchors(glm::vec2 min, glm::vec2 max) {
    for (int axis = 0; axis < 2; ++axis)
        if (Stretched(axis) && min[axis] == max[axis]) _auto[axis] = true;
    Change(_anchorMin, min);
    Change(_anchorMax, max);
}
void RectTransform::SetPivot(glm::vec2 pivot) { Change(_pivot, pivot); }
void RectTransform::SetMinSize(glm::vec2 size) { Change(_minSize, size); }
void RectTransform::SetGrow(glm::vec2 grow) { Change(_grow, grow); }
void RectTransform::SetIgnoresLayout(bool ignores) { Change(_ignoresLayout, ignores); }
void RectTransform::SetSafe(const glm::vec4& sides) { Change(_safe, sides); }
void RectTransform::SetPadding(const glm::vec4& padding) { Change(_padding, padding); }

// A margin of 10 in a parent 300 wide makes a delta of -20 and a width of 280.
void RectTransform::Fill(float margin) {
    SetAnchors({0, 0}, {1, 1});
    SetSizeDelta(glm::vec2(-2 * margin));
    SetAnchoredPosition({0, 0});
}

// Works on local values until every word is known, so an unknown word returns false and changes
// nothing. Of two words for the same axis the later wins, and an empty text means the centre.
bool RectTransform::Place(std::string_view where) {
    glm::vec2 min(0.5f), max(0.5f);
    bool fills = false, placed[2] = {};
    for (size_t end; !where.empty(); where.remove_prefix(std::min(end + 1, where.size()))) {
        end = std::min(where.find(' '), where.size());
        auto word = where.substr(0, end);
        struct Side {
            std::string_view word;
            int axis;
            float at;
        };
        static constexpr Side kSides[] = {
            {"left", 0, 0}, {"right", 0, 1}, {"bottom", 1, 0}, {"middle", 1, 0.5f}, {"top", 1, 1}};
        auto side =
            std::find_if(std::begin(kSides), std::end(kSides), [&](auto& s) { return s.word == word; });
        if (side != std::end(kSides)) {
            min[side->axis] = max[side->axis] = side->at;
            placed[side->axis] = true;
        } else if (word == "fill") {
            fills = true;
        } else if (word != "center") {
            return false;
        }
    }
    // Taken before stretching: "top fill" gives anchors from (0, 1) to (1, 1) with the pivot at
    // (0.5, 1), a strip along the upper edge.
    glm::vec2 pivot = min;
    for (int axis = 0; axis < 2; ++axis)
        if (fills && !placed[axis]) min[axis] = 0, max[axis] = 1, _delta[axis] = 0;
    SetAnchors(min, max);
    SetPivot(pivot);
    return true;
}

// Moving the node directly counts as an offset too: placed at 100 and then moved to 110, it has 10
// more than _position.
glm::vec2 RectTransform::AnchoredPosition() const {
    return _position + glm::vec2(Host().LocalPosition()) - _placed;
}

// Moves the node at once without a new layout. _placed moves along, or the step would be counted
// twice.
void RectTransform::SetAnchoredPosition(glm::vec2 position) {
    glm::vec2 by = position - AnchoredPosition();
    if (by == glm::vec2(0)) return;
    _position = position;
    glm::vec3 at = Host().LocalPosition() + glm::vec3(by, 0);
    Host().SetLocalPosition(at);
    _placed = at;
}

glm::vec2 RectTransform::Size() const {
    ForceLayout();
    return _size;
}
// A stretched axis gives its difference from the parent, the other its actual length, even one
// found automatically.
glm::vec2 RectTransform::SizeDelta() const {
    glm::vec2 size = Size();
    for (int axis = 0; axis < 2; ++axis)
        if (Stretched(axis)) size[axis] = _delta[axis];
    return size;
}
void RectTransform::SetSizeDelta(glm::vec2 delta) {
    Change(_delta, delta);
    Change(_auto, {false, false});
}
// False only with both anchors in the centre and both lengths automatic. Layouts::Build then lets
// the node fill its parent.
bool RectTransform::IsPlaced() const {
    return _anchorMin != glm::vec2(0.5f) || _anchorMax != glm::vec2(0.5f) || !_auto[0] || !_auto[1];
}
void RectTransform::SetAutoSize() { Change(_auto, {true, true}); }
void RectTransform::SetSize(glm::vec2 size) {
    SetLength(0, size.x);
    SetLength(1, size.y);
}
// For a stretched axis this turns the length into a delta: 250 in a parent of 300 with anchors 0
// and 1 gives -50. It fits the parent's present size, so the length changes with the parent later.
// The other axis keeps its own mode.
void RectTransform::SetLength(int axis, float length) {
    if (Stretched(axis)) {
        auto* parent = Parent();
        length -= parent ? parent->Size()[axis] * (_anchorMax[axis] - _anchorMin[axis]) : 0;
    }
    glm::vec2 delta = _delta;
    delta[axis] = length;
    auto automatic = _auto;
    automatic[axis] = false;
    Change(_delta, delta);
    Change(_auto, automatic);
}

glm::vec2 RectTransform::PreferredSize(float width) { return Wanted(width); }

// The width is settled first, as heights depend on it and answers are remembered by it. The
// largest wish of the enabled elements counts, then the minimum size, and a fixed length beats
// both.
glm::vec2 RectTransform::Wanted(float width) {
    width = Fixed(0) ? _delta.x : std::min(width, _maxWidth);
    if (Fixed(0) && Fixed(1)) return _delta;
    for (auto& measured : _measured)
        if (measured.width == width) return measured.size;
    glm::vec2 size(0);
    for (Element* element : _elements)
        if (element->Enabled()) size = glm::max(size, element->Measure(width));
    size = glm::max(size, _minSize);
    for (int axis = 0; axis < 2; ++axis)
        if (Fixed(axis)) size[axis] = _delta[axis];
    // Goes around the array, so the oldest answer makes room.
    _measured[_nextMeasured++ % _measured.size()] = {width, size};
    return size;
}

// Starts at the top because sizes are handed down from there. Invalidate marks the whole way up,
// so a top that isn't dirty means there is nothing to do.
void RectTransform::ForceLayout() const {
    auto* top = const_cast<RectTransform*>(this);
    while (auto* parent = top->Parent()) top = parent;
    if (!top->_dirty) return;
    for (Element* element : top->_elements)
        if (auto* canvas = dynamic_cast<Canvas*>(element)) return canvas->Solve();
    // Without a canvas the top has no one to size it. A fixed width of 200 with an automatic
    // height asks Wanted(200) for the height; without a fixed width, the wish is unlimited.
    for (int axis = 0; axis < 2; ++axis) top->_size[axis] = top->Fixed(axis) ? top->_delta[axis] : 0;
    if (top->_size.x == 0 || top->_size.y == 0) {
        glm::vec2 wanted = top->Wanted(top->_size.x ? top->_size.x : kUnlimited);
        for (int axis = 0; axis < 2; ++axis)
            if (!top->Fixed(axis)) top->_size[axis] = wanted[axis];
    }
    top->Solve();
}

void RectTransform::Solve() {
    // Cleared first, because Area() below calls ForceLayout again and must not find the top still
    // dirty.
    if (!std::exchange(_dirty, false)) return;
    Stack* stack = nullptr;
    for (Element* element : _elements)
        if (element->Enabled() && !stack) stack = dynamic_cast<Stack*>(element);
    if (stack) stack->Arrange(_size);
    Rect area = Area();
    for (Node* child : Host().Children()) {
        auto* rect = child->AsRect();
        // Beside a stack, only children that ignore it are placed by their anchors.
        if (rect && rect->IsLive() && (!stack || rect->_ignoresLayout)) rect->PutFree(area);
    }
}

// Only a new size makes the node dirty here, so a mere move doesn't arrange its children again.
void RectTransform::Put(glm::vec2 size, glm::vec2 position) {
    if (size != _size) {
        _size = size;
        _dirty = true;
    }
    glm::vec3 at = Host().LocalPosition();
    if (position != glm::vec2(at)) Host().SetLocalPosition({position, at.z});
    _placed = position;
    Solve();
}

// `topLeft` counts down from the parent's upper left corner. For a parent of 200 x 100 and a child
// of 40 x 20, both with pivots in the middle, (10, 20) gives (-90, 30) as the corner and (-70, 20)
// as the position. _position comes on top as an offset. A parent is required.
void RectTransform::PutAt(glm::vec2 topLeft, glm::vec2 size) {
    RectTransform& parent = *Parent();
    glm::vec2 corner = (glm::vec2(0, 1) - parent._pivot) * parent._size + glm::vec2(topLeft.x, -topLeft.y);
    Put(size, corner + size * (_pivot - glm::vec2(0, 1)) + _position);
}

void RectTransform::PutFree(const Rect& parent) {
    Rect area = parent;
    // Children placed freely disregard the padding, so only the safe part of the insets remains.
    // Insets go left, top, right, bottom; as y points up, the bottom one moves the origin.
    if (Parent()->_safe != glm::vec4(0)) {
        glm::vec4 inset = Parent()->Insets() - Parent()->_padding;
        area = {area.x + inset.x, area.y + inset.w, area.width - inset.x - inset.z,
                area.height - inset.y - inset.w};
    }
    glm::vec2 low = area.Min() + _anchorMin * area.Size(), high = area.Min() + _anchorMax * area.Size();
    glm::vec2 size = high - low;
    bool limited = !Parent()->_clips;  // what scrolls may be wider than its window
    // With both anchors at one point the span is 0 and _delta is the whole length. An automatic
    // axis wanting 400 in an area of 300 with a margin of 10 gets 280. The width comes first,
    // since the height is asked for at that width.
    for (int axis = 0; axis < 2; ++axis) {
        if (!_auto[axis] || Stretched(axis))
            size[axis] += _delta[axis];
        else
            size[axis] = std::min(Wanted(axis == 0 ? kUnlimited : size.x)[axis],
                                  limited ? area.Size()[axis] - 2 * _margin : kUnlimited);
    }
    // Takes over any direct move of the node before Put resets _placed, or the layout would undo
    // it.
    _position = AnchoredPosition();
    Put(size, low + (high - low) * _pivot + _position);
}

glm::vec4 RectTransform::Insets() const {
    auto* canvas = _safe != glm::vec4(0) ? Host().GetInParents<Canvas>() : nullptr;
    return canvas ? _padding + canvas->SafeInsets() * _safe : _padding;
}

Rect RectTransform::Area() const {
    ForceLayout();
    return {-_pivot.x * _size.x, -_pivot.y * _size.y, _size.x, _size.y};
}
// The same rectangle with y pointing down: with the pivot at the top and a height of 100, it runs
// from 0 to 100 instead of from -100 to 0.
Rect RectTransform::PaintArea() const {
    return {-_pivot.x * _size.x, (_pivot.y - 1) * _size.y, _size.x, _size.y};
}

// In the order bottom left, top left, top right, bottom right.
std::array<glm::vec3, 4> RectTransform::WorldCorners() const {
    glm::vec2 low = Area().Min(), high = Area().Max();
    Node& host = Host();
    return {host.ToWorld({low, 0}), host.ToWorld({low.x, high.y, 0}), host.ToWorld({high, 0}),
            host.ToWorld({high.x, low.y, 0})};
}
// The upright box around the corners, so larger than the rectangle itself when that is turned.
Rect RectTransform::WorldArea() const {
    auto corners = WorldCorners();
    glm::vec3 low = corners[0], high = low;
    for (auto& corner : corners) low = glm::min(low, corner), high = glm::max(high, corner);
    return Rect::FromCorners(low, high);
}
glm::vec2 RectTransform::ToLocal(glm::vec2 screen) const {
    ForceLayout();
    const glm::mat4& world = Host().World();
    glm::mat2 turn(world[0][0], world[0][1], world[1][0], world[1][1]);
    // A node scaled to nothing can't be inverted; infinity lies outside of its area.
    if (std::abs(glm::determinant(turn)) < 1e-9f) return glm::vec2(std::numeric_limits<float>::infinity());
    return glm::inverse(turn) * (screen - glm::vec2(world[3]));
}
bool RectTransform::Contains(glm::vec2 screen) const { return Area().Contains(ToLocal(screen)); }

// Padding, minimum size, grow, maximum width, side and safe sides are always overwritten, the
// optional fields only when given. Place comes before the lengths, which mean something else on a
// stretched axis.
void RectTransform::Apply(const Style& style) {
    SetPadding(style.Insets());
    SetMinSize(style.minSize);
    SetGrow(style.grow);
    Change(_maxWidth, style.maxWidth);
    Change(_side, style.side);
    SetSafe(style.safe);
    // A valid place takes the node out of its parent's stack.
    if (!style.at.empty()) SetIgnoresLayout(Place(style.at));
    if (style.width) SetWidth(*style.width);
    if (style.height) SetHeight(*style.height);
    if (style.offset) SetAnchoredPosition(*style.offset);
    // On stretched axes the margin replaces the delta that a width or height has just set; on
    // automatic ones PutFree uses it as a limit.
    if (!style.margin) return;
    glm::vec2 delta = _delta;
    for (int axis = 0; axis < 2; ++axis)
        if (Stretched(axis)) delta[axis] = -2 * *style.margin;
    Change(_delta, delta);
    Change(_margin, *style.margin);
}

// One element refusing in Begin hides the node with its children. An element's opacity applies to
// its own drawing, while children get the plain `alpha`.
void RectTransform::Paint(Painter& painter, float alpha) {
    for (Element* element : _elements)
        if (!element->Begin(alpha)) return;
    auto draw = [&](void (Element::*part)(Painter&)) {
        for (Element* element : _elements) {
            if (!element->IsLive() || alpha <= 0) continue;
            auto scope = painter.Save();
            painter.Alpha(alpha * element->Opacity());
            (element->*part)(painter);
        }
    };
    draw(&Element::Draw);
    if (!Host().Children().empty()) {
        auto scope = painter.Save();
        // Grows the clip by _beyond on each side. It ends with the scope, so DrawAbove isn't
        // clipped.
        if (_clips) painter.Clip(Rect::Around(PaintArea().Center(), PaintArea().Size() + 2.f * _beyond));
        for (Node* child : Host().Children())
            if (auto* rect = child->AsRect(); rect && rect->IsLive()) rect->PaintInParent(painter, alpha);
    }
    draw(&Element::DrawAbove);
}

void RectTransform::PaintInParent(Painter& painter, float alpha) {
    auto scope = painter.Save();
    const Node& host = Host();
    const glm::vec3 &at = host.LocalPosition(), &scale = host.LocalScale();
    glm::mat2 turn(scale.x, 0, 0, scale.y);
    if (host.LocalRotation() != glm::quat(1, 0, 0, 0)) {
        glm::mat3 rotation = glm::mat3_cast(host.LocalRotation());
        turn = glm::mat2(glm::vec2(rotation[0]) * scale.x, glm::vec2(rotation[1]) * scale.y);
    }
    // Turning y around negates the parts that mix the axes and the vertical shift. A quarter turn
    // takes local x to (0, 1), here (0, -1), which is up in both.
    painter.Transform({{turn[0].x, -turn[0].y}, {-turn[1].x, turn[1].y}, {at.x, -at.y}});
    // After the transform, so a pressed node shrinks or grows around its pivot.
    if (_press != 1) painter.Scale(glm::vec2(_press));
    if (_sunk > 0) painter.Translate({0, _sunk});
    Paint(painter, alpha);
}

}  // namespace Engine
