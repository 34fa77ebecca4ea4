/*
 * Casts a ray straight down at a place and calls it invalid when the ray meets one of the given
 * layers.
 */
#include "world/scene/TerrainDetector.h"

#include "engine/physics/Physics.h"
#include "engine/render/SceneRenderer.h"
#include "runtime/data/Layers.h"

namespace Orvex {

bool TerrainDetector::IsInvalidPlacement(const glm::vec3& place) const {
    return IsInvalidPlacement(place, uint32_t(Physics::Mask(Layers::InvalidPlacementTerrain) |
                                              Physics::Mask(Layers::InvalidPlacementObject)));
}
bool TerrainDetector::IsInvalidPlacement(const glm::vec3& place, uint32_t layers) const {
    // The ray starts at this height whatever the place's own y is, so things wholly above it
    // aren't met.
    constexpr float kHigh = 20;
    return bool(_scene->HitTest({{place.x, kHigh, place.z}, {0, -1, 0}}, layers));
}

}  // namespace Orvex
