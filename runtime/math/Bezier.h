#pragma once

#include <glm/glm.hpp>

#include <cstdint>
#include <span>
#include <vector>

namespace Orvex {

// A curve from t = 0 to t = 1.
class ISpline {
public:
    virtual ~ISpline() = default;
    virtual glm::vec3 PositionSample(float t) const = 0;
    virtual glm::vec3 ForwardSample(float t) const = 0;
    virtual bool Closed() const = 0;
};

struct CurveMesh {
    std::vector<glm::vec3> vertices;
    std::vector<glm::vec3> normals;
    std::vector<glm::vec2> uvs;
    std::vector<uint32_t> triangles;
};

// A chain of cubic segments; each takes an equal share of t.
class Bezier : public ISpline {
public:
    // The tangents are places, not offsets.
    struct ControlPoint {
        ControlPoint(const glm::vec3& point) : ControlPoint(point, point, point) {}
        ControlPoint(const glm::vec3& point, const glm::vec3& tangent)
            : ControlPoint(point, tangent, 2.f * point - tangent) {}
        ControlPoint(const glm::vec3& point, const glm::vec3& inTangent, const glm::vec3& outTangent)
            : Point(point), InTangent(inTangent), OutTangent(outTangent) {}

        glm::vec3 Point, InTangent, OutTangent;
    };

    explicit Bezier(std::vector<ControlPoint> controlPoints);
    // Passes through the points.
    static Bezier ConstructSmoothSpline(std::span<const glm::vec3> points, bool closed = false);
    static Bezier Circle(float radius);

    const std::vector<ControlPoint>& ControlPoints() const { return _controlPoints; }
    glm::vec3 PositionSample(float t) const override;
    glm::vec3 ForwardSample(float t) const override;
    bool Closed() const override;

    // A flat mesh of what a closed curve surrounds.
    CurveMesh Triangulate(uint32_t samples) const;
    CurveMesh Triangulate(uint32_t samples, const glm::vec3& offset, const glm::vec3& normal) const;

private:
    std::vector<ControlPoint> _controlPoints;
};

// The tube that a shape leaves when it is swept along a path.
CurveMesh Loft(const ISpline& path, const ISpline& shape, uint32_t pathSegments, uint32_t shapeSegments);

}  // namespace Orvex
