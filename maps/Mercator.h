#pragma once

#include <glm/vec3.hpp>

#include "runtime/math/LatLng.h"

// The globe as squares: 2^level tiles from the date line eastwards, and as many from the north edge
// southwards. Fractions of a tile count as places within it.
namespace Corvane::Platform::Maps::WebMercator {

double FromLongitude(double longitudeDegrees, int level);
double FromLatitude(double latitudeDegrees, int level);
double ToLongitude(double column, int level);
double ToLatitude(double row, int level);

// How wide a tile of that level is on the ground, in metres; and the level of a tile that wide.
double FromZoomLevel(int level, double latitude);
double ToZoomLevel(double metersPerTile, double latitude);

}  // namespace Corvane::Platform::Maps::WebMercator

namespace Corvane::Platform::Maps {

// The flat map: x to the east, y up, z to the north. A unit is a tile of level 12.
inline constexpr int kMapLevel = 12;
glm::dvec3 GetPosition(const LatLng& place, double altitude = 0);
LatLng GetWorldLocation(const glm::dvec3& position);
// The way between two places on it that does not lead around the globe.
glm::dvec3 Shortest(const glm::dvec3& way);

// A height as a part of the tile's way from south to north.
float MetersToTilePercent(int level, int row, double meters);

}  // namespace Corvane::Platform::Maps
