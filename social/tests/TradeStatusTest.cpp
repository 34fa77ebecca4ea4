/*
 * Checks the rules for trading boxes between friends through plain calls with hand-made messages.
 * One test builds both sides' trade messages at a fixed local time and reads the status some hours
 * later. The others cover the order in which held boxes are offered to a friend, the rarity of a
 * set of rewards, and the trades left until the next heart. Cases sit in tables or small lambdas,
 * so a new one is mostly a new row or line.
 */
#include "social/TradeStatus.h"

#include <gtest/gtest.h>

#include "protocol/economy/Trading.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "social/FriendDialogs.h"

namespace Orvex {
namespace {

using Inventory::TradeBoxProto;
using Trading::OrvexTradingMessageProto;

// The -1 marks a side without an offer; Make returns before it could be cast to a box status.
constexpr int kNoBox = -1, kSent = TradeBoxProto::SENT, kOpened = TradeBoxProto::ACCEPTED;

struct Side {
    int box = kNoBox, version = 0, completed = 0;
};

// Version and completed count are set even without a box, but the offer and its send time are left
// out then. The time goes in as whole UTC seconds, although the test thinks in local hours.
OrvexTradingMessageProto Make(const Side& side, DateTime sentAt) {
    OrvexTradingMessageProto trade;
    trade.set_version(side.version);
    trade.set_completed_trades(side.completed);
    if (side.box == kNoBox) return trade;
    trade.mutable_trade_offer()->mutable_trade_box()->set_status(TradeBoxProto::Status(side.box));
    trade.set_last_send_timestamp(
        std::chrono::duration_cast<std::chrono::seconds>(sentAt.ToUtc().Reading).count());
    return trade;
}

// Both sides send at 10:00 local time and the day turns at 6. Thus 13 hours later it is 23:00,
// with 7 hours of cooldown left, and 21 hours later it is 07:00 the next day, past the turn.
TEST(TradeStatusTest, FollowsBothBoxes) {
    using enum TradeStatus;
    constexpr auto hours = [](int count) { return std::chrono::hours(count); };
    const DateTime ten = DateTime::FromDate(2026, 3, 5, hours(10), DateTime::Kind::Local);
    struct Case {
        const char* what;
        Side mine, theirs;
        int hoursLater;
        TradeStatus status;
    };
    const Case cases[] = {{"nothing yet", {}, {}, 0, New},
                          {"they have sent one", {}, {kSent, 1}, 0, Respond},
                          {"only mine is out", {kSent, 1}, {}, 0, Sent},
                          {"both are out", {kSent, 1}, {kSent, 1}, 0, Complete},
                          {"they have opened mine", {kOpened, 1}, {kSent, 1, 1}, 0, Complete},
                          {"I have opened theirs", {kSent, 1, 1}, {kOpened, 1}, 0, Sent},
                          {"only they have completed it", {kOpened, 1}, {kOpened, 1, 1}, 0, Complete},
                          {"done for today", {kOpened, 1, 1}, {kOpened, 1, 1}, 13, Cooldown},
                          {"the next day", {kOpened, 1, 1}, {kOpened, 1, 1}, 21, New},
                          {"they began anew, I wait", {kOpened, 1, 1}, {kSent, 2, 1}, 13, Cooldown},
                          {"they began anew, the next day", {kOpened, 1, 1}, {kSent, 2, 1}, 21, Respond},
                          {"mine was opened without an answer", {kOpened, 2, 1}, {kOpened, 1, 1}, 48, Sent}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        const TradeState state =
            TradeStateOf(Make(one.mine, ten), Make(one.theirs, ten), ten + hours(one.hoursLater), 6);
        EXPECT_EQ(state.status, one.status);
        // Seconds are expected just for Cooldown, and both such rows look at 23:00, hence the one
        // figure of 7 * 3600.
        EXPECT_EQ(state.seconds, one.status == Cooldown ? 7 * 3600 : 0);
    }
    // A message that carries loot instead of a trade offer has no trade status at all, which
    // differs from New.
    OrvexTradingMessageProto loot;
    loot.mutable_loot();
    EXPECT_EQ(TradeStateOf(loot, {}, ten, 6).status, Unset);
}

// The friend likes ORE. FABLED leads in all three orders, then comes the liked kind, and a kind
// equal to the friend's unopened box drops to the end. With ORE sent by them, F G W O results;
// GRAIN and WOOL keep the order in which they are held.
TEST(TradeStatusTest, FriendsGetWhatTheyLikeFirst) {
    const auto box = [](Resource::ResourceType type, TradeBoxProto::Status status = TradeBoxProto::UNSENT) {
        TradeBoxProto made;
        made.set_resource_type(type);
        made.set_status(status);
        return made;
    };
    const TradeBoxProto held[] = {box(Resource::GRAIN), box(Resource::WOOL), box(Resource::ORE),
                                  box(Resource::FABLED)};
    const auto sort = [&](const TradeBoxProto& theirs) {
        // Just the pointers are sorted, so held stays as it is and each call starts from the same
        // order.
        std::vector<const TradeBoxProto*> boxes;
        for (const TradeBoxProto& one : held) boxes.push_back(&one);
        SortForFriend(boxes, Resource::ORE, &theirs);
        std::string order;
        for (const TradeBoxProto* one : boxes) order += Resource::ResourceType_Name(one->resource_type())[0];
        return order;
    };
    EXPECT_EQ(sort(box(Resource::GRAIN, TradeBoxProto::SENT)), "FOWG");
    EXPECT_EQ(sort(box(Resource::ORE, TradeBoxProto::SENT)), "FGWO") << "the same as theirs can't go";
    EXPECT_EQ(sort(box(Resource::ORE, TradeBoxProto::ACCEPTED)), "FOGW") << "that one is opened";
}

// The rewards build up from step to step. Two cards of one id give RARE, a second id makes it
// EPIC. Once the cards are cleared the 300 brick remain, so the last check has brick and a totem
// together.
TEST(TradeStatusTest, SeveralKindsAreRare) {
    Inventory::RewardsProto rewards;
    rewards.mutable_currencies()->set_brick(300);
    EXPECT_EQ(RarityOf(rewards), Rarity::COMMON);
    for (int i = 0; i < 2; ++i) rewards.add_dev_cards()->set_id("mill");
    EXPECT_EQ(RarityOf(rewards), Rarity::RARE);
    rewards.add_dev_cards()->set_id("school");
    EXPECT_EQ(RarityOf(rewards), Rarity::EPIC);
    rewards.clear_dev_cards();
    rewards.mutable_currencies()->set_totem(1);
    EXPECT_EQ(RarityOf(rewards), Rarity::EPIC);
}

// At 10 points a trade the result rounds up: from 35 to 60 is 25 points, so 3 trades, and a single
// missing point still takes 1.
TEST(TradeStatusTest, HeartsTakeSomeTrades) {
    const auto trades = [](int points, int next) {
        Friend one;
        one.points = points;
        one.nextPoints = next;
        return TradesToNextHeart(one, 10);
    };
    EXPECT_EQ(trades(35, 60), 3);
    EXPECT_EQ(trades(55, 60), 1);
    EXPECT_EQ(trades(0, 1), 1);
}

}  // namespace
}  // namespace Orvex
