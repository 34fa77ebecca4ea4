/*
 * Samples chains of cubic curves and builds meshes from them: a flat area inside a closed one, or
 * a tube along a path. Loft sees its curves only through PositionSample, ForwardSample and Closed,
 * so it takes any ISpline. The constructor insists on two control points, which gives the sampling
 * at least one segment to work with.
 */
#include "runtime/math/Bezier.h"

#include <glm/gtc/constants.hpp>

#include "runtime/math/MathExt.h"
#include "runtime/math/Triangulator.h"

namespace Orvex {

using glm::vec3;
using MathExt::Normalized;

Bezier::Bezier(std::vector<ControlPoint> controlPoints) : _controlPoints(std::move(controlPoints)) {
    if (_controlPoints.size() < 2) throw std::invalid_argument("A Bezier requires at least 2 controlPoints");
}

Bezier Bezier::ConstructSmoothSpline(std::span<const vec3> points, bool closed) {
    std::vector<ControlPoint> controls;
    size_t count = points.size();
    for (size_t i = 0; i < count; ++i) {
        const vec3& point = points[i];
        // At an open end the point stands in for its missing neighbour, so the handle on that side
        // has no length.
        const vec3& last = i > 0 ? points[i - 1] : closed ? points[count - 1] : point;
        const vec3& next = i + 1 < count ? points[i + 1] : closed ? points[0] : point;
        // Handles are a third as long as the distance to their neighbour: with points at x = 0, 3
        // and 6 the middle one gets handles at 2 and 4.
        vec3 along = Normalized(next - last) / 3.f;
        controls.emplace_back(point, point - along * glm::distance(point, last),
                              point + along * glm::distance(point, next));
    }
    // Repeating the first control point adds the segment back to the start: 4 points become 5
    // controls and 4 segments.
    if (closed && count > 0) controls.push_back(controls.front());
    return Bezier(std::move(controls));
}

// Only near a circle: halfway between two of the four points the curve is at about 0.957 of the
// radius.
Bezier Bezier::Circle(float radius) {
    return ConstructSmoothSpline(
        std::array{vec3(-radius, 0, 0), vec3(0, 0, -radius), vec3(radius, 0, 0), vec3(0, 0, radius)}, true);
}

vec3 Bezier::PositionSample(float t) const {
    float along = float(_controlPoints.size() - 1) * glm::clamp(t, 0.f, 1.f);
    size_t i = size_t(along);
    float f = along - float(i), g = 1 - f;
    const ControlPoint& from = _controlPoints[i];
    // At t = 1, i is the last index, so this return also keeps i + 1 from being read past the end.
    if (f <= 0) return from.Point;
    const ControlPoint& to = _controlPoints[i + 1];
    return g * g * g * from.Point + 3 * g * g * f * from.OutTangent + 3 * g * f * f * to.InTangent +
           f * f * f * to.Point;
}

vec3 Bezier::ForwardSample(float t) const {
    if (t < 0.001f || t > 0.999f) {
        const ControlPoint& end = t < 0.5f ? _controlPoints.front() : _controlPoints.back();
        // An open curve may have no handle there.
        if (vec3 forward = Normalized(end.OutTangent - end.Point); forward != vec3(0)) return forward;
    }
    float step = 0.01f / float(_controlPoints.size());
    return Normalized(PositionSample(t + step) - PositionSample(t - step));
}

bool Bezier::Closed() const {
    vec3 gap = _controlPoints.front().Point - _controlPoints.back().Point;
    // A squared distance: ends less than 0.01 apart count as joined.
    return glm::dot(gap, gap) < 0.0001f;
}

CurveMesh Bezier::Triangulate(uint32_t samples) const {
    vec3 center(0);
    for (const ControlPoint& control : _controlPoints) center += control.Point / float(_controlPoints.size());
    // The side this normal points to depends on which way the curve runs; for Circle it is +y.
    return Triangulate(samples, vec3(0), glm::cross(ForwardSample(0.5f), PositionSample(0.5f) - center));
}

CurveMesh Bezier::Triangulate(uint32_t samples, const vec3& offset, const vec3& normal) const {
    if (!Closed()) throw std::logic_error("Only Closed Beziers can be Triangulated");
    CurveMesh mesh;
    // Stops short of t = 0, which is the same place as t = 1: 4 samples take 1, 0.75, 0.5 and
    // 0.25.
    for (uint32_t i = 0; i < samples; ++i)
        mesh.vertices.push_back(PositionSample(1 - float(i) / float(samples)) + offset);
    mesh.normals.assign(samples, normal);
    std::vector<vec3> outline = mesh.vertices;
    mesh.triangles = Triangulator::Triangulate(outline, normal);
    return mesh;
}

CurveMesh Loft(const ISpline& path, const ISpline& shape, uint32_t pathSegments, uint32_t shapeSegments) {
    if (pathSegments < 1) throw std::invalid_argument("pathSegments must be at least 1");
    // Counts the points of a ring, spread from t = 0 to 1 inclusive; a single point would divide
    // by zero below.
    if (shapeSegments < 2) throw std::invalid_argument("shapeSegments must be at least 2");

    CurveMesh mesh;
    for (uint32_t p = 0; p <= pathSegments; ++p) {
        float tp = float(p) / float(pathSegments);
        vec3 center = path.PositionSample(tp), forward = path.ForwardSample(tp);
        // Brings the shape's up axis onto the path, so a shape drawn flat in x and z, like Circle,
        // stands across it.
        glm::quat turn = MathExt::RotationBetween(MathExt::kUp, forward);
        if (forward == -MathExt::kUp) turn = glm::angleAxis(glm::pi<float>(), MathExt::kUp) * turn;
        for (uint32_t s = 0; s < shapeSegments; ++s) {
            float ts = float(s) / float(shapeSegments - 1);
            mesh.vertices.push_back(center + turn * shape.PositionSample(ts));
            mesh.uvs.emplace_back(ts, tp);
        }
    }

    mesh.normals.resize(mesh.vertices.size(), vec3(0));
    auto addTriangle = [&](uint32_t a, uint32_t b, uint32_t c, const vec3& normal) {
        for (uint32_t vertex : {a, b, c}) {
            mesh.triangles.push_back(vertex);
            mesh.normals[vertex] += normal;
        }
    };
    for (uint32_t p = 0; p < pathSegments; ++p)
        for (uint32_t s = 0; s < shapeSegments; ++s) {
            // With 4 points to a ring, p = 1 and s = 2 give a = 6, b = 10, c = 7 and d = 11. At s
            // = 3, c wraps to 4, which closes the ring of an open shape.
            uint32_t a = s + p * shapeSegments, b = a + shapeSegments;
            uint32_t c = (s + 1) % shapeSegments + p * shapeSegments, d = c + shapeSegments;
            const std::vector<vec3>& at = mesh.vertices;
            addTriangle(a, b, c, Normalized(glm::cross(at[a] - at[b], at[a] - at[c])));
            addTriangle(c, b, d, Normalized(glm::cross(at[c] - at[b], at[c] - at[d])));
        }

    // No seam where a closed curve meets itself.
    auto join = [&](uint32_t a, uint32_t b) {
        mesh.normals[a] = mesh.normals[b] = mesh.normals[a] + mesh.normals[b];
    };
    if (path.Closed())
        for (uint32_t s = 0; s < shapeSegments; ++s) join(s, s + pathSegments * shapeSegments);
    // Where both curves are closed, the four vertices at the shared corner end up with the same
    // sum, as this loop adds values the one above has made equal.
    if (shape.Closed())
        for (uint32_t p = 0; p <= pathSegments; ++p) join(p * shapeSegments, (p + 1) * shapeSegments - 1);
    for (vec3& normal : mesh.normals) normal = Normalized(normal);
    return mesh;
}

}  // namespace Orvex
