/*
 * Checks how comma-separated lists of numbers are read, by level counted from one and by index
 * counted from zero, when entries are unreadable or absent.
 */
#include "rpc/gamemaster/ValueList.h"

#include <gtest/gtest.h>

namespace Orvex {
namespace {

// An unreadable entry yields the one before it: level 2 of 5,x,15 gives 5. Past the end the last
// entry itself counts, so level 4 of 5,10,x gives 0.
TEST(ValueList, ReadsLevels) {
    const struct {
        const char* text;
        int32_t level, value;
    } cases[] = {{"5,10,15", 2, 10},
                 {"5,10,15", 5, 15},
                 {"5,10,15", 0, 0},
                 {"5,x,15", 2, 5},
                 {"5,10,x", 4, 0},
                 {"5,10,x", 3, 10},
                 {"", 1, 0},
                 {"x", 1, 0},
                 {" 7 , +8,-9", 2, 8},
                 {" 7 , +8,-9", 3, -9},
                 {"5,9999999999", 2, 5},
                 {"1,", 2, 1}};
    for (const auto& [text, level, value] : cases)
        EXPECT_EQ(LevelValue(text, level), value) << text << " at " << level;
}

TEST(ValueList, ReadsByIndex) {
    EXPECT_EQ(ListValue("100,200,300", 1), 200);
    EXPECT_EQ(ListValue("100,200,300", 9), 300);
    EXPECT_EQ(ListValue("", 0), 0);
    EXPECT_FLOAT_EQ(ListNumber("0.8,0.9"), 0.8f);
    EXPECT_EQ(ListNumber(""), 0);
    EXPECT_EQ(ListValues("1,x,3"), (std::vector{1, 0, 3}));
}

}  // namespace
}  // namespace Orvex
