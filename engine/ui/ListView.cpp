/*
 * Shows any number of items with a small pool of views, by working out which rows lie in the
 * window of the scroll view and lending views to just those. Place does this work, at once after
 * Show, Update and Refresh or else in the late update; a view whose index is kNone is free for
 * reuse. _stale asks the next Place to fill again what is in sight. With equal rows, item 0 is
 * measured for all of them; with own heights, _heights and their running sums in _tops are
 * corrected as rows come into sight.
 */
#include "engine/ui/ListView.h"

#include <nlohmann/json.hpp>
#include <numeric>

namespace Engine {

// A field that isn't there changes nothing, and "ownHeights" can only switch the mode on. A value
// of the wrong type throws, which Layouts reports.
void ListSection::Configure(const nlohmann::json& look) {
    Stack::Configure(look);
    SetColumns(look.value("columns", static_cast<int>(_columns)));
    if (look.value("ownHeights", false)) SetOwnHeights();
}
// At least 1, because Rows, TopOf and CellWidth divide by it.
void ListSection::SetColumns(int columns) {
    _columns = std::max(columns, 1);
    _stale = true;
}

// Forgets what was measured. _count has to be right before the call, and AddUp has to follow,
// since Measure reads _tops.back().
void ListSection::SetOwnHeights() {
    _ownHeights = true;
    _heights.assign(_count, 0);
    AddUp();
    _stale = true;
}

// Views of the same class are switched off and kept for the new items; for another class they are
// destroyed, as `fill` casts to the class it was made for.
void ListSection::Show(size_t count, Make make, Fill fill, const std::type_info& type) {
    const bool fit = _type && *_type == type;
    for (View& view : _views) {
        Free(view);
        if (view.component && !fit) view.component->Host().Destroy();
    }
    if (!fit) _views.clear();
    _type = &type;
    _make = std::move(make);
    _fill = std::move(fill);
    _count = count;
    if (_ownHeights) SetOwnHeights();
    Refresh();
}
// `above` may not exceed `count`. With own heights {30, 40}, Update(5, 2) gives {0, 0, 30, 40, 0},
// where 0 means still to be measured. The scroll view then follows by the room the new items take,
// and the indices of lent views move along, so each keeps its item.
void ListSection::Update(size_t count, size_t above) {
    if (_ownHeights) {
        _heights.insert(_heights.begin(), above, 0);
        _heights.resize(count);
        AddUp();
    }
    if (auto* scroll = Host().GetInParents<ScrollView>()) scroll->Follow(TopOf(above) - TopOf(0));
    for (View& view : _views)
        if (view.index != kNone && (view.index += above) >= count) Free(view);
    _count = count;
    Refresh();
}
// Without a size or while not live, Place returns early and leaves _stale set, so a later update
// catches up.
void ListSection::Refresh() {
    _stale = true;
    Place();
}

// For a width of 340, 20 of it around, a spacing of 10 and 3 columns: (340 - 20 - 20) / 3 = 100.
float ListSection::CellWidth(float width) const {
    const auto columns = static_cast<float>(_columns);
    return (width - Around().x - _spacing * (columns - 1)) / columns;
}
float ListSection::HeightOf(size_t index) const {
    return _ownHeights && _heights[index] > 0 ? _heights[index] : _itemHeight;
}
// Includes the inset at the top, so callers subtract TopOf(0) where they need the distance between
// rows.
float ListSection::TopOf(size_t index) const {
    const float rows = static_cast<float>(index / _columns);
    return Transform().Insets().y + (_ownHeights ? _tops[index] : rows * (_itemHeight + _spacing));
}
// _tops has one entry more than _heights, the last being the end of all rows plus a spacing.
// Heights {30, 0} with an _itemHeight of 20 and a spacing of 10 give 0, 40, 70. It must run again
// when a height or _itemHeight changes.
void ListSection::AddUp() {
    _tops.assign(1, 0);
    for (size_t index = 0; index < _heights.size(); ++index)
        _tops.push_back(_tops.back() + HeightOf(index) + _spacing);
}

// The spacing after the last row doesn't count, and an empty list would go below zero without the
// max.
glm::vec2 ListSection::Measure(float) {
    const float rows = static_cast<float>(Rows());
    const float all = _ownHeights ? _tops.back() : rows * (_itemHeight + _spacing);
    return Around() + glm::vec2(0, std::max(all - _spacing, 0.f));
}
void ListSection::Arrange(glm::vec2 size) {
    const float cell = CellWidth(size.x), left = Transform().Insets().x;
    for (View& view : _views)
        if (view.component && view.index != kNone)
            view.component->Host().AsRect()->PutAt(
                {left + static_cast<float>(view.index % _columns) * (cell + _spacing), TopOf(view.index)},
                {cell, HeightOf(view.index)});
}

// The one that shows the item, else one that is free.
ListSection::View& ListSection::ViewFor(size_t index) {
    // First the view that has the item, so it needn't be filled again, then a free one. The
    // reference holds until the next call, which may grow the vector.
    for (size_t wanted : {index, kNone})
        for (View& view : _views)
            if (view.index == wanted) return view;
    Node& node = Host().AddChild("item");
    node.Add<RectTransform>();
    return _views.emplace_back(View{_make(node), kNone});
}
void ListSection::Lend(View& view, size_t index) {
    view.index = index;
    Component& component = *view.component;
    component.Host().SetActive(true);
    _fill(component, index);
}

void ListSection::Free(View& view) {
    view.index = kNone;
    if (view.component) view.component->Host().SetActive(false);
}

void ListSection::Place() {
    RectTransform& rect = Transform();
    if (!_fill || !IsLive() || rect.Size().x <= 0) return;
    std::erase_if(_views, [](View& view) { return !view.component; });
    const float cell = CellWidth(rect.Size().x);
    // The exchange stands first so that _stale is cleared even when the width has changed too.
    const bool refill = std::exchange(_stale, false) || cell != _cellWidth;
    _cellWidth = cell;
    if (_ownHeights) return PlaceOwnHeights(cell, refill);
    // Item 0 sets the height of all rows, even when it is out of sight. At least 8, so that an
    // empty row can't put an endless number into the window.
    if (refill && _count > 0) {
        View& first = ViewFor(0);
        Lend(first, 0);
        _itemHeight = std::max(first.component->Host().AsRect()->PreferredSize(cell).y, 8.f);
    }
    if (refill) rect.Invalidate();

    size_t from = 0, to = Rows();
    if (auto* scroll = Host().GetInParents<ScrollView>()) {
        const Rect window = scroll->Transform().WorldArea(), area = rect.WorldArea();
        const float unit = std::max(Host().WorldScale().y, 1e-6f);
        // World y points up. With rows of 50, a spacing of 10 and 2 columns, a window from 130 to
        // 430 below the first row gives rows 2 to 8, thus items 4 to 15. The clamp also keeps the
        // casts below from seeing negative numbers.
        const auto rowsAbove = [&](float y) {
            const float rows = ((area.Max().y - y) / unit - TopOf(0)) / (_itemHeight + _spacing);
            return std::clamp(rows, 0.f, static_cast<float>(Rows()));
        };
        from = static_cast<size_t>(rowsAbove(window.Max().y));
        to = static_cast<size_t>(std::ceil(rowsAbove(window.Min().y)));
    }
    from *= _columns;
    to = std::min(to * _columns, _count);

    // Freed before the loop below, so that it can reuse these views instead of making new ones.
    for (View& view : _views)
        if (view.index != kNone && (view.index < from || view.index >= to)) Free(view);
    for (size_t index = from; index < to; ++index) {
        View& view = ViewFor(index);
        // Item 0 was filled above when its height was measured.
        if (view.index != index || (refill && index > 0)) Lend(view, index);
    }
}

// What a row turns out to need moves its neighbours, so that others come into sight.
void ListSection::PlaceOwnHeights(float width, bool refill) {
    constexpr int kMostPasses = 5;
    RectTransform& rect = Transform();
    if (refill) rect.Invalidate();
    auto* scroll = Host().GetInParents<ScrollView>();
    for (int pass = 0; pass < kMostPasses; ++pass) {
        float top = 0, bottom = std::numeric_limits<float>::max();  // of what is in sight
        if (scroll) {
            const Rect window = scroll->Transform().WorldArea(), area = rect.WorldArea();
            const float unit = std::max(Host().WorldScale().y, 1e-6f);
            top = (area.Max().y - window.Max().y) / unit - rect.Insets().y;
            bottom = (area.Max().y - window.Min().y) / unit - rect.Insets().y;
        }
        // The last row that starts at or above the upper edge: with tops 0, 40, 70 and an edge at
        // 50 it is row 1.
        const auto below = std::upper_bound(_tops.begin(), _tops.end(), std::max(top, 0.f));
        const size_t from = static_cast<size_t>(std::max<ptrdiff_t>(below - _tops.begin() - 1, 0));
        size_t to = from, stays = kNone;
        bool grew = false;
        // The step runs after the body, so it already uses the height just measured.
        for (float at = _tops[from]; to < _count && at < bottom; at += HeightOf(to++) + _spacing) {
            View& view = ViewFor(to);
            // The first row that was in sight before is the anchor, whose place on the screen must
            // not change.
            if (view.index == to && stays == kNone) stays = to;
            if (view.index == to && !refill) continue;
            Lend(view, to);
            const float height = std::max(view.component->Host().AsRect()->PreferredSize(width).y, 8.f);
            grew |= std::exchange(_heights[to], height) != height;
        }
        refill = false;
        for (View& view : _views)
            if (view.index != kNone && (view.index < from || view.index >= to)) Free(view);
        if (!grew) return;
        // Rows nobody has seen count with the average of the measured ones. Something grew, so
        // `to` is beyond `from` here.
        if (pass == 0) _itemHeight = std::accumulate(&_heights[from], &_heights[to], 0.f) / float(to - from);
        // Read before AddUp replaces the sums. If the anchor moves from 200 to 230, the scroll
        // view follows by 30.
        const float before = _tops[stays == kNone ? from : stays];
        AddUp();
        rect.Invalidate();
        if (scroll) scroll->Follow(_tops[stays == kNone ? from : stays] - before);
    }
}

Component* ListSection::ViewOf(size_t index) const {
    for (auto& view : _views)
        if (view.index == index) return view.component.Get();
    return nullptr;
}

void ListView::Configure(const nlohmann::json& look) {
    ScrollView::Configure(look);
    _section->Configure(look);
}
// The first round always places the rows, which may change heights and so the target. Later rounds
// end once the target is where the list already stands.
void ListView::ScrollTo(size_t index) {
    StopMovement();
    constexpr int kMostTries = 5;  // rows on the way may turn out to have other heights
    for (int i = 0; i < kMostTries; ++i) {
        const glm::vec2 to = glm::min({0, _section->TopOf(index) - _section->TopOf(0)}, Hidden());
        if (i && to == Offset()) return;
        SetOffset(to);
        _section->Place();
    }
}

}  // namespace Engine
