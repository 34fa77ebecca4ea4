/*
 * Covers the shop from two sides. The screen tests buy items as a player would and check the
 * server's balances, the notices and the purchase signals, including purchases that are refused or
 * get no answer. The StoreRules tests need no running game: they call the functions for the next
 * purchase and the end of an offer directly, with messages written as text.
 */
#include "economy/EconomySignals.h"
#include "economy/tests/EconomyGame.h"
#include "engine/text/Format.h"
#include "protocol/quests/Npc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/Epoch.h"
#include "services/inventory/CurrencyApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/StoreRules.h"
#include "services/tests/TextMessage.h"

namespace Orvex {
namespace {

struct ShopTest : EconomyGame {
    ShopTest() {
        // The handler holds its own share of the vector instead of this, so it stays valid after
        // the test object is gone. The initialiser of states runs before the constructor body, so
        // there is already a vector to share.
        The<PlayerInventoryUpdate>().On<ItemPurchasedSignal>(
            [states = states](const ItemPurchasedSignal& signal) { states->push_back(signal.CurrState); });
    }
    // The game, which outlives this, still cancels a purchase as it ends.
    std::shared_ptr<std::vector<int>> states = std::make_shared<std::vector<int>>();
};

TEST_F(ShopTest, EachKindOfItemIsBought) {
    // Reads what the client holds, unlike Balances, so the check after the purchase also shows
    // that the client has learned of the new limit. The limits are returned as a copy and don't
    // change under the caller.
    const auto limits = [this] {
        return The<PlayerInventoryUpdate>().Held().Get<Inventory::PlayerStatsProto>().limits();
    };
    const int cardRoom = limits().dev_card_limit(), gold = Balances().gold();
    Open("IapShopDetailView", Known::ShopItems.RoomForCards);
    Tap("actionButton", 4);
    EXPECT_GT(limits().dev_card_limit(), cardRoom);
    EXPECT_EQ(Balances().gold(), gold - 20);

    const int games = CountHeld("dice-grain");
    Open("IapShopDetailView", "grain-game");
    Tap("actionButton", 4);
    EXPECT_EQ(CountHeld("dice-grain"), games + 1);

    // Somebody on the map sells it.
    Open(kIapShopDetail.With({.CardId = "bread-basket", .npcId = "nobody"}));
    Tap("actionButton", 3);
    EXPECT_THAT(game.ui.Read("notice"), testing::HasSubstr("NPC_NOT_FOUND"));
    // The first item took 20 gold and the two later attempts together only 5.
    EXPECT_EQ(Balances().gold(), gold - 25);
    using Signal = ItemPurchasedSignal;
    // An attempt reports Purchasing and then its outcome, so three attempts leave six entries, in
    // this order.
    EXPECT_THAT(*states, testing::ElementsAre(Signal::Purchasing, Signal::Success, Signal::Purchasing,
                                              Signal::Success, Signal::Purchasing, Signal::Fail));
}

TEST_F(ShopTest, WhatCanNotBePaidOrIsSoldOutCanNotBeBought) {
    Open("IapShopDetailView", "daily-gift");
    Tap("actionButton", 4);
    Open("IapShopDetailView", "daily-gift");
    EXPECT_FALSE(game.ui.CanPress("actionButton"));
    EXPECT_THAT(game.ui.Read("notice"), testing::StartsWith("Again in "));
    game.ui.Press("backButton");
    game.Run(1);

    // Pays all but 11 gold, one less than the 12 that this item costs: from 500 gold, 489 would
    // go.
    Have([](StandIns::Player& player) { player.Pay(Resource::GOLD, player.Account.balances().gold() - 11); });
    Open("IapShopDetailView", "totems-5");
    EXPECT_FALSE(game.ui.CanPress("actionButton"));
    EXPECT_EQ(game.ui.Read("notice"), "Not enough gold");
}

TEST_F(ShopTest, AGiftHasBeenTakenAlsoIfNoAnswerCame) {
    Open("IapShopDetailView", "daily-gift");
    // Only the purchase call is left unanswered, so other requests still work. The screen must
    // then close as it does after a success, and the notice is printed if it does not.
    game.outside.plugin.Misbehave(StandIns::Fault::Unanswered, int(Method::PURCHASE_GENERAL_STORE_ITEM));
    Tap("actionButton", 10);
    EXPECT_FALSE(game.ui.Visible("actionButton")) << game.ui.Read("notice");
}

TEST_F(ShopTest, WhatIsOnShowCanBeBoughtOnceAnotherDealIsMade) {
    Open("IapShopDetailView", "totems-5");
    Resource::CurrencyProto price;
    price.set_lumber(400);
    // The trade is still being waited for when the account changes below, so the open screen gets
    // an inventory update in between. The lambda refers to price, which therefore has to live
    // until the deal is done.
    const auto deal = The<Deals>().Make(
        [&] { return The<CurrencyApi>().TradeResourceCards("", Resource::ORE, price, false); });
    game.Run(0.1);
    Have([](StandIns::Player& player) { player.Give(Resource::GOLD, 1); });
    game.WaitUntil([&] { return deal.Done(); });
    game.WaitUntil([&] { return game.ui.CanPress("actionButton"); }, 2);
}

TEST_F(ShopTest, ExplorerPointsBuyAGardenAndAHometown) {
    const int points = Balances().explorer();
    for (const auto& [item, card] : {std::pair("explorer-garden", Known::Cards.Garden),
                                     std::pair("explorer-hometown", Known::Cards.Hometown)}) {
        const int held = CountHeld(card);
        Open("IapShopDetailView", item);
        Tap("actionButton", 4);
        EXPECT_EQ(CountHeld(card), held + 1);
    }
    // The two items cost 60 points together; what each one costs is not checked.
    EXPECT_EQ(Balances().explorer(), points - 60);
}

TEST_F(ShopTest, ATicketForADayEndsWithTheDay) {
    Open("IapShopDetailView", "471320aa_fab1freev2");
    Tap("actionButton", 4);
    EXPECT_EQ(Balances().fabled_timed(), 1);
    // One day in seconds. The short run afterwards gives the game time to notice that the day has
    // passed.
    game.Sleep(86400);
    game.Run(2);
    EXPECT_EQ(Balances().fabled_timed(), 0);
}

TEST_F(ShopTest, TimedOffersComeAndGo) {
    const auto reachLevelThree = [this](int64_t hoursAgo) {
        Have([&](StandIns::Player& player) {
            auto& reached = *player.Change<Inventory::PlayerStatsProto>().mutable_level_up_timestamps();
            // Entries count from 0, so index 2 belongs to level three. Set only replaces an
            // existing entry, so the account must already have at least three.
            reached.Set(2, player.World.Seconds() - hoursAgo * 3600);
        });
    };
    // The offer is still there 71 hours after the level and gone after 73, so its end lies between
    // the two.
    reachLevelThree(71);
    Open("IapShop");
    EXPECT_EQ(game.ui.Read("header"), "Not for long");
    Open("IapShopDetailView", "players-crate");
    // The quotes make this match the whole text of a label, so 139 or 390 would not do.
    EXPECT_THAT(game.ui.Dump(), testing::HasSubstr("\"39\""));
    const int held = CountHeld("dice-ore");
    Tap("actionButton", 4);
    EXPECT_EQ(CountHeld("dice-ore"), held + 1);

    // The shop is not opened again: the header has to change by itself once the refreshed
    // inventory arrives.
    reachLevelThree(73);
    game.Run(1);
    EXPECT_EQ(game.ui.Read("header"), "Today");
}

TEST_F(ShopTest, LinksLeadToSectionsAndItems) {
    Open(kIapShop.With({"boosts"}));
    EXPECT_EQ(game.ui.Read("header"), "For you");
    game.ui.Press("backButton");
    game.Run(1);
    Open(kIapShop.With({"Backpack Upgrades"}));  // from who has no room left
    EXPECT_EQ(game.ui.Read("header"), "More room");
    game.ui.Press("backButton");
    game.Run(1);
    Open(kIapShop.With({"totems-5"}));
    EXPECT_EQ(game.ui.Read("title"), "5 Totem Tokens");
    // Going back from the item must lead to the shop's sections. The link must not be followed a
    // second time, which would open the item again.
    game.ui.Press("backButton");
    game.Run(2);
    EXPECT_TRUE(game.ui.Visible("sections")) << "an item opens once";
    EXPECT_FALSE(game.ui.Visible("actionButton"));
}

TEST(StoreRulesTest, DailyItemsReturnWithTheGameDay) {
    const auto item =
        TextMessage<Npc::StoreItemProto>("id: 'gift' max_purchases: 1 tracking_refresh_interval: DAILY");
    const auto day = DateTime::FromDate(2026, 5, 10, {}, DateTime::Kind::Local);
    // Hours may run past midnight: 29 is 5 o'clock on the following day.
    const auto at = [&](int hour) {
        return Utils::Epoch::ToEpochTime((day + std::chrono::hours(hour)).ToUtc());
    };
    // The game day starts at 5. A purchase at 4 still belongs to the day before and frees the item
    // an hour later, while one at 5 or 23 has to wait until 5 the next morning.
    for (const auto& [bought, next] : {std::pair(4, 5), std::pair(5, 29), std::pair(23, 29)}) {
        Inventory::PurchasedItemsProto history;
        (*history.mutable_purchased_items())["gift"].add_timestamps(at(bought));
        EXPECT_EQ(NextPurchase(item, history, 5), at(next)) << bought;
    }
    // Without an earlier purchase there is nothing to wait for, and the result is 0.
    EXPECT_EQ(NextPurchase(item, {}, 5), 0);
}

TEST(StoreRulesTest, TimedOffersCountFromTheirLevel) {
    const auto player =
        TextMessage<Inventory::PlayerStatsProto>("level_up_timestamps: [1000, 1700000000000]");
    const auto until = [&](const char* item) {
        return SoldUntil(TextMessage<Npc::StoreItemProto>(item), player);
    };
    EXPECT_EQ(until("min_level: 1 availability_time_gate: 60"), 1060);
    EXPECT_EQ(until("min_level: 2 availability_time_gate: 60"), 1700000060);
    // Level three has no timestamp yet, and the next item names no level at all; neither gets an
    // end.
    EXPECT_EQ(until("min_level: 3 availability_time_gate: 60"), std::nullopt);
    EXPECT_EQ(until("availability_time_gate: 60"), std::nullopt);
}

}  // namespace
}  // namespace Orvex
