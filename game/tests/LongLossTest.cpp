/*
 * Plays each deed in kDeeds three times, each in a fresh game: undisturbed, with its answers
 * withheld, and with its calls lost. A deed first prepares the game and hands back the act; the
 * test looks at what the server holds, disturbs the one call, acts, and looks again. The
 * undisturbed run sets the measure for the unanswered one, while the lost one is measured against
 * its own beginning.
 */
#include "economy/cards/CardDeals.h"
#include "economy/shop/StorePurchases.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "protocol/world/SettlementInfo.pb.h"
#include "quests/QuestDeals.h"
#include "quests/trade/TradeDeals.h"
#include "rpc/calls/Game.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/player/PlayerApi.h"
#include "settlement/tests/PlayedSettlement.h"

namespace Orvex::StandIns {
namespace {

using Inventory::CardItemProto;

// Does one thing that costs or brings something, in a game of its own.
struct Visit : PlayedSettlement {
    using PlayedSettlement::BuildWindmill, PlayedSettlement::Enter, PlayedSettlement::game,
        PlayedSettlement::Model, PlayedSettlement::Refresh, PlayedSettlement::Scene;
    // The test framework leaves this abstract; an empty body lets a Visit be made as a plain local
    // within a test.
    void TestBody() override {}

    template <class T>
    T& The() {
        return game.game.Scene().Get<T>();
    }
    SettlementActions& Town() { return The<SettlementActions>(); }
    std::vector<std::string> Give(const char* card, int count = 1) {
        std::vector<std::string> uids;
        game.With([&](Player& player) {
            for (int i = 0; i < count; ++i) uids.push_back(player.GiveCard(card));
        });
        // The cards were given on the server's side, behind the game's back; the game has to learn
        // of them before it can spend them.
        Refresh();
        return uids;
    }
    void EnterHometown() {
        game.With([](Player& player) { player.Give(Resource::GOLD, 5000); });
        const auto placed =
            The<PlayerApi>().PlacePersonalSettlement(Give(Known::Cards.Hometown)[0], 52.5, 13.4);
        // Waits for success itself, so a refused placement would never get past this line.
        game.WaitUntil([&] { return placed.Success(); });
        Refresh();
        Enter("GoldenSettlementViewUI");
    }

    struct Outcome {
        bool isDone;
        std::string owned;  // what the server knows
        bool operator==(const Outcome&) const = default;
    };
    // Compares what the server holds, not what the game shows. Cards are counted by id and not by
    // uid, so that results from separate games can be compared; the map keeps them sorted. Two
    // windmill cards add " windmill-card:2" to the balances.
    Outcome Look(bool isDone) {
        Outcome outcome{isDone, {}};
        game.With([&](Player& player) {
            outcome.owned = player.Account.balances().ShortDebugString();
            std::map<std::string, int> cards;
            for (const auto* card : player.All<CardItemProto>()) ++cards[card->id()];
            for (const auto& [id, count] : cards) outcome.owned += " " + id + ":" + std::to_string(count);
        });
        return outcome;
    }
};

struct Deed {
    // The call that is disturbed; it must be the one that the act really makes, or the faults
    // would hit nothing.
    Method call;
    // What comes before it, and the thing itself: whether the player sees it as done.
    std::function<std::function<Task<bool>()>(Visit&)> prepare;
};

// Brings deals that answer with a reply to the plain yes or no that a Deed returns.
Task<bool> IsDone(Task<BasePlatformApiResponse> deal) {
    const BasePlatformApiResponse reply = co_await deal;
    co_return reply.Success();
}

const Deed kDeeds[] = {
    {Method::BUILD_SETTLEMENT_PLOT,
     [](Visit& visit) {
         visit.Enter();
         // The card is given while the lambda is made, so it is already there at the first look
         // and counts as owned before the act. The visit is held by reference and has to outlive
         // the act.
         return [&, card = visit.Give("windmill-card")[0]] {
             return visit.Town().Build(BoardRules::BuildableVerts(visit.Model())[0], card);
         };
     }},
    {Method::CONTRIBUTE_TO_BUILDING,
     [](Visit& visit) {
         visit.Enter();
         // Captures are made from left to right: the windmill stands before the six cards for it
         // are given.
         return [&, plot = visit.BuildWindmill(), cards = visit.Give("windmill-card", 6)] {
             return visit.Town().Contribute(plot, cards);
         };
     }},
    {Method::CONTRIBUTE_TO_TOWN_HALL,
     [](Visit& visit) {
         visit.Enter();
         return [&, cards = visit.Give(Known::Cards.TownCenter, 2)] {
             return visit.Town().ContributeToTownHall(cards);
         };
     }},
    {Method::PURCHASE_TILE,
     [](Visit& visit) {
         visit.game.With([](Player& player) {
             // Relies on the resource types being numbered without a gap from GRAIN to ORE.
             for (int type = Resource::GRAIN; type <= Resource::ORE; ++type)
                 player.Give(Resource::ResourceType(type), 2000);
         });
         visit.Refresh();
         visit.Enter();
         return [&] { return visit.Town().BuyTile(visit.Scene().Outlines()[0]->index, 1); };
     }},
    {Method::UPGRADE_PERSONAL_PLOT,
     [](Visit& visit) {
         visit.EnterHometown();
         // The same Contribute as above, but in the player's own settlement, where it makes a
         // different call.
         return [&, plot = visit.BuildWindmill(), cards = visit.Give("windmill-card")] {
             return visit.Town().Contribute(plot, cards);
         };
     }},
    {Method::DESTROY_PERSONAL_BUILDING,
     [](Visit& visit) {
         visit.EnterHometown();
         return [&, plot = visit.BuildWindmill()] { return visit.Town().Remove(plot); };
     }},
    {Method::CRAFT_CARD,
     [](Visit& visit) {
         visit.game.With([](Player& player) {
             player.Give(Resource::LUMBER, 1000);
             player.Give(Resource::ORE, 1000);
         });
         visit.Refresh();
         return [&] { return IsDone(visit.The<CardDeals>().Craft("sawmill-card", 1)); };
     }},
    {Method::SALVAGE_CARD,
     [](Visit& visit) {
         return [&, cards = visit.Give("windmill-card")] {
             return IsDone(visit.The<CardDeals>().Salvage(cards));
         };
     }},
    {Method::PURCHASE_GENERAL_STORE_ITEM,
     [](Visit& visit) {
         return [&] { return IsDone(visit.The<StorePurchases>().BuyGeneralItem("totems-5")); };
     }},
    {Method::COMPLETE_QUEST,
     [](Visit& visit) {
         // The quest is handed over already completed, so the act is only the turning in.
         visit.game.With([](Player& player) {
             player.GiveQuest(*player.World.Rule<Quest::QuestProto>("bakers-dozen"), "rosalind")
                 .set_completed(true);
         });
         visit.Refresh();
         return [&] { return visit.The<QuestDeals>().Complete("rosalind", "bakers-dozen"); };
     }},
};

// A network that is away for as long as calls are repeated takes nothing twice, and hides nothing.
TEST(LongLossTest, WhatIsPaidOrGivenIsSeenAndWhatNeverArrivedCostsNothing) {
    for (const Deed& deed : kDeeds) {
        SCOPED_TRACE(EnumText(deed.call));
        // A new Visit for each run, so that nothing carries over from one fault to the next.
        const auto play = [&](Fault loss) {
            Visit visit;
            const auto act = deed.prepare(visit);
            const auto before = visit.Look(false);
            // Set after the preparation and for this call alone, so everything the deed needs
            // beforehand arrives undisturbed.
            visit.game.outside.plugin.Misbehave(loss, int32_t(deed.call), 12);
            Task<bool> acting = act();
            visit.game.WaitUntil([&] { return acting.Done(); });
            // Lets what follows the answer happen too, before the second look.
            visit.game.Run(1);
            return std::pair(before, visit.Look(acting.Take()));
        };
        const auto [start, expected] = play(Fault::None);
        EXPECT_TRUE(expected.isDone);
        // A deed that changes nothing would make the comparisons below pass without proving
        // anything.
        EXPECT_NE(expected.owned, start.owned);
        // The server acted but its answer went missing: the player must still see it as done, and
        // the holdings must match a single undisturbed deed, neither paid nor given twice.
        const auto unanswered = play(Fault::Unanswered).second;
        EXPECT_TRUE(unanswered.isDone);
        EXPECT_EQ(unanswered.owned, expected.owned);
        // The server never heard of it: the player must see a failure, and own just what was there
        // before.
        const auto [before, lost] = play(Fault::Lost);
        EXPECT_FALSE(lost.isDone);
        EXPECT_EQ(lost.owned, before.owned);
    }
}

}  // namespace
}  // namespace Orvex::StandIns
