#include "engine/render/ParticleRenderer.h"

#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"

namespace Engine {

const Particles* ParticleRenderer::Source() const {
    if (!_source) _source = Host().Get<Particles>();
    return _source.Get();
}

const glm::mat4& ParticleRenderer::Place() const {
    static const glm::mat4 kWorld(1);
    return Source() && Source()->inWorldSpace ? kWorld : Renderer::Place();
}

// The middle points are enough to find out whether a camera sees any.
Mesh* ParticleRenderer::Shape() const {
    if (!Source() || _source->Count() == 0) return nullptr;
    _mesh.vertices.clear();
    for (const Particle& particle : _source->Live())
        _mesh.vertices.insert(_mesh.vertices.end(), 4, particle.position);
    _mesh.Changed();
    return &_mesh;
}

void ParticleRenderer::Face(const Camera& camera) {
    if (!Source()) return;
    const glm::mat3 view = glm::inverse(glm::mat3(Place())) * glm::mat3_cast(camera.Host().Rotation());
    const auto particles = _source->Live();
    _mesh.vertices.resize(particles.size() * 4);
    _mesh.colors.resize(particles.size() * 4);
    _mesh.uv.resize(particles.size() * 4);
    _mesh.triangles.clear();
    for (size_t i = 0; i < particles.size(); ++i) {
        const Particle& particle = particles[i];
        const float angle = glm::radians(particle.rotation.z), half = _source->SizeOf(particle) / 2;
        const Color color = _source->ColorOf(particle);
        for (int corner = 0; corner < 4; ++corner) {
            const glm::vec2 at(corner == 0 || corner == 1 ? -half : half,
                               corner == 1 || corner == 2 ? half : -half);
            const glm::vec2 turned(at.x * std::cos(angle) - at.y * std::sin(angle),
                                   at.x * std::sin(angle) + at.y * std::cos(angle));
            _mesh.vertices[i * 4 + corner] = particle.position + view[0] * turned.x + view[1] * turned.y;
            _mesh.colors[i * 4 + corner] = color;
            _mesh.uv[i * 4 + corner] = {corner > 1, corner == 0 || corner == 3};
        }
        const auto v = static_cast<uint32_t>(i * 4);
        _mesh.triangles.insert(_mesh.triangles.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
    }
    _mesh.Changed();
}

}  // namespace Engine
