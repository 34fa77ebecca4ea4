/*
 * Checks the text layer: formatted numbers, spans, dates, enums and objects, the refusal of faulty
 * patterns, and the way back from text to numbers and enums. Calls without a culture use the
 * current one, which these tests expect to be English. The culture and the time zone belong to the
 * whole process, so a test that changes one has to put it back before it ends.
 */
#include "engine/text/Format.h"

#include <google/protobuf/descriptor.pb.h>
#include <gtest/gtest.h>

namespace Engine {

namespace Sample {

// Sad follows Happy = 4 and so is 5; 9, 17 and -17 have no name, which the tests below rely on.
NAMED_ENUM(Mood, int32_t, Calm, Happy = 4, Sad)

struct Machine {
    enum class State { Idle, Busy = 7 };
};
ENUM_NAMES(Machine::State, Idle, Busy = 7)

struct Place {
    int X, Y;
};
// Has to stand in the namespace of Place, since FormatArg finds it by argument-dependent lookup.
std::string ToText(const Place& place) { return Format("{0}|{1}", place.X, place.Y); }

}  // namespace Sample

namespace {

using namespace std::chrono_literals;

const Culture& English = *Culture::Find("en-US");
const Culture& German = *Culture::Find("de-DE");
const Culture& French = *Culture::Find("fr-FR");

TEST(Format, WritesNumbers) {
    struct Case {
        // Numbers are copied into the FormatArg, so a table can hold them; of a type with ToText
        // it would keep a mere address.
        FormatArg Value;
        const char *Pattern, *English, *German;
    };
    // The argument's type counts too: -1 as an int gives eight hex digits because SetInteger notes
    // its four bytes before widening it. A half is rounded away from zero, 0.5 to 1, and by the
    // decimal digits: 1.005 gives 1.01 although the stored double lies just below it. Two commas
    // before the point divide by a million, 1500000 to 1.5, and semicolons part the forms for
    // positive, negative and zero.
    const Case cases[] = {
        {0, "", "0", "0"},
        {-42, "", "-42", "-42"},
        {std::numeric_limits<int64_t>::min(), "", "-9223372036854775808", "-9223372036854775808"},
        {std::numeric_limits<uint64_t>::max(), "N0", "18,446,744,073,709,551,615",
         "18.446.744.073.709.551.615"},
        {7, "D2", "07", "07"},
        {-7, "D2", "-07", "-07"},
        {uint8_t(10), "X2", "0A", "0A"},
        {-1, "x", "ffffffff", "ffffffff"},
        {1234567, "N0", "1,234,567", "1.234.567"},
        {999, "N0", "999", "999"},
        {-1234.56, "N1", "-1,234.6", "-1.234,6"},
        {0.5, "N0", "1", "1"},
        {-0.04, "N1", "0.0", "0,0"},
        {1.005, "F2", "1.01", "1,01"},
        {999.96, "F1", "1000.0", "1000,0"},
        {0.1 + 0.2, "", "0.3", "0,3"},
        {0.1f, "", "0.1", "0,1"},
        {1e15, "", "1E+15", "1E+15"},
        {123456789012345.0, "", "123456789012345", "123456789012345"},
        {0.0001, "", "0.0001", "0,0001"},
        {0.0000123, "", "1.23E-05", "1,23E-05"},
        {1234.5f, "G2", "1.2E+03", "1,2E+03"},
        {0.256, "P0", "26%", "26\u00A0%"},
        {0.5, "0.00", "0.50", "0,50"},
        {12.0, "0.#", "12", "12"},
        {12.26, "0.#", "12.3", "12,3"},
        {1.5, "0.######", "1.5", "1,5"},
        {0, "#,##0", "0", "0"},
        {12345.9, "#,##0.0", "12,345.9", "12.345,9"},
        {1234567, "#,##0", "1,234,567", "1.234.567"},
        {0, "#", "", ""},
        {5, "00", "05", "05"},
        {1500000, "0,,.0M", "1.5M", "1,5M"},
        {0.125, "0.0%", "12.5%", "12,5%"},
        {-3, "+0;-0;none", "-3", "-3"},
        {3, "+0;-0;none", "+3", "+3"},
        {0, "+0;-0;none", "none", "none"},
        {0.002, "0.0", "0.0", "0,0"},
        {0.02, ".00", ".02", ",02"},
        {4, "'x'0' #'", "x4 #", "x4 #"},
        {std::nan(""), "0.0", "NaN", "NaN"},
    };
    for (const Case& test : cases) {
        std::string english, german;
        test.Value.AppendTo(english, test.Pattern, English);
        test.Value.AppendTo(german, test.Pattern, German);
        EXPECT_EQ(english, test.English) << test.Pattern;
        EXPECT_EQ(german, test.German) << test.Pattern;
    }
}

TEST(Format, FillsPlaceholders) {
    // A null C string counts as empty text, so it adds nothing after the s below.
    const char* missing = nullptr;
    EXPECT_EQ(Format("{0} of {1:0.00}", 3, 4.5), "3 of 4.50");
    EXPECT_EQ(Format(German, "{1} {0:N1} {1}", 1234.5, "x"), "x 1.234,5 x");
    // A negative width pads on the right. Widths count characters, not bytes: éé takes four bytes
    // in UTF-8 and still gets a space to fill three.
    EXPECT_EQ(Format("{{{0}}} {0,4}|{0,-4}|{1,3}", 12, "éé"), "{12}   12|12  | éé");
    EXPECT_EQ(Format("{0}{1}{2}{3}", true, 'c', std::string("s"), missing), "Truecs");
    // Mood(9) has no name and falls back to its number; the format D asks for the number even
    // where there is a name.
    EXPECT_EQ(Format("{0} {1} {2} {2:D}", Sample::Mood::Happy, Sample::Mood(9), Sample::Machine::State::Busy),
              "Happy 9 Busy 7");
    EXPECT_EQ(Format("at {0}", Sample::Place{1, 2}), "at 1|2");
}

TEST(Format, RefusesFaultyPatterns) {
    for (const char* pattern : {"{1}", "{", "}", "{0", "{0,}", "{0:0", "{x}", "{-1}", "{99999999999}",
                                "{0,5000}", "a } b", "{0:Q}", "{0:{0}}", "{}"}) {
        // Not empty, and in "a } b" text comes before the fault, so a half-written result would
        // show.
        std::string out = "kept";
        EXPECT_THROW(AppendFormat(out, English, pattern, std::array{FormatArg(1)}), FormatError) << pattern;
        EXPECT_EQ(out, "kept");
        EXPECT_EQ(FormatForeign(pattern, 1), pattern);
    }
    EXPECT_EQ(FormatForeign("{0}!", 1), "1!");
}

TEST(Format, WritesTimeSpans) {
    struct Case {
        Ticks Span;
        const char *Pattern, *Text;
    };
    // One day and two hours, so hh gives 02 and not 26. A percent sign lets a single letter be
    // read as a custom pattern.
    const Ticks span = 26h + 5min + 7s;
    for (const Case& test : {Case{span, "%d'd' %h'h' %m'm' ss's'", "1d 2h 5m 07s"},
                             {span, "%s", "7"},
                             {span, "hh:mm:ss", "02:05:07"},
                             {span, "", "1.02:05:07"},
                             {-Ticks(90s), "", "-00:01:30"},
                             {Ticks(1500ms), "c", "00:00:01.5000000"}})
        EXPECT_EQ(FormatValue(test.Span, test.Pattern), test.Text);
}

TEST(Format, WritesDates) {
    const auto date = DateTime::FromDate(2024, 3, 5, 16h + 7min + 9s);
    struct Case {
        const char *Culture, *Pattern, *Text;
    };
    // A letter alone names one of the culture's own forms: d is the short date, while %M gives the
    // month's number. The slash stands for the culture's date separator, which turns M/d/yyyy into
    // 3.5.2024 in German.
    for (const Case& test : {Case{"", "yyyy-MM-ddTHH:mm:sszzz", "2024-03-05T16:07:09+00:00"},
                             {"", "MMddyyyyHHmmss", "03052024160709"},
                             {"en-US", "", "3/5/2024 4:07:09 PM"},
                             {"en-US", "d", "3/5/2024"},
                             {"en-US", "D", "Tuesday, March 5, 2024"},
                             {"en-US", "htt", "4PM"},
                             {"en-US", "MMM dd, yyyy", "Mar 05, 2024"},
                             {"de-DE", "D", "Dienstag, 5. März 2024"},
                             {"de-DE", "M/d/yyyy", "3.5.2024"},
                             {"es-ES", "D", "martes, 5 de marzo de 2024"},
                             {"ja-JP", "D", "2024年3月5日"},
                             {"fr-FR", "g", "05/03/2024 16:07"},
                             {"en-US", "%M", "3"}})
        EXPECT_EQ(FormatValue(date, test.Pattern, *Culture::Find(test.Culture)), test.Text) << test.Pattern;
    EXPECT_THROW(FormatValue(date, "q"), FormatError);
}

TEST(DateTime, ConvertsBetweenClocks) {
    const char* old = std::getenv("TZ");
    const std::string kept = old ? old : "";
    // Central European time as a POSIX rule, where -1 means one hour ahead of UTC; summer time
    // runs from the last Sunday of March to the last of October.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const auto winter = DateTime::FromDate(2024, 1, 31, 23h + 30min), summer = DateTime::FromDate(2024, 7, 1);
    EXPECT_EQ(FormatValue(winter.ToLocal(), "yyyy-MM-dd HH:mmzzz"), "2024-02-01 00:30+01:00");
    EXPECT_EQ(FormatValue(summer.ToLocal(), "HH:mmzzz"), "02:00+02:00");
    EXPECT_EQ(summer.ToLocal().ToUtc(), summer);
    // The difference compares clock readings, so the same moment differs by the offset.
    EXPECT_EQ(summer.ToLocal() - summer, 2h);
    // Before 1970 a count from that year is negative, and cutting it towards zero would give the
    // next day.
    EXPECT_EQ(DateTime::FromDate(1969, 12, 31, 1h).Date(), DateTime::FromDate(1969, 12, 31));
    // A variable that was not set is removed again rather than left empty.
    old ? setenv("TZ", kept.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST(Culture, FollowsTheLanguage) {
    EXPECT_EQ(Culture::OfLanguage("Chinese Traditional"), Culture::Find("zh-HK"));
    EXPECT_EQ(Culture::OfLanguage("Chinese Simplified"), nullptr);
    EXPECT_EQ(Culture::OfLanguage("german"), nullptr);
    EXPECT_EQ(Culture::OfLanguage(""), nullptr);
    EXPECT_EQ(&Culture::Current(), &English);
    Culture::SetCurrent(French);
    EXPECT_EQ(Format("{0:N1}", 1234.5), "1\u00A0234,5");
    Culture::SetCurrent(English);
}

TEST(Culture, OrdersTexts) {
    // By bytes Ä would come after Z, and in the next line B before a.
    EXPECT_LT(German.Compare("Äpfel", "Zebra"), 0);
    EXPECT_LT(English.Compare("apple", "Banana"), 0);
    EXPECT_NE(English.Compare("abc", "ABC"), 0);
    EXPECT_EQ(English.Compare("abc", "ABC", true), 0);
}

TEST(Culture, ChangesCase) {
    EXPECT_EQ(ToUpper("grün 42"), "GRÜN 42");
    EXPECT_EQ(ToLower("ÉTÉ A.M."), "été a.m.");
    // Words in capitals stay as they are, and a letter after an apostrophe or a digit is not
    // raised.
    EXPECT_EQ(ToTitleCase("the LAST élan of o'neil's 2nd NPC"), "The LAST Élan Of O'neil's 2nd NPC");
    EXPECT_EQ(ToTitleCase("\xff bad"), "\xff Bad");
}

TEST(Culture, ReadsNumbers) {
    struct Case {
        const char *Culture, *Text;
        std::optional<double> Value;
    };
    for (const Case& test : {Case{"", " 0.8 ", 0.8},
                             {"", "-1,234.5", -1234.5},
                             {"", "+3", 3},
                             {"", "1e3", 1000},
                             {"de-DE", "0,8", 0.8},
                             {"de-DE", "1.234,5", 1234.5},
                             {"fr-FR", "1\u00A0234,5", 1234.5},
                             {"", "", {}},
                             {"", "1.2.3", {}},
                             {"", "inf", {}},
                             {"", "12x", {}},
                             {"", "+-1", {}}})
        EXPECT_EQ(ParseNumber(test.Text, *Culture::Find(test.Culture)), test.Value) << test.Text;
    EXPECT_EQ(ParseInteger(" -12 "), -12);
    EXPECT_EQ(ParseInteger("1.5"), std::nullopt);
    EXPECT_EQ(ParseInteger("99999999999999999999"), std::nullopt);
}

TEST(EnumNames, ReadsNamesAndNumbers) {
    using Sample::Mood;
    EXPECT_EQ(EnumName(Mood::Sad), "Sad");
    // EnumName gives nothing for a value without a name, EnumText its number.
    EXPECT_EQ(EnumName(Mood(17)), "");
    EXPECT_EQ(EnumText(Mood(-17)), "-17");
    EXPECT_EQ(ParseEnum<Mood>("Happy"), Mood::Happy);
    EXPECT_EQ(ParseEnum<Mood>("5"), Mood::Sad);
    EXPECT_EQ(ParseEnum<Mood>("happy"), std::nullopt);
    EXPECT_EQ(ParseEnum<Mood>("5x"), std::nullopt);

    using Label = google::protobuf::FieldDescriptorProto_Label;
    // Protobuf enums need no macro here and go by the names in their schema, not the longer C++
    // ones.
    EXPECT_EQ(Format("{0} {1}", Label::FieldDescriptorProto_Label_LABEL_REPEATED, Label(17)),
              "LABEL_REPEATED 17");
    EXPECT_EQ(ParseEnum<Label>("LABEL_REPEATED"), Label::FieldDescriptorProto_Label_LABEL_REPEATED);
    EXPECT_EQ(ParseEnum<Label>("1"), Label::FieldDescriptorProto_Label_LABEL_OPTIONAL);
}

}  // namespace

}  // namespace Engine
