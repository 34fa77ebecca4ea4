#pragma once

#include "engine/render/Renderer.h"

namespace Engine {

class Particles;

// Shows the particles of the same node: as quads that face the camera, or each as a mesh that stands in the
// world or turns with the node, as the particles themselves do.
class ParticleRenderer : public Renderer {
public:
    ParticleRenderer();

    std::shared_ptr<Mesh> mesh;

    const Bounds& WorldBounds() const override;

protected:
    Mesh* Shape() const override { return &_all; }
    const glm::mat4& Place() const override;
    void Face(const Camera& camera) override;

private:
    Particles* Source() const;
    mutable Ref<Particles> _source;
    mutable Bounds _bounds;
    mutable Mesh _all;
};

}  // namespace Engine
