/*
 * Pins down the arithmetic and matching rules for currencies, loot, boosts and cards, mostly at
 * their edges. The functions under test get all they need as arguments, including the current
 * time, so no server or fixture is needed. Messages are written as protobuf text and parsed by
 * TextMessage, which keeps each input next to its expected result. Cases with several inputs run
 * in a loop and name the failing one in the message.
 */
#include <gmock/gmock.h>

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/Boosts.h"
#include "services/inventory/CardRules.h"
#include "services/inventory/Currency.h"
#include "services/inventory/LootPackage.h"
#include "services/tests/TextMessage.h"

namespace Orvex {

namespace {

using testing::ElementsAre;

TEST(Currency, EveryResourceTypeHasItsOwnCounter) {
    Resource::CurrencyProto currencies;
    // Each type gets its own number as the amount, so two counters that were mixed up would show
    // in the text below. Gold ends at 107, its own 7 and the 100 added after the loop.
    for (int type = Resource::GRAIN; type <= Resource::FABLED_TIMED; ++type)
        AddAmount(currencies, Resource::ResourceType(type), type);
    AddAmount(currencies, Resource::GOLD, 100);
    // Neither the unset type nor an unknown number has a counter, so both leave no trace.
    AddAmount(currencies, Resource::UNSET_RESOURCE, 1);
    AddAmount(currencies, Resource::ResourceType(99), 1);

    EXPECT_EQ(currencies.ShortDebugString(),
              "grain: 1 lumber: 2 wool: 3 brick: 4 ore: 5 gold: 107 research: 6 road: 8 pvp: 9 totem: 10 "
              "explorer: 11 fabled: 12 fabled_timed: 13");
    EXPECT_EQ(Amount(currencies, Resource::GOLD), 107);
    EXPECT_EQ(Amount(currencies, Resource::ResourceType(-1)), 0);
    // Grain to ore, 1 + 2 + 3 + 4 + 5; gold and the other kinds don't count.
    EXPECT_EQ(ResourceTotal(currencies), 15);
}

TEST(Currency, CountersEndAtTheirLimits) {
    auto held = TextMessage<Resource::CurrencyProto>("gold: 5 brick: 2147483647 ore: 2147483647");
    // Subtracting the lowest 32-bit number means adding 2147483648, which doesn't fit into 32 bits
    // itself. The counter has to stop at its maximum and not wrap around.
    AddAmounts(held, TextMessage<Resource::CurrencyProto>("gold: -2147483648"), -1);
    EXPECT_EQ(held.gold(), INT32_MAX);
    EXPECT_EQ(ResourceTotal(held), INT32_MAX);
}

// A hundred pieces make a card. Rounding goes down below zero too: -150 gives -2, where plain
// integer division would give -1.
TEST(Currency, CardsAreRoundedDown) {
    for (auto [pieces, cards] :
         {std::pair{250, 2}, {99, 0}, {0, 0}, {-1, -1}, {-50, -1}, {-100, -1}, {-150, -2}})
        EXPECT_EQ(WholeCards(pieces), cards) << pieces;
}

// The scarcest ingredient decides: 250 bricks pay 200 once and 12 gold pay 5 twice, so the first
// recipe works once. Gold and research are counted in single units. Road is not held, yet it
// doesn't stop the recipe that names it, and an empty recipe gives 0 instead of no limit.
TEST(Currency, RecipesArePaidInWholeCards) {
    const auto held = TextMessage<Resource::CurrencyProto>("gold: 12 brick: 250 grain: 99 research: 60");
    for (auto [recipe, times] : {std::pair{"brick: 200 gold: 5", 1},
                                 {"brick: 100", 2},
                                 {"grain: 100", 0},
                                 {"grain: 50", 0},
                                 {"research: 20", 3},
                                 {"gold: 4 road: 9", 3},
                                 {"", 0}})
        EXPECT_EQ(MaxContributionsPossibleForRecipe(held, TextMessage<Resource::CurrencyProto>(recipe)),
                  times)
            << recipe;
    // Rounded for each resource by itself: 250 bricks are 2 cards and 99 grain none. All 349
    // pieces together would make 3.
    EXPECT_EQ(TotalResourceCards(held), 2);
}

TEST(Currency, SomeKindsHaveNoValue) {
    const auto held = TextMessage<Resource::CurrencyProto>("fabled_timed: 4 road: 7");
    EXPECT_EQ(CurrencyValue(held, Resource::FABLED_TIMED), 4);
    // Road throws although 7 are held, so the exception depends on the kind and not on the amount.
    for (int kind : {int(Resource::UNSET_RESOURCE), int(Resource::ROAD), int(Resource::PVP), 99})
        EXPECT_THROW(CurrencyValue(held, Resource::ResourceType(kind)), std::out_of_range);
}

TEST(Currency, StoreItemsCostTheirFirstPrice) {
    auto gold = [](const char* item) {
        return Price(TextMessage<Npc::StoreItemProto>(item), Resource::GOLD);
    };
    // The first entry of costs wins, over later entries and over the single cost.
    EXPECT_EQ(gold("costs { resource_bundle { gold: 50 } } costs { resource_bundle { gold: 7 } }"
                   "cost { resource_bundle { gold: 10 } }"),
              50);
    // An entry in costs without a bundle still counts as the price and gives 0; the single cost is
    // read only when costs is empty.
    EXPECT_EQ(gold("costs { amount: 3 } cost { resource_bundle { gold: 10 } }"), 0);
    EXPECT_EQ(gold("cost { resource_bundle { gold: 10 } amount: 3 }"), 10);
    EXPECT_EQ(gold(""), 0);
}

TEST(LootPackage, CountsTheMostItCanGive) {
    const auto package = TextMessage<Loot::LootPackageProto>(R"(
        currencies { brick: 2 gold: 9 }
        card_id: ["A", "A"]
        randomized_loot { ranged_currencies { currencies { resource: BRICK max_currency_awarded: 3 }
                                              currencies { resource: GOLD max_currency_awarded: 40 } } }
        randomized_loot { ranged_currencies { currencies { resource: BRICK max_currency_awarded: 5 } }
                          cards { potential_cards { card_ids: ["B", "C"] } potential_cards { card_ids: "B" } } }
        randomized_loot { trade_boxes { potential_trade_boxes { trade_box_resources: ORE } } })");

    // The bricks of both random entries, 3 + 5; the 2 sure ones join only in the total of 10.
    EXPECT_EQ(Loot::MaxRandomAmount(package, Resource::BRICK), 8);
    EXPECT_EQ(Loot::MaxRandomAmount(package, Resource::GOLD), 40);
    EXPECT_EQ(Loot::MaxResourceCurrencyTotal(package), 10);
    // Two candidates, though they name three ids between them.
    EXPECT_EQ(Loot::NumRandomCards(package), 2);
    EXPECT_THAT(Loot::CardIds(package), ElementsAre("B", "C", "B", "A", "A"));
    EXPECT_THAT(Loot::GuaranteedCards(package, std::vector<std::string>{"X"}), ElementsAre("A", "A", "X"));
}

TEST(Boosts, TheLastOfAKindDecides) {
    const auto place = TextMessage<Rpc::StaticMapEntity>(R"(
        modifiers { type: PRODUCTIVITY started: 900 }
        modifiers { type: PLENTIFUL_HARVEST started: 1100 }
        modifiers { type: PRODUCTIVITY started: 100 })");
    // The first productivity entry began 100 s ago and would still hold, but the last began 900 s
    // ago, longer than the 600 allowed.
    EXPECT_FALSE(IsBoosted(place, Modifier::PRODUCTIVITY, 600, 1000));
    // The start lies 100 s ahead of the present and counts by its distance, so a duration of 101
    // covers it and one of 100 just doesn't.
    EXPECT_TRUE(IsBoosted(place, Modifier::PLENTIFUL_HARVEST, 101, 1000));
    EXPECT_FALSE(IsBoosted(place, Modifier::PLENTIFUL_HARVEST, 100, 1000)) << "100 s ahead are 100 s elapsed";
    EXPECT_FALSE(IsBoosted(place, Modifier::SCOUT, 600, 1000));

    const auto tile = TextMessage<Rpc::HexTileProto>(R"(
        modifiers { key: 6 value { type: CHIT_WILDCARD started: 100 } }
        modifiers { key: 17 value { type: COUNCIL_CHIT_WILDCARD started: 900 } })");
    // Either kind of wildcard will do: the first ran out after 900 s, the council's is only 100 s
    // old.
    EXPECT_TRUE(HasWildcardChit(tile, 600, 1000));
    EXPECT_FALSE(HasWildcardChit(tile, 100, 1000));
}

// 3 times 1.5 is 4.5, rounded up to 5. Taking the second strength would give 6.
TEST(Boosts, ParksGiveTheFirstStrengthRoundedUp) {
    EXPECT_EQ(
        BoostedParkAmount(3, TextMessage<Gmt::ModifierPropertiesProto>("park_harvest_strength: '1.5,2'")), 5);
}

TEST(Boosts, TheTotemsGraceDependsOnThePlace) {
    const auto totem = TextMessage<Inventory::PersonalTotemProto>(R"(
        last_use_timestamp { key: "used" value: 950 }
        uncover_timestamp { key: "uncovered" value: 950 })");
    // Both timestamps are 50 s old. The last use counts only with the flag set, while uncovering
    // counts without it.
    EXPECT_TRUE(IsInTotemGrace(totem, "used", true, 60, 1000));
    EXPECT_FALSE(IsInTotemGrace(totem, "used", false, 60, 1000));
    EXPECT_TRUE(IsInTotemGrace(totem, "uncovered", false, 60, 1000));
    // The grace is over as soon as its full length has passed, here 50 of 50 s.
    EXPECT_FALSE(IsInTotemGrace(totem, "uncovered", false, 50, 1000));
    // An id that is in neither map has no grace, even with the flag set.
    EXPECT_FALSE(IsInTotemGrace(totem, "other", true, 60, 1000));
}

TEST(CardRules, MinigameCardsNameTheirResource) {
    EXPECT_EQ(Card::MinigameResource(Card::GRAIN_0), Resource::GRAIN);
    EXPECT_EQ(Card::MinigameResource(Card::ORE_1), Resource::ORE);
    EXPECT_EQ(Card::MinigameResource(Card::UNSET_MINIGAME_TYPE), Resource::UNSET_RESOURCE);
    EXPECT_TRUE(Card::IsDiceToss(Card::ORE_0));
    EXPECT_FALSE(Card::IsDiceToss(Card::LUMBER_1));
}

TEST(CardRules, CardTypesAreListedByName) {
    EXPECT_TRUE(Card::IsTransferable(Card::DEV_CARD, "DEV_CARD,RESOURCE_CARD"));
    EXPECT_TRUE(Card::IsTransferable(Card::RESOURCE_CARD, "DEV_CARD,RESOURCE_CARD"));
    // Names are compared whole and untrimmed, so the blank after the comma keeps the second one
    // from matching.
    EXPECT_FALSE(Card::IsTransferable(Card::RESOURCE_CARD, "DEV_CARD, RESOURCE_CARD"));
    // A mere search for the text would find VP_CARD inside both entries.
    EXPECT_FALSE(Card::IsTransferable(Card::VP_CARD, "VP_CARDS,XVP_CARD"));
    EXPECT_FALSE(Card::IsTransferable(Card::DEV_CARD, ""));
    // An unknown type has no name and must not match the empty entries around the comma.
    EXPECT_FALSE(Card::IsTransferable(Card::CardType(99), ","));

    const std::vector<std::string> free{"RESEARCH_CARD"};
    EXPECT_TRUE(Card::CountsAgainstLimit(Card::DEV_CARD, free));
    EXPECT_FALSE(Card::CountsAgainstLimit(Card::RESEARCH_CARD, free));
    // Mini-game cards stay out of this limit even when the list of free types is empty.
    EXPECT_FALSE(Card::CountsAgainstLimit(Card::MINIGAME_CARD, {}));
}

}  // namespace

}  // namespace Orvex
