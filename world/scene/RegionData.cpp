/*
 * Finds the box around all corners of a region's loops and derives from it the middle, the size
 * and the view that frames the region on a map.
 */
#include "world/scene/RegionData.h"

#include "world/scene/Map.h"

namespace Orvex {

RegionData::RegionData(Rpc::RegionMapObjectProto region, const LatLng& place)
    : RegionProto(std::move(region)), Place(place) {
    // Beyond any latitude or longitude, so the first corner replaces both limits.
    constexpr double kOutside = 200, kShareOfDiagonal = 0.72;
    LatLng least{kOutside, kOutside}, most{-kOutside, -kOutside};
    for (const auto& loop : RegionProto.multi_polygon())
        for (const auto& corner : loop.vertex()) {
            least.Latitude = std::min(least.Latitude, corner.lat_degrees());
            least.Longitude = std::min(least.Longitude, corner.lng_degrees());
            most.Latitude = std::max(most.Latitude, corner.lat_degrees());
            most.Longitude = std::max(most.Longitude, corner.lng_degrees());
        }
    if (least.Latitude > most.Latitude) return;  // without a border there is nothing to frame
    MidPointLatLng = {(least.Latitude + most.Latitude) / 2, (least.Longitude + most.Longitude) / 2};
    DefaultDistance =
        Map::GetDistanceInMeters({most.Latitude, least.Longitude}, {least.Latitude, most.Longitude});
    // Longitude comes first here, unlike in LatLng. A diagonal of 1000 metres gives a distance of
    // 720.
    CustomView = {MidPointLatLng.Longitude, MidPointLatLng.Latitude, DefaultDistance * kShareOfDiagonal, 0};
}

}  // namespace Orvex
