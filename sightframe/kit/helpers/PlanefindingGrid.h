#pragma once

#include "engine/core/Component.h"

namespace Sightframe {
using namespace Engine;

// Keeps the squares of a grid the same size, and it in its middle, however the surface beside it is
// stretched.
class PlanefindingGrid : public Component {
public:
    float textureScale = 1;

    void OnUpdate() override;

private:
    uint32_t _seen = 0;
};

}  // namespace Sightframe
