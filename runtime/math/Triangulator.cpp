/*
 * Cuts a simple outline into triangles by ear clipping. Triangulate flattens the points onto the
 * xz plane, finds which way they run and builds a Ring that is walked with positive turns. It then
 * asks IsEar for each corner in turn and removes ears with Cut until two corners are left. The
 * Ring keeps a grid of the points, so that an ear test looks only at nearby corners.
 */
#include "runtime/math/Triangulator.h"

#include "runtime/math/MathExt.h"

namespace Orvex::Triangulator {
namespace {

// Twice the signed area of the triangle on x and z; positive when a, b, c turn from +x towards +z.
// (0,0), (1,0), (0,1) gives 1.
float Cross(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
    return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x);
}

// What is left of the outline, as a ring. Only corners that don't stick out can lie in somebody's ear; they
// are found by their place.
class Ring {
public:
    Ring(std::span<const glm::vec3> points, bool backwards) : _points(points), _corners(points.size()) {
        const auto count = uint32_t(points.size());
        for (uint32_t i = 0; i < count; ++i) {
            // Running backwards swaps the two links, so a walk along `next` turns the same way for
            // either outline.
            const uint32_t after = i + 1 < count ? i + 1 : 0;
            (backwards ? _corners[after].next : _corners[i].next) = backwards ? i : after;
            (backwards ? _corners[i].previous : _corners[after].previous) = backwards ? after : i;
        }
        for (uint32_t i = 0; i < count; ++i) Judge(i);
        Sort();
    }

    uint32_t Next(uint32_t corner) const { return _corners[corner].next; }

    // True when the corner sticks out and no other lies in its triangle.
    bool IsEar(uint32_t corner) const {
        const auto [u, w, blunt] = _corners[corner];
        if (blunt) return false;
        const glm::vec3 &a = _points[u], &b = _points[corner], &c = _points[w];
        const glm::ivec2 low = CellOf(glm::min(a, glm::min(b, c))),
                         high = CellOf(glm::max(a, glm::max(b, c)));
        for (int row = low.y; row <= high.y; ++row) {
            // Cells of a row are contiguous in `_sorted`, so one range from the first column to
            // the last covers them all. The extra entry at the end of `_starts` serves the last
            // cell.
            const uint32_t end = _starts[row * _side + high.x + 1];
            for (uint32_t i = _starts[row * _side + low.x]; i < end; ++i) {
                const uint32_t other = _sorted[i];
                if (!_corners[other].blunt || other == u || other == w) continue;
                const glm::vec3& p = _points[other];
                // A corner on the triangle's edge counts as inside and blocks the ear.
                if (Cross(b, c, p) >= 0 && Cross(c, a, p) >= 0 && Cross(a, b, p) >= 0) return false;
            }
        }
        return true;
    }

    void Cut(uint32_t corner) {
        const auto [u, w, blunt] = _corners[corner];
        _corners[u].next = w;
        _corners[w].previous = u;
        // The corner stays in `_sorted`; without this IsEar would still find it. Only its two
        // neighbours have new angles, so only they are judged again.
        _corners[corner].blunt = false;
        Judge(u);
        Judge(w);
    }

private:
    struct Corner {
        uint32_t previous = 0, next = 0;
        bool blunt = false;
    };

    void Judge(uint32_t corner) {
        const auto& [u, w, blunt] = _corners[corner];
        // A straight corner counts as blunt too, so no flat triangle is cut there.
        _corners[corner].blunt = Cross(_points[u], _points[corner], _points[w]) <= 0;
    }

    // A square of cells with some two points in each; the sorted points of a row's cells lie side by side.
    void Sort() {
        glm::vec3 low = _points[0], high = low;
        for (const glm::vec3& point : _points) low = glm::min(low, point), high = glm::max(high, point);
        _side = std::max(1, int(std::sqrt(float(_points.size()) / 2)));
        _low = {low.x, low.z};
        // The lower limit avoids dividing by zero when all points share one x or z.
        _scale = float(_side) / glm::max(glm::vec2(high.x - low.x, high.z - low.z), 1e-30f);
        _starts.resize(size_t(_side) * _side + 1);
        const auto cell = [&](const glm::vec3& point) {
            const glm::ivec2 at = CellOf(point);
            return size_t(at.y * _side + at.x);
        };
        for (const glm::vec3& point : _points) ++_starts[cell(point)];
        // The sums turn counts into the end of each cell, and filling backwards turns the ends
        // into starts: counts 2, 0, 1 become 2, 2, 3, then 0, 2, 2.
        std::partial_sum(_starts.begin(), _starts.end(), _starts.begin());
        _sorted.resize(_points.size());
        for (uint32_t i = 0; i < _points.size(); ++i) _sorted[--_starts[cell(_points[i])]] = i;
    }
    glm::ivec2 CellOf(const glm::vec3& point) const {
        // The highest point lands exactly on `_side` and is pulled back into the last cell.
        const glm::vec2 at = (glm::vec2(point.x, point.z) - _low) * _scale;
        // In this order, which finds a cell for corners without a place, too.
        return glm::ivec2(glm::min(glm::max(glm::vec2(0), at), float(_side - 1)));
    }

    std::span<const glm::vec3> _points;
    std::vector<Corner> _corners;
    int _side = 1;
    glm::vec2 _low{0}, _scale{1};
    std::vector<uint32_t> _starts, _sorted;
};

}  // namespace

std::vector<uint32_t> Triangulate(std::span<glm::vec3> points, const glm::vec3& normal) {
    glm::quat flat = MathExt::RotationBetween(normal, MathExt::kUp);
    // Overwrites the caller's points with their flattened, rotated places, even when there are too
    // few for a triangle.
    for (glm::vec3& point : points)
        point = flat * MathExt::ProjectPointOnPlane({normal, glm::vec3(0)}, point);

    std::vector<uint32_t> triangles;
    if (points.size() < 3) return triangles;
    triangles.reserve((points.size() - 2) * 3);

    float area = 0;
    for (size_t p = points.size() - 1, q = 0; q < points.size(); p = q++)
        area += points[p].x * points[q].z - points[q].x * points[p].z;
    // The sum is twice the signed area. Zero or NaN counts as backwards as well.
    const bool backwards = !(area > 0);
    Ring ring(points, backwards);

    size_t left = points.size(), tries = 2 * left;
    for (uint32_t u = backwards ? 0 : uint32_t(left - 1); left > 2;) {
        // Two rounds without an ear mean none will come, since the ring only changes by a cut; the
        // triangles found so far are returned.
        if (tries-- == 0) return triangles;
        const uint32_t v = ring.Next(u), w = ring.Next(v);
        if (!ring.IsEar(v)) {
            u = v;
            continue;
        }
        triangles.insert(triangles.end(), {u, v, w});
        ring.Cut(v);
        // Moving on past `w` spreads the cuts around the outline instead of fanning them from one
        // corner.
        u = w;
        tries = 2 * --left;
    }
    // Reversing the whole list flips each triangle, so that cross(b - a, c - a) points along +y,
    // the side of `normal`.
    std::reverse(triangles.begin(), triangles.end());
    return triangles;
}

}  // namespace Orvex::Triangulator
