#pragma once

#include <glm/vec3.hpp>

#include <vector>

namespace Engine {
class Physics;
}

namespace Orvex::PlacementUtil {

struct Placement {
    glm::vec3 position;
    bool success;
};

// The start itself, then rings around it, nearest first, on a grid. `resolution` n takes every n-th ring and
// every n-th place of a ring.
std::vector<glm::vec3> GetSearchPositions(const glm::vec3& startPos, float castRadius, float gridSize,
                                          float maxSearchRadiusSqrMag, int resolution);

// The first of them where nothing on the layers of `layerMask` is in the way of a sphere that falls from
// above. Without success it is the start.
Placement SearchForUnobstructedPosition(Engine::Physics& physics, const glm::vec3& startPos, float castRadius,
                                        float gridSize, float maxSearchRadiusSqrMag, int layerMask,
                                        bool useStartPosLast, int resolution);

}  // namespace Orvex::PlacementUtil
