/*
 * Checks which action is suggested first for a given board and hand, and how the chance of a plot
 * is worked out. The first test improves the player's situation step by step with the usual rules
 * and watches the best suggestion change. The second sets the numbers on the tiles around a corner
 * and compares ChanceOf with the throws of two dice.
 */
#include "settlement/board/SuggestionRules.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "settlement/board/tests/OpenSettlement.h"

namespace Orvex {
namespace {

using enum SuggestedAction;
using testing::SizeIs;
using Card = SuggestionHand::Card;

class SuggestionRulesTest : public testing::Test, protected OpenSettlement {
protected:
    // Puts a red building of level 1 on a plot that needs 5 contributions for its next level.
    void Build(const HexVertIndex& vertex, const char* building, int contributed) {
        Rpc::BuildPlotProto plot;
        *plot.mutable_index() = ToProto(vertex);
        plot.set_building_id(building);
        plot.set_level(1);
        plot.set_contributed(contributed);
        plot.set_required_contributions(5);
        plot.set_faction(Faction::RED);
        model.Store(plot);
    }
    std::vector<SuggestionAiAction> Ranking() { return Suggest(model, hand); }
    // An entry may head the ranking without being possible, when nothing is; its score is then the
    // lowest there is and it counts as Nothing.
    SuggestedAction First() { return Ranking()[0].AnyValidAction() ? Ranking()[0].Action : Nothing; }

    Resource::CurrencyProto balances;
    // The hand refers to the balances and doesn't copy them, so a test may change them at any
    // time. They have to be declared first.
    SuggestionHand hand{.balances = balances};
};

TEST_F(SuggestionRulesTest, NamesWhatAGoodPlayerWouldDoNext) {
    Open(1, 1);
    EXPECT_EQ(First(), Nothing);
    hand.isHarvestable = true;
    EXPECT_EQ(First(), Harvest);

    // Enough for a contribution, not for a whole tile: the dice first.
    for (auto set : {&Resource::CurrencyProto::set_brick, &Resource::CurrencyProto::set_ore,
                     &Resource::CurrencyProto::set_wool, &Resource::CurrencyProto::set_lumber,
                     &Resource::CurrencyProto::set_grain})
        (balances.*set)(120);
    EXPECT_EQ(First(), Harvest);
    hand.isHarvestable = false;
    EXPECT_EQ(First(), GrowResourceTile);
    // One resource that falls short is enough to rule the tile out, though the other four still
    // stand at 120.
    balances.set_wool(99);
    EXPECT_EQ(First(), Nothing);

    // A building that stands comes to its next level before the dice, but only if the cards suffice.
    hand.isHarvestable = true;
    const HexVertIndex plot = BoardRules::BuildableVerts(model)[0];
    // With 3 of 5 made, 2 are missing. Two cards in hand still leave the dice first; the third
    // turns the choice to the upgrade.
    Build(plot, "mill", 3);
    hand.cards = {Card{.id = "mill-card", .buildingId = "mill", .owned = 2, .tier = 1, .maxLevel = 3}};
    EXPECT_EQ(First(), Harvest);
    hand.cards[0].owned = 3;
    EXPECT_EQ(First(), UpgradeExistingBuilding);
    EXPECT_EQ(Ranking()[0].Plot, plot);

    // New buildings go before all, the rarest first, where their tier is allowed.
    hand.cards.push_back({.id = "market-card", .buildingId = "market", .owned = 1, .tier = 1, .maxLevel = 3});
    hand.cards.push_back(
        {.id = "library-card", .buildingId = "library", .rarity = 2, .owned = 1, .tier = 1, .maxLevel = 3});
    hand.cards.push_back(
        {.id = "tower-card", .buildingId = "tower", .rarity = 4, .owned = 9, .tier = 2, .maxLevel = 3});
    EXPECT_EQ(First(), ConstructNewBuilding);
    // The library's rarity of 2 beats the market's 0. The tower is rarer still and there are nine
    // of it, but its tier 2 is above the town hall's level 1.
    EXPECT_EQ(Ranking()[0].CardId, "library-card");
    // Kinds for which nothing can be done keep their entry, so the length doesn't depend on the
    // hand.
    EXPECT_THAT(Ranking(), SizeIs(5));
}

TEST_F(SuggestionRulesTest, DiceFavourPlotsBesideGoodTiles) {
    Open(2, 2);
    for (const HexVertIndex& plot : BoardRules::BuildableVerts(model))
        for (const HexFaceIndex& face : Touches(plot)) {
            if (!model.Tile(face)) continue;
            Rpc::HexTileProto tile = *model.Tile(face);
            // A 7 falls in 6 of 36 throws, which gives the tiles around the plots the same known
            // chance.
            tile.set_chit_value(7);
            tile.set_earn_method(Rpc::DICE_ROLL);
            model.Store(tile);
        }
    const HexVertIndex corner = Corners(HexFaceIndex(0, 2, -2))[0];
    // Tiles of other factions and those without a record add nothing to the player's chance, so
    // just the red ones are counted.
    const auto own = std::ranges::count_if(Touches(corner), [&](const HexFaceIndex& face) {
        return model.Tile(face) && model.Tile(face)->faction() == Faction::RED;
    });
    EXPECT_FLOAT_EQ(ChanceOf(model, corner), float(own) * 6 / 36);
    Rpc::HexTileProto tile = *model.Tile({0, 2, -2});
    // One tile changes while the others keep their 7. An 8 has 5 throws of 36, a 13 can't fall,
    // and 0 counts as all 36. With two red tiles, an 8 would give (6 + 5) / 36.
    for (const auto& [chit, throws] : {std::pair(2, 1), {8, 5}, {13, 0}, {0, 36}}) {
        tile.set_chit_value(chit);
        model.Store(tile);
        EXPECT_FLOAT_EQ(ChanceOf(model, corner), (float(own - 1) * 6 + float(throws)) / 36) << chit;
    }
}

}  // namespace
}  // namespace Orvex
