/*
 * Runs deals against a scripted server whose answers can get lost, and checks that the outcome is
 * then settled by what the holdings show. The fixture plays the server's side: a grant changes the
 * gold, the wallet reports it, and the counters tell how often each was asked. Signals that show
 * rewards are written down in one string. A typical test reads the holdings first, breaks the
 * connection, makes a deal, steps the time on and then compares outcome, gold and string.
 */
#include "services/inventory/Deals.h"

#include "protocol/economy/TradingRpc.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/tests/ScriptedServer.h"
#include "services/Install.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/RewardSignals.h"
#include "services/social/TradeboxApi.h"

namespace Orvex {
namespace {

struct DealsTest : testing::Test {
    ScriptedServer server;
    bool isReadable = true;  // the inventory
    int granted = 0, read = 0, vp = 0, gold = 100, price = 0;
    std::string shown;  // "screen ", "map "

    // Members are initialised in the order of their declaration, so this has to stand after the
    // server and before the services below, which can be fetched only once everything is
    // installed.
    Container& scope = [this]() -> Container& {
        server.scope.Single<GameMasterTemplateUpdate>();
        InstallServices(server.scope);
        return server.scope;
    }();
    Deals& deals = scope.Get<Deals>();
    InventoryApi& api = scope.Get<InventoryApi>();

    DealsTest() {
        // Counts and charges as soon as the request gets here, even if the reply is lost on its
        // way back. That lets a test tell a request that never arrived from a lost answer.
        server.On<Method::GRANT_TUTORIAL_LOOT>([this](const auto&, auto& reply) {
            ++granted;
            gold -= price;
            reply.set_result(reply.SUCCESS);
            reply.mutable_rewards()->set_vp(vp);
        });
        // Reports the gold of this moment, so a payment becomes visible to the client with the
        // next refresh.
        server.On<PlatformClientAction::GET_WALLET>([this](const auto&, auto& reply) {
            reply.set_success(true);
            auto& balance = *reply.add_balances();
            balance.set_currency("GOLD");
            balance.set_amount(gold);
        });
        server.On<PlatformClientAction::GET_INVENTORY>([this](const auto&, auto& reply) {
            ++read;
            reply.set_success(isReadable);
        });
        Hear<RewardsCollectedSignal>("screen ");
        Hear<PlayerRewardsCollected>("map ");
    }
    template <class Signal>
    void Hear(const char* name) {
        // Appends instead of overwriting, so rewards that were shown twice would give "screen
        // screen " and fail the comparison.
        scope.SignalsFor<Signal>().template Handlers<Signal>().Add([this, name] { shown += name; });
    }
    // Hands over a function, not a call that is already under way, so that the deal itself decides
    // when to send it.
    auto Grant() {
        return [this] { return api.GrantTutorialLoot("loot"); };
    }
};

// Whatever the player does ends like this, for everything goes through here.
TEST_F(DealsTest, AfterALostAnswerTheHoldingsAreReadUntilThatWorks) {
    server.plugin.Misbehave(StandIns::Fault::BrokenRecord);
    isReadable = false;
    bool isAgreed = false;
    auto deal = deals.Make(Grant(), [&] { isAgreed = true; });
    auto second = deals.Make(Grant());
    EXPECT_TRUE(second.Done() && !second.Take().Success()) << "one at a time";
    server.Step(300);
    // The server has carried out the grant once; only the holdings are asked for again and again,
    // not the grant.
    EXPECT_EQ(granted, 1);
    EXPECT_GT(read, 3);
    EXPECT_TRUE(deals.Running());

    isReadable = true;
    server.Step(100);
    ASSERT_TRUE(deal.Done());
    // The grant was free here, so no missing gold can prove that it went through, and the deal
    // ends as timed out.
    EXPECT_TRUE(deal.Take().TimedOut());
    EXPECT_FALSE(deals.Running() || isAgreed);
    EXPECT_EQ(shown, "");
}

// Else the player would pay again.
TEST_F(DealsTest, WhoeverHasPaidHasMadeTheDealThoughTheAnswerGotLost) {
    // Gives the deal a known balance of 100 to compare with later.
    scope.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    server.Step(20);
    price = 5;
    const auto pay = [&] {
        bool isAgreed = false;
        auto deal = deals.Make(Grant(), [&] { isAgreed = true; });
        server.Step(300);
        // The holdings can't be read while the player is offline, so the deal gets its verdict
        // only after this.
        server.plugin.isOnline = true;
        server.Step(100);
        EXPECT_TRUE(deal.Done());
        const bool isMade = deal.Take().Success();
        EXPECT_EQ(isMade, isAgreed);
        return isMade;
    };
    server.plugin.isOnline = false;
    EXPECT_FALSE(pay()) << "what never arrived takes nothing";
    EXPECT_EQ(gold, 100);
    server.plugin.Misbehave(StandIns::Fault::BrokenRecord);
    // The grant arrives and takes 5, but its reply is lost. The fall from 100 to 95 is the proof
    // that it was made.
    EXPECT_TRUE(pay());
    EXPECT_EQ(gold, 95);
    EXPECT_EQ(shown, "") << "nobody knows what it brought";
}

// Holdings that were read too early would show somebody else's payment.
TEST_F(DealsTest, APaymentBeforeTheDealIsNotItsOwn) {
    scope.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    server.Step(20);
    gold = 90;
    // This refresh is still under way when the deal is made. The 10 gold that went before must not
    // pass for the price of the deal, which never reaches the server.
    scope.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    auto deal = deals.Make(Grant());
    server.plugin.Misbehave(StandIns::Fault::Lost, int(Method::GRANT_TUTORIAL_LOOT), 12);
    server.Step(500);
    ASSERT_TRUE(deal.Done());
    EXPECT_EQ(granted, 0);
    EXPECT_FALSE(deal.Take().Success());
}

TEST_F(DealsTest, NobodyIsRefusedBecauseSomethingElseTakesLong) {
    // Kept until the end of the test, so the other change stays open during the whole deal.
    const auto other = deals.Change();
    auto deal = deals.Make(Grant());
    server.Step(300);
    ASSERT_TRUE(deal.Done());
    EXPECT_TRUE(deal.Take().Success());
    EXPECT_EQ(granted, 1);
}

// Nor has anybody to pay twice for that.
TEST_F(DealsTest, WhoeverPaidWhileSomethingElseTookLongHasMadeTheDeal) {
    scope.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    server.Step(20);
    price = 5;
    const auto other = deals.Change();
    server.plugin.Misbehave(StandIns::Fault::Unanswered, int(Method::GRANT_TUTORIAL_LOOT), 30);
    auto deal = deals.Make(Grant());
    server.Step(600);
    ASSERT_TRUE(deal.Done());
    EXPECT_TRUE(deal.Take().Success());
    // Exactly one payment: a grant that was carried out twice would leave 90.
    EXPECT_EQ(gold, 95);
}

TEST_F(DealsTest, OnlyWhatGotLostIsToldAsLost) {
    std::vector<ServerErrorSignal> told;
    server.Record(told);
    // The second is refused at once because the first is still being made, and that refusal is no
    // loss to report.
    auto first = deals.Make(Grant()), second = deals.Make(Grant());
    deals.TellIfLost(second.Take());
    EXPECT_TRUE(told.empty()) << "another deal was being made";
    server.Step(100);
    deals.TellIfLost(first.Take());
    EXPECT_TRUE(told.empty());

    server.plugin.isOnline = false;
    scope.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    auto never = deals.Make(Grant());
    server.Step(500);
    server.plugin.isOnline = true;
    server.Step(100);
    ASSERT_TRUE(never.Done());
    deals.TellIfLost(never.Take());
    EXPECT_EQ(told.size(), 1u);
    // Still the grant of the first deal; the last one never arrived, which is why it is reported.
    EXPECT_EQ(granted, 1);
}

TEST_F(DealsTest, WhatCostsNothingIsDoneWhenItHasBroughtSomething) {
    scope.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    server.Step(20);
    // A negative price makes the grant bring 5 gold, so the proof is now a gain and not a payment.
    price = -5;
    server.On<Method::OPEN_TRADE>([&](const auto&, auto& reply) {
        gold += 7;
        reply.set_result(reply.SUCCESS);
        reply.mutable_rewards()->mutable_currencies()->set_gold(7);
    });
    const auto collect = [&](StandIns::Fault loss) {
        shown.clear();
        server.plugin.Misbehave(loss, int(Method::GRANT_TUTORIAL_LOOT), 12);
        auto deal = deals.Make(Grant(), {}, RewardsShown::OverScreen, Proof::Gain);
        server.Step(20);
        // Its 7 gold arrive while the deal is undecided. They are known from the trade's own reply
        // and must not count as the gain of the deal.
        deals.Follow(scope.Get<TradeboxApi>().OpenTrade("ann", "box"));  // brings something, too
        server.Step(500);
        return deal.Take();
    };
    // Here the gold rises from 100 to 107 by the trade alone, so nothing is left over for the
    // deal.
    EXPECT_FALSE(collect(StandIns::Fault::Lost).Success());
    EXPECT_EQ(shown, "");
    // Now it rises by 12, from 107 to 119. Without the 7 of the trade, 5 remain, and they are
    // shown as the rewards although the reply never came.
    const auto found = collect(StandIns::Fault::Unanswered);
    EXPECT_TRUE(found.Success());
    EXPECT_EQ(found->rewards().currencies().gold(), 5);
    EXPECT_EQ(shown, "screen ");
}

TEST_F(DealsTest, RewardsComeAfterTheCelebrationAsTheDealWantsIt) {
    // Victory points turn a display over the map into one over the screen, and Later shows nothing
    // at all.
    const struct {
        RewardsShown how;
        int vp;
        const char* shown;
    } cases[] = {{RewardsShown::OverScreen, 0, "screen "},
                 {RewardsShown::OverMap, 0, "map "},
                 {RewardsShown::OverMap, 1, "screen "},
                 {RewardsShown::Later, 1, ""}};
    for (const auto& one : cases) {
        vp = one.vp;
        shown.clear();
        read = 0;
        // Stays at -1 if the celebration never runs, which fails the check for 0 below.
        int readBefore = -1;
        const auto celebrate = [&](const auto& reply) -> Task<> {
            EXPECT_EQ(reply->rewards().vp(), one.vp);
            readBefore = read;
            co_await Seconds(3);
            // The rewards hold back until the celebration has ended, however long it waits.
            EXPECT_EQ(shown, "");
        };
        auto deal = deals.Make(Grant(), celebrate, one.how);
        server.Step(100);
        ASSERT_TRUE(deal.Done());
        EXPECT_EQ(readBefore, 0) << "what the reply changes is seen at once";
        // One refresh has to be enough for a deal whose answer arrived.
        EXPECT_EQ(read, 1);
        EXPECT_EQ(shown, one.shown);
    }
}

}  // namespace
}  // namespace Orvex
