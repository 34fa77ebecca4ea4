/*
 * Measures and places a node's children as a row, a column, several columns or a grid. The rows
 * and columns work on each child's _share: first the length it wants along the axis, then, after
 * Share, the length it gets. Measure only reports a size, while Arrange hands out rectangles
 * through PutAt. _share and _settled are scratch values that the next pass overwrites. A grid uses
 * neither, and does both jobs in Place.
 */
#include "engine/ui/Stack.h"

#include <nlohmann/json.hpp>

#include "engine/ui/Style.h"

namespace Engine {

namespace {
constexpr float kUnlimited = std::numeric_limits<float>::infinity();
}

void Stack::SetSpacing(float spacing) {
    _spacing = spacing;
    Transform().Invalidate();
}
void Stack::SetAlign(float align) {
    _align = align;
    Transform().Invalidate();
}

// Another word than these three makes at() throw; without the field the alignment stays.
void Stack::Configure(const nlohmann::json& look) {
    static const std::map<std::string, float> kWords = {{"start", 0.f}, {"center", 0.5f}, {"end", 1.f}};
    if (auto pack = look.find("pack"); pack != look.end()) SetAlign(kWords.at(*pack));
}

// Visits in child order, leaving out nodes without a rectangle and those that Takes() turns down.
// Measuring and placing both go through here, so they agree on who counts.
template <class F>
void Stack::ForEach(F visit) const {
    for (Node* child : Host().Children())
        if (auto* rect = child->AsRect(); rect && rect->Takes()) visit(*rect);
}

glm::vec2 Stack::Around() const {
    glm::vec4 padding = Transform().Insets();
    return {padding.x + padding.z, padding.y + padding.w};
}

// Every child's share along the axis starts as what it wants and ends as what it gets.
void Stack::Share(float room, int axis) const {
    int count = 0;
    float sum = 0, grow = 0;
    bool anyGrows = false;
    ForEach([&](RectTransform& rect) {
        // An empty child that doesn't grow takes no spacing either.
        if (rect._share <= 0 && rect._grow[axis] <= 0) return;
        sum += rect._share;
        ++count;
        anyGrows |= rect._grow[axis] > 0 && !rect.Fixed(axis);
    });
    room -= _spacing * static_cast<float>(std::max(count - 1, 0));
    if (room == kUnlimited || std::abs(room - sum) < 0.01f) return;
    // Those who want more than an equal share keep it when there is room; when there is none, those who want
    // less do.
    bool more = room > sum;
    auto weight = [&](RectTransform& rect) { return more ? rect._grow[axis] : 1.f; };
    ForEach([&](RectTransform& rect) {
        // Fixed children keep their length. Those that don't grow keep it too, except in a row
        // that is too narrow and has nobody flexible that grows: there they shrink together.
        rect._settled = rect.Fixed(axis) || (rect._grow[axis] <= 0 && (more || anyGrows || axis == 1));
        if (rect._settled)
            room -= rect._share;
        else
            grow += weight(rect);
    });
    // Each round settles the children on the far side of the level and shares the rest anew. Wants
    // of 200, 50 and 20 in a room of 300, equal weights, no spacing: the level is 100, so 200
    // stays; the others share 100 and get 50 each. Wants of 100, 60 and 20 in 150: 20 settles at
    // level 50, 60 at level 65, and the first gets 70.
    for (bool again = true; again && grow > 0;) {
        again = false;
        float level = std::max(room, 0.f) / grow;
        ForEach([&](RectTransform& rect) {
            if (rect._settled || (rect._share > level * weight(rect)) != more) return;
            rect._settled = again = true;
            room -= rect._share;
            grow -= weight(rect);
        });
    }
    if (grow <= 0) return;
    ForEach([&](RectTransform& rect) {
        if (!rect._settled) rect._share = std::max(room, 0.f) / grow * weight(rect);
    });
}

glm::vec2 Stack::Measure(float width) {
    glm::vec2 around = Around(), size(0);
    float inner = width - around.x;
    // In a row the widths must be settled first, because a child's height can depend on the width
    // it gets.
    if (_axis == 0) {
        ForEach([&](RectTransform& rect) { rect._share = rect.Wanted(kUnlimited).x; });
        Share(inner, 0);
    }
    ForEach([&](RectTransform& rect) {
        glm::vec2 wanted = rect.Wanted(_axis == 0 ? rect._share : inner);
        if (_axis == 0) wanted.x = rect._share;
        if (wanted[_axis] <= 0) return;
        if (size[_axis] > 0) size[_axis] += _spacing;
        size[_axis] += wanted[_axis];
        size[1 - _axis] = std::max(size[1 - _axis], wanted[1 - _axis]);
    });
    return size + around;
}

void Stack::Arrange(glm::vec2 size) {
    glm::vec4 padding = Transform().Insets();
    glm::vec2 start(padding.x, padding.y), inner = size - Around();
    int columns = 1, across = 1 - _axis;
    float width = inner.x;
    // Adds columns until the children fit or the limit is reached. Heights are asked for again
    // each time, since narrower columns can make them change.
    for (;; ++columns) {
        width = (inner.x - _spacing * static_cast<float>(columns - 1)) / static_cast<float>(columns);
        ForEach([&](RectTransform& rect) {
            rect._share = _axis == 0 ? rect.Wanted(kUnlimited).x : rect.Wanted(width).y;
        });
        if (columns >= _mostColumns) break;
        int needed = 1;
        float down = 0;
        ForEach([&](RectTransform& rect) {
            if (rect._share <= 0) return;
            // Five children of 100 with spacing 10 in a height of 300 go two to a column, so three
            // are needed. One taller than the whole column still gets in, as down is 0 there; the
            // 1 allows for rounding.
            if (down > 0 && down + rect._share > inner.y + 1) ++needed, down = 0;
            down += rect._share + _spacing;
        });
        if (needed <= columns) break;
    }
    if (columns == 1) Share(inner[_axis], _axis);

    // Starts with one spacing extra because each child takes one off, the last included: 500 + 10
    // - 110 - 160 leaves 240 for children of 100 and 150.
    float free = inner[_axis] + _spacing;
    ForEach([&](RectTransform& rect) { free -= rect._share > 0 ? rect._share + _spacing : 0; });
    if (columns == 1 && free > 0) start[_axis] += free * _align;
    glm::vec2 room = inner, at = start;
    if (_axis == 1) room.x = width;
    ForEach([&](RectTransform& rect) {
        // Has to break where the count above did, or the children would need another number of
        // columns than was settled on.
        if (columns > 1 && rect._share > 0 && at.y > start.y && at.y + rect._share > start.y + inner.y + 1)
            at = {at.x + width + _spacing, start.y};
        glm::vec2 wanted = rect.Wanted(_axis == 0 ? rect._share : width), place = at;
        wanted[_axis] = rect._share;
        // Across the axis a child that grows fills the room, and the others take what they want,
        // cut to the room.
        if (rect._grow[across] > 0 && !rect.Fixed(across)) wanted[across] = room[across];
        wanted[across] = std::min(wanted[across], room[across]);
        place[across] += (room[across] - wanted[across]) * (_axis == 1 ? rect._side : 0.5f);
        rect.PutAt(place, wanted);
        if (rect._share > 0) at[_axis] += rect._share + _spacing;
    });
}

void Grid::SetColumns(int columns) {
    // Place divides by the number of columns, so it is at least 1.
    _columns = std::max(columns, 1);
    Transform().Invalidate();
}
void Grid::Configure(const nlohmann::json& look) {
    if (auto columns = look.find("columns"); columns != look.end()) SetColumns(*columns);
}

// Returns the height with padding, and moves children only if `put` is set. A width of 640 with 20
// of padding on either side, spacing 30 and three columns gives cells of (640 - 40 - 60) / 3 =
// 180.
float Grid::Place(float width, bool put) const {
    glm::vec4 padding = Transform().Insets();
    float cell =
        (width - Around().x - _spacing * static_cast<float>(_columns - 1)) / static_cast<float>(_columns);
    float top = padding.y, height = 0;
    int column = 0;
    auto& children = Host().Children();
    // A row is as high as its highest cell.
    for (size_t i = 0, first = 0; i <= children.size(); ++i) {
        // The round after the last child has no rectangle and serves to finish the last row.
        RectTransform* rect = i < children.size() ? children[i]->AsRect() : nullptr;
        if (i < children.size() && !(rect && rect->Takes())) continue;
        if (rect && column < _columns) {
            height = std::max(height, rect->Wanted(cell).y);
            ++column;
            continue;
        }
        // The row is complete and its height known, so its children can be placed now. The current
        // child then opens the next row.
        int place = 0;
        for (; put && first < i; ++first) {
            auto* done = children[first]->AsRect();
            if (!done || !done->Takes()) continue;
            glm::vec2 size(cell, height);
            // A fixed length wins over the cell's, and the child is centred in the cell.
            for (int axis = 0; axis < 2; ++axis)
                if (done->Fixed(axis)) size[axis] = done->_delta[axis];
            float left = padding.x + static_cast<float>(place++) * (cell + _spacing);
            done->PutAt({left + (cell - size.x) / 2, top + (height - size.y) / 2}, size);
        }
        first = i;
        if (height > 0) top += height + _spacing;
        height = rect ? rect->Wanted(cell).y : 0;
        column = 1;
    }
    // Takes off the spacing after the last row; with no rows the padding alone remains.
    return std::max(top - _spacing, padding.y) + padding.w;
}

glm::vec2 Grid::Measure(float width) {
    if (width == kUnlimited) {
        float widest = 0;
        ForEach([&](RectTransform& rect) { widest = std::max(widest, rect.Wanted(width).x); });
        // The reverse of the cell formula in Place, so that each cell comes out as wide as the
        // widest child.
        width = (widest + _spacing) * static_cast<float>(_columns) - _spacing + Around().x;
    }
    return {width, Place(width, false)};
}
void Grid::Arrange(glm::vec2 size) { Place(size.x, true); }

}  // namespace Engine
