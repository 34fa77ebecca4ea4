/*
 * Checks which news FriendMemory makes out of successive lists of friends and of people who ask.
 * Each Compare both tells the differences from what is remembered and remembers the new state, so
 * the order of the calls in a test matters. Save and Load carry that memory through StoredSettings
 * to the next start.
 */
#include <gmock/gmock.h>

#include "engine/device/StoredSettings.h"
#include "protocol/economy/Trading.pb.h"
#include "social/FriendNews.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Kind = FriendNotice::Kind;

// Boxes have the version of their exchange; 0 for none.
Friend Make(const char* id, int theirs = 0, int mine = 0) {
    const auto trade = [](int version) {
        auto message = std::make_shared<Trading::OrvexTradingMessageProto>();
        message->set_version(version);
        // Without a version the message stays without an offer, as if no box had ever been sent.
        if (version)
            message->mutable_trade_offer()->mutable_trade_box()->set_status(Inventory::TradeBoxProto::SENT);
        return message;
    };
    Friend one;
    one.id = one.name = id;
    one.toMe = trade(theirs);
    one.fromMe = trade(mine);
    return one;
}

TEST(FriendNewsTest, TellsEverythingOnce) {
    FriendMemory memory;
    EXPECT_THAT(memory.Compare({Make("ada")}, {Acquaintance{.id = "bob", .name = "bob"}}), IsEmpty())
        << "who was there before is no news";
    EXPECT_THAT(memory.Compare({Make("ada"), Make("bob")}, {Acquaintance{.id = "cleo", .name = "cleo"}}),
                ElementsAre(FriendNotice{Kind::Asks, "cleo"}, FriendNotice{Kind::IsFriend, "bob"}));
    // Ada's box has no answer yet and is news. Bob's has one of the same version, 1 and 1, and is
    // not.
    const std::vector friends{Make("ada", 1), Make("bob", 1, 1)};
    EXPECT_THAT(memory.Compare(friends, {}), ElementsAre(FriendNotice{Kind::HasSentBox, "ada"}));
    EXPECT_THAT(memory.Compare(friends, {}), IsEmpty());
    // Ada's box is news again because its version went from 1 to 2.
    EXPECT_THAT(memory.Compare({Make("ada", 2, 1), Make("bob", 1, 1)}, {}, {{.id = "dora", .name = "dora"}}),
                ElementsAre(FriendNotice{Kind::IsFriend, "dora"}, FriendNotice{Kind::HasSentBox, "ada"}));
}

TEST(FriendNewsTest, RemembersFriendsAndBoxes) {
    // Left over from an earlier run, the file would change what is remembered.
    const auto file = std::filesystem::path(testing::TempDir()) / "friend-news.json";
    std::filesystem::remove(file);
    {
        StoredSettings settings(file);
        FriendMemory memory;
        memory.Compare({Make("ada", 3)}, {});
        memory.Save(settings);
        EXPECT_EQ(settings.GetString("KEY_FRIEND_LIST_CACHE"), R"(["ada"])");
        EXPECT_EQ(settings.GetString("KEY_TRADEBOX_SENT_TO_ME_CACHE"),
                  R"([{"PlayerName":"ada","TradeboxVersion":3}])");
    }
    // The first settings are gone by now, so what this one knows comes from the file.
    StoredSettings settings(file);
    FriendMemory memory;
    memory.Load(settings);
    EXPECT_THAT(memory.Compare({Make("ada", 3), Make("bob")}, {}),
                ElementsAre(FriendNotice{Kind::IsFriend, "bob"}));
    // Text that can't be parsed must not make loading throw, which would fail the test.
    settings.SetString("KEY_FRIEND_LIST_CACHE", "[broken");
    FriendMemory().Load(settings);
}

}  // namespace
}  // namespace Orvex
