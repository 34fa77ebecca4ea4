#include <gtest/gtest.h>

#include "app/screens/ReturnToMap.h"
#include "app/screens/ScreenHistoryManager.h"
#include "economy/EconomySignals.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Gestures.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "guide/TutorialSteps.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/server/World.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/data/Layers.h"
#include "runtime/math/Geo.h"
#include "runtime/math/H3.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/objects/MapKinds.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/OwnPlaces.h"
#include "world/objects/pickups/MapPickup.h"
#include "world/objects/pickups/PlayerBoostScout.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/places/ResourceCenterPOI.h"
#include "world/objects/placing/PlacementGrid.h"
#include "world/objects/totems/TotemsController.h"
#include "world/parkplay/ParkHarvester.h"
#include "world/parkplay/ParkPlayTile.h"
#include "world/scene/Map.h"
#include "world/scene/TileManager.h"

namespace Orvex {
namespace {

using Inventory::HarvestedPoiProto;
using StandIns::PlayedGame;

// Somebody who knows the game, beside what the test puts on the map.
struct PlayedMapTest : testing::Test {
    PlayedMapTest() {
        game.LogIn();
        // With these steps done the guide doesn't step in during tests that are about something
        // else. They are sent one after the other, and the refresh then brings the client up to
        // date.
        for (const char* step : {"INTRO_TUTORIAL_V2", kFirstHarvest}) {
            auto known = The<InventoryApi>().AddPlayerCompletedTutorialStep(step);
            game.WaitUntil([&] { return known.Done(); });
        }
        Refresh();
    }

    // Looks the object up again at each call, which matters where a test logs out and in. It
    // throws if there is none, so the game must have made it by then.
    template <class T>
    T& The() {
        return *game.game.loop.FindAll<T>().at(0);
    }
    // Changes made through game.With stay on the server until the client asks for its inventory.
    // Cards and harvest records have to be fetched like this before the map can act on them.
    void Refresh() {
        auto task = The<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
        game.WaitUntil([&] { return task.Done(); });
    }
    void Join() {
        const auto joined = The<PlayerApi>().ChangeFaction(Faction::RED);
        game.WaitUntil([&] { return !joined.InProgress(); });
        // The player is fetched again after the change, so that the client knows the new faction
        // before the test goes on.
        const auto player = The<PlayerApi>().GetPlayer();
        game.WaitUntil([&] { return !player.InProgress(); });
    }
    // So many metres to the north of the player. `fill` gives the record that has the point.
    template <class Fill>
    void Put(const std::string& id, double metres, Fill fill) {
        game.With([&](StandIns::Player& player) {
            const auto here = player.Here();
            // The bearing is 0, so the distance goes straight north; 0 metres puts the thing where
            // the player stands.
            const LatLng place = Move({here.lat_degrees(), here.lon_degrees()}, metres, 0);
            Coordinates::Point point;
            point.set_lat_degrees(place.Latitude);
            point.set_lon_degrees(place.Longitude);
            Rpc::Entity& entity = *player.World.Put(id, point).mutable_object();
            entity.set_id(id);
            // `fill` runs here in either case, as the condition's first part. The point is then
            // copied only if the record it returns has one: a park returns the entity itself,
            // which has none, and is left as it is.
            if constexpr (auto& record = fill(entity); requires { record.mutable_point(); })
                *record.mutable_point() = point;
        });
        // Ends once the client has the thing on its map, so callers can look for it at once.
        game.WaitUntil([&] { return The<MapObjects>().Find(id); });
    }
    void PutCenter(double metres) {
        Put(
            "mill", metres, [](Rpc::Entity & entity) -> auto& {
                entity.mutable_static_object()->set_title("Mill");
                entity.mutable_static_object()->mutable_resource_center_info()->set_resource(Resource::GRAIN);
                return *entity.mutable_static_object();
            });
    }
    template <class T>
    T* At(const std::string& id) {
        Node* anchor = The<MapObjects>().Find(id);
        return anchor ? anchor->GetInChildren<T>(true) : nullptr;
    }
    // Of what is to be placed.
    void LetGo() { The<MapObjects>().Host().Find("Placing")->Get<TransformGesture>()->Completed.Run(); }
    std::string Screen() { return The<ScreenHistoryManager>().CurrentScreenId(); }
    // The harvest may have brought a card, which waits to be turned over.
    void WaitForHarvest(const std::string& backTo) {
        game.WaitUntil([&] {
            // Asked on each pass, because the card may turn up at any time before the screen
            // changes, or not at all.
            if (game.ui.CanPress("card/frame")) game.ui.Press("card/frame");
            return Screen() == backTo;
        });
    }
    // What the client believes it has. Tests compare it with the account on the server where both
    // have to agree.
    int Grain() { return The<PlayerInventoryUpdate>().Balances().grain(); }

    PlayedGame game;
};

TEST_F(PlayedMapTest, APlaceComesOutOfTheFogAndIsHarvested) {
    PutCenter(30);
    // Under fog the place has an anchor but not yet its own component. The first tap uncovers it,
    // which leaves a harvest record on the server and opens its screen.
    EXPECT_FALSE(At<ResourceCenterPOI>("mill"));
    game.Run(2);
    game.ui.Tap("mill");
    game.WaitUntil([&] { return Screen() == "ResourceCenter"; });
    game.With([](StandIns::Player& player) { EXPECT_TRUE(player.Find<HarvestedPoiProto>("mill")); });

    const int before = Grain();
    game.Run(2);
    game.ui.Tap("Piece");
    WaitForHarvest("WorldView");
    game.Run(2);
    EXPECT_GT(Grain(), before);
    ASSERT_TRUE(At<ResourceCenterPOI>("mill"));
    // The bodies of the heap must be gone with the game, or they would go on costing physics time
    // on the map.
    EXPECT_TRUE(game.game.loop.FindAll<RigidBody>().empty());
    game.With([&](StandIns::Player& player) { EXPECT_EQ(player.Account.balances().grain(), Grain()); });
}

TEST_F(PlayedMapTest, TheNextPlayerFindsAllThatIsThere) {
    PutCenter(30);
    game.ui.Press("menuButton");
    game.WaitFor("logoutButton");
    game.ui.Press("logoutButton");
    // Another account in the same world: the mill put there for the first player has to reach the
    // second one's map too.
    game.outside.accounts.account = "bob";
    game.WaitFor("newButton");
    game.LogIn();
    game.WaitFor("menuButton");
    game.WaitUntil([&] { return The<MapObjects>().Find("mill"); });
}

TEST_F(PlayedMapTest, OthersPutSomethingBesideAPlace) {
    constexpr int kPlace = Rpc::Entity::kStaticObject, kCenter = Rpc::StaticMapEntity::kResourceCenterInfo;
    auto& kinds = The<MapKinds>();
    const auto add = [&kinds](const char* name, int subtype, bool shows) {
        kinds.AddBeside({.type = kPlace,
                         .subtype = subtype,
                         .make = [name](Node& anchor, MapEntity) -> Task<bool> {
                             anchor.AddChild(name);
                             // Returning false reports that nothing was made. The place itself
                             // must stand all the same, as is checked below.
                             co_return false;
                         },
                         .shows = [shows](const Rpc::Entity&) { return shows; }});
    };
    // Three cases: the balloon fits and wants to be shown, the sign fits but declines, and the
    // flag is for another subtype. They are added before the place, because they are made when it
    // appears.
    add("Balloon", kCenter, true);
    add("Sign", kCenter, false);
    add("Flag", Rpc::StaticMapEntity::kSettlementInfo, true);
    PutCenter(30);
    game.Run(1);
    const Node* place = The<MapObjects>().Find("mill");
    ASSERT_TRUE(place) << "whatever becomes of the other thing";
    EXPECT_TRUE(place->Find("Balloon"));
    EXPECT_FALSE(place->Find("Sign"));
    EXPECT_FALSE(place->Find("Flag"));
}

TEST_F(PlayedMapTest, ARefusedPlaceStaysUnderFogAndCanBeTriedAgain) {
    PutCenter(30);
    game.Run(2);
    // The server says no to uncovering, so the tap must leave the fog as it is and open no banner.
    game.outside.server.refused = {int(Method::UNCOVER_POI)};
    game.ui.Tap("mill");
    game.Run(6);
    EXPECT_FALSE(At<ResourceCenterPOI>("mill"));
    EXPECT_FALSE(game.ui.Visible("PoiBannerUi"));
    game.outside.server.refused = {};
    // The message has to be closed before the place can be tapped again.
    game.ui.Press("okButton");  // the player has been told
    game.Run(1);
    game.ui.Tap("mill");
    game.WaitUntil([&] { return At<ResourceCenterPOI>("mill"); });
}

TEST_F(PlayedMapTest, FindsAreTakenAlongOnce) {
    // Far in the future, so that the find doesn't run out while the test plays.
    const auto until = uint64_t(4'000'000'000);
    Put(
        "old-scroll", 20, [&](Rpc::Entity & entity) -> auto& {
            entity.mutable_scroll_object()->set_visible_until(until);
            return *entity.mutable_scroll_object();
        });
    game.Run(4);
    game.ui.Tap("old-scroll");
    game.WaitUntil([&] { return !The<MapObjects>().Find("old-scroll"); });
    // The server notes who has taken a find. One entry shows that the tap was booked a single
    // time.
    game.With(
        [](StandIns::Player& player) { EXPECT_EQ(player.World.Place("old-scroll")->taken_by_size(), 1); });
}

TEST_F(PlayedMapTest, TheScoutBringsWhatLiesAbout) {
    Put(
        "bundle", 20, [](Rpc::Entity & entity) -> auto& {
            entity.mutable_resource_object()->set_type(Gmt::GRAIN_SHRUB);
            entity.mutable_resource_object()->set_visible_until(4'000'000'000);
            return *entity.mutable_resource_object();
        });
    const int before = Grain();
    game.Run(4);
    auto& scout = The<PlayerBoostScout>();
    scout.ShowScout(true);
    scout.SearchForTargets();
    game.Run(0.1);
    // Called back after a tenth of a second, the scout must bring nothing, even though it already
    // had a target. Sent again, it must work as before, and the grain comes only when it arrives.
    scout.ShowScout(false);  // called back on its way
    game.Run(4);
    EXPECT_EQ(Grain(), before);
    scout.ShowScout(true);
    scout.SearchForTargets();
    game.Run(0.1);
    EXPECT_EQ(Grain(), before);  // it has to fly there first
    game.WaitUntil([&] { return Grain() > before; });
}

// After a long sleep of the phone the map shows things that are no longer there.
TEST_F(PlayedMapTest, WhatIsGoneLeavesWithoutAWord) {
    Put(
        "bundle", 20, [](Rpc::Entity & entity) -> auto& {
            entity.mutable_resource_object()->set_type(Gmt::GRAIN_SHRUB);
            entity.mutable_resource_object()->set_visible_until(4'000'000'000);
            return *entity.mutable_resource_object();
        });
    game.Run(4);
    // Only the server's record changes; the client still shows the bundle and has to find out by
    // tapping it.
    game.With([](StandIns::Player& player) { player.World.EditPlace("bundle")->set_gone_at(1); });
    game.ui.Tap("bundle");
    game.WaitUntil([&] { return !The<MapObjects>().Find("bundle"); });
    game.Run(2);
    // This button closes error messages, so its absence means that the player wasn't bothered.
    EXPECT_FALSE(game.ui.Visible("okButton"));
}

TEST_F(PlayedMapTest, NothingIsPutOnAStreet) {
    const auto colliders = game.game.loop.FindAll<Collider>();
    const auto street = std::ranges::find(colliders, int(Layers::StreetColliders),
                                          [](const Collider* part) { return part->Host().Layer(); });
    // The test depends on the map around the player having a street; without one there is nothing
    // to test.
    ASSERT_NE(street, colliders.end());
    const glm::vec3 place = (*street)->Host().Position();
    Node& marker = The<MapObjects>().Host().AddChild("Marker");
    marker.SetPosition(place);
    // The start is on the street itself and the range is measured from there, so the free place
    // that is found must lie within reach of it.
    auto& grid = marker.Create<PlacementGrid>(place, 5.f);
    game.Run(0.2);
    // The grid also says this before its first look, so it needs the run above to have tested the
    // cells.
    EXPECT_TRUE(grid.WasAnyCellObstructed());
    const auto free = grid.SearchForUnobstructedPosition();
    ASSERT_TRUE(free.success);
    marker.SetPosition(free.position);
    // The marker's new place snaps to another lattice point, and the next update tests the cells
    // there. It can't be read before that.
    game.Run(0.2);
    EXPECT_FALSE(grid.WasAnyCellObstructed());
}

TEST_F(PlayedMapTest, WhoWalksOverAParkHasWhatLiesThere) {
    Put(
        "meadow", 0, [&](Rpc::Entity & entity) -> auto& {
            const auto here = The<PlayerAvatarMovementController>().CurrentLocation();
            // The tile of resolution 12 right under the avatar. H3 indices are unsigned, while the
            // message carries them as signed 64-bit numbers, hence the cast.
            entity.mutable_park_region()->add_hex_ids(
                int64_t(geoToH3({here.LatitudeDeg, here.LongitudeDeg}, 12)));
            entity.mutable_park_region()->add_resource_distribution(Resource::GRAIN);
            return entity;
        });
    const int before = Grain();
    game.WaitFor("continueButton");  // the guide explains it first
    EXPECT_EQ(Grain(), before);
    // The explanation has several pages, so the button is pressed until it no longer shows.
    // Nothing is paid before that.
    while (game.ui.Visible("continueButton")) {
        game.ui.Press("continueButton");
        game.Run(0.2);
    }
    // The tile is walked over while the server refuses to pay. That must neither stop the player
    // nor lose the tile: it is written to the device's settings under the player's id.
    game.outside.server.refused = {int(Method::GRANT_PARK_REWARDS)};
    game.Run(8);
    game.outside.server.refused = {};
    const std::string player = The<PlayerApi>().Player().player_id();
    EXPECT_EQ(Screen(), "WorldView") << "a refusal holds nobody up";
    EXPECT_FALSE(game.game.device.Get<StoredSettings>().GetString("poppedParkPlayTiles" + player).empty())
        << "whatever happens to the game";
    The<ParkPlayHarvester>().ResetHarvestData();
    game.Run(8);
    EXPECT_GT(Grain(), before);
    // More time for payments still on their way, so that the client's and the server's balances
    // are compared at rest.
    game.Run(10);
    const int after = Grain();
    game.With([&](StandIns::Player& player) { EXPECT_EQ(player.Account.balances().grain(), after); });
}

// What lies in a park belongs to whoever has walked over it, whatever becomes of the network or the game.
TEST(ParkTest, PaysForEachTileInTheEnd) {
    const auto folder = std::filesystem::temp_directory_path() / ("park-" + std::to_string(getpid()));
    // The folder outlives the game, so a second game on it starts from what the first had saved.
    // The optional allows one to be replaced by the other within the test.
    std::optional<PlayedGame> game(std::in_place, folder);
    game->LogIn();
    const H3Index park = geoToH3(game->game.loop.FindAll<Map>().at(0)->LatestPlayerLatLng(), 10);
    game->With([&](StandIns::Player& player) {
        Rpc::Entity& entity = *player.World.Put("meadow", player.Here()).mutable_object();
        entity.set_id("meadow");
        entity.mutable_park_region()->add_hex_ids(int64_t(park));
        entity.mutable_park_region()->add_resource_distribution(Resource::GRAIN);
    });
    const auto walkedOver = [&] {
        const auto& harvester = *game->game.loop.FindAll<ParkPlayHarvester>().at(0);
        // A cell of resolution 10 has 7 * 7 = 49 children of resolution 12. Those that can't be
        // popped any more are the ones the player has walked over. The harvester is looked up at
        // each call, so this works after the restart too.
        return size_t(std::ranges::count_if(h3ToChildren(park, 12), [&](H3Index tile) {
            return !harvester.IsPoppable(std::to_string(tile));
        }));
    };
    const auto paid = [&] {
        size_t tiles = 0;
        game->With([&](StandIns::Player& player) {
            tiles = player.Change<Inventory::ParkTilesVisitedProto>().tiles_visited_size();
        });
        return tiles;
    };
    game->WaitUntil([&] { return walkedOver() > 0; });
    // Tiles walked over without a network must wait on the device: nothing is paid during the 20
    // seconds, and all of it once the connection is back.
    game->outside.SetOnline(false);
    game->Run(20);
    EXPECT_EQ(paid(), 0u);
    game->outside.SetOnline(true);
    game->WaitUntil([&] { return paid() == walkedOver(); });

    game->outside.plugin.Walk(0, 3);
    // Counted before the new steps take effect, so the wait below ends at the first tile that is
    // new.
    const size_t before = walkedOver();
    game->WaitUntil([&] { return walkedOver() > before; });
    const size_t after = walkedOver();
    // emplace ends the old game before it starts the new one, just after a tile was walked over
    // and perhaps before it was paid for. The new game has to make up for it from the folder.
    game.emplace(folder);
    game->LogIn();
    // At least as many, not exactly: the new game may have walked over further tiles by then.
    game->WaitUntil([&] { return paid() >= after; });
    // The game must end before its folder is deleted.
    game.reset();
    std::filesystem::remove_all(folder);
}

TEST_F(PlayedMapTest, AVastParkHasTilesAroundThePlayer) {
    Put(
        "forest", 0, [&](Rpc::Entity & entity) -> auto& {
            constexpr int kOf250SquareKilometres = 5;
            // A single cell of resolution 5 has 7^7 = 823543 tiles of resolution 12. They can't
            // all be made, so the map has to pick those near the player: more than 100, and none
            // 700 units or farther from the middle.
            entity.mutable_park_region()->add_hex_ids(
                int64_t(geoToH3(The<Map>().LatestPlayerLatLng(), kOf250SquareKilometres)));
            entity.mutable_park_region()->add_resource_distribution(Resource::GRAIN);
            return entity;
        });
    game.Run(3);
    const auto tiles = game.game.loop.FindAll<ParkPlayTile>();
    ASSERT_GT(tiles.size(), 100u);
    for (const ParkPlayTile* tile : tiles) EXPECT_LT(glm::length(tile->Host().Position()), 700);
}

TEST_F(PlayedMapTest, AGardenGrowsWhereThePlayerPutsIt) {
    game.With([](StandIns::Player& player) {
        // Two cards, so that the first garden is followed by the offer of a next one and the
        // second isn't.
        for (int i = 0; i < 2; ++i) player.GiveCard(Known::Cards.Garden);
    });
    Refresh();
    The<MapObjects>().Fire(OpenScreenSignal{"PlacePersonalParkPlayTile"});
    game.WaitFor("confirmButton");
    game.Run(1);
    const Node& marker = *The<MapObjects>().Host().Find("Placing");
    // The drag begins on the marker, so it must move that and not turn the camera. The yaw is kept
    // to tell the two apart.
    const float yaw = The<CameraOrbitController>().XDeg();
    const glm::vec3 before = marker.Position();
    game.ui.Drag("Placing", {110, 0});
    game.Run(1);
    EXPECT_GT(glm::distance(marker.Position(), before), 1);
    EXPECT_NEAR(The<CameraOrbitController>().XDeg(), yaw, 3) << "the map stands still under it";
    EXPECT_TRUE(game.ui.CanPress("confirmButton"));
    // The call for the first garden goes wrong, yet the placement must still reach its end. The
    // count of exactly two gardens below shows that the garden was neither lost nor planted twice.
    game.outside.plugin.Misbehave(StandIns::Fault::Lost, int32_t(Method::PLACE_PERSONAL_PARK_PLAY_TILES));
    game.ui.Press("confirmButton");
    const glm::vec3 chosen = marker.Position();
    // Once confirmed, the place is settled with the server, so another drag must not move the
    // marker away from it.
    game.ui.Drag("Placing", {110, 0});
    EXPECT_LT(glm::distance(marker.Position(), chosen), 0.1f) << "it is being planted";
    game.WaitFor("doneButton");
    game.ui.Press("nextButton");
    // The next garden can't be confirmed for a moment, since the confirm button may come up under
    // the finger that has just pressed another one.
    game.Run(0.4);
    EXPECT_FALSE(game.ui.CanPress("confirmButton")) << "by a finger that taps twice in one place";
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
    game.ui.Press("confirmButton");
    game.WaitFor("doneButton");
    EXPECT_FALSE(game.ui.Visible("nextButton"));
    const auto gardens = The<MapObjects>().All(Rpc::Entity::kPersonalParkPlayTile);
    ASSERT_EQ(gardens.size(), 2u);
    game.ui.Press("doneButton");
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    // Time for the screen's own models to go; the garden that belongs to the map has to remain.
    game.Run(3);
    EXPECT_TRUE(The<MapObjects>().Find(gardens[0]));
}

TEST_F(PlayedMapTest, WhoLooksFromFarAwayIsOfferedNoStreetEither) {
    game.With([](StandIns::Player& player) { player.GiveCard(Known::Cards.Garden); });
    Refresh();
    // Seen from far away the map may have no streets to collide with, so a spot that looks free
    // could lie on one. The closer tiles have to be there before the offer counts.
    The<CameraOrbitController>().ZoomBy(100);
    game.WaitUntil([&] { return The<Map>().IsZoomedOut() && !The<TileManager>().AreMapTilesLoading(); });
    The<MapObjects>().Fire(OpenScreenSignal{"PlacePersonalParkPlayTile"});
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
    game.WaitUntil([&] { return !The<TileManager>().AreMapTilesLoading(); });
    Node& marker = *The<MapObjects>().Host().Find("Placing");
    const glm::vec3 offered = marker.Position();
    // The grid tests its cells only when its middle changes. Moving away and back makes it look at
    // the offered spot once more, now that the tiles are loaded.
    for (const glm::vec3& place : {offered + glm::vec3(20, 0, 0), offered}) {  // there and back
        marker.SetPosition(place);
        game.Run(0.2);
    }
    EXPECT_TRUE(game.ui.CanPress("confirmButton"));
}

TEST_F(PlayedMapTest, ATownStandsAlsoWhenTheAnswerGotLost) {
    Join();
    game.With([](StandIns::Player& player) { player.GiveCard("4ea8118e"); });
    Refresh();
    The<MapObjects>().Fire(OpenScreenSignal{"PlaceSoloSettlement"});
    game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
    game.Run(1);
    std::string lost;
    // Collects the names of failed actions. Without this the test could pass although the fault
    // never struck the call it is meant for.
    The<MapObjects>().On<MimeoActionFailedSignal>(
        [&lost](const MimeoActionFailedSignal& signal) { lost += signal.Action; });
    game.outside.plugin.Misbehave(StandIns::Fault::BrokenRecord);
    game.ui.Press("confirmButton");
    // The answer can't be read, but the server has placed the town. The screen must find that out
    // and finish as if all had gone well.
    game.WaitFor("doneButton");
    EXPECT_NE(lost.find("PLACE_SOLO_SETTLEMENT"), lost.npos);
    EXPECT_TRUE(The<MapObjects>().Find("SOLO_SETTLEMENT"));
}

TEST_F(PlayedMapTest, OwnSettlementsStandWhereThePlayerPutsThem) {
    const std::pair<const char*, const char*> kSettlements[] = {
        {Known::Cards.Hometown, "PERSONAL_SETTLEMENT"}, {Known::Cards.SoloSettlement, "SOLO_SETTLEMENT"}};
    Join();
    for (const auto& [card, id] : kSettlements)
        for (const bool isThere : {false, true}) {  // another card moves it
            game.With([&](StandIns::Player& player) { player.GiveCard(card); });
            Refresh();
            Inventory::CardItemProto item;
            item.set_id(card);
            The<MapObjects>().Fire(DevCardTappedSignal<CardUse::Place>{item});
            game.WaitFor("footerPlacement");
            // The first hometown has no confirm button until it has been dragged. A solo
            // settlement, or a move, can be confirmed at once.
            if (!isThere && card == Known::Cards.Hometown) {  // the first one is dragged before
                game.Run(2);
                EXPECT_FALSE(game.ui.Visible("confirmButton"));
                LetGo();
            }
            game.WaitUntil([&] { return game.ui.CanPress("confirmButton"); });
            EXPECT_EQ(game.ui.Visible("moves"), isThere);
            game.ui.Press("confirmButton");
            game.Run(0.1);
            game.WaitUntil([&] {
                // Checked on each step of the wait: closing the screen between the question to the
                // server and the answer would leave the player not knowing where the settlement
                // is.
                EXPECT_FALSE(game.ui.CanPress("footerPlacement/closeButton")) << "it isn't on the map yet";
                return game.ui.Visible("doneButton");
            });
            EXPECT_TRUE(The<MapObjects>().Find(id));
            game.ui.Press("doneButton");
            game.WaitUntil([&] { return Screen() == "WorldView"; });
            game.Run(4);
            ASSERT_TRUE(The<MapObjects>().Find(id));
            // While a settlement moves, the one at the old place is set aside. Afterwards the node
            // must be active again and not just present.
            EXPECT_TRUE(The<MapObjects>().Find(id)->Active());
        }
}

TEST_F(PlayedMapTest, NoSettlementStandsOnAStreetOrAgainstTheServersWill) {
    Join();
    for (const auto& [card, refusal] : {std::pair(Known::Cards.Hometown, Method::PLACE_PERSONAL_SETTLEMENT),
                                        {Known::Cards.SoloSettlement, Method::PLACE_SOLO_SETTLEMENT}}) {
        std::string uid;
        // The uid is kept to check at the end that a refused placement hasn't used up the card.
        game.With([&](StandIns::Player& player) { uid = player.GiveCard(card); });
        Refresh();
        Inventory::CardItemProto item;
        item.set_id(card);
        The<MapObjects>().Fire(DevCardTappedSignal<CardUse::Place>{item});
        game.WaitFor("footerPlacement");
        game.Run(2);

        // Looked up on both passes, since the map's tiles, and the colliders with them, may have
        // changed since the first.
        const auto colliders = game.game.loop.FindAll<Collider>();
        const auto street = std::ranges::find(colliders, int(Layers::StreetColliders),
                                              [](const Collider* part) { return part->Host().Layer(); });
        Node& marker = *The<MapObjects>().Host().Find("Placing");
        // Set directly, as if dragged there. The grid needs a moment to test the cells before the
        // button follows.
        marker.SetPosition((*street)->Host().Position());
        game.Run(0.2);
        EXPECT_FALSE(game.ui.CanPress("confirmButton"));
        // Letting go over a taken place brings the marker back to a free one, where it can be
        // confirmed.
        LetGo();  // it slides back
        game.Run(0.5);
        EXPECT_TRUE(game.ui.CanPress("confirmButton"));

        game.outside.server.refused = {int(refusal)};
        game.ui.Press("confirmButton");
        game.WaitFor("primaryButton");
        // Lifted as soon as the refusal has been shown, so that it doesn't reach into the next
        // pass.
        game.outside.server.refused = {};
        EXPECT_EQ(game.ui.Read("description"), "Your settlement could not be placed. Please try again.");
        game.ui.Press("primaryButton");
        game.WaitUntil([&] { return Screen() == "WorldView"; });
        game.With([&](StandIns::Player& player) { EXPECT_TRUE(player.Find<Inventory::CardItemProto>(uid)); });
        game.Run(1);
    }
    EXPECT_FALSE(The<MapObjects>().Find("PERSONAL_SETTLEMENT"));
    EXPECT_FALSE(The<MapObjects>().Find("SOLO_SETTLEMENT"));
}

TEST_F(PlayedMapTest, ASoloSettlementCanBeThereWithoutAQuestion) {
    game.With([](StandIns::Player& player) { player.GiveCard(Known::Cards.SoloSettlement); });
    Join();
    Refresh();
    auto& places = The<OwnPlaces>();
    // Asked twice in a row with a single card in hand. The second request must not get in the way
    // of the first.
    places.PlaceSoloSettlement();
    places.PlaceSoloSettlement();
    game.WaitUntil([&] { return The<InventoryManager>().HasSoloSettlement(); });
}

TEST_F(PlayedMapTest, NothingElseBeginsWhileATownOpens) {
    std::string card;
    game.With([&](StandIns::Player& player) { card = player.GiveCard(Known::Cards.SoloSettlement); });
    Join();
    // Placed through the API, without the placement screen, because this test is only about
    // opening the town.
    const auto placed = The<PlayerApi>().PlaceSoloSettlement(card, 52.5, 13.4, true);
    game.WaitUntil([&] { return !placed.InProgress(); });
    Refresh();
    Put(
        "bush", 15, [](Rpc::Entity & entity) -> auto& {
            entity.mutable_empty_object()->set_visible_until(4'000'000'000);
            return *entity.mutable_empty_object();
        });
    game.WaitUntil([&] { return At<MapPickup>("bush"); });
    game.Run(2);
    The<OwnPlaces>().OpenSoloSettlementFromAnywhere();
    // The camera may already be leaving for the town, and then the bush can't be tapped. That is
    // fine too: what counts is that the town opens and the bush isn't being collected.
    try {
        game.ui.Tap("bush");
    } catch (const std::exception&) {  // out of sight
    }
    game.WaitUntil([&] { return Screen() == "SoloSettlementViewUI"; });
    EXPECT_FALSE(Tutorial::IsRunning());
    EXPECT_FALSE(At<MapPickup>("bush")->IsCollecting());
}

TEST_F(PlayedMapTest, TheTotemHarvestsWhatIsFarAway) {
    game.With([](StandIns::Player& player) {
        player.Give(Resource::TOTEM, 10);
        // A harvest record makes the mill a place the player knows, so it comes without fog and
        // can be asked for its range. It has to reach the client before the mill is put there.
        player.Change<HarvestedPoiProto>("mill");
    });
    Refresh();
    PutCenter(300);
    auto& totems = The<TotemsController>();
    // At 300 metres the mill is too far away to be used on foot, so whatever is harvested below is
    // due to the totem.
    ASSERT_FALSE(At<ResourceCenterPOI>("mill")->InRange());
    totems.PlaceTotem("mill");
    // The player goes elsewhere while the totem is being placed. It must wait for the return to
    // the map and not pull the player out of the other screen.
    totems.Fire(OpenScreenSignal{"Friends"});
    game.Run(5);
    EXPECT_EQ(Screen(), "Friends");
    game.ui.Back();
    game.WaitUntil([&] { return totems.IsTotemModeActivated(); });
    EXPECT_EQ(Screen(), "TotemWorld");
    game.WaitFor("useButton");  // the place opens by itself
    const int before = Grain();
    game.ui.Press("useButton");
    game.WaitUntil([&] { return Screen() == "ResourceCenter"; });
    game.Run(1);
    // Stands for the swipe through the heap, which has tests of its own.
    The<ResourceCenterGamePiece>().Fire(ResourceTriggeredSignal{});
    WaitForHarvest("TotemWorld");
    game.Run(2);
    EXPECT_GT(Grain(), before);
    totems.Fire(OpenScreenSignal{"SettlementNavigation"});
    game.Run(0.5);
    // With a totem active, the way back to the map leads to the totem's view. Only going back from
    // there ends the mode.
    ReturnToMap(totems);
    EXPECT_EQ(Screen(), "TotemWorld");
    game.Run(1);
    game.ui.Back();
    game.WaitUntil([&] { return Screen() == "WorldView"; });
    EXPECT_FALSE(totems.IsTotemModeActivated());
}

TEST_F(PlayedMapTest, ATotemPaysForATownOnceAndGetsIn) {
    constexpr char kTown[] = "oakbridge-0";
    game.With([&](StandIns::Player& player) {
        player.Give(Resource::TOTEM, 10);
        // Makes the town one that the player has already discovered.
        player.Change<HarvestedPoiProto>(kTown);
    });
    Refresh();
    const auto tokens = [&] { return The<PlayerInventoryUpdate>().Balances().totem(); };
    The<TotemsController>().PlaceTotem(kTown);
    game.WaitFor("useButton");
    game.Run(1);
    const int before = tokens();
    // The request gets no answer, so the game has to ask again to get in. The second request must
    // not cost another totem.
    game.outside.plugin.Misbehave(StandIns::Fault::Unanswered, int32_t(Method::ACCESS_SETTLEMENT));
    game.ui.Press("useButton");
    game.WaitUntil([&] { return Screen() == "SettlementViewUI"; });
    game.Run(2);
    EXPECT_LT(tokens(), before);
    game.With([&](StandIns::Player& player) {
        const auto& rules = player.World.Settings<Gmt::TotemPropertiesProto>();
        // Compared with the price in the server's own rules: exactly one payment, however many
        // requests it took.
        EXPECT_EQ(player.Account.balances().totem(), before - rules.totem_currency_settlement_cost());
    });
}

TEST_F(PlayedMapTest, TheFirstTotemComesWhileThePlayerIsElsewhere) {
    auto& totems = The<TotemsController>();
    totems.GrantTotemTokenAndPlace();
    totems.Fire(OpenScreenSignal{"Friends"});
    game.WaitUntil([&] { return totems.MainTotemPieceController(); });
    game.Run(3);
    // Three seconds after the totem has come the player must still be on the screen they chose.
    EXPECT_EQ(Screen(), "Friends");
    game.ui.Back();
    game.Run(1);
    EXPECT_TRUE(totems.ActivateTotemMode());
}

TEST_F(PlayedMapTest, TheFirstCenterIsALesson) {
    const int before = The<PlayerInventoryUpdate>().Balances().brick();
    The<MapObjects>().Fire(OpenScreenSignal{"ResourceCenterTutorial"});
    game.Run(3);
    game.ui.Tap("tutorial_rc");
    // Either the heap is waiting for a swipe, or the lesson is over and the map is back.
    const auto isOn = [&] { return game.ui.Visible("swipeHint") || Screen() == "WorldView"; };
    for (int harvest = 0; harvest < 2; ++harvest) {
        game.WaitUntil(isOn);
        game.Run(2);
        game.ui.Tap("Piece");
        // One step lets the tap take effect. Otherwise the hint from before it could still show
        // and end the wait at once.
        game.Step();
        game.WaitUntil([&] {
            // The guide speaks between the harvests, and the lesson goes on only when its pages
            // are turned.
            if (game.ui.Visible("continueButton")) game.ui.Press("continueButton");
            return isOn();
        });
    }
    game.Run(1);
    EXPECT_EQ(Screen(), "WorldView");
    EXPECT_GT(The<PlayerInventoryUpdate>().Balances().brick(), before);
    EXPECT_TRUE(game.game.loop.FindAll<RigidBody>().empty());
    EXPECT_TRUE(The<InventoryManager>().IsTutorialStepCompleted(MainTutorialSteps::RESOURCE_CENTER));
}

}  // namespace
}  // namespace Orvex
