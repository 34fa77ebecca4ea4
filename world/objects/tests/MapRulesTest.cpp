#include <gmock/gmock.h>

#include "engine/device/StoredSettings.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/objects/CollectionHistory.h"
#include "world/objects/NearbyMapObject.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/PoiTapDebounce.h"

namespace Orvex {
namespace {

using Utils::Epoch;

// The game's time is what a test says.
class MapRulesTest : public testing::Test {
protected:
    // The server time is shared by the whole process, so a value left here would reach the next
    // test.
    ~MapRulesTest() override { Epoch::SetServerTime({}); }

    // There is no id and the longitude stays 0, so the history can tell these scrolls apart by
    // latitude alone.
    static Rpc::Entity Scroll(double latitude) {
        Rpc::Entity entity;
        entity.mutable_scroll_object()->mutable_point()->set_lat_degrees(latitude);
        return entity;
    }
};

TEST_F(MapRulesTest, WhatWasCollectedIsRememberedForFiveMinutes) {
    FrameLoop loop;
    Container scope(loop);
    // The process id keeps test runs that go on at the same time out of each other's file.
    const auto file = std::filesystem::temp_directory_path() / ("history" + std::to_string(getpid()));
    StoredSettings settings(file);
    scope.Instance(settings);
    scope.Single<CollectionHistory>();
    auto& history = scope.Get<CollectionHistory>();
    const auto holds = [&](double latitude) {
        return history.IsShrubCollectionInLocalHistory(Scroll(latitude));
    };

    Epoch::SetServerTime(1000);
    history.RecordShrubCollection(*PointOf(Scroll(52.5)));
    Epoch::SetServerTime(1200);
    history.RecordShrubCollection(*PointOf(Scroll(52.5)));  // keeps its time
    // Counted from the first record, 1000 + 300 = 1300 is the end, so 1299 still holds and 1300
    // doesn't. Had the second record renewed the time, it would last until 1500.
    Epoch::SetServerTime(1299);
    EXPECT_TRUE(holds(52.5));
    EXPECT_FALSE(holds(52.6));
    Epoch::SetServerTime(1300);
    EXPECT_FALSE(holds(52.5));

    // These are 101 records with the same time, one more than the history keeps. The oldest,
    // latitude 0, is pushed out and latitude 1 stays.
    for (int i = 0; i <= 100; ++i) history.RecordShrubCollection(*PointOf(Scroll(i)));
    EXPECT_FALSE(holds(0));
    EXPECT_TRUE(holds(1));
    history.ExpireShrubGmoFromLocalHistory(Scroll(1));
    EXPECT_FALSE(holds(1));

    // Latitude 2 was held a moment ago, so this shows that the history reads the stored text
    // again. Text it can't read counts as an empty history, and recording starts anew from there.
    settings.SetString("SHRUB_HISTORY", "broken");
    EXPECT_FALSE(holds(2));
    history.RecordShrubCollection(*PointOf(Scroll(2)));
    EXPECT_TRUE(holds(2));
    std::filesystem::remove(file);
}

TEST_F(MapRulesTest, ThingsLieAheadOrBesideThePlayer) {
    using Quadrant = NearbyMapObject::NearbyMapObjectQuadrant;
    auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id("town");
    auto& place = *entity->mutable_static_object();
    place.mutable_settlement_info();
    place.mutable_point()->set_lon_degrees(0.001);  // east of the player
    NearbyMapObject town(entity);
    struct Case {
        glm::vec3 heading;
        double relative;
        Quadrant quadrant;
    };
    const float half = std::sqrt(0.5f);
    // The place bears 90 degrees, and the heading is taken off that, wrapped into 0 to 360. Facing
    // south-east is 135, and 90 - 135 = -45 gives 315, which still counts as ahead. A heading of
    // zero length, as before the player has moved, gives the same as facing north.
    for (const Case& one : {Case{{0, 0, 0}, 90, Quadrant::Right},
                            {{0, 0, 1}, 90, Quadrant::Right},
                            {{half, 0, -half}, 315, Quadrant::Ahead},
                            {{0, 0, -1}, 270, Quadrant::Left},
                            {{-1, 0, 0}, 180, Quadrant::Behind}}) {
        town.Update({0, 0}, one.heading, [](auto&) { return true; });
        EXPECT_NEAR(town.RelativeBearing, one.relative, 1e-4);
        EXPECT_EQ(town.BearingQuadrant, one.quadrant);
    }
    // A thousandth of a degree along the equator is about 111.2 m.
    EXPECT_NEAR(town.Distance, 111.2, 0.1);
    EXPECT_EQ(town.BearingToDirection(true, true), "E");
    EXPECT_EQ(town.Type, NearbyMapObject::NearbyObjectType::Settlement);
    // The callback says whether the place has been discovered. If it hasn't, its real type is kept
    // back.
    town.Update({0, 0}, {}, [](auto&) { return false; });
    EXPECT_EQ(town.Type, NearbyMapObject::NearbyObjectType::Undiscovered);
}

TEST_F(MapRulesTest, PlacesRestAfterAHarvest) {
    StandIns::PlayedGame game;
    game.LogIn();
    auto& inventory = *game.game.loop.FindAll<PlayerInventoryUpdate>().at(0);
    auto& timer = inventory.Scope().Get<IPoiDepletedTimer>();
    const auto& rules = *game.game.loop.FindAll<GameMasterTemplateUpdate>().at(0);
    const int cooldown = rules.ResourceCenterPoiCooldownSeconds();
    const int64_t now = Epoch::CurrentLong();
    const auto refresh = [&] {
        auto task = inventory.RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return task.Done(); });
        // Waiting steps the game, so the clock is set back to `now`. Otherwise the remaining 100
        // seconds below would shrink by however long the answer took.
        Epoch::SetServerTime(now);
    };
    const auto harvested = [&](int64_t ago, int times) {
        // This changes the record on the server's side; the timer learns of it only through the
        // refresh that follows.
        game.With([&](StandIns::Player& player) {
            auto& record = player.Change<Inventory::HarvestedPoiProto>("mill");
            record.set_last_harvested(now - ago);
            record.set_num_harvests(times);
        });
        refresh();
    };

    refresh();
    // A place without a harvest record is ready and has used up nothing.
    EXPECT_TRUE(timer.IsHarvestable(PoiType::ResourceCenter, "mill"));
    EXPECT_FALSE(timer.ReachedMaxDailyHarvest("mill"));
    harvested(cooldown - 100, 1);
    EXPECT_EQ(timer.CooldownTimeRemaining("mill", true), 100);
    // Progress runs from 0 to 1. With a cooldown of 300 seconds, 100 left would give 1 - 100 / 300
    // = 0.67.
    EXPECT_NEAR(timer.CooldownProgress("mill", true), 1 - 100.f / float(cooldown), 1e-4);
    EXPECT_FALSE(timer.IsHarvestable(PoiType::ResourceCenter, "mill"));

    // Boosts count for the place that has them.
    auto boosted = std::make_shared<Rpc::Entity>();
    boosted->set_id("mill");
    for (auto type : {Modifier::PLENTIFUL_HARVEST, Modifier::PRODUCTIVITY}) {
        auto& modifier = *boosted->mutable_static_object()->add_modifiers();
        modifier.set_type(type);
        modifier.set_started(now);
    }
    timer.Setup(boosted);
    EXPECT_EQ(timer.CooldownTimeRemaining("mill", true), 0);
    EXPECT_TRUE(timer.IsHarvestable(PoiType::ResourceCenter, "mill"));
    // A copy, so that the entity handed to Setup before isn't changed behind the timer's back.
    // Once another place is set up, the mill's boosts no longer count and its 100 seconds are
    // back.
    boosted = std::make_shared<Rpc::Entity>(*boosted);
    boosted->set_id("mine");
    timer.Setup(boosted);
    EXPECT_EQ(timer.CooldownTimeRemaining("mill", true), 100);

    // The cooldown is just over here, so it is the daily limit alone that forbids the harvest.
    harvested(cooldown, rules.MaxDailyHarvests());
    EXPECT_TRUE(timer.ReachedMaxDailyHarvest("mill"));
    EXPECT_FALSE(timer.IsHarvestable(PoiType::ResourceCenter, "mill"));
    // The same number of harvests, but a day old, no longer counts against the limit.
    harvested(Epoch::DAY, rules.MaxDailyHarvests());
    EXPECT_FALSE(timer.ReachedMaxDailyHarvest("mill"));
}

TEST_F(MapRulesTest, TwoTapsOnPlacesLieApart) {
    FrameLoop loop;
    Container scope(loop);
    scope.Single<PoiTapDebounce>();
    auto& taps = scope.Get<PoiTapDebounce>();
    // A yes from IsTappable also counts as the tap and starts the wait. So 1.9 seconds later the
    // answer is no, while two seconds after the next yes it is yes again.
    EXPECT_TRUE(taps.IsTappable());
    loop.Step(1.9);
    EXPECT_FALSE(taps.IsTappable());
    taps.ForceTappable();
    EXPECT_TRUE(taps.IsTappable());
    loop.Step(2);
    EXPECT_TRUE(taps.IsTappable());
}

}  // namespace
}  // namespace Orvex
