#include "runtime/math/Geo.h"

#include <glm/gtc/constants.hpp>

namespace Orvex {

LatLng Move(const LatLng& from, double distanceM, double bearing) {
    constexpr double kNauticalMilesPerMetre = 0.0005399565;
    constexpr double kNauticalMilesPerRadian = 3437.7467707849396;
    constexpr double kPi = glm::pi<double>();
    double lat = glm::radians(from.Latitude), lng = glm::radians(from.Longitude),
           course = glm::radians(bearing);
    double way = distanceM * kNauticalMilesPerMetre / kNauticalMilesPerRadian;

    double endLat =
        std::asin(std::sin(lat) * std::cos(way) + std::cos(lat) * std::sin(way) * std::cos(course));
    if (std::abs(std::cos(endLat)) < 5e-11) return {glm::degrees(endLat), 0};  // a pole
    double endLng = lng + std::atan2(std::sin(course) * std::sin(way) * std::cos(lat),
                                     std::cos(way) - std::sin(lat) * std::sin(endLat));
    return {glm::degrees(endLat), glm::degrees(endLng - 2 * kPi * std::ceil((endLng - kPi) / (2 * kPi)))};
}

}  // namespace Orvex
