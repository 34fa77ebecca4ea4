/*
 * Checks the texts, sums and links made from messages, mostly at the edges: levels out of range,
 * features without a text, resources without an icon, bytes that can't be parsed. Texts stands in
 * for the translations, so expected results can be written with the keys themselves.
 */
#include "runtime/data/ProtoUtils.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/paint/Sprite.h"
#include "engine/text/Culture.h"
#include "engine/ui/Ui.h"
#include "protocol/chat/Chat.pb.h"
#include "protocol/gamemaster/HexLevel.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/social/Social.pb.h"

using namespace Orvex;
using namespace Orvex::ProtoUtils;

namespace {

// Gives each key back as its text. Only the pattern for new features differs, with <tag> and <off>
// in it, so that the test sees whether highlights are swapped.
struct Texts : TextSource {
    std::string Text(std::string_view key) override {
        return key == "New: <b>{0}</b>" ? "New: <tag>{0}<off>" : std::string(key);
    }
} texts;

}  // namespace

TEST(ProtoUtilsTest, NamesLevelsOfFriendship) {
    const std::pair<int, const char*> cases[] = {
        {-1, "Unknown"}, {0, "Unknown"}, {1, "Stranger"}, {5, "Best friend"}, {9, "Best friend"}};
    for (auto [level, name] : cases) EXPECT_EQ(FriendName(texts, level), name);
}

TEST(ProtoUtilsTest, ListsWhatALevelGrants) {
    Level::LevelProto level;
    EXPECT_EQ(LevelProtoToFeatureString(texts, level), "");
    auto& rewards = *level.mutable_level_rewards();
    rewards.set_card_space(2);
    // One of each kind: BASE_FEATURES has only an enum name and gets no line, the inbox goes by
    // its name alone, the characters are announced as new, and 99 is shown as a number. They keep
    // the order in which they were added.
    for (int feature :
         {int(Feature::BASE_FEATURES), int(Feature::MESSAGE_FEATURES), int(Feature::NPC_FEATURES), 99})
        rewards.add_unlocked_features(Feature::Feature(feature));
    EXPECT_EQ(LevelProtoToFeatureString(texts, level),
              "Card space <size=120%>+<b>2</b></size>\n<b>Inbox</b>\n"
              "New: <b><color=#D26818>Characters with their trades and quests</b></color>\n99\n");
    // Asked for directly, the name does come back; it is the list for a level that leaves it out.
    EXPECT_EQ(FeatureToUpgradeString(texts, Feature::BASE_FEATURES), "BASE_FEATURES");
}

TEST(ProtoUtilsTest, AddsRewardsUp) {
    Inventory::RewardsProto sum, more;
    more.mutable_currencies()->set_gold(2);
    more.mutable_currencies()->set_road(5);
    more.set_xp(3);
    // Asking for the mutable map is enough to make it present, though nothing in it is set.
    more.mutable_treasure_map();
    more.add_dev_cards();
    // The first round copies the currencies into an empty sum, the second adds to them, so both
    // branches run.
    for (int i = 0; i < 2; ++i) Add(sum, more);
    EXPECT_EQ(sum.currencies().gold(), 4);
    EXPECT_EQ(sum.currencies().road(), 5);  // not summed
    EXPECT_EQ(sum.xp(), 6);
    EXPECT_TRUE(sum.has_treasure_map());
    EXPECT_EQ(sum.dev_cards_size(), 2);
}

TEST(ProtoUtilsTest, ShowsResourcesInsideTexts) {
    EXPECT_EQ(ConvertResourceTypeToSprite(Resource::ORE), "<sprite=16>");
    // 0 is the empty row, 8 the first number past the table, and -1 the case that the unsigned
    // comparison has to catch.
    for (int none : {0, 8, 99, -1})
        EXPECT_EQ(ConvertResourceTypeToSprite(Resource::ResourceType(none)), "") << none;
    AddResourceSprites();
    // Ore's tag is "<sprite=16>", so its picture must now be found under "16" too.
    ASSERT_TRUE(FindSprite("16"));
    EXPECT_EQ(FindSprite("16")->icon, FindSprite("ore")->icon);
}

TEST(ProtoUtilsTest, ReadsWhatFriendsShow) {
    Chat::FriendDisplayDataProto data;
    data.set_name("Ada");
    Corvane::Platform::Protos::PlayerSummaryProto player;
    player.set_public_data(data.SerializeAsString());
    EXPECT_EQ(GetFriendDisplayDataProto(player).name(), "Ada");
    // A lone 0xFF begins a number that never ends, which no message can start with.
    player.set_public_data("\xFF");
    EXPECT_EQ(GetFriendDisplayDataProto(player).name(), "");
}

TEST(ProtoUtilsTest, LeadsToAPlaceInEveryLanguage) {
    // The culture is shared state, so it is put back below; later tests would otherwise run in
    // German.
    const Culture& before = Culture::Current();
    Culture::SetCurrent(*Culture::Find("de-DE"));
    Device device;
    // German writes a decimal comma, and the tiny longitude would tempt a shorter format into an
    // exponent, -5e-05. Neither may reach the link.
    OpenNavigationToLatLng(device, 52.5, -0.00005);
    Culture::SetCurrent(before);
    EXPECT_EQ(device.openedUrls.back(), "geo:52.5,-0.00005?q=52.5,-0.00005");
}
