/*
 * Checks how TradeTable keeps both sides of a swap in step, under whole-batch rules and under
 * free-mix rules. Each test builds a table over the fixture's ratios and holdings and then plays
 * one long story on it, so every step starts from the amounts the steps before it left behind.
 */
#include "quests/trade/TradeTable.h"

#include <gtest/gtest.h>

namespace Orvex {
namespace {

using Resource::BRICK, Resource::GRAIN, Resource::LUMBER, Resource::ORE, Resource::UNSET_RESOURCE,
    Resource::WOOL;
using Rules = TradeTable::Rules;

struct TradeTableTest : testing::Test {
    TradeTable Make(Rules rules) {
        // A resource missing from a map reads as 0 through operator[]: the trader has none of it,
        // or the player holds none. Both functions read the fixture, so it must outlive the table.
        return {rules, [this](auto r) { return ratios[r]; }, [this](auto r) { return held[r]; }};
    }
    std::map<TradeTable::Resource, int> ratios{{GRAIN, 4}, {BRICK, 4}};
    std::map<TradeTable::Resource, int> held{{ORE, 9}, {LUMBER, 3}, {WOOL, 8}};
};

TEST_F(TradeTableTest, BanksTakeWholeBatches) {
    TradeTable table = Make(Rules::Batches);
    table.Offer(ORE, 1);
    EXPECT_EQ(table.Total(), 0) << "nothing is asked for yet";
    table.AskFor(GRAIN, 1);
    const auto canOffer = [&](auto r) { return table.CanPlayerOffer(r); };
    EXPECT_TRUE(canOffer(ORE) && canOffer(WOOL));
    EXPECT_FALSE(canOffer(LUMBER) || canOffer(GRAIN));
    EXPECT_FALSE(table.CanCommit());
    table.Offer(ORE, 1);
    EXPECT_TRUE(table.CanCommit());
    table.Offer(ORE, 1);
    EXPECT_EQ(table.AskedCount(), 2) << "who gives more gets more";
    table.Offer(ORE, 1);
    EXPECT_EQ(table.PlayerOffer(ORE), 8) << "only one is left";

    table.AskFor(GRAIN, -1);
    EXPECT_EQ(table.PlayerOffer(ORE), 4);
    EXPECT_TRUE(table.CanCommit());
    table.Offer(ORE, -1);
    EXPECT_EQ(table.AskedCount(), 1);
    EXPECT_FALSE(table.CanCommit());
    // Only 4 of these 9 steps count: 9 ore make two batches of 4, 8 wool make two, and 3 lumber
    // make none.
    for (int i = 0; i < 9; ++i) table.AskFor(GRAIN, 1);
    EXPECT_EQ(table.AskedCount(), 4) << "what the player can pay";
    table.AskFor(BRICK, 1);
    EXPECT_EQ(table.TraderOffer(GRAIN) + table.Total(), 0);
}

TEST_F(TradeTableTest, PeopleLookAtAnyMix) {
    TradeTable table = Make(Rules::AnyMix);
    EXPECT_FALSE(table.CanTraderOffer(WOOL)) << "they have none";
    for (int i = 0; i < 3; ++i) table.AskFor(GRAIN, 1);
    // Two lumber for three grain is far from 4 : 1, yet it can be committed, because the ratio
    // does not bind under these rules.
    table.Offer(LUMBER, 2);
    EXPECT_TRUE(table.CanCommit());
    table.Offer(LUMBER, 5);
    EXPECT_EQ(table.PlayerOffer(LUMBER), 3);
    table.Offer(LUMBER, -1000);
    EXPECT_EQ(table.Total(), 0);
    table.AskFor(GRAIN, -3);
    EXPECT_EQ(table.Asked(), UNSET_RESOURCE);
    table.AskFor(GRAIN, 99);
    EXPECT_FALSE(table.CanTraderOffer(GRAIN));
}

}  // namespace
}  // namespace Orvex
