#include "engine/ui/ScrollView.h"

#include <nlohmann/json.hpp>

#include "engine/ui/Stack.h"

namespace Engine {

void ScrollView::OnJoin() {
    Host().GetOrAdd<RectTransform>();
    _content = &Host().AddChild("content");
    _content->Add<Column>();
    Control::OnJoin();
    SetDirections(false, true);
}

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
void ScrollView::Configure(const nlohmann::json& look) {
    auto scroll = look.find("scroll");
    if (scroll == look.end()) return;
    std::string way = *scroll;
    SetDirections(way != "down", way != "across");
}

float ScrollView::Unit() const { return std::max(glm::length(Host().World()[1]), 1e-6f); }
glm::vec2 ScrollView::Offset() const {
    glm::vec2 at = _content->AsRect()->AnchoredPosition();
    return {-at.x, at.y};
}
glm::vec2 ScrollView::Hidden() const {
    return glm::max(_content->AsRect()->Size() - Transform().Size(), glm::vec2(0));
}
void ScrollView::SetOffset(glm::vec2 offset) {
    if (!_horizontal) offset.x = 0;
    if (!_vertical) offset.y = 0;
    if (offset == Offset()) return;
    _content->AsRect()->SetAnchoredPosition({-offset.x, offset.y});
    OnScrolled();
    Changed.Run(NormalizedPosition());
}
glm::vec2 ScrollView::NormalizedPosition() const {
    glm::vec2 hidden = Hidden(), offset = Offset();
    return {hidden.x > 0 ? offset.x / hidden.x : 0, hidden.y > 0 ? 1 - offset.y / hidden.y : 1};
}
void ScrollView::SetNormalizedPosition(glm::vec2 position) {
    StopMovement();
    SetOffset(Hidden() * glm::vec2(position.x, 1 - position.y));
}
void ScrollView::Reveal(const RectTransform& element) {
    Rect window = Transform().WorldArea(), area = element.WorldArea();
    glm::vec2 by = glm::min(area.Min() - window.Min(), glm::vec2(0));  // hidden at the left or below
    glm::vec2 over = glm::max(area.Max() - window.Max(), glm::vec2(0));
    by = (by + over) / Unit();
    if (by == glm::vec2(0)) return;
    StopMovement();
    SetOffset(glm::clamp(Offset() + glm::vec2(by.x, -by.y), glm::vec2(0), Hidden()));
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
    SetOffset(glm::clamp(Offset() - turns * 120.f, glm::vec2(0), Hidden()));
    return true;
}

void ScrollView::OnUpdate() {
    float seconds = Loop().clock.realDelta;
    glm::vec2 offset = Offset(), hidden = Hidden();
    if (_dragged) {
        if (seconds > 0)
            _velocity = glm::mix(_velocity, (offset - _last) / seconds, std::min(seconds * 15, 1.f));
        _last = offset;
        return;
    }
    for (int axis = 0; axis < 2; ++axis) {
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
    float length = std::max(area.height * area.height / (area.height + hidden), 48.f);
    float top = std::clamp(1 - NormalizedPosition().y, 0.f, 1.f) * (area.height - length);
    painter.Rectangle({area.x + area.width - 8, area.y + top, 6, length}, _style.accent, 3);
}

void ListView::OnJoin() {
    ScrollView::OnJoin();
    _content->Get<Column>()->SetEnabled(false);
}
void ListView::Configure(const nlohmann::json& look) {
    ScrollView::Configure(look);
    SetColumns(look.value("columns", _columns));
}
void ListView::SetColumns(int columns) {
    _columns = std::max(columns, 1);
    _itemHeight = 0;
    _stale = true;
}

void ListView::Show(size_t count, Make make, Fill fill, const std::type_info& type) {
    if (_type && *_type != type) {
        for (auto& view : _views)
            if (view.component) view.component->Host().Destroy();
        _views.clear();
    }
    _type = &type;
    _make = std::move(make);
    _fill = std::move(fill);
    _count = count;
    Refresh();
}
void ListView::Refresh() {
    _stale = true;
    Place();
}

ListView::View& ListView::MakeView() {
    Node& node = _content->AddChild("item");
    node.Add<RectTransform>();
    return _views.emplace_back(View{_make(node), kNone});
}

void ListView::Place() {
    RectTransform& content = *_content->AsRect();
    glm::vec2 window = Transform().Size();
    if (!_fill || window.y <= 0) return;
    const glm::vec4& padding = content.Padding();
    float spacing = _style.spacing, width = window.x - padding.x - padding.z;
    float cell = (width - spacing * static_cast<float>(_columns - 1)) / static_cast<float>(_columns);
    if (_stale && _count > 0) {
        std::erase_if(_views, [](View& view) { return !view.component; });
        View& first = _views.empty() ? MakeView() : _views.front();
        first.component->Host().SetActive(true);
        _fill(*first.component, first.index = 0);
        _itemHeight = std::max(first.component->Host().AsRect()->PreferredSize(cell).y, 8.f);
    }
    size_t columns = static_cast<size_t>(_columns), rows = (_count + columns - 1) / columns;
    float step = _itemHeight + spacing;
    content.SetHeight(std::max(static_cast<float>(rows) * step - spacing, 0.f) + padding.y + padding.w);
    auto row = [&](float y) {
        return static_cast<size_t>(std::max((y - padding.y) / std::max(step, 1.f), 0.f));
    };
    size_t from = row(Offset().y) * columns;
    size_t to = _count == 0 ? 0 : std::min((row(Offset().y + window.y) + 1) * columns, _count);
    bool refill = std::exchange(_stale, false);
    for (View& view : _views) {
        if (!view.component || (view.index >= from && view.index < to)) continue;
        view.index = kNone;
    }
    for (size_t index = from; index < to; ++index) {
        auto shows = [&](size_t wanted) {
            return std::find_if(_views.begin(), _views.end(),
                                [&](View& view) { return view.index == wanted && view.component; });
        };
        auto view = shows(index);
        bool fresh = view == _views.end();
        if (fresh && (view = shows(kNone)) == _views.end()) {
            MakeView();
            view = _views.end() - 1;
        }
        view->index = index;
        if (fresh || refill) {
            RectTransform& rect = *view->component->Host().AsRect();
            view->component->Host().SetActive(true);
            float left = padding.x + static_cast<float>(index % columns) * (cell + spacing);
            rect.SetAnchor({0, 1});
            rect.SetPivot({0, 1});
            rect.SetSize({cell, _itemHeight});
            rect.SetAnchoredPosition({left, -padding.y - static_cast<float>(index / columns) * step});
            _fill(*view->component, index);
        }
    }
    for (View& view : _views)
        if (view.index == kNone && view.component) view.component->Host().SetActive(false);
}

void ListView::OnLateUpdate() { Place(); }

Component* ListView::ViewOf(size_t index) const {
    for (auto& view : _views)
        if (view.index == index) return view.component.Get();
    return nullptr;
}
void ListView::ScrollTo(size_t index) {
    float row = static_cast<float>(index / static_cast<size_t>(_columns));
    StopMovement();
    SetOffset(glm::min({0, row * (_itemHeight + _style.spacing)}, Hidden()));
    Place();
}

}  // namespace Engine
