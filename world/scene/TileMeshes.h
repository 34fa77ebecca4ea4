#pragma once

#include "engine/render/Mesh.h"
#include "maps/MapTile.h"

namespace Orvex {

// A tile of the map as meshes, from 0 to 1 within the tile. Colours say what a surface is.
struct TileMeshes {
    enum class Houses { None, Flat, Outlined };
    // Any thread.
    TileMeshes(const Corvane::Platform::Maps::MapTile& tile, Houses houses);

    std::shared_ptr<Mesh> terrain, water;
    std::shared_ptr<Mesh> roads;  // first their rims, then as a range of its own their faces
    std::shared_ptr<Mesh> outlines;

    const bool isFinest;
    // The straight parts of streets, on the finest level.
    struct Stretch {
        glm::vec3 from, to;
        float halfWidth;
    };
    std::vector<Stretch> stretches;
};

// What the colours mean to the materials that paint them.
namespace SurfaceId {
inline constexpr Color kGround{0, 0, 0, 0}, kWater{0, 0, 1, 0}, kPark{0, 1, 0, 0}, kWood{0, 0.5f, 0, 0},
    kHouse{1, 0, 0, 0}, kPublicHouse{1, 0, 1, 0}, kTown{0.5f, 0, 0, 0};
}

inline constexpr int kFinestLevel = 17;
// Scene units to a unit of the flat map. One is 2.45 m on the Equator, and less towards the poles.
inline constexpr float kMapScale = 4000;

}  // namespace Orvex
