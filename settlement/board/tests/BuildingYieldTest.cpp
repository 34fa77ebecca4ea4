#include "settlement/board/BuildingYield.h"

#include <gtest/gtest.h>

#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Holdings.h"

namespace Orvex {
namespace {

TEST(BuildingYield, WaitsForTheClockOrTheDice) {
    const std::string guid = BuildingGuid("town", {1, 0, -1, HexVertSide::L});
    EXPECT_EQ(guid, "town_LEFT,1,0,-1");
    Holdings held;
    Building::BuildingProto building;
    EXPECT_FALSE(YieldOf(building, held, guid, 0).Produces);

    building.add_on_tap()->mutable_timed_grant_resource_effect();
    EXPECT_TRUE(YieldOf(building, held, guid, 1000).Harvestable());  // no record yet
    Inventory::OrvexInventoryItemProto item;
    auto& clock = *item.mutable_building_timestamp();
    clock.set_building_guid(guid);
    clock.set_can_collect_timestamp(1000);
    clock.set_building_cooldown(400);
    held.Put(item);
    const auto waiting = YieldOf(building, held, guid, 900);
    EXPECT_FALSE(waiting.Harvestable());
    EXPECT_EQ(waiting.SecondsLeft, 100);
    EXPECT_FLOAT_EQ(waiting.Progress, 0.75f);
    EXPECT_TRUE(YieldOf(building, held, guid, 1000).Harvestable());

    building.Clear();
    building.add_on_roll()->mutable_charged_grant_resource_effect();
    EXPECT_EQ(YieldOf(building, held, guid, 0).Progress, 0);
    item.Clear();
    item.mutable_building_meter()->set_building_guid(guid);
    item.mutable_building_meter()->set_limit(3);
    for (const int meter : {2, 3, 5}) {
        item.mutable_building_meter()->set_meter(meter);
        held.Put(item);
        EXPECT_EQ(YieldOf(building, held, guid, 0).Harvestable(), meter >= 3);
    }
}

}  // namespace
}  // namespace Orvex
