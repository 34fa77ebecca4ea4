#pragma once

#include "engine/render/Renderer.h"

namespace Engine {

class Particles;

// Shows the particles of the same node as quads that face the camera.
class ParticleRenderer : public Renderer {
public:
    ParticleRenderer() { castsShadow = false; }

protected:
    Mesh* Shape() const override;
    const glm::mat4& Place() const override;
    void Face(const Camera& camera) override;

private:
    const Particles* Source() const;
    mutable Ref<Particles> _source;
    mutable Mesh _mesh;
};

}  // namespace Engine
