/*
 * Builds flat triangle bands along lines, and finds the lines that border a set of triangles. A
 * band grows row by row: Add makes the row at one end, Bend adds one for a corner and hands it on,
 * and Join fills the space between two rows. Rows hold vertex numbers, so neighbouring pieces
 * share vertices. OutlinesOf works apart from this: it drops the sides that two triangles share
 * and chains the rest into lines.
 */
#include "world/scene/Ribbon.h"

#include <deque>

namespace Orvex {

// The cosine between the ways from a point to its two neighbours. Dead straight is -1, so bends of
// up to about 0.8 degrees pass as straight.
static constexpr float kStraight = -0.9999f;

static glm::vec3 Direction(const glm::vec3& to, const glm::vec3& from) {
    const glm::vec3 way = to - from;
    const float length = glm::length(way);
    return length > 1e-5f ? way / length : glm::vec3(0);
}
// To the left of a direction, seen from above.
static glm::vec3 Side(const glm::vec3& d) { return {-d.z, 0, d.x}; }

// Where two lines cross; the fallback when they never do.
static glm::vec3 Crossing(const glm::vec3& p, const glm::vec3& along, const glm::vec3& q,
                          const glm::vec3& alongQ, const glm::vec3& fallback) {
    // Only x and z count. From (0,0,0) along (1,0,0), against (3,0,5) along (0,0,1), turn is 1 and
    // the factor (3*1 - 5*0) / 1 = 3, so they cross at (3,0,0).
    const float turn = along.x * alongQ.z - along.z * alongQ.x;
    if (turn * turn < 1e-8f) return fallback;
    const glm::vec3 apart = q - p;
    return p + along * ((apart.x * alongQ.z - apart.z * alongQ.x) / turn);
}

uint32_t Ribbon::Vertex(const glm::vec3& at, const Color& color) {
    _mesh.vertices.push_back(at);
    _mesh.colors.push_back(color);
    return uint32_t(_mesh.vertices.size() - 1);
}

Ribbon::Row Ribbon::AddRow(const glm::vec3& left, const glm::vec3& middle, const glm::vec3& right) {
    // Without a middle colour there is no middle vertex. The 0 only fills the field and must not
    // reach a triangle, so ask for _middle before using it.
    const uint32_t l = Vertex(left, _edge), m = _middle ? Vertex(middle, *_middle) : 0;
    return {l, m, Vertex(right, _edge)};
}

void Ribbon::Join(const Row& from, const Row& to) {
    if (!_middle) {
        Triangle(to.right, from.right, to.left);
        Triangle(to.left, from.right, from.left);
        return;
    }
    Triangle(to.right, from.right, from.middle);
    Triangle(to.middle, to.right, from.middle);
    Triangle(to.left, to.middle, from.middle);
    Triangle(to.left, from.middle, from.left);
}

// Half a disc; left and right are seen by who looks outwards.
void Ribbon::AddCap(const glm::vec3& at, const glm::vec3& out, uint32_t left, uint32_t right) {
    constexpr int kSlices = 6;
    uint32_t last = left;
    // Slices of 30 degrees, from left at 0 to right at 180. Both given vertices are reused, so
    // five new ones make the arc. The first slice draws nothing, as its triangle would have left
    // as a corner twice.
    for (int slice = 1; slice <= kSlices; ++slice) {
        const float angle = float(slice) * glm::pi<float>() / kSlices;
        const uint32_t next = slice == kSlices
                                  ? right
                                  : Vertex(at + Side(out) * std::cos(angle) + out * std::sin(angle), _edge);
        if (slice > 1) Triangle(left, last, next);
        last = next;
    }
}

void Ribbon::Add(std::span<const glm::vec3> points, float radius) {
    if (points.size() < 2) return;
    const auto end = [&](const glm::vec3& at, const glm::vec3& next, float turned) {
        // At both ends `out` points away from the line, so its left is the line's right at the
        // start but the line's left at the end. `turned` makes up for that and keeps the sides of
        // all rows alike.
        const glm::vec3 out = Direction(at, next) * radius, side = Side(out) * turned;
        // Square ends reach one radius past the point; round ones stop there and leave that radius
        // to the cap.
        const glm::vec3 tip = round ? at : at + out;
        const Row row = AddRow(tip - side, at, tip + side);
        if (round) AddCap(at, out, turned > 0 ? row.right : row.left, turned > 0 ? row.left : row.right);
        return row;
    };
    Row row = end(points[0], points[1], 1);
    if (_middle) Triangle(row.left, row.middle, row.right);
    for (size_t i = 1; i + 1 < points.size(); ++i)
        row = Bend(row, points[i - 1], points[i], points[i + 1], radius);
    const Row last = end(points.back(), points[points.size() - 2], -1);
    Join(row, last);
    if (_middle) Triangle(last.right, last.middle, last.left);
}

// Returns the row from which the next piece goes on. Both a and b lead away from the corner, so
// their cosine is -1 for a straight line, 0 for a right angle and 1 for a line that turns back on
// itself.
Ribbon::Row Ribbon::Bend(const Row& from, const glm::vec3& before, const glm::vec3& at,
                         const glm::vec3& after, float radius) {
    const glm::vec3 a = Direction(before, at), b = Direction(after, at);
    const glm::vec3 sideA = Side(a) * radius, sideB = Side(b) * radius;
    const float turn = glm::dot(a, b);
    // No row is added here; the next piece starts from the earlier row and spans this point.
    if (turn <= kStraight) return from;
    // Up to about a right angle the edges are led on to where they meet, at 90 degrees 1.41 radii
    // from the corner. With sharper bends the outer point would run ever farther away.
    if (turn <= 0.01f) {
        const Row to = AddRow(Crossing(after + sideB, b, before - sideA, a, at), at,
                              Crossing(after - sideB, b, before + sideA, a, at));
        Join(from, to);
        return to;
    }

    // Around a sharp corner: one point inside, and outside as much as square ends would cover.
    const bool right = glm::dot(sideA, a + b * 0.5f) > 0;  // the inner side
    // sideA points to the right of the line and sideB to its left, hence the opposite signs for
    // the two legs.
    const float inner = right ? -1 : 1;
    const glm::vec3 innerA = before - sideA * inner, innerB = after + sideB * inner;
    const glm::vec3 outerA = before + sideA * inner, outerB = after - sideB * inner;
    const glm::vec3 endA = at - a * radius, endB = at - b * radius;
    // With legs 60 degrees apart the inner edges cross 2 radii from the corner, and farther out as
    // the angle shrinks. When a leg is too short for that, the nearer end of its inner edge is
    // taken instead.
    const glm::vec3 crossing = Crossing(innerB, b, innerA, a, at);
    const auto far = [&](const glm::vec3& point) { return glm::dot(point - at, point - at); };
    glm::vec3 inside = crossing;
    for (const glm::vec3& near : {innerB, innerA})
        if (far(near) < far(crossing)) inside = near;
    // Each leg's outer edge is cut off by the square end of the other: `leaving` lies on the
    // outgoing edge, `coming` on the incoming one.
    const glm::vec3 leaving = Crossing(outerB, b, endA, sideA, at),
                    coming = Crossing(outerA, a, endB, sideB, at);
    // When the line all but turns back, the two end lines are nearly parallel and their crossing
    // is unreliable, so the midpoint serves.
    const glm::vec3 tip = turn >= -kStraight ? (leaving + coming) / 2.f
                                             : Crossing(endA, sideA, endB, sideB, (leaving + coming) / 2.f);

    const uint32_t m = Vertex(coming, _edge), c = Vertex(tip, _edge);
    const Row to = right ? AddRow(leaving, at, inside) : AddRow(inside, at, leaving);
    if (!_middle) {
        if (right) {
            Triangle(to.right, m, c), Triangle(to.right, c, to.left);
            Triangle(to.right, from.right, from.left), Triangle(to.right, from.left, m);
        } else {
            Triangle(to.right, c, to.left), Triangle(c, m, to.left);
            Triangle(m, from.right, from.left), Triangle(m, from.left, to.left);
        }
    } else if (right) {
        Triangle(to.middle, c, to.left), Triangle(to.middle, m, c);
        Triangle(to.right, from.right, from.middle), Triangle(to.right, from.middle, to.middle);
        Triangle(to.middle, from.middle, m), Triangle(m, from.middle, from.left);
    } else {
        Triangle(to.right, c, to.middle), Triangle(c, m, to.middle);
        Triangle(m, from.right, from.middle), Triangle(m, from.middle, to.middle);
        Triangle(to.middle, from.middle, to.left), Triangle(to.left, from.middle, from.left);
    }
    return to;
}

// A point next to an equal one stays, because its direction is zero and so is the cosine.
// Neighbours are those of the input, even if they were dropped themselves.
std::vector<glm::vec3> CleanupLines(std::span<const glm::vec3> points) {
    std::vector<glm::vec3> kept;
    for (size_t i = 0; i < points.size(); ++i)
        if (i == 0 || i + 1 == points.size() ||
            glm::dot(Direction(points[i - 1], points[i]), Direction(points[i + 1], points[i])) > kStraight)
            kept.push_back(points[i]);
    return kept;
}

namespace {

struct PointHash {
    size_t operator()(const glm::vec3& point) const {
        const std::hash<float> hash;
        return (hash(point.x) * 397 ^ hash(point.y)) * 397 ^ hash(point.z);
    }
};

// The borders of triangles, by the numbers of their ends. Equal points have one number.
class Borders {
public:
    // A side that comes up twice lies inside and counts as used from the start. Triangles 0 1 2
    // and 0 2 3 have six sides; 2-0 and 0-2 cancel out, and four remain.
    Borders(std::span<const glm::vec3> points, std::span<const uint32_t> triangles) {
        std::unordered_map<uint64_t, size_t> single;  // not seen a second time yet
        for (size_t i = 0; i + 2 < triangles.size(); i += 3)
            for (size_t side = 0; side < 3; ++side) {
                const uint32_t a = NumberOf(points[triangles[i + side]]),
                               b = NumberOf(points[triangles[i + (side + 1) % 3]]);
                // The smaller number goes into the upper half of the key, so direction doesn't
                // matter. The value is the index this side is about to get in _edges.
                const auto [twin, isNew] =
                    single.try_emplace(uint64_t(std::min(a, b)) << 32 | std::max(a, b), _edges.size());
                _edges.push_back({a, b, !isNew || IsOnTile(a, b)});
                if (isNew) continue;
                _edges[twin->second].used = true;
                single.erase(twin);
            }
        _at.resize(_points.size());
        for (size_t edge = 0; edge < _edges.size(); ++edge)
            if (!_edges[edge].used)
                for (const uint32_t end : {_edges[edge].from, _edges[edge].to})
                    _at[end].edges.push_back(edge);
    }

    // The next line, as far as it goes to both sides; empty when there is none left.
    std::vector<glm::vec3> Next() {
        while (_first < _edges.size() && _edges[_first].used) ++_first;
        if (_first == _edges.size()) return {};
        _edges[_first].used = true;
        // A square with the sides 0-1, 1-2, 2-3 and 3-0 starts as 0 1, grows at the front by 3, 2
        // and 1, and ends as 1 2 3 0 1.
        std::deque<uint32_t> line{_edges[_first].from, _edges[_first].to};
        while (const auto next = Take(line.front())) line.push_front(*next);
        while (const auto next = Take(line.back())) line.push_back(*next);
        std::vector<glm::vec3> found;
        for (const uint32_t point : line) found.push_back(_points[point]);
        return found;
    }

private:
    struct Edge {
        uint32_t from, to;
        bool used;
    };
    struct Corner {
        std::vector<size_t> edges;
        size_t next = 0;
    };

    // Only exactly equal coordinates match; corners that differ by a rounding error stay apart,
    // and their sides remain borders.
    uint32_t NumberOf(const glm::vec3& point) {
        const auto [known, isNew] = _numbers.try_emplace(point, uint32_t(_points.size()));
        if (isNew) _points.push_back(point);
        return known->second;
    }
    bool IsOnTile(uint32_t a, uint32_t b) const {
        const auto along = [&](int axis) {
            // Both ends need the same x, or the same z, of exactly 0 or 1. A diagonal between
            // opposite corners doesn't count.
            const float at = _points[a][axis];
            return at == _points[b][axis] && (at == 0 || at == 1);
        };
        return along(0) || along(2);
    }
    // The other end of a border that begins or ends there.
    std::optional<uint32_t> Take(uint32_t point) {
        // The position moves on for good: a side once used never becomes free again, so no corner
        // is searched twice.
        for (Corner& corner = _at[point]; corner.next < corner.edges.size();) {
            Edge& edge = _edges[corner.edges[corner.next++]];
            if (!std::exchange(edge.used, true)) return edge.from == point ? edge.to : edge.from;
        }
        return std::nullopt;
    }

    std::vector<glm::vec3> _points;
    std::unordered_map<glm::vec3, uint32_t, PointHash> _numbers;
    std::vector<Edge> _edges;
    std::vector<Corner> _at;
    size_t _first = 0;
};

}  // namespace

std::vector<std::vector<glm::vec3>> OutlinesOf(std::span<const glm::vec3> points,
                                               std::span<const uint32_t> triangles) {
    Borders borders(points, triangles);
    std::vector<std::vector<glm::vec3>> outlines;
    for (auto line = borders.Next(); !line.empty(); line = borders.Next())
        outlines.push_back(std::move(line));
    return outlines;
}

}  // namespace Orvex
