#pragma once

namespace Corvane::Platform::Maps {

// A place on the globe in degrees, north and east positive.
struct LatLng {
    double Latitude = 0;
    double Longitude = 0;

    bool operator==(const LatLng&) const = default;
};

}  // namespace Corvane::Platform::Maps

namespace Orvex {

using Corvane::Platform::Maps::LatLng;

}
