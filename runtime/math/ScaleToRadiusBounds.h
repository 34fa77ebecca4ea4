#pragma once

#include "engine/core/Node.h"
#include "engine/render/Bounds.h"

namespace Orvex {

// Everything that is drawn on the node and below.
Bounds GetCompositeBounds(const Node& node);
// The same with all that is solid there, of several nodes. Empty when there is nothing.
Bounds RecalculateBounds(std::span<const Ref<Node>> nodes);

// On content that knows its own scale.
class RadiusBounds : public Component {
public:
    float TargetScale = 1;
};

// Fits whatever stands on its node and below into a radius around it.
class ScaleToRadiusBounds : public Component {
public:
    float radiusBound = 1;
    glm::vec3 boundOffset{0};

    // After the content has changed.
    void UpdateScale();
};

}  // namespace Orvex
