/*
 * Checks how the settlement model takes in records and what the board rules read from it. Records
 * come in whole through Replace or piece by piece through Store, and listeners then hear what has
 * changed. The rules derive free plots, tiles for sale, contributions and trade rates from the
 * model's present state, so most tests change the model and ask again. Faction, golden and solo
 * settlements differ in several of these answers.
 */
#include "settlement/board/SettlementModel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "settlement/SettlementSignals.h"
#include "settlement/board/tests/OpenSettlement.h"

namespace Orvex {
namespace {

using namespace BoardRules;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Face = HexFaceIndex;
using enum HexVertSide;

// Writes a letter for each signal, P for plots, T for tiles and H for the town hall, so that a
// test can compare both their number and their order with a short text.
class SettlementModelTest : public testing::Test, protected OpenSettlement {
protected:
    SettlementModelTest() {
        struct Listener : Service {
            void OnCreate() override {
                On<SettlementPlotsUpdated>([this] { *said += "P"; });
                On<SettlementTilesUpdated>([this] { *said += "T"; });
                On<SettlementTownHallUpdated>([this] { *said += "H"; });
            }
            std::string* said = nullptr;
        };
        scope.Single<Listener>();
        // The listener needs its target before the first signal, as it writes through the pointer
        // without asking.
        scope.Get<Listener>().said = &said;
    }
    // Hands over the letters and starts afresh, so each check sees just what came since the last
    // one.
    std::string Said() { return std::exchange(said, ""); }

    std::string said;
};

TEST_F(SettlementModelTest, TellsWhatHasChangedInOneOrder) {
    Open(3, 1);
    // A whole record gives one signal of each kind, however many tiles it has.
    EXPECT_EQ(Said(), "PTH");
    EXPECT_EQ(model.BuildingTierLevel(), 3);
    EXPECT_EQ(model.PlayerFaction(), Faction::RED);

    Rpc::TownHallProto hall;
    hall.set_level(4);
    model.Store(hall);
    EXPECT_EQ(Said(), "H");
    EXPECT_EQ(model.TownHall().level(), 4);

    {
        // Holds can be nested. The signals wait until the outer one ends, while the stored values
        // can be read at once.
        const auto outer = model.HoldUpdates();
        {
            const auto inner = model.HoldUpdates();
            hall.set_level(5);
            model.Store(hall);
            Rpc::BuildPlotProto plot;
            *plot.mutable_index() = ToProto(HexVertIndex(1, 0, -1, L));
            plot.set_building_id("mill");
            model.Store(plot);
        }
        EXPECT_EQ(Said(), "");
        EXPECT_EQ(model.TownHall().level(), 5);
        EXPECT_EQ(model.Plot({1, 0, -1, L})->building_id(), "mill");
    }
    // The town hall was stored first, yet plots are told first: the order is that of the kinds and
    // not of the changes.
    EXPECT_EQ(Said(), "PH");
    { const auto nothing = model.HoldUpdates(); }
    // A hold during which nothing was stored ends in silence.
    EXPECT_EQ(Said(), "");
}

TEST_F(SettlementModelTest, KeepsTheServersOrderAndTheLaterOfTwoTiles) {
    Rpc::StaticMapEntity place;
    auto& town = *place.mutable_settlement_info();
    // The first and third entry are the same tile. The later one wins, hence purchased, but it
    // keeps the place of the earlier one at the front.
    for (const auto& tile : {Tile({1, 0, -1}, false), Tile({0, 1, -1}, false), Tile({1, 0, -1}, true)})
        Add(town, tile);
    (*town.mutable_faction_vp_amounts())[Faction::BLUE] = 3;
    auto& rates = (*town.mutable_exchange_rates())[Faction::RED];
    for (auto set : {&Rpc::SettlementExchangeRates::set_brick, &Rpc::SettlementExchangeRates::set_grain,
                     &Rpc::SettlementExchangeRates::set_lumber, &Rpc::SettlementExchangeRates::set_ore,
                     &Rpc::SettlementExchangeRates::set_wool})
        (rates.*set)(6);
    model.Replace("town", place);
    EXPECT_EQ(model.Tiles().begin()->first, Face(1, 0, -1));
    EXPECT_TRUE(model.Tile({1, 0, -1})->purchased());
    EXPECT_THAT(model.Tiles(), SizeIs(2));
    EXPECT_EQ(model.VictoryPoints(Faction::BLUE), 3);
    EXPECT_EQ(model.VictoryPoints(Faction::RED), 0);

    // All five rates are 6, the usual rate of a faction's town, so none is special.
    EXPECT_EQ(SpecialTradeRate(model), std::nullopt);
    rates.set_ore(2);
    model.Replace("town", place);
    EXPECT_EQ(SpecialTradeRate(model), 2);
    // A copy is needed: the reference points into the map that the next line clears.
    Rpc::SettlementExchangeRates last = rates;
    town.clear_exchange_rates();  // the old ones stay
    model.Replace("town", place);
    EXPECT_EQ(SpecialTradeRate(model), 2);

    Rpc::SoloSettlementProto solo;
    solo.set_id("solo");
    // A solo town usually takes 7, so the same 6 that was ordinary before is now special.
    last.set_ore(6);
    last.set_wool(7);
    (*solo.mutable_settlement()->mutable_exchange_rates())[Faction::RED] = last;
    model.Replace(solo);
    // Far above the tiers of the other tests: the town hall holds nothing back in a solo town.
    EXPECT_EQ(model.BuildingTierLevel(), 100);
    EXPECT_EQ(SpecialTradeRate(model), 6);
}

TEST_F(SettlementModelTest, TownHallsOfEachLevelHaveTheirPlots) {
    // These are level * level + 3 * level - 1, as in BuildingBenefits::OfTownHall; level 3 gives 9
    // + 9 - 1 = 17. The two have to change together.
    const int plots[] = {3, 9, 17, 27, 39};
    for (int level = 1; level <= 5; ++level) {
        Open(level, level);
        const auto free = BuildableVerts(model);
        EXPECT_THAT(free, SizeIs(plots[level - 1]));
        // No two free plots lie next to each other.
        for (const HexVertIndex& vertex : free)
            for (const HexVertIndex& next : Adjacent(vertex)) EXPECT_EQ(std::ranges::count(free, next), 0);
    }
    // What stands on one, or is another faction's, is taken.
    Open(1, 1);
    Rpc::BuildPlotProto plot;
    *plot.mutable_index() = ToProto(BuildableVerts(model)[0]);
    plot.set_building_id("mill");
    model.Store(plot);
    *plot.mutable_index() = ToProto(BuildableVerts(model)[0]);
    plot.clear_building_id();
    plot.set_faction(Faction::BLUE);
    model.Store(plot);
    // Of the three plots at level 1, the mill has taken one and the blue faction another. The
    // second was asked for after the first was stored, so it is a different one.
    EXPECT_THAT(BuildableVerts(model), SizeIs(1));
}

TEST_F(SettlementModelTest, EachRingWantsAsManyContributionsAsTheRecordSays) {
    const Face ring2(2, -1, -1), ring3(3, -1, -2), ring4(4, -2, -2);
    Rpc::StaticMapEntity place;
    auto& town = *place.mutable_settlement_info();
    town.mutable_town_hall()->set_contributed(2);
    town.mutable_town_hall()->set_required_contributions(5);
    // The list begins with the second ring: 4 for that one and 9 for the third.
    for (const int needed : {4, 9}) town.add_tile_contribution_at_level(needed);
    for (const Face& face : {ring2, ring4}) {
        auto tile = Tile(face, false);
        tile.set_contributed(3);
        Add(town, tile);
    }
    const auto of = [&](const Face& face) {
        const auto [made, needed] = ContributionsTo(model, face);
        return std::pair(made, needed);
    };
    model.Replace("town", place);
    // The middle tile stands for the town hall and takes its numbers from there.
    EXPECT_EQ(of({}), std::pair(2, 5));
    EXPECT_EQ(of(ring2), std::pair(3, 4));
    // This tile has no record, so nothing has been made, but its ring still sets the need.
    EXPECT_EQ(of(ring3), std::pair(0, 9));
    // The fourth ring lies past the list and needs 1. What has been made is not cut down to that,
    // so 3 of 1 is a possible answer.
    EXPECT_EQ(of(ring4), std::pair(3, 1));

    Rpc::SoloSettlementProto solo;  // nothing grows step by step there
    solo.set_id("solo");
    *solo.mutable_settlement() = town;
    model.Replace(solo);
    EXPECT_EQ(of({}), std::pair(0, 1));
    EXPECT_EQ(of(ring2), std::pair(3, 1));
}

// Numbers at the ends of their range must not lead to endless boards or overflow. The model and
// the rules bring them within limits or drop them.
TEST_F(SettlementModelTest, DamagedRecordsEndWhereBoardsDo) {
    Open(INT32_MAX, 1);
    EXPECT_LT(Radius(model), 12);
    EXPECT_THAT(PurchasableTiles(model), SizeIs(4));
    Rpc::BuildPlotProto plot;
    *plot.mutable_index() = ToProto(HexVertIndex(1, 0, -1, L));
    plot.set_contributed(INT32_MIN);
    plot.set_required_contributions(INT32_MAX);
    model.Store(plot);
    EXPECT_GE(model.Plot({1, 0, -1, L})->contributed(), 0);
    // The first two are no tiles at all, since their coordinates don't add up to 0; the third is a
    // proper one but far off the board. None is kept, and the 7 bought tiles remain.
    for (const Face& far : {Face(INT32_MAX, 1, 1), Face(0, INT32_MIN, 0), Face(0, 400, -400)})
        model.Store(Tile(far, true));
    EXPECT_THAT(model.Tiles(), SizeIs(7));
    Rpc::TownHallProto hall;
    hall.set_level(100'000);
    model.Store(hall);
    EXPECT_LT(Radius(model), 12);
}

TEST_F(SettlementModelTest, BoardsGrowFromWhatIsBought) {
    Open(1, 1);
    const auto next = PurchasableTiles(model);
    // The second ring has 12 tiles, 4 for each of the three factions.
    EXPECT_THAT(next, SizeIs(4));  // the second ring of the red sector
    for (const Face& face : next) {
        EXPECT_EQ(HexGrid::CubeIndexToFaction(face), Faction::RED);
        EXPECT_EQ(OrvexMath::CubeDistance(face, {}), 2);
    }
    model.Store(Tile(next[0], true));
    EXPECT_THAT(PurchasableTiles(model), SizeIs(3));  // the third ring waits for the town hall
    EXPECT_THAT(LaterTiles(model), IsEmpty());
    Rpc::TownHallProto hall;
    hall.set_level(2);
    model.Store(hall);
    const size_t inReach = PurchasableTiles(model).size();
    EXPECT_GT(inReach, 3u);
    // Three tiles of the second ring are left and the third ring adds 18 / 3 = 6 in the red
    // sector. Those 9 are divided between the tiles in reach and the later ones, with none lost or
    // counted twice.
    EXPECT_THAT(LaterTiles(model), SizeIs(3 + 6 - inReach));

    Rpc::PersonalSettlementProto golden;
    golden.set_id("home");
    Add(golden, Tile({}, true));
    Add(golden, Tile({1, 1, -2}, false, 4));
    Add(golden, Tile({0, 2, -2}, false, 2));
    Add(golden, Tile({2, 0, -2}, false, 7));
    model.Replace(golden);
    EXPECT_EQ(model.PlayerFaction(), Faction::UNSET_FACTION);
    // In the hometown one tile is for sale at a time, the one with the lowest level that isn't
    // bought: 2 first and then 4, whatever their order in the record.
    EXPECT_THAT(PurchasableTiles(model), ElementsAre(Face(0, 2, -2)));
    model.Store(Tile({0, 2, -2}, true, 2));
    EXPECT_THAT(PurchasableTiles(model), ElementsAre(Face(1, 1, -2)));

    model.Clear();
    // A cleared model must still answer, with nothing for sale.
    EXPECT_THAT(PurchasableTiles(model), IsEmpty());
}

}  // namespace
}  // namespace Orvex
