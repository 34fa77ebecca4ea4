#pragma once

#include "engine/core/Node.h"
#include "runtime/math/Bezier.h"

namespace Engine {
class MeshRenderer;
}

namespace Orvex {

// A smooth curve through points, in the space of its node, that follows when they are changed.
class BezierComponent : public Component, public ISpline {
public:
    std::vector<glm::vec3> points{{0, 1, 0}, {1, 0, 0}};
    bool continuous = false;  // closed
    bool reverseCPs = false;  // turns the points round once
    // Fills a closed curve with a mesh, shown at the node.
    bool triangulate = false;
    uint32_t triangulateSegments = 16;

    glm::vec3 PositionSample(float t) const override { return Current().PositionSample(t); }
    glm::vec3 ForwardSample(float t) const override { return Current().ForwardSample(t); }
    bool Closed() const override { return Current().Closed(); }

    // Raises why there is no such curve.
    void UpdateBezier();
    // From then on the points don't matter.
    void OverrideBezier(Bezier bezier);

private:
    struct Inputs {
        std::vector<glm::vec3> points;
        bool continuous, triangulate;
        uint32_t segments;
        bool operator==(const Inputs&) const = default;
    };
    const Bezier& Current() const {
        const_cast<BezierComponent*>(this)->UpdateBezier();
        return *_bezier;
    }

    std::optional<Bezier> _bezier;
    std::optional<Inputs> _built;
    Ref<Engine::MeshRenderer> _area;
    bool _overridden = false;
};

}  // namespace Orvex
