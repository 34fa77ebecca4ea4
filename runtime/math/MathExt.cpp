/*
 * Free functions on vectors, lines, planes and easing curves, with no shared state and no order of
 * calls. Normalized underlies the rotation and segment helpers: it turns a vector without
 * direction into zero, which they either test for or let collapse to the start point. Several line
 * and plane helpers use the given direction or normal as it is, so its length matters there.
 * Intersections without an answer return an empty optional, and the curves shape a blend factor
 * before mixing start and end.
 */
#include "runtime/math/MathExt.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtx/euler_angles.hpp>
#include <glm/gtx/quaternion.hpp>

namespace Orvex::MathExt {

using glm::vec3;

vec3 Normalized(const vec3& v) {
    float length = glm::length(v);
    return length > 1e-5f ? v / length : vec3(0);
}

// glm::rotation expects unit vectors, so both are normalized first. If either has no direction,
// the result is the identity.
glm::quat RotationBetween(const vec3& from, const vec3& to) {
    vec3 a = Normalized(from), b = Normalized(to);
    return a == vec3(0) || b == vec3(0) ? glm::quat(1, 0, 0, 0) : glm::rotation(a, b);
}

glm::quat LookRotation(const vec3& direction, const vec3& up) {
    vec3 forward = Normalized(direction);
    if (forward == vec3(0)) return {1, 0, 0, 0};
    // Parallel vectors have a zero cross product and so give no right axis. Looking straight up
    // with the default `up` ends here and takes kForward instead.
    bool parallel = glm::length(glm::cross(forward, up)) < 1e-4f;
    return glm::quatLookAtLH(forward, parallel ? kForward : up);
}

vec3 ToEuler(const glm::quat& rotation) {
    vec3 angles;
    glm::extractEulerAngleYXZ(glm::mat4_cast(rotation), angles.y, angles.x, angles.z);
    return glm::degrees(angles);
}

vec3 SetVectorLength(const vec3& vector, float size) { return Normalized(vector) * size; }

// Positive on the side the normal points to. The result is scaled by the normal's length, so it is
// a true distance only for a unit normal.
float SignedDistancePlanePoint(const Plane& plane, const vec3& point) {
    return glm::dot(plane.normal, point - plane.point);
}

vec3 ProjectPointOnPlane(const Plane& plane, const vec3& point) {
    vec3 normal = Normalized(plane.normal);
    return point - normal * SignedDistancePlanePoint({normal, plane.point}, point);
}

// Needs a unit normal: one of length 2 would take away four times the part along it.
vec3 ProjectVectorOnPlane(const vec3& planeNormal, const vec3& vector) {
    return vector - planeNormal * glm::dot(vector, planeNormal);
}

vec3 ProjectPointOnLine(const Line& line, const vec3& point) {
    return line.point + line.direction * glm::dot(point - line.point, line.direction);
}

// A point exactly at the start counts as 1, one exactly at the end as 0. The whole offset is
// compared with the segment's length, which is exact for points on the line;
// ProjectPointOnLineSegment projects first for that reason.
int PointOnWhichSideOfLineSegment(const vec3& start, const vec3& end, const vec3& point) {
    vec3 segment = end - start, offset = point - start;
    if (glm::dot(offset, segment) <= 0) return 1;
    return glm::length(offset) <= glm::length(segment) ? 0 : 2;
}

vec3 ProjectPointOnLineSegment(const vec3& start, const vec3& end, const vec3& point) {
    vec3 onLine = ProjectPointOnLine({start, Normalized(end - start)}, point);
    int side = PointOnWhichSideOfLineSegment(start, end, onLine);
    return side == 0 ? onLine : side == 1 ? start : end;
}

vec3 NearestPoint(const vec3& start, const vec3& end, const vec3& point) {
    return ProjectPointOnLine({start, Normalized(end - start)}, point);
}

vec3 NearestPointStrict(const vec3& start, const vec3& end, const vec3& point) {
    vec3 direction = Normalized(end - start);
    // The distance along the segment is clamped, so from (0,0,0) to (10,0,0) the point (14,3,0)
    // gives 14, then 10, the end itself.
    return start + direction * glm::clamp(glm::dot(point - start, direction), 0.f, glm::length(end - start));
}

// The direction's length cancels out, so it need not be a unit vector. The hit may also lie behind
// the line's point, as a negative factor is accepted.
std::optional<vec3> LinePlaneIntersection(const Line& line, const Plane& plane) {
    float slope = glm::dot(line.direction, plane.normal);
    if (slope == 0) return {};
    return line.point + line.direction * (glm::dot(plane.point - line.point, plane.normal) / slope);
}

std::optional<Line> PlanePlaneIntersection(const Plane& a, const Plane& b) {
    vec3 direction = glm::cross(a.normal, b.normal), across = glm::cross(b.normal, direction);
    float slope = glm::dot(a.normal, across);
    if (std::abs(slope) <= 0.006f) return {};
    return Line{b.point + across * (glm::dot(a.normal, a.point - b.point) / slope), direction};
}

std::optional<vec3> LineLineIntersection(const Line& a, const Line& b) {
    vec3 between = b.point - a.point, normal = glm::cross(a.direction, b.direction);
    // The lines meet only if they share a plane, which is when `between` has no part along their
    // common normal.
    if (std::abs(glm::dot(between, normal)) >= 0.00001f) return {};
    float along = glm::dot(glm::cross(between, b.direction), normal) / glm::dot(normal, normal);
    // Parallel lines make `along` 0/0, and the negated test rejects that NaN too. The second line
    // is not bounded.
    if (!(along >= 0 && along <= 1)) return {};
    return a.point + a.direction * along;
}

std::optional<std::pair<vec3, vec3>> ClosestPointsOnTwoLines(const Line& first, const Line& second) {
    float a = glm::dot(first.direction, first.direction), b = glm::dot(first.direction, second.direction),
          e = glm::dot(second.direction, second.direction), d = a * e - b * b;
    // `d` is the squared length of the directions' cross product: zero for parallel lines or a
    // zero direction, where no single closest pair exists.
    if (d == 0) return {};
    vec3 between = first.point - second.point;
    float c = glm::dot(first.direction, between), f = glm::dot(second.direction, between);
    return std::pair{first.point + first.direction * ((b * f - c * e) / d),
                     second.point + second.direction * ((a * f - c * b) / d)};
}

// The order of the points sets the side: swapping two flips the normal. Points on one line give a
// zero normal.
Plane PlaneFrom3Points(const vec3& a, const vec3& b, const vec3& c) {
    return {Normalized(glm::cross(b - a, c - a)), (a + b + c) / 3.f};
}

Bounds2 BoundingBoxOfPoints(std::span<const glm::vec2> points, float buffer) {
    // Starting inside out lets the first point set both corners. Without points the box stays
    // inverted, min at +infinity and max at -infinity.
    Bounds2 box{glm::vec2(std::numeric_limits<float>::infinity()),
                glm::vec2(-std::numeric_limits<float>::infinity())};
    for (const glm::vec2& point : points) box = {glm::min(box.min, point), glm::max(box.max, point)};
    return {box.min - buffer, box.max + buffer};
}

namespace {
constexpr float kPi = glm::pi<float>();
float Clamped(float start, float end, float t) { return start + (end - start) * glm::clamp(t, 0.f, 1.f); }
}  // namespace

float Lerp(float start, float end, float value) { return (1 - value) * start + value * end; }
float Hermite(float start, float end, float value) {
    return Clamped(start, end, value * value * (3 - 2 * value));
}
float Sinerp(float start, float end, float value) {
    return Clamped(start, end, std::sin(value * kPi * 0.5f));
}
float Coserp(float start, float end, float value) {
    return Clamped(start, end, 1 - std::cos(value * kPi * 0.5f));
}

float Berp(float start, float end, float value) {
    // The clamp also keeps the base of the power below from going negative. At 0.5 the blend
    // factor is already about 1.05, past the end, and at 1 it is exactly 1.
    float v = glm::clamp(value, 0.f, 1.f);
    float wave = std::sin(v * kPi * (0.2f + 2.5f * v * v * v)) * std::pow(1 - v, 2.2f) + v;
    return start + (end - start) * wave * (1 + 1.2f * (1 - v));
}

// From 350 to 10 the way is -340, which becomes 20, so halfway gives 360. At most one turn is
// corrected.
float Clerp(float start, float end, float value) {
    float way = end - start;
    if (way < -180)
        way += 360;
    else if (way > 180)
        way -= 360;
    return start + way * value;
}

float SmoothStep(float x, float min, float max) {
    float v = (glm::clamp(x, min, max) - min) / (max - min);
    return v * v * (3 - 2 * v);
}

float Bounce(float x) { return std::abs(std::sin(6.28f * (x + 1) * (x + 1)) * (1 - x)); }

float Map(float outFrom, float outTo, double inFrom, double inTo, double value) {
    // These two returns hold the result at the ends and also catch inFrom equal to inTo before the
    // division. Map(0, 100, 10, 20, 15) gives 50.
    if (value <= inFrom) return outFrom;
    if (value >= inTo) return outTo;
    return outFrom + (outTo - outFrom) * float((value - inFrom) / (inTo - inFrom));
}

}  // namespace Orvex::MathExt
