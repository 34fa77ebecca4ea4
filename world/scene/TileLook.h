#pragma once

#include "engine/render/Material.h"

namespace Orvex {

// How the map is painted. Everything lies in one plane, so the order of painting decides.
struct TileLook {
    TileLook();

    std::shared_ptr<Material> terrain, water, roadRims, roads, outlines;

    // For what lies flat on the map: above all tiles, below everything that stands there.
    static constexpr int8_t kOnTop = -40;
};

}  // namespace Orvex
