/*
 * A rectangle as a corner and a size in floats, whose operations return new rectangles; Inset by
 * more than half a side makes that side negative, which IsEmpty counts as empty.
 */
#pragma once

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace Engine {

// x and y name the corner with the smallest coordinates: in drawing, where y grows downwards, the top left.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static Rect FromCorners(glm::vec2 a, glm::vec2 b) {
        glm::vec2 low = glm::min(a, b), high = glm::max(a, b);
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
    static Rect Around(glm::vec2 center, glm::vec2 size) {
        return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
    }

    glm::vec2 Min() const { return {x, y}; }
    glm::vec2 Max() const { return {x + width, y + height}; }
    glm::vec2 Size() const { return {width, height}; }
    glm::vec2 Center() const { return {x + width / 2, y + height / 2}; }
    bool IsEmpty() const { return !(width > 0 && height > 0); }
    // The right and lower edges lie outside, so of two rectangles side by side only one holds a
    // point on their shared edge.
    bool Contains(glm::vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    bool Overlaps(const Rect& r) const {
        return x < r.x + r.width && r.x < x + width && y < r.y + r.height && r.y < y + height;
    }
    Rect Inset(float by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
    Rect Moved(glm::vec2 by) const { return {x + by.x, y + by.y, width, height}; }
    Rect Intersected(const Rect& r) const {
        // Keeping the high corner from falling below the low one gives size 0 instead of a
        // negative size where the two are apart.
        glm::vec2 low = glm::max(Min(), r.Min()), high = glm::max(low, glm::min(Max(), r.Max()));
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
    bool operator==(const Rect&) const = default;
};

}  // namespace Engine
