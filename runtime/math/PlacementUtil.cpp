/*
 * Finds a free spot near a start by trying candidates from the inside outwards. GetSearchPositions
 * lists the start and snapped places on rings around it, and SearchForUnobstructedPosition drops a
 * sphere at each until one falls without a hit.
 */
#include "runtime/math/PlacementUtil.h"

#include <glm/gtc/constants.hpp>

#include "engine/physics/Physics.h"

namespace Orvex::PlacementUtil {

static glm::vec3 SnapToGrid(const glm::vec3& position, float gridSize) {
    return {std::nearbyint(position.x / gridSize) * gridSize, position.y,
            std::nearbyint(position.z / gridSize) * gridSize};
}

std::vector<glm::vec3> GetSearchPositions(const glm::vec3& startPos, float castRadius, float gridSize,
                                          float maxSearchRadiusSqrMag, int resolution) {
    castRadius = std::max(castRadius, 1.f);
    // A step of 0 would keep both loops below from ending.
    resolution = std::max(resolution, 1);
    std::vector<glm::vec3> positions{startPos};
    // The ring number `rings` itself is left out: a squared radius of 100 with castRadius 2 gives
    // 5, so rings at 2, 4, 6 and 8.
    int rings = int(std::lrint(std::sqrt(maxSearchRadiusSqrMag) / castRadius));
    for (int ring = 1; ring < rings; ring += resolution) {
        // Ring n gets about n times pi places, which sets neighbours roughly one sphere diameter
        // apart along the circle.
        int count = int(std::lrint(float(ring) * glm::pi<float>()));
        for (int i = 0; i < count; i += resolution) {
            float angle = glm::two_pi<float>() * float(i) / float(count);
            glm::vec3 direction(std::sin(angle), 0, std::cos(angle));
            positions.push_back(SnapToGrid(startPos + direction * (castRadius * float(ring)), gridSize));
        }
    }
    return positions;
}

Placement SearchForUnobstructedPosition(Engine::Physics& physics, const glm::vec3& startPos, float castRadius,
                                        float gridSize, float maxSearchRadiusSqrMag, int layerMask,
                                        bool useStartPosLast, int resolution) {
    bool startIsFree = false;
    for (const glm::vec3& candidate :
         GetSearchPositions(startPos, castRadius, gridSize, maxSearchRadiusSqrMag, resolution)) {
        // Only the start can still be off the grid; it is tested at its snapped place but returned
        // as given.
        const glm::vec3 ground = SnapToGrid(candidate, gridSize);
        if (physics.SphereCast({ground.x, 100, ground.z}, std::max(castRadius, 1.f), {0, -1, 0}, 110,
                               layerMask))
            continue;
        if (!useStartPosLast || candidate != startPos) return {candidate, true};
        // A free start is only remembered here, and wins if all other candidates are blocked.
        startIsFree = true;
    }
    return {startPos, startIsFree};
}

}  // namespace Orvex::PlacementUtil
