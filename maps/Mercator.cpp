/*
 * Converts between degrees, tile columns and rows, and positions on the flat map. The WebMercator
 * functions work at any level; the others fix it at kMapLevel, turn rows, which grow southwards,
 * into z, which grows northwards, and handle the wrap around the globe.
 */
#include "maps/Mercator.h"

namespace Corvane::Platform::Maps {

static constexpr double kPi = 3.141592653589793, kDegrees = kPi / 180;

namespace WebMercator {

static constexpr double kEquatorM = 40075016.68557849;

double FromLongitude(double longitudeDegrees, int level) {
    return (longitudeDegrees + 180) / 360 * std::exp2(level);
}
double FromLatitude(double latitudeDegrees, int level) {
    constexpr double kEdge = 85.0511287798066;  // where the square ends
    // At the poles the formula has no finite value, so latitudes are held within the square. The
    // equator gives half the rows, 2048 at level 12.
    const double angle = std::clamp(latitudeDegrees, -kEdge, kEdge) * kDegrees;
    return std::exp2(level) * ((std::log(std::tan(angle) + 1 / std::cos(angle)) / -kPi + 1) * 0.5);
}
double ToLongitude(double column, int level) { return column / std::exp2(level) * 360 - 180; }
double ToLatitude(double row, int level) {
    return std::atan(std::sinh(row * -2 * kPi / std::exp2(level) + kPi)) / kDegrees;
}
// A tile of level 12 is about 9784 metres wide at the equator and half that at 60 degrees.
double FromZoomLevel(int level, double latitude) {
    return kEquatorM * std::cos(latitude * kDegrees) * std::exp2(-level);
}
double ToZoomLevel(double metersPerTile, double latitude) {
    return std::log2(kEquatorM * std::cos(latitude * kDegrees) / metersPerTile);
}

}  // namespace WebMercator

// The last row of level 12, not their number: the map lies a tile further south than one would think.
static constexpr double kTop = 4095;
static constexpr double kAround = 1 << kMapLevel;

// The equator lies at z = 4095 - 2048 = 2047.
glm::dvec3 GetPosition(const LatLng& place, double altitude) {
    return {WebMercator::FromLongitude(place.Longitude, kMapLevel), altitude,
            kTop - WebMercator::FromLatitude(place.Latitude, kMapLevel)};
}
LatLng GetWorldLocation(const glm::dvec3& position) {
    // Brings x back into one lap of 4096: -1 becomes 4095 and 4097 becomes 1.
    const double column = position.x - std::floor(position.x / kAround) * kAround;
    return {WebMercator::ToLatitude(kTop - position.z, kMapLevel),
            WebMercator::ToLongitude(column, kMapLevel)};
}
// A way of 4000 eastwards becomes one of 96 westwards.
glm::dvec3 Shortest(const glm::dvec3& way) {
    return {way.x - std::round(way.x / kAround) * kAround, way.y, way.z};
}

// The result is a fraction, not a percentage. Near the equator a tile of level 12 measures about
// 9773 metres from south to north, so 97.7 metres give about 0.01.
float MetersToTilePercent(int level, int row, double meters) {
    constexpr double kEarthRadiusM = 6371000;
    const double north = WebMercator::ToLatitude(row, level), south = WebMercator::ToLatitude(row + 1, level);
    return float(meters / ((north - south) * kDegrees * kEarthRadiusM));
}

}  // namespace Corvane::Platform::Maps
