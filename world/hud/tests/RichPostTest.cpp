/*
 * Checks how the size tags of a post are split into header, content and the parts for a reader's
 * faction, and that a nickname put into markup stays plain text.
 */
#include "world/hud/RichPost.h"

#include <gtest/gtest.h>

#include "engine/paint/Markup.h"
#include "protocol/gamemaster/HexFaction.pb.h"

namespace Orvex {
namespace {

TEST(RichPostTest, ReadsWhatIsMarkedUp) {
    const auto read = [](std::string text, Faction::FactionColor faction = Faction::BLUE) {
        return RichPost::Read(std::move(text), "Zoe", faction);
    };
    // Neither a lone closing tag nor a size tag without a name makes a post rich.
    for (const char* plain : {"", "Hello", "Hello</size>", "<size=50>small</size>"})
        EXPECT_FALSE(read(plain).isRich) << plain;
    EXPECT_EQ(read("<size=1 name=\"header\">Hello").header, "Hello") << "never closed";

    const std::string text =
        "<size=1 name=\"header\">One</size> between <SIZE=2 NAME=\"header\">Two {{Player.Nickname}}</SIZE>"
        "<size name=\"content\">{{player.NICKNAME}}: <link=\"a\">there</link>\n{{TeamMessage}}</size>"
        "<size name=\"blueMessage\">Bears</size><size name=\"blueLootPack\">honey</size><size "
        "name=\"odd\">x</size>";
    // The later header replaces the first, though its tag is in capitals. The nickname is filled
    // in for the content but not for the header.
    const RichPost post = read(text);
    EXPECT_EQ(post.header, "Two {{Player.Nickname}}");
    EXPECT_EQ(post.content, "Zoe: <color=#3C78FF><link=\"a\">there</link></color>\n{{TeamMessage}}");
    EXPECT_EQ(post.teamLootPack, "");

    // The flag counts despite its spaces and capitals. The text has no parts for red, so red gets
    // just the line break.
    const std::string reward = text + "<size name=\"isSeasonRewardMessage\"> TRUE </size>";
    EXPECT_TRUE(read(reward).content.ends_with("\nBears"));
    EXPECT_EQ(read(reward).teamLootPack, "honey");
    EXPECT_TRUE(read(reward, Faction::RED).content.ends_with("\n"));
    EXPECT_EQ(read(reward, Faction::RED).teamLootPack, "");
}

TEST(RichPostTest, NamesAreNoMarkup) {
    const std::string text = WithNickname("<b>Dear</b> {{Player.Nickname}}", "<size=300%>Zoe");
    const Engine::MarkedText shown = Engine::ReadMarkup(text, {});
    // The zero-width space after the bracket keeps the name from being read as a tag.
    EXPECT_EQ(shown.text, "Dear <\u200Bsize=300%>Zoe");
}

}  // namespace
}  // namespace Orvex
