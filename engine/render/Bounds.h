/*
 * Boxes along the axes, grown from points or other boxes, and rays to test them with. An empty box
 * has min above max, at the ends of the float range: the first point added then sets both ends,
 * and adding an empty box changes nothing.
 */
#pragma once

#include <glm/geometric.hpp>
#include <glm/mat4x4.hpp>

#include <limits>

namespace Engine {

struct Ray {
    glm::vec3 origin{0}, direction{0, 0, 1};
    glm::vec3 At(float distance) const { return origin + direction * distance; }
};

// A box along the axes; empty until something is added.
struct Bounds {
    glm::vec3 min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};

    static Bounds Around(const glm::vec3& center, const glm::vec3& size) {
        return {center - size * 0.5f, center + size * 0.5f};
    }

    bool IsEmpty() const { return min.x > max.x; }
    glm::vec3 Center() const { return IsEmpty() ? glm::vec3(0) : (min + max) * 0.5f; }
    glm::vec3 Size() const { return IsEmpty() ? glm::vec3(0) : max - min; }
    void Add(const glm::vec3& point) {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    void Add(const Bounds& other) {
        min = glm::min(min, other.min);
        max = glm::max(max, other.max);
    }
    // The box around this one after the transform.
    Bounds Transformed(const glm::mat4& matrix) const {
        if (IsEmpty()) return *this;
        glm::vec3 half = Size() * 0.5f, reach(0);
        // The columns say where the axes go; their absolute parts add up to the new reach. Half
        // sizes (1, 2, 3) turned a quarter about z give (2, 1, 3).
        for (int axis = 0; axis < 3; ++axis) reach += glm::abs(glm::vec3(matrix[axis])) * half[axis];
        glm::vec3 center(matrix * glm::vec4(Center(), 1));
        return {center - reach, center + reach};
    }
    bool Hit(const Ray& ray, float within = std::numeric_limits<float>::max()) const {
        if (IsEmpty()) return false;
        const glm::vec3 low = min - ray.origin, high = max - ray.origin;
        // Starting at 0 leaves out boxes behind the ray and lets one that begins inside hit.
        float enter = 0;
        for (int axis = 0; axis < 3; ++axis) {
            const float way = ray.direction[axis];
            // Parallel to these two faces the ray can hit only if its origin lies between them,
            // and there is nothing to divide by.
            if (way == 0) {
                if (low[axis] > 0 || high[axis] < 0) return false;
                continue;
            }
            enter = glm::max(enter, glm::min(low[axis] / way, high[axis] / way));
            within = glm::min(within, glm::max(low[axis] / way, high[axis] / way));
        }
        return enter <= within;
    }
};

}  // namespace Engine
