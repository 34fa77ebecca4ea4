#pragma once

#include <cstddef>

#include "runtime/math/LatLng.h"

namespace Orvex {

// The place `distanceM` metres away, setting out `bearing` degrees clockwise from north.
LatLng Move(const LatLng& from, double distanceM, double bearing);

// The direction that leads from one point to the other without a turn, in degrees clockwise from north.
double DegreeBearing(double lat1, double lon1, double lat2, double lon2);

enum class DistanceUnit { Miles, Kilometers, Meters };
double HaversineDistance(const LatLng& a, const LatLng& b, DistanceUnit unit);

// Metres along the surface.
float LatLongToDistance(double lat1, double lon1, double lat2, double lon2);

// `mapAreaRadiusM` is that of the main map view.
inline float MetersToMapUnits(float meters, double mapAreaRadiusM) {
    constexpr float LEVEL17_TO_12_SCALE_FACTOR = 64;
    return meters / float(mapAreaRadiusM) / LEVEL17_TO_12_SCALE_FACTOR;
}

// Takes the messages as they are: a ring of points with lat_degrees and lng_degrees, and one with lat_degrees
// and lon_degrees. Knows nothing of the date line.
template <class Ring, class Point>
bool IsPointInPolygon(const Ring& ring, const Point& point) {
    bool inside = false;
    double lat = point.lat_degrees();
    const auto* before = std::size(ring) ? &*std::prev(std::end(ring)) : nullptr;
    for (const auto& vertex : ring) {
        double from = vertex.lat_degrees(), to = before->lat_degrees();
        if ((lat > from) != (lat > to) &&
            point.lon_degrees() > vertex.lng_degrees() + (lat - from) / (to - from) *
                                                             (before->lng_degrees() - vertex.lng_degrees()))
            inside = !inside;
        before = &vertex;
    }
    return inside;
}

}  // namespace Orvex
