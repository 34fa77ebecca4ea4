#include "runtime/math/Triangulator.h"

#include "runtime/math/MathExt.h"

namespace Orvex::Triangulator {
namespace {

float Cross(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
    return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x);
}

// True when the corner b sticks out and no other remaining point lies in its triangle.
bool Snip(std::span<const glm::vec3> points, const std::vector<uint32_t>& left, size_t u, size_t v,
          size_t w) {
    const glm::vec3 &a = points[left[u]], &b = points[left[v]], &c = points[left[w]];
    if (Cross(a, b, c) <= 0) return false;
    for (size_t i = 0; i < left.size(); ++i) {
        if (i == u || i == v || i == w) continue;
        const glm::vec3& p = points[left[i]];
        if (Cross(b, c, p) >= 0 && Cross(c, a, p) >= 0 && Cross(a, b, p) >= 0) return false;
    }
    return true;
}

}  // namespace

std::vector<uint32_t> Triangulate(std::span<glm::vec3> points, const glm::vec3& normal) {
    glm::quat flat = MathExt::RotationBetween(normal, MathExt::kUp);
    for (glm::vec3& point : points)
        point = flat * MathExt::ProjectPointOnPlane({normal, glm::vec3(0)}, point);

    std::vector<uint32_t> triangles;
    if (points.size() < 3) return triangles;
    triangles.reserve((points.size() - 2) * 3);

    float area = 0;
    for (size_t p = points.size() - 1, q = 0; q < points.size(); p = q++)
        area += points[p].x * points[q].z - points[q].x * points[p].z;
    std::vector<uint32_t> left(points.size());
    std::iota(left.begin(), left.end(), 0);
    if (!(area > 0)) std::reverse(left.begin(), left.end());

    size_t tries = 2 * left.size(), v = left.size() - 1;
    while (left.size() > 2) {
        if (tries-- == 0) return triangles;
        size_t u = v < left.size() ? v : 0;
        v = u + 1 < left.size() ? u + 1 : 0;
        size_t w = v + 1 < left.size() ? v + 1 : 0;
        if (!Snip(points, left, u, v, w)) continue;
        triangles.insert(triangles.end(), {left[u], left[v], left[w]});
        left.erase(left.begin() + v);
        tries = 2 * left.size();
    }
    std::reverse(triangles.begin(), triangles.end());
    return triangles;
}

}  // namespace Orvex::Triangulator
