/*
 * Rebuilds the curve, and the mesh that fills it, when a sample is asked for and the fields differ
 * from those of the last build.
 */
#include "runtime/math/BezierComponent.h"

#include "engine/render/MeshRenderer.h"

namespace Orvex {

void BezierComponent::OverrideBezier(Bezier bezier) {
    _bezier = std::move(bezier);
    _overridden = true;
}

void BezierComponent::UpdateBezier() {
    if (_overridden) return;
    if (std::exchange(reverseCPs, false)) std::ranges::reverse(points);
    Inputs inputs{points, continuous, triangulate, triangulateSegments};
    if (_built == inputs) return;
    _bezier = Bezier::ConstructSmoothSpline(points, continuous);
    if (triangulate) {
        CurveMesh area = _bezier->Triangulate(triangulateSegments);
        auto mesh = std::make_shared<Mesh>();
        mesh->vertices = std::move(area.vertices);
        mesh->normals = std::move(area.normals);
        mesh->triangles = std::move(area.triangles);
        if (!_area) _area = Host().Add<MeshRenderer>();
        _area->mesh = std::move(mesh);
    } else if (_area) {
        std::exchange(_area, nullptr)->Remove();
    }
    // Set last, so that when a build throws, as it does for fewer than two points, the next call
    // tries again.
    _built = std::move(inputs);
}

}  // namespace Orvex
