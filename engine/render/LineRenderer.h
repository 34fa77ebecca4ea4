#pragma once

#include "engine/render/Renderer.h"

#include <span>

namespace Engine {

// A band through points that always shows its broad side to the camera.
class LineRenderer : public Renderer {
public:
    LineRenderer();

    float startWidth = 1, endWidth = 1;
    Color startColor = kWhite, endColor = kWhite;
    bool closed = false;
    bool worldSpace = true;  // else the points move with the node

    void SetPoints(std::span<const glm::vec3> points);
    const std::vector<glm::vec3>& Points() const { return _points; }

protected:
    Mesh* Shape() const override { return &_mesh; }
    const glm::mat4& Place() const override;
    void Face(const Camera& camera) override;

private:
    std::vector<glm::vec3> _points;
    mutable Mesh _mesh;
};

}  // namespace Engine
