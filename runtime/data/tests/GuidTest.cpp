/*
 * Checks ids against one known example in all its forms, then how pairs combine and when two ids
 * are equal.
 */
#include "runtime/data/Guid.h"

#include <gtest/gtest.h>

using namespace Corvane;

TEST(GuidTest, TextAndTravellingBytesHoldTheSameId) {
    constexpr Guid guid = "ffa11a9f-ad5d-49d0-8f38-766a0c5caf91"_guid;
    // The literal is compared up to its first zero byte, so the example id must not contain one.
    EXPECT_EQ(guid.Bytes(), "\x9f\x1a\xa1\xff\x5d\xad\xd0\x49\x8f\x38\x76\x6a\x0c\x5c\xaf\x91");
    EXPECT_EQ(guid.ToString(), "ffa11a9f-ad5d-49d0-8f38-766a0c5caf91");
    // 0xffa11a9f ^ 0xad5d49d0 ^ 0x76000091, the last made of bytes 10 and 15.
    EXPECT_EQ(guid.Hash(), 0x24FC53DEu);
    EXPECT_EQ(Guid::Parse("FFA11A9F-AD5D-49D0-8F38-766A0C5CAF91"), guid);
    EXPECT_EQ(Guid::From(guid.Bytes()), guid);
    EXPECT_FALSE(Guid::From(guid.Bytes().substr(1)));
    // The last one has the right length, but its fourth hyphen comes one place early.
    for (const char* broken :
         {"", "ffa11a9fad5d49d08f38766a0c5caf91", "ffa11a9f-ad5d-49d0-8f38-766a0c5caf9",
          "ffa11a9f-ad5d-49d0-8f38-766a0c5caf9g", "ffa11a9f-ad5d-49d0-8f3-8766a0c5caf91"})
        EXPECT_FALSE(Guid::Parse(broken)) << broken;
}

TEST(GuidTest, APairOfIdsHasAnIdOfItsOwn) {
    constexpr Guid join = "dc0b20d4-08b1-4d6b-9039-1a37f0b062fd"_guid;
    constexpr Guid stage = "00000000-0000-0000-0000-000000000001"_guid;
    // Combining is an exclusive or: the last byte is 0xfd ^ 0x01 = 0xfc, and an id with itself
    // leaves nothing.
    EXPECT_EQ(Combine(join, stage), "dc0b20d4-08b1-4d6b-9039-1a37f0b062fc"_guid);
    EXPECT_TRUE(Combine(join, join).IsZero());
}

TEST(GuidTest, NewIdsDifferAndThoseOfTheSameBytesDoNot) {
    EXPECT_NE(Guid::New(), Guid::New());
    EXPECT_FALSE(Guid::New().IsZero());
    EXPECT_EQ(Guid::HashOf("yard"), Guid::HashOf("yard"));
    EXPECT_NE(Guid::HashOf("yard"), Guid::HashOf(""));
}
