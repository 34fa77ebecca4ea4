/*
 * Places a tile on the flat map: zoom 12 has edge length 1, zoom 14 has 0.25, and y + 1 is the
 * southern edge.
 */
#include "maps/MapTile.h"

#include "maps/Mercator.h"

namespace Corvane::Platform::Maps {

double MapTile::Size() const { return std::exp2(kMapLevel - coord.zoom); }

glm::dvec3 MapTile::Origin() const {
    return {Size() * coord.x, 0, std::exp2(kMapLevel) - 1 - Size() * (coord.y + 1)};
}

}  // namespace Corvane::Platform::Maps
