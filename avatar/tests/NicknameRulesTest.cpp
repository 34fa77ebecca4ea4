/*
 * Runs a table of names through NicknameWarning, twice for each row: once with the last argument
 * false and once with it true, as in the tutorial. An empty string means that there is nothing to
 * complain about.
 */
#include <gtest/gtest.h>

#include "avatar/creation/NicknameRules.h"

namespace Orvex {
namespace {

TEST(NicknameRules, SayWhatIsWrong) {
    constexpr const char *kMissing = "Name and confirmed name are required.",
                         *kShort = "Name must be at least 3 characters.",
                         *kLong = "Name must be less than 15 characters.",
                         *kDiffer = "Name and confirmed name must match.",
                         *kTaken = "Nickname is not allowed.",
                         *kSame = "New name must be different than original.";
    struct Case {
        const char *name, *confirmed, *warning, *tutorialWarning;
    };
    // The tutorial doesn't mind a missing or different second name, nor the name the player has
    // already. Case matters when names are compared, so "maja" is a new name for Maja. A taken
    // name counts only as a whole: "Tolkas" is allowed. Lengths from 3 to 14 pass, and they are
    // not bytes: two Chinese characters are too short, though they take six bytes in UTF-8. Two
    // sheep count as 4 and pass, eight count as 16 and are too long.
    for (const Case& c : std::initializer_list<Case>{{"", "", kMissing, kMissing},
                                                     {"Maja", "", kMissing, ""},
                                                     {"Ed", "Ed", kShort, kShort},
                                                     {"Ann", "Ann", "", ""},
                                                     {"Ann", "ann", kDiffer, ""},
                                                     {"Maja", "Maja", kSame, ""},
                                                     {"maja", "maja", "", ""},
                                                     {"WENDRA", "WENDRA", kTaken, kTaken},
                                                     {"Tolka", "Tolka", kTaken, kTaken},
                                                     {"Tolkas", "Tolkas", "", ""},
                                                     {"fourteen chars", "fourteen chars", "", ""},
                                                     {"fifteen letters", "fifteen letters", kLong, kLong},
                                                     {"Łukasz", "Łukasz", "", ""},
                                                     {"Ваня", "Ваня", "", ""},
                                                     {"さくら", "さくら", "", ""},
                                                     {"小明", "小明", kShort, kShort},
                                                     {"مريم", "مريم", "", ""},
                                                     {"🐑🐑", "🐑🐑", "", ""},  // each counts twice
                                                     {"🐑🐑🐑🐑🐑🐑🐑🐑", "🐑🐑🐑🐑🐑🐑🐑🐑", kLong, kLong}}) {
        // "Maja" is the player's present name.
        EXPECT_EQ(NicknameWarning(c.name, c.confirmed, "Maja", false), c.warning) << c.name;
        EXPECT_EQ(NicknameWarning(c.name, c.confirmed, "Maja", true), c.tutorialWarning) << c.name;
    }
}

}  // namespace
}  // namespace Orvex
