/*
 * Moves, bearings and distances on a round Earth, with degrees at the interface and radians
 * inside.
 */
#include "runtime/math/Geo.h"

#include <glm/gtc/constants.hpp>

namespace Orvex {

LatLng Move(const LatLng& from, double distanceM, double bearing) {
    constexpr double kNauticalMilesPerMetre = 0.0005399565;
    constexpr double kNauticalMilesPerRadian = 3437.7467707849396;
    constexpr double kPi = glm::pi<double>();
    double lat = glm::radians(from.Latitude), lng = glm::radians(from.Longitude),
           course = glm::radians(bearing);
    // The way as an angle at the Earth's centre: 1852 metres are one nautical mile, or about
    // 0.000291, a sixtieth of a degree.
    double way = distanceM * kNauticalMilesPerMetre / kNauticalMilesPerRadian;

    double endLat =
        std::asin(std::sin(lat) * std::cos(way) + std::cos(lat) * std::sin(way) * std::cos(course));
    // All longitudes meet here, so 0 stands for them.
    if (std::abs(std::cos(endLat)) < 5e-11) return {glm::degrees(endLat), 0};  // a pole
    double endLng = lng + std::atan2(std::sin(course) * std::sin(way) * std::cos(lat),
                                     std::cos(way) - std::sin(lat) * std::sin(endLat));
    // Brings the longitude above -180 and up to 180: 190 becomes -170, and 180 stays.
    return {glm::degrees(endLat), glm::degrees(endLng - 2 * kPi * std::ceil((endLng - kPi) / (2 * kPi)))};
}

double DegreeBearing(double lat1, double lon1, double lat2, double lon2) {
    constexpr double kPi = glm::pi<double>();
    // Latitude as the Mercator map stretches it; a course of constant bearing is a straight line
    // there, so atan2 can read its angle.
    auto stretched = [](double lat) { return std::log(std::tan(glm::radians(lat) / 2 + kPi / 4)); };
    // Takes the shorter way round: from 170 to -170 the difference of -340 becomes 20.
    const double east = std::remainder(glm::radians(lon2 - lon1), 2 * kPi);
    const double bearing = glm::degrees(std::atan2(east, stretched(lat2) - stretched(lat1)));
    // atan2 also gives negative angles; -90 becomes 270.
    return std::fmod(bearing + 360, 360);
}

double HaversineDistance(const LatLng& a, const LatLng& b, DistanceUnit unit) {
    const double radius = unit == DistanceUnit::Miles        ? 3960
                          : unit == DistanceUnit::Kilometers ? 6371
                                                             : 6'371'000;
    const double north = std::sin(glm::radians(b.Latitude - a.Latitude) / 2);
    const double east = std::sin(glm::radians(b.Longitude - a.Longitude) / 2);
    const double part =
        north * north + std::cos(glm::radians(a.Latitude)) * std::cos(glm::radians(b.Latitude)) * east * east;
    // For opposite points rounding can lift the root above 1, where asin would give NaN.
    return radius * 2 * std::asin(std::min(1.0, std::sqrt(part)));
}

float LatLongToDistance(double lat1, double lon1, double lat2, double lon2) {
    return float(HaversineDistance({lat1, lon1}, {lat2, lon2}, DistanceUnit::Meters));
}

}  // namespace Orvex
