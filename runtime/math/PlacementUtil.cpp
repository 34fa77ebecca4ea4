#include "runtime/math/PlacementUtil.h"

#include <glm/gtc/constants.hpp>

namespace Orvex::PlacementUtil {

glm::vec3 SnapToGrid(const glm::vec3& position, float gridSize) {
    return {std::nearbyint(position.x / gridSize) * gridSize, position.y,
            std::nearbyint(position.z / gridSize) * gridSize};
}

std::vector<glm::vec3> GetSearchPositions(const glm::vec3& startPos, float castRadius, float gridSize,
                                          float maxSearchRadiusSqrMag, int resolution) {
    castRadius = std::max(castRadius, 1.f);
    resolution = std::max(resolution, 1);
    std::vector<glm::vec3> positions{startPos};
    int rings = int(std::lrint(std::sqrt(maxSearchRadiusSqrMag) / castRadius));
    for (int ring = 1; ring < rings; ring += resolution) {
        int count = int(std::lrint(float(ring) * glm::pi<float>()));
        for (int i = 0; i < count; i += resolution) {
            float angle = glm::two_pi<float>() * float(i) / float(count);
            glm::vec3 direction(std::sin(angle), 0, std::cos(angle));
            positions.push_back(SnapToGrid(startPos + direction * (castRadius * float(ring)), gridSize));
        }
    }
    return positions;
}

}  // namespace Orvex::PlacementUtil
