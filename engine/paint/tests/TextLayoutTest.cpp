/*
 * Checks how marked up text becomes plain text, glyphs, lines and places in a box. The tests build
 * a layout from markup, a style and sometimes a box, then ask it for its results; no painter or
 * graphics context takes part. Positions count bytes of the plain text, not letters or bytes of
 * the markup, which matters for the tests of reading order, links and carets.
 */
#include "engine/paint/TextLayout.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

std::string Plain(std::string_view markup) { return TextLayout(markup, {}).PlainText(); }

TEST(TextLayoutTest, MarkupIsReadAndWhatIsNoneStays) {
    // Tags that are understood vanish, line breaks become a single \n, and a known icon becomes
    // one U+FFFC while an unknown one leaves nothing. Tags with an unknown name or an unreadable
    // value stay as text, and bytes that are not valid UTF-8 pass through unchanged.
    const std::pair<const char*, const char*> kCases[] = {
        {"<b>a</b><i>b</i>", "ab"},
        {"a<br>b\r\nc", "a\nb\nc"},
        {"<size=120%>+<b>3</b></size>", "+3"},
        {"<size=55px>big</size>", "big"},
        {"<color='#ffa500ff'>x</color>", "x"},
        {"a < b > c", "a < b > c"},
        {"<b", "<b"},
        {"<>", "<>"},
        {"<size=>x<size=abc>", "<size=>x<size=abc>"},
        {"<color=#12>x", "<color=#12>x"},
        {"<unknown>x</unknown>", "<unknown>x</unknown>"},
        {"x</b></color>", "x"},
        {"<<b>x", "<x"},
        {"<sprite name=\"star\">", "\uFFFC"},
        {"<sprite=\"star\">", "\uFFFC"},
        {"<sprite =\"none\" index=0>!", "!"},
        {"\xff\xfe<b>\xc3", "\xff\xfe\xc3"},
    };
    for (auto& [markup, text] : kCases) EXPECT_EQ(Plain(markup), text) << markup;
    EXPECT_EQ(TextLayout("<b>a</b>", {.isRich = false}).PlainText(), "<b>a</b>");
}

TEST(TextLayoutTest, ManyTagsAreReadToTheirEnd) {
    std::string markup;
    // Each round leaves two letters, so 35000 rounds make 70000 bytes.
    for (int i = 0; i < 35000; ++i) markup += "<b>a</b>b";
    EXPECT_EQ(Plain(markup).size(), 70000u);
}

TEST(TextLayoutTest, TagsNestAndEnd) {
    // The size ends while the colour opened inside it is still on: c is back at 20 but stays red,
    // so an end tag closes its own kind and not whatever was opened last.
    TextLayout text("<size=50%>a<color=red>b</size>c</color>d", {.size = 20});
    auto& glyphs = text.Glyphs();
    ASSERT_EQ(glyphs.size(), 4u);
    EXPECT_EQ(glyphs[0].size, 10);
    EXPECT_EQ(glyphs[1].color, Rgb(0xFF0000));
    EXPECT_EQ(glyphs[2].size, 20);
    EXPECT_EQ(glyphs[2].color, Rgb(0xFF0000));
    EXPECT_EQ(glyphs[3].color, kBlack);
}

TEST(TextLayoutTest, WrapsAtWordsAndAtLettersWhereItMust) {
    TextStyle style{.size = 20};
    TextLayout text("one two three", style);
    EXPECT_EQ(text.LineCount(), 1);
    glm::vec2 wanted = text.PreferredSize();
    // A box of just the preferred width must not wrap, so rounding may not push the last word
    // down.
    text.SetBox(wanted);
    EXPECT_EQ(text.LineCount(), 1);
    text.SetBox({wanted.x - 1, 100});
    EXPECT_EQ(text.LineCount(), 2);
    EXPECT_FLOAT_EQ(text.PreferredSize(wanted.x - 1).y, wanted.y * 2);
    text.SetBox({1, 100});
    // No two letters fit side by side, so the 3 + 3 + 5 letters take a line each and the spaces
    // take none.
    EXPECT_EQ(text.LineCount(), 11);
    // Both the empty line in the middle and the one after the last break count; even empty text
    // has one line.
    EXPECT_EQ(TextLayout("a\n\nb\n", style).LineCount(), 4);
    EXPECT_EQ(TextLayout("", style).LineCount(), 1);
}

TEST(TextLayoutTest, CutsWithAnEllipsisInsideTheBox) {
    TextLayout text("one two three four five six", {.size = 20, .maxLines = 2}, {100, 100});
    EXPECT_TRUE(text.IsCut());
    EXPECT_EQ(text.LineCount(), 2);
    EXPECT_LE(text.Bounds().width, 100);
    TextLayout line("one two three four five six", {.size = 20, .wraps = false, .maxLines = 1}, {100, 100});
    EXPECT_TRUE(line.IsCut());
    EXPECT_LE(line.Bounds().width, 100);
    // With no text there is nothing to cut, even where the box has a negative width.
    EXPECT_FALSE(TextLayout("", {.wraps = false, .maxLines = 1}, {-20, 100}).IsCut());
    EXPECT_EQ(TextLayout("ab\n", {.wraps = false, .maxLines = 3}, {-1, 100}).LineCount(), 2);
}

TEST(TextLayoutTest, PiledAccentsAreCapped) {
    std::string pile = "a";
    for (int i = 0; i < 10000; ++i) pile += "\u0301";
    // The limit covers the whole text, so most of the 10000 accents on the first letter must be
    // dropped.
    EXPECT_LT(TextLayout(pile + "b", {.size = 20}).Glyphs().size(), 30);
}

TEST(TextLayoutTest, AlignsInTheBox) {
    TextStyle style{.size = 20, .horizontal = TextAlign::End, .vertical = TextAlign::Center};
    Rect bounds = TextLayout("ab ", style, {200, 100}).Bounds();
    EXPECT_FLOAT_EQ(bounds.x + bounds.width, 200);
    EXPECT_FLOAT_EQ(bounds.Center().y, 50);
}

TEST(TextLayoutTest, RightToLeftRunsAreShownInTheirOrder) {
    // Hebrew aleph, bet around a number: the number keeps its order.
    TextLayout text("a \u05D0\u05D1 12", {.size = 20});
    std::vector<uint32_t> order;
    for (auto& glyph : text.Glyphs()) order.push_back(glyph.position);
    // The Hebrew letters take two bytes each, at 2 and 4, the space is at 6 and the digits at 7
    // and 8. From left to right this shows a, space, 1, 2, space, bet, aleph.
    EXPECT_EQ(order, (std::vector<uint32_t>{0, 1, 7, 8, 6, 4, 2}));
}

TEST(TextLayoutTest, FindsLinksAndCaretPositions) {
    TextLayout text("see <link=\"shop\">here</link> now", {.size = 20});
    Rect start = text.Caret(4), end = text.Caret(8);
    EXPECT_EQ(text.LinkAt({start.x + 1, 10}), "shop");
    EXPECT_EQ(text.LinkAt({start.x - 1, 10}), "");
    EXPECT_EQ(text.LinkAt({end.x + 1, 10}), "");
    EXPECT_EQ(text.LinkAt({start.x + 1, -5}), "");
    ASSERT_EQ(text.Bars().size(), 1);  // underlined, so that it can be told from the text
    EXPECT_NEAR(text.Bars()[0].area.width, end.x - start.x, 0.1);
    // Going from a position to its caret and back must give the same position, also at both ends
    // of the link.
    for (size_t position = 0; position <= 8; ++position)
        EXPECT_EQ(text.PositionAt(text.Caret(position).Center()), position);
}

TEST(TextLayoutTest, RebuildsOnlyOnChange) {
    TextLayout text("a", {.size = 20});
    EXPECT_FALSE(text.Set("a", {.size = 20}));
    EXPECT_TRUE(text.Set("a", {.size = 21}));
    text.SetColor(0, kWhite);
    // A new box lays the lines out again, and the colour set by hand must outlast that.
    text.SetBox({50, 50});
    EXPECT_EQ(text.Glyphs()[0].color, kWhite);
}

}  // namespace
}  // namespace Engine
