#pragma once

#include <glm/vec3.hpp>

#include <vector>

namespace Orvex::PlacementUtil {

struct Placement {
    glm::vec3 position;
    bool success;
};

// The start itself, then rings around it, nearest first, on a grid. `resolution` n takes every n-th ring and
// every n-th place of a ring.
std::vector<glm::vec3> GetSearchPositions(const glm::vec3& startPos, float castRadius, float gridSize,
                                          float maxSearchRadiusSqrMag, int resolution);

// The first of them where a sphere of `castRadius`, dropped from 100 over 110 units, hits nothing:
// `isOccupied(origin, radius, distance)` casts it. Without success it is the start.
template <class IsOccupied>
Placement SearchForUnobstructedPosition(const glm::vec3& startPos, float castRadius, float gridSize,
                                        float maxSearchRadiusSqrMag, bool useStartPosLast, int resolution,
                                        IsOccupied&& isOccupied);

glm::vec3 SnapToGrid(const glm::vec3& position, float gridSize);

template <class IsOccupied>
Placement SearchForUnobstructedPosition(const glm::vec3& startPos, float castRadius, float gridSize,
                                        float maxSearchRadiusSqrMag, bool useStartPosLast, int resolution,
                                        IsOccupied&& isOccupied) {
    castRadius = castRadius < 1 ? 1 : castRadius;
    bool startIsFree = false;
    for (const glm::vec3& candidate :
         GetSearchPositions(startPos, castRadius, gridSize, maxSearchRadiusSqrMag, resolution)) {
        glm::vec3 ground = SnapToGrid(candidate, gridSize);
        if (isOccupied(glm::vec3(ground.x, 100, ground.z), castRadius, 110.f)) continue;
        if (!useStartPosLast || candidate != startPos) return {candidate, true};
        startIsFree = true;
    }
    return {startPos, startIsFree};
}

}  // namespace Orvex::PlacementUtil
