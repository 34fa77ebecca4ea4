#pragma once

#include "engine/core/Scoped.h"

namespace Engine {
class SceneRenderer;
}

namespace Orvex {

// Tells where nothing may be put on the map: in water, on streets and on other things.
class TerrainDetector : public Service {
public:
    bool IsInvalidPlacement(const glm::vec3& place) const;
    // On other layers than usual, a bit for each.
    bool IsInvalidPlacement(const glm::vec3& place, uint32_t layers) const;

private:
    Inject<SceneRenderer> _scene;
};

}  // namespace Orvex
