/*
 * Checks the codecs of the net stream and the sections of NetTable against net.json and against
 * packets built here. kCodecs leads from a type name in the JSON to Written for one codec, which
 * starts from the value or from the bytes and must end in the same text either way. The table
 * tests rely on failures staying within their section: writing drops it, while reading goes on and
 * raises the first failure at the end.
 */
#include <gtest/gtest.h>

#include "engine/device/Json.h"
#include "sightframe/serialization/NetTable.h"
#include "sightframe/serialization/tests/Hex.h"

using namespace Sightframe;
using nlohmann::json;

namespace {

// Writes what the case says, or only reads the bytes and writes them again.
template <class Codec>
std::string Written(const json& example, bool read) {
    using T = decltype(Codec::Read(std::declval<NetReader&>()));
    // T is whatever the codec's Read returns, as codecs don't name the type of their values.
    T value{};
    if (read) {
        const Bytes bytes = FromHex(example["bytes"]);
        NetReader in(bytes);
        value = Codec::Read(in);
        EXPECT_TRUE(in.Rest().empty());
    } else if constexpr (requires { T::length(); }) {
        for (int i = 0; i < T::length(); ++i) value[i] = example["value"][size_t(i)];
    } else {
        value = example["value"];
    }
    NetWriter out;
    Codec::Write(out, value);
    return ToHex(out.bytes);
}

// i32 and int share a C++ type but not their bytes: -1 takes ten as i32 and four as int.
const std::map<std::string, std::string (*)(const json&, bool), std::less<>> kCodecs{
    {"ui64", Written<Net<uint64_t>>}, {"i32", Written<Net<int32_t>>},     {"int", Written<NetFixed<int32_t>>},
    {"f", Written<Net<float>>},       {"fraction", Written<NetFraction>}, {"v3", Written<Net<glm::vec3>>},
    {"s", Written<Net<std::string>>}};

}  // namespace

TEST(NetStreamTest, EveryValueHasItsBytes) {
    const json cases = LoadJson("sightframe/serialization/tests/cases/net.json");
    for (const json& example : cases["values"])
        for (const bool read : {false, true})
            EXPECT_EQ(kCodecs.at(example["type"])(example, read), example["bytes"]) << example;
    for (const json& example : cases["broken"])
        EXPECT_THROW(kCodecs.at(example["type"])(example, true), StreamError) << example;
}

TEST(NetStreamTest, NumbersAreCutToTheirType) {
    const Bytes bytes = FromHex("AC 02");
    NetReader in(bytes);
    // AC 02 is 44 + 2 * 128 = 300, of which a uint8_t keeps 300 - 256 = 44.
    EXPECT_EQ(in.Get<uint8_t>(), 44);
}

TEST(NetStreamTest, SmallDifferencesAreNone) {
    // Squared distances are compared: 0.000001 gives 1e-12, below the bound of about 1e-10, and
    // 0.001 gives 1e-6, above it.
    EXPECT_TRUE(NetEqual(glm::vec3(0), glm::vec3(0.000001f, 0, 0)));
    EXPECT_FALSE(NetEqual(glm::vec3(0), glm::vec3(0.001f, 0, 0)));
    // Comparisons with NaN are false, so NaN counts as a change.
    EXPECT_FALSE(NetEqual(glm::vec3(0), glm::vec3(NAN, 0, 0)));
    EXPECT_FALSE(NetEqual(glm::quat(1, 0, 0, 0), glm::quat(-1, 0, 0, 0)));
}

TEST(NetTableTest, EmptySectionsLeaveNoTrace) {
    const json cases = LoadJson("sightframe/serialization/tests/cases/net.json");
    for (const json& example : cases["tables"]) {
        NetWriter out;
        NetTable table(out);
        for (const json& section : example["sections"])
            table.Add(uint64_t(std::stoull(section[0].get<std::string>())),
                      [&] { out.Block(FromHex(section[1])); });
        table.Finish();
        EXPECT_EQ(ToHex(out.bytes), example["bytes"]);
    }
}

TEST(NetTableTest, WhatIsEmptyCanStay) {
    using enum NetTable::Empty;
    NetWriter out;
    NetTable(out, Stays).Finish();
    EXPECT_EQ(ToHex(out.bytes), "00 00");
    NetTable table(out);
    table.Add(
        uint64_t(5), [] {}, Stays);
    // Stays keeps an empty section, not one that failed.
    table.Add(
        uint64_t(6), [] { throw StreamError("half-way"); }, Stays);
    table.Finish();
    // The first table is 00 00. The second has the count 01 00, then the key 05 and the length 00
    // 00.
    EXPECT_EQ(ToHex(out.bytes), "00 00 01 00 05 00 00");
}

TEST(NetTableTest, OneSectionDoesNotSpoilTheOthers) {
    NetWriter out;
    NetTable table(out);
    table.Add(std::string("whole"), [&] { out.Put(1); });
    table.Add(std::string("fails"), [&] {
        out.Put(2);
        throw StreamError("half-way");
    });
    // A length has two bytes, so a body above 65535 is refused and cut off again.
    table.Add(std::string("too long"), [&] { out.bytes.resize(100'000); });
    table.Add(std::string("last"), [&] { out.Put(3), out.Put(4); });
    table.Finish();

    std::string read;
    Owner reader;
    NetReader in(out.bytes);
    EXPECT_THROW(NetTable::Read<std::string>(reader, in,
                                             [&](const std::string& key, NetReader& section) {
                                                 read += key + std::to_string(section.Get<int>());
                                                 // Only one number was written here, so this throws,
                                                 // yet "last" is still read. That section leaves its
                                                 // 4 unread, which doesn't matter.
                                                 if (key == "whole") section.Get<int>();
                                             }),
                 StreamError);
    EXPECT_EQ(read, "whole1last3");

    // The length of "last" now promises a byte more than is left. That fails outside the section's
    // own reading and ends the table.
    out.bytes.resize(out.bytes.size() - 1);
    NetReader shorter(out.bytes);
    EXPECT_THROW(NetTable::Read<std::string>(reader, shorter, [](auto&&...) {}), StreamError);
}
