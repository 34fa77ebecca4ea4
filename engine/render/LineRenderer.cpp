/*
 * Turns a list of points into a flat band of triangles, turned towards the camera it is given.
 * SetPoints stores the points with a provisional mesh that has no triangles; Face then builds the
 * real vertices, colours and indices, in the space that Place chooses. Fewer than two points show
 * nothing.
 */
#include "engine/render/LineRenderer.h"

#include "engine/core/Node.h"
#include "engine/render/Camera.h"

namespace Engine {

LineRenderer::LineRenderer() {
    castsShadow = solid = false;
    SetMaterial(Material::Flat());
}

const glm::mat4& LineRenderer::Place() const {
    static const glm::mat4 kWorld(1);
    return worldSpace ? kWorld : Renderer::Place();
}

void LineRenderer::SetPoints(std::span<const glm::vec3> points) {
    _points.assign(points.begin(), points.end());
    _mesh.vertices.clear();
    _mesh.triangles.clear();
    // Each point goes in twice, still without width, so the mesh's bounds cover the line before
    // Face has run.
    for (const glm::vec3& point : _points) _mesh.vertices.insert(_mesh.vertices.end(), 2, point);
    _mesh.Changed();
}

void LineRenderer::Face(const Camera& camera) {
    // A closed line repeats its first point: 4 points give 5 pairs of vertices, and the last pair
    // has the same neighbours as the first, so the seam meets.
    const size_t points = _points.size(), count = points + (closed && points > 2);
    if (points < 2) return;
    glm::vec3 eye = camera.Host().Position(), forward = camera.Host().Forward();
    if (!worldSpace) {
        eye = Host().ToLocal(eye);
        // A direction must not be shifted by the node's position, so only the linear part is
        // inverted.
        forward = glm::inverse(glm::mat3(Host().World())) * forward;
    }
    _mesh.vertices.resize(count * 2);
    _mesh.colors.resize(count * 2);
    _mesh.uv.resize(count * 2);
    _mesh.triangles.clear();
    glm::vec3 side(0);
    for (size_t i = 0; i < count; ++i) {
        const bool ring = count > points;
        const glm::vec3& point = _points[i % points];
        const glm::vec3& before = i ? _points[i - 1] : ring ? _points.back() : point;
        const glm::vec3& after = i + 1 < count ? _points[(i + 1) % points] : ring ? _points[1] : point;
        glm::vec3 across = glm::cross(after - before, camera.orthographic ? forward : point - eye);
        // Where the neighbours coincide or the line runs straight at the eye, the last usable side
        // is kept instead of dividing by zero.
        if (float length = glm::length(across); length > 0) side = across / length;
        const float along = float(i) / float(count - 1);
        const glm::vec3 reach = side * glm::mix(startWidth, endWidth, along) * 0.5f;
        for (int edge = 0; edge < 2; ++edge) {
            _mesh.vertices[i * 2 + edge] = edge ? point + reach : point - reach;
            _mesh.colors[i * 2 + edge] = glm::mix(startColor, endColor, along);
            _mesh.uv[i * 2 + edge] = {along, edge};
        }
        if (auto v = uint32_t(i * 2); i)
            _mesh.triangles.insert(_mesh.triangles.end(), {v - 2, v + 1, v - 1, v - 2, v, v + 1});
    }
    _mesh.Changed();
}

}  // namespace Engine
