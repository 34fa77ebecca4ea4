/*
 * Writes the live particles of a node into one mesh, rebuilt on each Face, so that they form a
 * single shape. Source finds the Particles once and keeps it; WorldBounds and Place ask through
 * it, but Face uses the kept reference directly, so one of them must have found it before. Sizes
 * come out in world units, whatever the node's scale.
 */
#include "engine/render/ParticleRenderer.h"

#include "engine/core/Euler.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/render/Shapes.h"

namespace Engine {

static const Mesh& Quad() {
    static const Mesh quad = Shapes::Quad({1, 1});
    return quad;
}

ParticleRenderer::ParticleRenderer() {
    castsShadow = solid = false;
    SetMaterial(Material::Flat());
}

Particles* ParticleRenderer::Source() const {
    if (!_source) _source = Host().Get<Particles>();
    return _source.Get();
}

const glm::mat4& ParticleRenderer::Place() const {
    static const glm::mat4 kWorld(1);
    return Source() && Source()->inWorldSpace ? kWorld : Renderer::Place();
}

const Bounds& ParticleRenderer::WorldBounds() const {
    _bounds = {};
    if (!Source() || _source->Count() == 0) return _bounds;
    float largest = 0;
    for (const Particle& particle : _source->Live()) {
        _bounds.Add(particle.position);
        largest = std::max(largest, _source->SizeOf(particle));
    }
    _bounds = _bounds.Transformed(Place());
    // Positions alone leave out the shapes' own extent. The whole diagonal leaves room for any
    // turn: a quad of size 2 adds about 2.83 on each side.
    const glm::vec3 reach(largest * glm::length((mesh ? *mesh : Quad()).GetBounds().Size()));
    _bounds.min -= reach;
    _bounds.max += reach;
    return _bounds;
}

void ParticleRenderer::Face(const Camera& camera) {
    const Mesh& shape = mesh ? *mesh : Quad();
    const glm::quat turn = !mesh                   ? camera.Host().Rotation()
                           : _source->inWorldSpace ? glm::quat(1, 0, 0, 0)
                                                   : Host().Rotation();
    // Place is still to be applied to the finished mesh, so its rotation and scale are taken out
    // of the shapes beforehand; only the particles' positions feel them.
    const glm::mat3 own = glm::inverse(glm::mat3(Place())) * glm::mat3_cast(turn);
    const size_t corners = shape.vertices.size();
    const auto particles = _source->Live();
    _all.vertices.resize(particles.size() * corners);
    _all.normals.resize(_all.vertices.size());
    _all.colors.resize(_all.vertices.size());
    _all.uv.resize(_all.vertices.size());
    _all.triangles.clear();
    for (size_t i = 0; i < particles.size(); ++i) {
        const Particle& particle = particles[i];
        const glm::mat3 axes = own * glm::mat3_cast(FromEuler(particle.rotation));
        const glm::mat3 sized = axes * _source->SizeOf(particle);
        const Color color = _source->ColorOf(particle);
        const size_t first = i * corners;
        for (size_t c = 0; c < corners; ++c) {
            _all.vertices[first + c] = particle.position + sized * shape.vertices[c];
            // Normals use the axes without the size, which would only change their length.
            _all.normals[first + c] =
                axes * (c < shape.normals.size() ? shape.normals[c] : glm::vec3(0, 1, 0));
            _all.colors[first + c] = c < shape.colors.size() ? color * shape.colors[c] : color;
            _all.uv[first + c] = c < shape.uv.size() ? shape.uv[c] : glm::vec2(0);
        }
        // Indices are moved on to this particle's own vertices: with 4 corners, the third particle
        // starts at 8.
        for (uint32_t corner : shape.triangles) _all.triangles.push_back(uint32_t(first) + corner);
    }
    _all.Changed();
}

}  // namespace Engine
