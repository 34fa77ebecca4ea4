/*
 * Sets the texture's tiling from the node's scale when its transform version has changed.
 */
#include "sightframe/kit/helpers/PlanefindingGrid.h"

#include "engine/core/Node.h"
#include "engine/render/MeshRenderer.h"

namespace Sightframe {

void PlanefindingGrid::OnUpdate() {
    const uint32_t version = Host().TransformVersion();
    if (std::exchange(_seen, version) == version) return;
    const glm::vec3& scale = Host().LocalScale();
    // With scale 4 and textureScale 1 the texture repeats 4 times from -2, so the middle, 0.5,
    // lands on 0.
    if (auto* shown = Host().Get<MeshRenderer>())
        shown->OwnMaterial().Set(
            "_MainTex_ST", glm::vec4(scale.x, scale.z, -0.5f * scale.x, -0.5f * scale.z) * textureScale);
}

}  // namespace Sightframe
