#include "world/scene/RegionData.h"

#include <gtest/gtest.h>

#include "world/scene/Map.h"

namespace Orvex {
namespace {

TEST(RegionDataTest, ShowsTheWholeRegionFromItsMiddle) {
    Rpc::RegionMapObjectProto region;
    for (const auto& [latitude, longitude] : {std::pair(10.0, 20.1), {10.2, 20.0}, {10.1, 20.4}}) {
        auto& corner = *region.add_multi_polygon()->add_vertex();  // an island each
        corner.set_lat_degrees(latitude);
        corner.set_lng_degrees(longitude);
    }
    const RegionData data(region, {10, 20});
    EXPECT_NEAR(data.MidPointLatLng.Latitude, 10.1, 1e-9);
    EXPECT_NEAR(data.MidPointLatLng.Longitude, 20.2, 1e-9);
    EXPECT_FLOAT_EQ(data.DefaultDistance, Map::GetDistanceInMeters({10.2, 20}, {10, 20.4}));
    EXPECT_NEAR(data.CustomView.mapAreaRadiusM, data.DefaultDistance * 0.72, 0.1);

    const RegionData nowhere({}, {10, 20});
    EXPECT_EQ(nowhere.MidPointLatLng, LatLng());
    EXPECT_EQ(nowhere.CustomView.mapAreaRadiusM, 0);
}

}  // namespace
}  // namespace Orvex
