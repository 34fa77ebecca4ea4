/*
 * Checks the map's order, its copies and moves, and how it is read from JSON.
 */
#include "engine/data/InsertionMap.h"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

namespace Engine {

NAMED_ENUM(Fruit, uint8_t, Apple, Pear)

using testing::ElementsAre;
using testing::Pair;

TEST(InsertionMap, KeepsTheOrderOfTheFirstAdding) {
    InsertionMap<std::string, int> map{{"b", 1}, {"a", 2}, {"b", 3}};
    EXPECT_THAT(map, ElementsAre(Pair("b", 3), Pair("a", 2)));
    map["c"] = 4;
    EXPECT_FALSE(map.try_emplace("a", 9).second);
    EXPECT_EQ(map.erase("b"), 1u);
    EXPECT_EQ(map.erase("b"), 0u);
    // Erased and added anew, b now goes to the end.
    map["b"] = 5;
    EXPECT_THAT(map, ElementsAre(Pair("a", 2), Pair("c", 4), Pair("b", 5)));
    EXPECT_EQ(map.at("c"), 4);
    EXPECT_THROW(map.at("x"), std::out_of_range);
}

TEST(InsertionMap, CopiesStandAlone) {
    // These values can be moved but not copied, so adding, moving the map and looking up must do
    // without a copy.
    InsertionMap<int, std::unique_ptr<int>> owners;
    owners[7] = std::make_unique<int>(1);
    const auto moved = std::move(owners);
    EXPECT_TRUE(owners.empty());
    EXPECT_EQ(*moved.at(7), 1);

    InsertionMap<std::string, int> first{{"a", 1}}, second = first;
    // If the index of the copy still pointed into the first list, the change to second below would
    // go astray.
    first.clear();
    second["a"] = 2;
    EXPECT_THAT(second, ElementsAre(Pair("a", 2)));
    first = second;
    EXPECT_EQ(first, second);
    EXPECT_TRUE(first.contains("a"));
}

TEST(InsertionMap, ReadsTablesOfContentFiles) {
    // An ordered_json keeps its members as written, so Pear comes before Apple although the enum
    // has them the other way round. Plum is no Fruit and is left out.
    const auto table =
        nlohmann::ordered_json::parse(R"({"Pear": {"b": 1, "a": 2}, "Plum": {}, "Apple": {}})");
    const auto map = table.get<InsertionMap<Fruit, InsertionMap<std::string, int>>>();
    EXPECT_THAT(map, ElementsAre(Pair(Fruit::Pear, ElementsAre(Pair("b", 1), Pair("a", 2))),
                                 Pair(Fruit::Apple, testing::IsEmpty())));
    EXPECT_TRUE((nlohmann::json().get<InsertionMap<std::string, int>>().empty()));
}

}  // namespace Engine
