#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include <cmath>
#include <optional>
#include <span>

#include "engine/core/Euler.h"

// Geometry and curves. Up is +y, forward +z, right +x. Lines are a point and a direction, planes a normal and
// a point; what has no answer (parallel lines, planes) gives none.
namespace Orvex::MathExt {

struct Line {
    glm::vec3 point;
    glm::vec3 direction;
};

struct Plane {
    glm::vec3 normal;
    glm::vec3 point;
};

struct Bounds2 {
    glm::vec2 min, max;
};

inline constexpr glm::vec3 kUp{0, 1, 0};
inline constexpr glm::vec3 kForward{0, 0, 1};
inline constexpr glm::vec3 kRight{1, 0, 0};

// Zero for a vector too short to have a direction.
glm::vec3 Normalized(const glm::vec3& v);
// The shortest rotation that turns one direction into another.
glm::quat RotationBetween(const glm::vec3& from, const glm::vec3& to);
// Turns forward into `direction`, with up as near to `up` as it can be.
glm::quat LookRotation(const glm::vec3& direction, const glm::vec3& up = kUp);
using Engine::FromEuler;
glm::vec3 ToEuler(const glm::quat& rotation);

glm::vec3 SetVectorLength(const glm::vec3& vector, float size);
float SignedDistancePlanePoint(const Plane& plane, const glm::vec3& point);
glm::vec3 ProjectPointOnPlane(const Plane& plane, const glm::vec3& point);
glm::vec3 ProjectVectorOnPlane(const glm::vec3& planeNormal, const glm::vec3& vector);
glm::vec3 ProjectPointOnLine(const Line& unitLine, const glm::vec3& point);
glm::vec3 ProjectPointOnLineSegment(const glm::vec3& start, const glm::vec3& end, const glm::vec3& point);
// 0 beside the segment, 1 before its start, 2 beyond its end.
int PointOnWhichSideOfLineSegment(const glm::vec3& start, const glm::vec3& end, const glm::vec3& point);
// On the endless line, and on the segment.
glm::vec3 NearestPoint(const glm::vec3& start, const glm::vec3& end, const glm::vec3& point);
glm::vec3 NearestPointStrict(const glm::vec3& start, const glm::vec3& end, const glm::vec3& point);

std::optional<glm::vec3> LinePlaneIntersection(const Line& line, const Plane& plane);
std::optional<Line> PlanePlaneIntersection(const Plane& a, const Plane& b);
// Only within the length of the first line's direction.
std::optional<glm::vec3> LineLineIntersection(const Line& a, const Line& b);
std::optional<std::pair<glm::vec3, glm::vec3>> ClosestPointsOnTwoLines(const Line& a, const Line& b);
// Its point is the middle of the three.
Plane PlaneFrom3Points(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c);

Bounds2 BoundingBoxOfPoints(std::span<const glm::vec2> points, float buffer);

inline bool Approx(float value, float about, float range) { return std::abs(value - about) < range; }
inline bool Approx(const glm::vec3& value, const glm::vec3& about, float range) {
    glm::vec3 apart = value - about;
    return glm::dot(apart, apart) < range * range;
}

// Not a number for an empty range.
template <class Range>
auto Average(const Range& values) {
    std::decay_t<decltype(*std::begin(values))> sum{};
    float count = 0;
    for (const auto& value : values) {
        sum += value;
        ++count;
    }
    return sum / count;
}

// Curves from start to end; all but Lerp, Berp and Clerp stay between the two.
float Lerp(float start, float end, float value);
float Hermite(float start, float end, float value);
float Sinerp(float start, float end, float value);
float Coserp(float start, float end, float value);
float Berp(float start, float end, float value);   // overshoots and settles
float Clerp(float start, float end, float value);  // degrees, the short way round; the result is not wrapped
float SmoothStep(float x, float min, float max);   // from 0 to 1
float Bounce(float x);

// The value's place between inFrom and inTo, carried over to outFrom..outTo.
float Map(float outFrom, float outTo, double inFrom, double inTo, double value);

}  // namespace Orvex::MathExt
