#pragma once

#include "engine/render/LineRenderer.h"

namespace Engine {

// A band behind a moving node: starts at the node and ends where that was some seconds ago. Switched off it
// is gone at once; while it isn't emitting, the rest fades away.
class TrailRenderer : public LineRenderer {
public:
    TrailRenderer() { endColor.a = 0; }

    float seconds = 0.5f;
    float minDistance = 0.1f;  // between points
    bool emitting = true;

    void Clear();  // for a node that jumps

    void OnLateUpdate() override;
    void OnDisable() override;

private:
    std::vector<glm::vec3> _trail;  // the newest first
    std::vector<float> _ages;
};

}  // namespace Engine
