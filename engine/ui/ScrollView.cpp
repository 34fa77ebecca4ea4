/*
 * Scrolls by moving a content node inside a clipped window; the offset is read back from that
 * node's anchored position and has no field of its own. Drags, the wheel, glides and jumps all end
 * in SetOffset, which zeroes a locked axis and runs Changed. While a finger drags, OnUpdate only
 * measures the speed; after that it carries the content on and pulls it back from beyond its ends.
 * OnJoin has to come first, since it creates the content.
 */
#include "engine/ui/ScrollView.h"

#include <nlohmann/json.hpp>

#include "engine/ui/Stack.h"

namespace Engine {

void ScrollView::OnJoin() {
    Host().GetOrAdd<RectTransform>();
    _content = &Host().AddChild("content");
    MakeContent(*_content);
    Control::OnJoin();
    SetDirections(false, true);
}

void ScrollView::MakeContent(Node& content) { content.Add<Column>(); }

// The pivot in the top left corner lets the anchored position serve as the offset. Along a
// scrolling axis both anchors meet at the start, so the content may outgrow the window; along the
// other they span it.
void ScrollView::SetDirections(bool horizontal, bool vertical) {
    _horizontal = horizontal;
    _vertical = vertical;
    Transform().SetClips(true, {horizontal ? 0 : 32, vertical ? 0 : 32});
    RectTransform& content = *_content->AsRect();
    content.SetPivot({0, 1});
    content.SetAnchors({0, vertical ? 1 : 0}, {horizontal ? 0 : 1, 1});
    content.SetAutoSize();
}
void ScrollView::SetStyle(const Style& style) {
    Control::SetStyle(style);
    _content->AsRect()->SetPadding(style.padding);
    if (auto* stack = _content->Get<Stack>()) stack->SetSpacing(style.spacing);
}
// "down" and "across" each switch off the other direction; another word leaves both on.
void ScrollView::Configure(const nlohmann::json& look) {
    auto scroll = look.find("scroll");
    if (scroll == look.end()) return;
    std::string way = *scroll;
    SetDirections(way != "down", way != "across");
}

glm::vec2 ScrollView::Measure(float width) {
    return _content->AsRect()->PreferredSize(_horizontal ? std::numeric_limits<float>::infinity() : width);
}

float ScrollView::Unit() const { return std::max(Host().WorldScale().y, 1e-6f); }
glm::vec2 ScrollView::Offset() const {
    glm::vec2 at = _content->AsRect()->AnchoredPosition();
    return {-at.x, at.y};
}
glm::vec2 ScrollView::Hidden() const {
    return glm::max(_content->AsRect()->Size() - Transform().Size(), glm::vec2(0));
}
// Doesn't clamp to the ends, so a drag can pull past them. An unchanged offset returns early,
// which keeps OnUpdate from running Changed in every frame at rest.
void ScrollView::SetOffset(glm::vec2 offset) {
    if (!_horizontal) offset.x = 0;
    if (!_vertical) offset.y = 0;
    if (offset == Offset()) return;
    _content->AsRect()->SetAnchoredPosition({-offset.x, offset.y});
    Changed.Run(NormalizedPosition());
}
// With 400 hidden and an offset of 100 down, y is 1 - 100 / 400 = 0.75. Content that fits gives
// (0, 1) instead of a division by zero.
glm::vec2 ScrollView::NormalizedPosition() const {
    glm::vec2 hidden = Hidden(), offset = Offset();
    return {hidden.x > 0 ? offset.x / hidden.x : 0, hidden.y > 0 ? 1 - offset.y / hidden.y : 1};
}
void ScrollView::StopMovement() {
    _velocity = {0, 0};
    _glide.Kill();
}
void ScrollView::SetNormalizedPosition(glm::vec2 position) {
    StopMovement();
    SetOffset(Hidden() * glm::vec2(position.x, 1 - position.y));
}
void ScrollView::Reveal(const RectTransform& element) {
    Rect window = Transform().WorldArea(), area = element.WorldArea();
    glm::vec2 by = glm::min(area.Min() - window.Min(), glm::vec2(0));  // hidden at the left or below
    // Hidden at the right or above. An element that sticks out 50 pixels below gives by.y = -50,
    // which raises the offset by 50 pixels' worth of units.
    glm::vec2 over = glm::max(area.Max() - window.Max(), glm::vec2(0));
    by = (by + over) / Unit();
    if (by == glm::vec2(0)) return;
    StopMovement();
    SetOffset(glm::clamp(Offset() + glm::vec2(by.x, -by.y), glm::vec2(0), Hidden()));
}
void ScrollView::ScrollToTop(const RectTransform& element, float seconds) {
    ScrollUp(Transform().WorldArea().Max().y - element.WorldArea().Max().y, seconds);
}
void ScrollView::ScrollToCenter(const RectTransform& element, float seconds) {
    ScrollUp(Transform().WorldArea().Center().y - element.WorldArea().Center().y, seconds);
}
void ScrollView::ScrollUp(float pixels, float seconds) {
    StopMovement();
    const float from = Offset().y, to = std::clamp(from + pixels / Unit(), 0.f, Hidden().y);
    // Reads the x offset anew at each step, so a glide changes only y.
    const auto scroll = [this](float y) { SetOffset({Offset().x, y}); };
    if (seconds > 0)
        _glide = Animate(*this, from, to, seconds, scroll).SetEase(Ease::InOutQuad);
    else
        scroll(to);
}

// Moves _last along with the content; otherwise OnUpdate would take the jump for speed of the
// finger.
void ScrollView::Follow(float height) {
    _last.y += height;
    SetOffset(Offset() + glm::vec2(0, height));
}

bool ScrollView::TakesDrag(const Touch& touch) const {
    glm::vec2 moved = glm::abs(touch.Moved());
    return moved.y >= moved.x ? _vertical : _horizontal;
}
void ScrollView::OnDragBegin(const Touch& touch) {
    _dragged = true;
    _last = Offset();
    StopMovement();
    DragBegan.Run(touch);
}
void ScrollView::OnDrag(const Touch& touch) {
    glm::vec2 offset = Offset(), hidden = Hidden(), by = touch.Delta() / Unit() * glm::vec2(-1, 1);
    for (int axis = 0; axis < 2; ++axis)  // gives way beyond its ends
        if (offset[axis] < 0 || offset[axis] > hidden[axis]) by[axis] *= 0.4f;
    SetOffset(offset + by);
    Dragged.Run(touch);
}
void ScrollView::OnDragEnd(const Touch& touch) {
    _dragged = false;
    DragEnded.Run(touch);
}
bool ScrollView::OnWheel(glm::vec2 turns) {
    if (!_vertical) turns = {-turns.y, 0};
    glm::vec2 before = Offset(), to = glm::clamp(before - turns * 120.f, glm::vec2(0), Hidden());
    if (to == before) return false;
    StopMovement();
    SetOffset(to);
    return true;
}

void ScrollView::OnUpdate() {
    float seconds = Loop().clock.realDelta;
    glm::vec2 offset = Offset(), hidden = Hidden();
    if (_dragged) {
        // A frame without duration would divide by zero. At 1/60 s a quarter of the new speed is
        // mixed in (15 / 60), which smooths uneven touches.
        if (seconds > 0)
            _velocity = glm::mix(_velocity, (offset - _last) / seconds, std::min(seconds * 15, 1.f));
        _last = offset;
        return;
    }
    for (int axis = 0; axis < 2; ++axis) {
        // Zero inside the ends. Beyond them the excess shrinks exponentially with time, so the
        // frame rate hardly matters: 100 units lose about 18 in 1/60 s. Under half a unit it
        // snaps, as the decay alone would not arrive.
        float over = offset[axis] - std::clamp(offset[axis], 0.f, hidden[axis]);
        if (over != 0) {
            offset[axis] -= std::abs(over) < 0.5f ? over : over * (1 - std::exp(-12 * seconds));
            _velocity[axis] *= std::exp(-20 * seconds);
        }
        offset[axis] += _velocity[axis] * seconds;
        _velocity[axis] *= std::exp(-2 * seconds);
        if (std::abs(_velocity[axis]) < 10) _velocity[axis] = 0;
    }
    SetOffset(offset);
}

void ScrollView::DrawAbove(Painter& painter) {
    float hidden = Hidden().y;
    if (!_vertical || hidden <= 0) return;
    Rect area = Transform().PaintArea();
    // A window of 600 with 1800 hidden gets a bar of 600 * 600 / 2400 = 150, which travels the
    // other 450. The clamp below keeps it in place while the content is pulled past an end.
    float length = std::max(area.height * area.height / (area.height + hidden), 48.f);
    float top = std::clamp(1 - NormalizedPosition().y, 0.f, 1.f) * (area.height - length);
    painter.Rectangle({area.x + area.width + 10, area.y + top, 8, length}, _style.accent, 4);
}

}  // namespace Engine
