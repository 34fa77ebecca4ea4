/*
 * Checks when a building can be harvested and what the harvest is estimated to hold. YieldOf is
 * given the building, the player's inventory records under the plot's guid and a time;
 * EstimateLoot needs the building, a level and a lookup for loot packages. Both tests change one
 * building step by step, so later expectations rest on the effects added before.
 */
#include "settlement/board/BuildingYield.h"

#include <gtest/gtest.h>

#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "services/inventory/Holdings.h"

namespace Orvex {
namespace {

TEST(BuildingYield, WaitsForTheClockOrTheDice) {
    const std::string guid = BuildingGuid("town", {1, 0, -1, HexVertSide::L});
    EXPECT_EQ(guid, "town_LEFT,1,0,-1");
    Holdings held;
    Building::BuildingProto building;
    // A building without effects produces nothing, whatever the time.
    EXPECT_FALSE(YieldOf(building, held, guid, 0).Produces);

    building.add_on_tap()->mutable_timed_grant_resource_effect();
    EXPECT_TRUE(YieldOf(building, held, guid, 1000).Harvestable());  // no record yet
    Inventory::OrvexInventoryItemProto item;
    auto& clock = *item.mutable_building_timestamp();
    clock.set_building_guid(guid);
    clock.set_can_collect_timestamp(1000);
    clock.set_building_cooldown(400);
    held.Put(item);
    // The clock ends at 1000 after a cooldown of 400, so at 900 there are 100 seconds left and 1 -
    // 100/400 = 0.75 is done. At 1000 exactly it is ready.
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
    // The limit itself is enough and more does no harm: with a limit of 3, a meter of 2 waits
    // while 3 and 5 can be harvested.
    for (const int meter : {2, 3, 5}) {
        item.mutable_building_meter()->set_meter(meter);
        held.Put(item);
        EXPECT_EQ(YieldOf(building, held, guid, 0).Harvestable(), meter >= 3);
    }
}

TEST(BuildingYield, TellsBeforehandWhatItWillGive) {
    Loot::LootPackageProto gift;
    gift.add_card_id("card");
    const auto find = [&](const std::string& id) { return id == "gift" ? &gift : nullptr; };
    Building::BuildingProto building;
    auto& timed = *building.add_on_tap()->mutable_timed_grant_resource_effect();
    timed.set_resource_type(Resource::GRAIN);
    timed.set_amount_at_level("100,200");
    EXPECT_EQ(EstimateLoot(building, 1, find).currencies().grain(), 100);
    // Levels beyond the list take its last amount, so level 9 still gives 200.
    EXPECT_EQ(EstimateLoot(building, 9, find).currencies().grain(), 200);

    auto& package = *building.add_on_tap()->mutable_timed_loot_package_effect();
    package.add_loot_at_level("");
    package.add_loot_at_level("gift");
    package.add_loot_at_level("");
    // Packages are counted from level 0, unlike the amounts: the second entry belongs to level 1,
    // while the first amount, 100, does too. Level 3 lies past the three entries, and the grain
    // comes back.
    EXPECT_EQ(EstimateLoot(building, 1, find).card_id_size(), 1);  // it takes the place of the grain
    EXPECT_EQ(EstimateLoot(building, 2, find).ByteSizeLong(), 0u);
    EXPECT_EQ(EstimateLoot(building, 3, find).currencies().grain(), 200);
    timed.set_resource_type(Resource::GOLD);  // there is always room for that
    EXPECT_EQ(EstimateLoot(building, 3, find).ByteSizeLong(), 0u);
}

}  // namespace
}  // namespace Orvex
