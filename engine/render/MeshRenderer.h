/*
 * Hands the base class a shared mesh to draw, or null.
 */
#pragma once

#include "engine/render/Renderer.h"

namespace Engine {

class MeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

protected:
    Mesh* Shape() const override { return mesh.get(); }
};

}  // namespace Engine
