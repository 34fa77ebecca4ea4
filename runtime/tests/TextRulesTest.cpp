/*
 * Pins down the text and id helpers by example, mostly at their edges: ties in rounding, numbers
 * out of range, letters of several bytes and malformed ids. The number cases run through both
 * formatters, so a row shows where the full and the short form part.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "runtime/data/IdSetJson.h"
#include "runtime/text/FirstChar.h"
#include "runtime/text/NumberText.h"
#include "runtime/text/TextKey.h"

namespace Orvex::Utils {

namespace {

TEST(NumberText, ShowsNoMoreDecimalsThanNeeded) {
    struct Case {
        float Number;
        int Places;
        const char *Full, *Short;
    };
    // Ties go to the even neighbour: 0.125 with two places is 12.5 hundredths and becomes 0.12,
    // and 2.5 without places becomes 2. A negative number is below every unit, so -1500 isn't
    // shortened.
    for (const Case& test : {Case{1234.5f, 2, "1,234.5", "1.23k"},
                             {1234, 2, "1,234", "1.23k"},
                             {1234.2f, 2, "1,234.2", "1.23k"},
                             {0.125f, 2, "0.12", "0.12"},
                             {2.5f, 0, "2", "2"},
                             {999, 1, "999", "999"},
                             {1500, 1, "1,500", "1.5k"},
                             {2e6f, 1, "2,000,000", "2M"},
                             {3.5e9f, 1, "3,500,000,000", "3.5B"},
                             {-1500, 1, "-1,500", "-1,500"}}) {
        EXPECT_EQ(FormatNumber(test.Number, test.Places), test.Full);
        EXPECT_EQ(FormatNumberAbbreviated(test.Number, test.Places), test.Short);
    }
}

TEST(NumberText, WritesRomanNumerals) {
    for (auto [number, text] :
         {std::pair(0, ""), {-3, ""}, {4, "IV"}, {1994, "MCMXCIV"}, {3999, "MMMCMXCIX"}, {5000, "MMMCMXCIX"}})
        EXPECT_EQ(ToRoman(number), text);
}

TEST(FirstChar, LeavesTheWordsThatFollowAlone) {
    EXPECT_EQ(FirstCharToUpper("mIXED up"), "MIXED up");
    // The first letter takes two bytes in UTF-8; raising only the first byte would spoil it.
    EXPECT_EQ(FirstCharTitleCase("éPIQUE RARE"), "Épique rare");
    EXPECT_THROW(FirstCharTitleCase(""), std::invalid_argument);
}

TEST(TextKey, IsTheDigestOfTheEnglishText) {
    EXPECT_EQ(GenerateTextKey("Grain"), "F45F481029006E3C6E5E336582B2DC29");
    // The two bytes of the accented letter count as one "?", so both texts have the same digest.
    EXPECT_EQ(GenerateTextKey("Café"), GenerateTextKey("Caf?"));
    // Letters beyond F and text after the 32nd character don't matter, but a small letter among
    // the first 32 does.
    EXPECT_TRUE(IsTextKey("F45F481029006E3C6E5E336582B2DZZZ and more"));
    EXPECT_FALSE(IsTextKey("f45F481029006E3C6E5E336582B2DC29"));
    EXPECT_FALSE(IsTextKey("GRAIN"));
}

TEST(IdSetJson, KeepsIdsAsMemberNames) {
    // The second id is the largest that 64 bits hold. Member names are sorted as text, so it comes
    // before "7".
    const std::set<uint64_t> ids{7, 18446744073709551615u};
    EXPECT_EQ(WriteIdSet(ids).dump(), R"({"18446744073709551615":18446744073709551615,"7":7})");
    EXPECT_EQ(ReadIdSet(WriteIdSet(ids)), ids);
    EXPECT_EQ(WriteIdSet({}).dump(), "{}");
    // The member's name is the id; its value, here 9, is ignored.
    EXPECT_EQ(ReadIdSet({{"5", 9}}), std::set<uint64_t>{5});
    EXPECT_THROW(ReadIdSet({{"x", 1}}), std::invalid_argument);
    // One more than the largest id.
    EXPECT_THROW(ReadIdSet({{"18446744073709551616", 1}}), std::overflow_error);
    EXPECT_THROW(ReadIdSet(nlohmann::json::array()), nlohmann::json::exception);
}

}  // namespace

}  // namespace Orvex::Utils
