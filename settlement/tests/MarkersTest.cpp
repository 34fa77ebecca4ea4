#include "app/screens/ScreenHistoryManager.h"
#include "protocol/gamemaster/HexCoordinates.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "protocol/world/StrategyMap.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "runtime/math/Geo.h"
#include "services/player/PlayerApi.h"
#include "settlement/map/GoldenSettlementPoiPreviewer.h"
#include "settlement/map/OutpostSettlementPOI.h"
#include "settlement/map/SettlementMarker.h"
#include "settlement/tests/PlayedSettlement.h"
#include "standins/server/Player.h"
#include "world/effects/SettlementActivityVisuals.h"
#include "world/objects/FabledHarvests.h"
#include "world/objects/MapObjects.h"
#include "world/objects/PoiDepletedTimer.h"
#include "world/objects/PoiTapDebounce.h"
#include "world/objects/totems/TotemsController.h"

namespace Orvex::StandIns {
namespace {

constexpr const char* kTown = "oakbridge-0";

// Settlements as they stand on the map.
class MarkersTest : public PlayedSettlement {
protected:
    template <class T>
    T& The() {
        // Takes the first T that is alive. at() is checked, so a T that does not exist yet ends
        // the test here instead of giving a bad reference.
        return *game.game.loop.FindAll<T>().at(0);
    }
    // Gives the anchor node, not the marker component. An anchor can exist before its
    // SettlementMarker does, and that counts as null too, so waiting for a non-null result waits
    // for both.
    Node* Marker(const char* id) {
        Node* anchor = The<MapObjects>().Find(id);
        return anchor && anchor->GetInChildren<SettlementMarker>(true) ? anchor : nullptr;
    }
    void Harvested(int64_t ago) {
        game.With([&](Player& player) {
            // The time comes from the clock of the server's world, so "ago" is in seconds: 10 is a
            // harvest of just now, 1'000'000 one of about eleven and a half days back.
            player.Change<Inventory::HarvestedPoiProto>(kTown).set_last_harvested(player.World.Seconds() -
                                                                                  ago);
        });
        Refresh();
    }
    // As if the player had been there.
    void Discover() {
        // The old harvest does two things: it marks the town as visited and leaves its dice ready
        // again. The marker turns up some time after the forced refresh, hence the wait, and the
        // last run lets it settle before scales are read.
        Harvested(1'000'000);
        The<MapObjects>().ForceRefresh();
        game.WaitUntil([&] { return Marker(kTown); });
        game.Run(2);
    }
    // The dice node is looked up whether it shows or not, and its scale tells: above half size
    // counts as shown. Marker must not be null here, so call Discover first.
    bool HasDice(const char* id) { return Marker(id)->Find("HarvestDice")->LocalScale().x > 0.5f; }
    std::string Screen() { return The<ScreenHistoryManager>().CurrentScreenId(); }
};

TEST_F(MarkersTest, DiceHangOverATownAsLongAsTheyMayBeThrown) {
    Discover();
    EXPECT_TRUE(HasDice(kTown));
    // A harvest ten seconds old takes the dice away, and an old one brings them back on the same
    // marker.
    Harvested(10);
    game.Run(2);
    EXPECT_FALSE(HasDice(kTown));
    Harvested(1'000'000);
    game.Run(2);
    EXPECT_TRUE(HasDice(kTown));
}

TEST_F(MarkersTest, TheMapShowsWhoBuilds) {
    Discover();
    const auto& hammers = The<SettlementActivityHammerVFX>();
    const auto working = [&] {
        // Counts by scale, not by the number of children, so a hammer that is there but shrunk is
        // not taken for a working one.
        return std::ranges::count_if(hammers.Host().Children(),
                                     [](const Node* hammer) { return hammer->LocalScale().x > 0.5f; });
    };
    EXPECT_EQ(working(), 0);
    Enter();
    BuildWindmill();
    game.Run(2);
    EXPECT_EQ(working(), 0);  // not in sight of the board
    game.ui.Press("exitButton");
    // One building was made, so exactly one hammer is due, and only once the settlement screen has
    // been left.
    game.WaitUntil([&] { return working() == 1; });
}

TEST_F(MarkersTest, TheSoloSettlementOpensFromAnywhere) {
    std::string card;
    LatLng place;
    game.With([&](Player& player) {
        card = player.GiveCard(Known::Cards.SoloSettlement);
        // Placed 300 off the player's own position, which puts it out of range, as is checked
        // below. Otherwise the tap would not prove that distance does not matter.
        place = Move({player.Here().lat_degrees(), player.Here().lon_degrees()}, 300, 0);
    });
    const auto placed =
        game.game.Scene().Get<PlayerApi>().PlaceSoloSettlement(card, place.Latitude, place.Longitude, true);
    game.WaitUntil([&] { return placed.Success(); });
    Refresh();
    game.WaitUntil([&] { return Marker(kSoloSettlement); });
    // Kept as a value, because the marker moves while its settlement is open and the test compares
    // with this place twice.
    const glm::vec3 home = Marker(kSoloSettlement)->Position();
    EXPECT_FALSE(The<MapObjects>().FindEnterable(kSoloSettlement)->InPlayerRange());

    The<MapObjects>().Fire(RequestPoiTap{kSoloSettlement});
    game.WaitFor("exitButton");
    EXPECT_EQ(Screen(), "SoloSettlementViewUI");
    // With the settlement open its marker is more than 100 away from home, and after leaving it
    // has to be back within 1.
    EXPECT_GT(glm::distance(Marker(kSoloSettlement)->Position(), home), 100);
    game.Run(1);
    game.ui.Press("exitButton");
    // The screen alone is not enough: Marker may still be null when the map returns, and it is
    // dereferenced below.
    game.WaitUntil([&] { return Screen() == "WorldView" && Marker(kSoloSettlement); });
    game.Run(1);
    EXPECT_LT(glm::distance(Marker(kSoloSettlement)->Position(), home), 1);
}

TEST_F(MarkersTest, ATotemIsAskedOnceForATown) {
    game.With([](Player& player) { player.Give(Resource::TOTEM, 10); });
    Discover();
    // Stops the test if the town is in reach, since the rest is about a town that only a totem
    // opens.
    ASSERT_FALSE(The<MapObjects>().FindEnterable(kTown)->InPlayerRange());
    The<TotemsController>().PlaceTotem(kTown);
    game.WaitFor("useButton");  // the town opens by itself
    game.ui.Press("useButton");
    // Each round starts inside the town and ends with a tap on it from the totem's view. The
    // second round, and the wait after the loop, show that this tap opens the town without
    // useButton being pressed again.
    for (int visit = 0; visit < 2; ++visit) {
        game.WaitUntil([&] { return Screen() == "SettlementViewUI"; });
        game.Run(3);
        game.ui.Press("SettlementViewUI/exitButton");
        game.Run(0.5);
        EXPECT_EQ(Screen(), "SettlementViewUI");  // whoever leaves has to send the totem again
        game.ui.Press("totemExitButton");
        game.WaitUntil([&] { return Screen() == "TotemWorld"; });
        game.Run(3);
        The<MapObjects>().Fire(RequestPoiTap{kTown});
    }
    game.WaitUntil([&] { return Screen() == "SettlementViewUI"; });
}

TEST_F(MarkersTest, WhoComesFromAnEventNeedsNoTotemAgain) {
    game.With([](Player& player) { player.Give(Resource::TOTEM, 10); });
    Discover();
    The<TotemsController>().PlaceTotem(kTown);
    game.WaitFor("useButton");
    // Turns the offer to use the totem down, so that only the signal below can open the town.
    game.ui.Press("closeButton");
    game.Run(1);
    The<MapObjects>().Fire(EnterFromFabledHarvest{kTown});
    game.WaitUntil([&] { return Screen() == "SettlementViewUI"; });
}

TEST_F(MarkersTest, WhatABuildingHasReadyIsAButtonAway) {
    Enter();
    EXPECT_FALSE(game.ui.Visible("harvestBuildingButton"));
    BuildWindmill();
    game.WaitUntil([&] { return game.ui.CanPress("harvestBuildingButton"); });
    auto& inventory = game.game.Scene().Get<PlayerInventoryUpdate>();
    const int grain = inventory.Balances().grain();
    game.ui.Press("harvestBuildingButton");
    game.WaitUntil([&] { return inventory.Balances().grain() == grain + 100; });
    game.Run(2);
    EXPECT_FALSE(game.ui.Visible("harvestBuildingButton"));
}

TEST_F(MarkersTest, AnEventCanBeJoinedWhileItLastsAndIsNotPlayed) {
    const auto& events = The<MapObjects>().Scope().Get<FabledHarvests>();
    // The length of an event is read from the game's own templates, so the limits tested below
    // move with them.
    const int64_t now = Utils::Epoch::CurrentLong(), lasts = game.game.Scene()
                                                                 .Get<GameMasterTemplateUpdate>()
                                                                 .FabledHarvestProperties()
                                                                 .spawn_properties()
                                                                 .harvest_duration_s();
    Rpc::StaticMapEntity town;
    EXPECT_FALSE(events.CanEnter(town));
    auto& event = *town.mutable_fabled_harvest();
    event.set_id("fair");
    const auto told = std::make_shared<Rpc::StrategySettlement>();
    // Copies the event into the settlement on each call, so later changes to its start time are
    // seen here as well as in town, which the reference points into.
    const auto isKnown = [&] {
        *told->mutable_map_data()->mutable_fabled_harvest() = event;
        return events.Renew(told)->map_data().has_fabled_harvest();
    };
    // An event that began exactly its own length ago ends now, and that already counts as over.
    // One that starts in 60 seconds can be entered and is known.
    event.set_start_time_s(now - lasts);
    EXPECT_FALSE(events.CanEnter(town) || isKnown());
    event.set_start_time_s(now + 60);
    EXPECT_TRUE(events.CanEnter(town) && isKnown());
    Discover();
    // With the id of a town that the map has discovered, Renew no longer keeps the event it was
    // handed.
    told->mutable_map_data()->set_settlement_id(kTown);
    EXPECT_NE(events.Renew(told)->map_data().fabled_harvest().id(), "fair") << "the map knows better";

    using Joined = Inventory::JoinedFabledHarvestGameProto;
    // The other event comes first: having finished that one must leave "fair" open, and only a
    // finished game with its own id closes it.
    for (const auto& [id, canEnter] : {std::pair("another", true), {"fair", false}}) {
        game.With([&](Player& player) {
            auto& joined = player.Change<Joined>(id);
            joined.set_game_id(id);
            joined.set_state(Joined::FULLY_COMPLETE);
        });
        Refresh();
        EXPECT_EQ(events.CanEnter(town), canEnter) << id;
    }
}

TEST_F(MarkersTest, TwoFingersLeaveATownForItsEventOnce) {
    Discover();
    game.outside.plugin.Walk(1.5, 3);
    game.WaitUntil([&] { return The<MapObjects>().FindEnterable(kTown)->InRange(); });
    // Stops the walk once the town is in range, so the player does not leave it again before the
    // tap.
    game.outside.plugin.Walk(0, 0);
    The<MapObjects>().Fire(RequestPoiTap{kTown});
    game.WaitFor("SettlementViewUI/fabledHarvestButton");
    // Runs the click handlers directly, the second while the first has had no frame to change the
    // screen. A single Back must still lead to the map afterwards.
    for (const char* button : {"SettlementViewUI/fabledHarvestButton", "SettlementViewUI/buildButton"})
        game.ui.Get<Button>(button).Clicked.Run();  // no frame between them
    game.Run(2);
    game.ui.Back();
    game.WaitUntil([&] { return Screen() == "WorldView"; });
}

TEST_F(MarkersTest, AHometownIsDrawnWithoutBeingOpened) {
    auto& previewer = game.game.Scene().Get<GoldenSettlementPoiPreviewer>();
    // Without a hometown there is nothing to draw, and Render says so.
    EXPECT_FALSE(previewer.Render());
    std::string card;
    game.With([&](Player& player) { card = player.GiveCard(Known::Cards.Hometown); });
    const auto placed = game.game.Scene().Get<PlayerApi>().PlacePersonalSettlement(card, 52.5, 13.4);
    game.WaitUntil([&] { return placed.Success(); });
    Refresh();
    // Opens the town, not the hometown. Render has to leave this model and the pieces on its board
    // alone, hence the id and the count afterwards.
    Enter();
    const size_t pieces = Scene().Board().Children().size();
    EXPECT_TRUE(previewer.Render());
    EXPECT_EQ(Model().PoiId(), kTown);
    EXPECT_EQ(Scene().Board().Children().size(), pieces);
}

TEST_F(MarkersTest, AnOutpostShowsWhoseItIs) {
    struct Listener : Service {
        void OnCreate() override {
            On<OutpostSelected>([this] { ++selected; });
        }
        int selected = 0;
    };
    // Owned by the test, so the listener and its counter last until the end of it.
    const Own<Listener> listener = game.game.Scene().Make<Listener>();
    Enter();
    auto& outpost = Scene().Board().AddChild("Outpost").Add<OutpostSettlementPOI>();
    outpost.Rest({40, 0, 0});
    outpost.Init(Faction::BLUE, true);
    const glm::quat side = outpost.Host().LocalRotation();
    outpost.Init(Faction::UNSET_FACTION, true);
    // Compared exactly: a second Init, even without a faction, may not turn the outpost any
    // further, and it stays constructed.
    EXPECT_EQ(outpost.Host().LocalRotation(), side);
    EXPECT_TRUE(outpost.IsConstructed());
    outpost.Show();
    game.Run(0.1);
    game.ui.Tap(outpost.Host());
    game.Run(0.5);
    EXPECT_EQ(listener->selected, 1);
}

}  // namespace
}  // namespace Orvex::StandIns
