/*
 * Measures the world bounds of node trees and uses them to scale a node so that its content fits a
 * radius. UpdateScale takes the scale from a RadiusBounds below the node if there is one, and
 * otherwise measures with GetCompositeBounds.
 */
#include "runtime/math/ScaleToRadiusBounds.h"

#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"

namespace Orvex {

Bounds GetCompositeBounds(const Node& node) {
    Bounds bounds;
    for (const Renderer* renderer : node.GetAllInChildren<Renderer>()) bounds.Add(renderer->WorldBounds());
    return bounds;
}

Bounds RecalculateBounds(std::span<const Ref<Node>> nodes) {
    Bounds bounds;
    for (const Ref<Node>& node : nodes) {
        if (!node) continue;
        bounds.Add(GetCompositeBounds(*node));
        for (const Collider* collider : node->GetAllInChildren<Collider>())
            bounds.Add(collider->WorldBounds());
    }
    return bounds;
}

void ScaleToRadiusBounds::UpdateScale() {
    Node& node = Host();
    if (const auto* content = node.GetInChildren<RadiusBounds>())
        return node.SetLocalScale(glm::vec3(content->TargetScale));

    // Measured upright and unscaled.
    const glm::quat rotation = node.LocalRotation();
    const glm::vec3 scale = node.LocalScale();
    node.SetRotation({1, 0, 0, 0});
    node.SetLocalScale({1, 1, 1});
    // Cancels the parents' scale: under a parent of scale 2 the local scale becomes 0.5, so the
    // bounds are measured at world scale 1.
    node.SetLocalScale(1.f / node.WorldScale());
    const Bounds bounds = GetCompositeBounds(node);
    const glm::vec3 anchor = node.Position() + boundOffset;
    const float reach = std::max(glm::distance(anchor, bounds.min), glm::distance(anchor, bounds.max));
    node.SetLocalRotation(rotation);
    // A reach of 4 with a radius of 1 gives 0.25. With nothing drawn or no reach, the earlier
    // scale returns.
    node.SetLocalScale(bounds.IsEmpty() || reach == 0 ? scale : glm::vec3(radiusBound / reach));
}

}  // namespace Orvex
