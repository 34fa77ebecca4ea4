/*
 * Drives the inventory services against a scripted server and checks what they hold, signal and
 * answer afterwards. A test queues items and sets the wallet, then refreshes; the reply carries
 * the queued items, and the checks read the holdings or the managers that work from them. Tasks
 * are brought to their end by stepping the server, so a test can also look at the state between a
 * request and its answer. The fixture records timestamps, outcomes and updates over a whole test,
 * so expected lists include the earlier refreshes.
 */
#include <gmock/gmock.h>

#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/tests/GameMasterPages.h"
#include "rpc/tests/ScriptedServer.h"
#include "runtime/Epoch.h"
#include "services/Install.h"
#include "services/inventory/CardApi.h"
#include "services/inventory/ClientFeatureFlags.h"
#include "services/inventory/CraftingUtility.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/tests/TextMessage.h"

namespace Orvex {
namespace {

using namespace Inventory;
using Corvane::Platform::Inventory::GetInventoryResponseProto;
using Corvane::Platform::Wallet::GetWalletResponseProto;

// The order of the members matters, as they are initialised from top to bottom: `scope` installs
// the services into the server's container, and the references below it are fetched from there.
// The handlers set in the constructor read the members when they are called, so a test can change
// `wallet` or `changes` between two requests.
struct InventoryTest : testing::Test {
    ScriptedServer server;
    GetInventoryResponseProto changes;  // that the server tells of next
    GetWalletResponseProto wallet = TextMessage<GetWalletResponseProto>("success: true");
    std::vector<int64_t> asked;  // since when
    // Raised before each reply is stamped, so the first refresh gets 101 and the next incremental
    // one is expected to ask since 101.
    int64_t now = 100;
    std::vector<MimeoActionStatusSignal> outcomes;
    std::vector<InventoryApiUpdatedSignal> updates;

    Container& scope = [this]() -> Container& {
        server.scope.Single<GameMasterTemplateUpdate>();
        InstallServices(server.scope);
        return server.scope;
    }();
    GameMasterTemplateUpdate& gameMaster = scope.Get<GameMasterTemplateUpdate>();
    CardApi& cards = scope.Get<CardApi>();
    CurrencyApi& currencies = scope.Get<CurrencyApi>();
    InventoryApi& api = scope.Get<InventoryApi>();
    InventoryManager& manager = scope.Get<InventoryManager>();
    PlayerInventoryUpdate& inventory = scope.Get<PlayerInventoryUpdate>();

    InventoryTest() {
        changes.set_success(true);
        server.On<PlatformClientAction::GET_WALLET>([this](const auto&, auto& reply) { reply = wallet; });
        // The reply is copied before the delta is cleared, so queued items go out once, while the
        // success flag stays for later replies. A reply from here has a delta even when nothing is
        // queued, because setting the timestamps creates it.
        server.On<PlatformClientAction::GET_INVENTORY>([this](const auto& request, auto& reply) {
            asked.push_back(request.timestamp_millis());
            changes.mutable_inventory_delta()->set_original_timestamp(request.timestamp_millis());
            changes.mutable_inventory_delta()->set_new_timestamp(++now);
            reply = changes;
            changes.clear_inventory_delta();
        });
        server.Record(updates);
        // Other status types are left out, so that a test can match the entries to its refreshes
        // by index.
        scope.SignalsFor<MimeoActionStatusSignal>().Handlers<MimeoActionStatusSignal>().Add(
            [this](const MimeoActionStatusSignal& signal) {
                if (signal.Type == StatusType::Player) outcomes.push_back(signal);
            });
    }

    // Items travel as serialized bytes inside the delta, so the text is parsed and packed here.
    // Nothing reaches the services until the next GET_INVENTORY call takes what is queued.
    void Send(const std::string& item) {
        changes.mutable_inventory_delta()->add_inventory_item()->set_item(
            TextMessage<OrvexInventoryItemProto>(item).SerializeAsString());
    }
    void SendDeleted(const std::string& key) {
        changes.mutable_inventory_delta()->add_inventory_item()->set_deleted_item_key(
            TextMessage<OrvexInventoryKeyProto>(key).SerializeAsString());
    }
    // Gives up after 1000 steps, so a task that never ends yields false instead of hanging the
    // test.
    bool Finish(const TaskBase& task) {
        for (int i = 0; i < 1000 && !task.Done(); ++i) server.Step();
        return task.Done();
    }
    // The cast picks the overload above; without it this one would call itself without end. The
    // result is taken only from a task that is done.
    bool Finish(Task<bool>& refresh) {
        return Finish(static_cast<const TaskBase&>(refresh)) && refresh.Take();
    }
    bool Refresh(bool full = false) {
        Task<bool> refresh = inventory.RequestInventoryAndPoiCollection(full);
        return Finish(refresh);
    }
    // Keeps the order of the holdings, so the expected strings check the order as well as the
    // content.
    std::string Cards() {
        std::string all;
        for (const auto& card : inventory.Held().All<CardItemProto>()) all += card.uid() + card.id() + " ";
        return all;
    }
};

// Three refreshes in turn: one fills the holdings, one changes and deletes, and a full one
// replaces them.
TEST_F(InventoryTest, FollowsTheServer) {
    Send("avatar { hair_style: 7 }");
    Send("card { uid: '1' id: 'a' }");
    Send("card { uid: '2' id: 'b' }");
    Send("quest { id: 'q' npc_id: 'n' }");
    // The same quest from another NPC. The key is the quest id followed by the NPC id, so 'qn' and
    // 'qother' are held side by side, and deleting 'qn' below leaves one.
    Send("quest { id: 'q' npc_id: 'other' }");
    Send("building_meter { building_guid: 'g' }");
    Send("building_timestamp { building_guid: 'g' }");
    Send("boost_data { type: SCOUT start_time: 5 }");
    Send("daily_stats { timestamp: 77 }");
    EXPECT_TRUE(Refresh());
    // Taken once and read again after the second refresh, so the later checks rely on this
    // reference showing the new state.
    const Holdings& held = inventory.Held();
    EXPECT_EQ(Cards(), "1a 2b ");
    EXPECT_TRUE(held.Find<QuestStatusProto>("qn"));
    EXPECT_EQ(held.Find<PlayerBoostProto>(Modifier::SCOUT)->start_time(), 5);
    EXPECT_TRUE(held.Find<DailyStatsProto>(77));

    // This uid is already held. The new card replaces the old one and goes to the end, hence "2b
    // 1c" rather than "1c 2b".
    Send("card { uid: '1' id: 'c' }");
    // These bytes don't parse as an item, and the entry after them has neither an item nor a
    // deleted key. Both must be passed over: the refresh still succeeds and the deletions that
    // follow still take effect.
    changes.mutable_inventory_delta()->add_inventory_item()->set_item("\xff");
    changes.mutable_inventory_delta()->add_inventory_item();
    SendDeleted("npc_quest_id: 'qn'");
    // One building key removes two kinds of entry, the meter and the timestamp.
    SendDeleted("building_guid: 'g'");
    SendDeleted("daily_stats_timestamp: 77");
    // A key that isn't held must not make the refresh fail.
    SendDeleted("card_uid: 'unknown'");
    EXPECT_TRUE(Refresh());
    EXPECT_EQ(Cards(), "2b 1c ");
    EXPECT_EQ(held.All<QuestStatusProto>().size(), 1u);
    EXPECT_TRUE(held.All<Rpc::BuildingMeterProto>().empty());
    EXPECT_TRUE(held.All<Rpc::BuildingTimestampProto>().empty());
    EXPECT_TRUE(held.All<DailyStatsProto>().empty());

    Send("card { uid: '3' id: 'd' }");
    // A full refresh drops what the reply doesn't repeat, so card 2 and card 1 are gone. The
    // avatar is the exception checked below.
    EXPECT_TRUE(Refresh(true));
    EXPECT_EQ(Cards(), "3d ");
    EXPECT_EQ(manager.Avatar().hair_style(), 7) << "stays until there is another";
    // The second request goes on from the stamp of the first reply, 100 + 1 = 101. The full one
    // starts from 0 again, although 102 was known by then.
    EXPECT_EQ(asked, (std::vector<int64_t>{0, 101, 0}));
    EXPECT_EQ(updates.size(), 3u);
}

// A refresh has two halves, inventory and wallet. It succeeds only with both, but a half that
// failed must leave the earlier data in place, and a half that arrived is kept.
TEST_F(InventoryTest, FailuresLoseNothing) {
    Send("card { uid: '1' id: 'a' }");
    wallet = TextMessage<GetWalletResponseProto>("success: true balances { currency: 'GOLD' amount: 7 }");
    EXPECT_FALSE(inventory.HasInventory());
    ASSERT_TRUE(Refresh());
    EXPECT_TRUE(inventory.HasInventory());

    // Two kinds of failure follow: an error of the server itself, then a proper reply that says it
    // had no success. Neither full refresh may empty the holdings or raise an update.
    server.plugin.Misbehave(StandIns::Fault::ServerError);
    EXPECT_FALSE(Refresh(true));
    changes.set_success(false);
    EXPECT_FALSE(Refresh(true));
    EXPECT_EQ(Cards(), "1a ");
    EXPECT_EQ(updates.size(), 1u);

    changes = TextMessage<GetInventoryResponseProto>("success: true");
    wallet.set_success(false);
    Send("card { uid: '2' id: 'b' }");
    // The inventory arrives and the wallet doesn't: card 2 is held all the same, the gold stays at
    // 7, and the refresh as a whole counts as failed.
    EXPECT_FALSE(Refresh()) << "without balances";
    EXPECT_EQ(Cards(), "1a 2b ");
    EXPECT_EQ(inventory.Balances().gold(), 7);
    // One outcome for each of the four refreshes so far, the first being the only success.
    ASSERT_EQ(outcomes.size(), 4u);
    EXPECT_TRUE(outcomes[0].Success);
    EXPECT_FALSE(outcomes[1].Success || outcomes[2].Success || outcomes[3].Success);

    // Replaces the fixture's handler by a reply without any delta, which differs from a delta
    // without items. The wallet still fails at this point, so only the holdings are checked.
    server.On<PlatformClientAction::GET_INVENTORY>(TextMessage<GetInventoryResponseProto>("success: true"));
    Refresh();
    EXPECT_EQ(Cards(), "1a 2b ") << "no changes are no empty inventory";
}

// The throwing handler and the `updates` recorder listen to different signals. An exception in one
// must neither fail the refresh nor keep the other signal from its listeners.
TEST_F(InventoryTest, AFaultyListenerKeepsTheNewsFromNobody) {
    scope.SignalsFor<PlayerStatsUpdatedSignal>().Handlers<PlayerStatsUpdatedSignal>().Add(
        [] { throw std::runtime_error("a faulty listener"); });
    EXPECT_TRUE(Refresh());
    EXPECT_EQ(updates.size(), 1u);
}

TEST_F(InventoryTest, WhoeverWaitsSharesTheNextDownload) {
    Refresh();
    // The step lets this request get under way before the next two are made. Those can't join it,
    // as it may miss what they want, so they wait for one further download together.
    auto first = inventory.RequestInventoryAndPoiCollection();
    server.Step();
    auto second = inventory.RequestInventoryAndPoiCollection(true);
    auto third = inventory.RequestInventoryAndPoiCollection();
    EXPECT_TRUE(Finish(third));
    EXPECT_TRUE(first.Done() && second.Done());
    // Four requests, three downloads. The shared one asks since 0 because one of the two waiting
    // wanted everything, even though the other didn't.
    EXPECT_EQ(asked, (std::vector<int64_t>{0, 101, 0}));
}

// Each signal is noted as a pair of the new gold balance and its change.
TEST_F(InventoryTest, BalancesTellWhatHasChanged) {
    std::vector<std::pair<int, int>> gold;
    scope.SignalsFor<PlatformApiCurrencySignal>().Handlers<PlatformApiCurrencySignal>().Add(
        [&](const PlatformApiCurrencySignal& signal) {
            gold.emplace_back(signal.Balances.gold(), signal.Deltas.gold());
        });
    // Gold is listed twice. The expected balance is 7, neither the sum of 8 nor the later 1.
    wallet = TextMessage<GetWalletResponseProto>(R"(success: true balances { currency: 'GOLD' amount: 7 }
        balances { currency: 'GOLD' amount: 1 } balances { currency: 'ROAD' amount: 3 })");
    // This task isn't waited for; the call on the next line has to share its request, so a single
    // signal comes.
    currencies.RefreshCurrencies();
    EXPECT_TRUE(server.Finish(currencies.RefreshCurrencies()).Success());
    EXPECT_EQ(gold.size(), 1u) << "two ask, one call";

    // Gold falls from 7 to 5, a change of -2. Road is missing from this reply and keeps its 3, so
    // a currency left out doesn't count as zero.
    wallet = TextMessage<GetWalletResponseProto>(R"(success: true balances { currency: 'GOLD' amount: 5 }
        balances { currency: 'MOONSTONE' amount: 1 })");
    server.Finish(currencies.RefreshCurrencies());
    EXPECT_EQ(gold, (std::vector<std::pair<int, int>>{{7, 7}, {5, -2}}));
    EXPECT_EQ(currencies.Balances().road(), 3);
}

TEST_F(InventoryTest, AnAcceptedQuestIsHeldAtOnce) {
    server.On<Method::ACCEPT_NPC_QUEST>([](const auto& request, auto& reply) {
        reply.set_result(request.quest_id() == "no" ? reply.FORBIDDEN : reply.SUCCESS);
    });
    // Set from a continuation of the call, which shows that the quest is already held when the
    // caller's own code runs, with no refresh in between.
    bool heldBefore = false;
    server.Finish(api.AcceptNpcQuest("n", "q").Then(
        [&] { heldBefore = inventory.Held().Find<QuestStatusProto>("qn"); }));
    server.Finish(api.AcceptNpcFriendQuest("n", "friend"));
    server.Finish(api.AcceptNpcQuest("n", "no"));
    EXPECT_TRUE(heldBefore);
    // These are 'q' and 'friend'; the quest refused with FORBIDDEN adds nothing.
    EXPECT_EQ(inventory.Held().All<QuestStatusProto>().size(), 2u);

    Refresh();
    Send("quest { id: 'q' npc_id: 'n' uid: 'u' }");
    Refresh();
    // Accepting a quest that the server has already sent must not replace it by a local entry,
    // which would lose the uid.
    server.Finish(api.AcceptNpcQuest("n", "q"));
    EXPECT_EQ(inventory.Held().Find<QuestStatusProto>("qn")->uid(), "u");
}

TEST_F(InventoryTest, TutorialStepsCountAtOnceAndAreSentUntilTheServerHasThem) {
    std::string calls;
    // While false, the handlers below note the call but leave the result unset, so the services
    // get an answer that confirms nothing and have to send again.
    bool isReachable = true;
    server.On<Method::ACCEPT_QUEST>([&](const auto& request, auto& reply) {
        calls += request.quest_id() + " ";
        // DUPLICATE has to count as accepted. Otherwise the step that waits for its quest would
        // never be sent.
        if (isReachable) reply.set_result(reply.DUPLICATE);
    });
    server.On<Method::ADD_COMPLETED_TUTORIAL_STEP>([&](const auto& request, auto& reply) {
        calls += request.completed_step() + " ";
        if (!isReachable) return;
        reply.set_result(reply.SUCCESS);
        // The reply lists a step this client never added, and the client is expected to take it
        // over.
        reply.add_completed_steps("earlier");
        reply.add_completed_steps(request.completed_step());
    });
    // An empty step is done at once and sends nothing, as the list of calls further down confirms.
    EXPECT_TRUE(api.AddPlayerCompletedTutorialStep("").Done());
    const Task<> sent = api.AddPlayerCompletedTutorialStep("a");
    EXPECT_TRUE(manager.IsTutorialStepCompleted("a"));
    // A repeated step is done at once too, though the first call is still under way; the server
    // hears of it once.
    EXPECT_TRUE(api.AddPlayerCompletedTutorialStep("a").Done());
    Finish(sent);
    EXPECT_TRUE(manager.IsTutorialStepCompleted("earlier"));
    EXPECT_EQ(calls, "a ");

    isReachable = false;
    // The quest 'gift' goes with this step and is sent first. It is repeated until accepted, and
    // until then the step itself isn't sent.
    const Task<> lost = api.AddPlayerCompletedTutorialStep("lost", {"gift"});
    server.Step(100);
    // The server's stats know only 'a'. Taking them over as they are would undo the local step, so
    // steps still to be sent must survive a refresh.
    Send("player_stats { completed_tutorial_steps: 'a' }");
    Refresh();
    EXPECT_TRUE(manager.IsTutorialStepCompleted("lost")) << "here, though the server doesn't know it yet";
    EXPECT_THAT(calls, testing::StartsWith("a gift gift "));
    EXPECT_THAT(calls, testing::Not(testing::HasSubstr("lost"))) << "first what comes with it";
    isReachable = true;
    Finish(lost);
    EXPECT_THAT(calls, testing::EndsWith("gift lost "));

    // A refresh that was asked for before knows nothing of the step.
    Task<bool> refresh = inventory.RequestInventoryAndPoiCollection(true);
    // The number of steps matters. The two items queued below must still go out with this refresh,
    // since the MAP_VIEW check at the end depends on one of them.
    for (int i = 0; i < 3; ++i) server.Step();
    Send("player_stats { completed_tutorial_steps: 'a' }");
    Send("client_ui_unlocks { id: 'MAP_VIEW' }");
    const Task<> late = api.AddPlayerCompletedTutorialStep("late");
    // Stays true once set, so a step that is open for a moment during any update is noticed even
    // if it is completed again by the end.
    bool isOpenAgain = false;
    scope.SignalsFor<InventoryApiUpdatedSignal>().Handlers<InventoryApiUpdatedSignal>().Add(
        [&](const auto&) { isOpenAgain |= !manager.IsTutorialStepCompleted("late"); });
    EXPECT_TRUE(Finish(refresh));
    Finish(late);
    EXPECT_FALSE(isOpenAgain);
    EXPECT_TRUE(manager.IsTutorialStepCompleted("late"));
    EXPECT_TRUE(manager.IsClientFeatureAvailable(ClientFeatureFlags::MAP_VIEW));
    EXPECT_FALSE(manager.IsClientFeatureAvailable(ClientFeatureFlags::SHOP_VIEW));
    // No unlock for SHOP_VIEW came from the server; the locally cached step is enough to open it.
    manager.LocallyCacheTutorialStep("INTRO_TUTORIAL_V2");
    EXPECT_TRUE(manager.IsClientFeatureAvailable(ClientFeatureFlags::SHOP_VIEW));
}

TEST_F(InventoryTest, LostRewardsAreGoneOnceCollected) {
    Send("forfeiting_rewards { currencies { ore: 1 } }");
    Refresh();
    EXPECT_TRUE(manager.LostRewardsExists());
    server.On<Method::COLLECT_FORFEITING_REWARDS>([](const auto& request, auto& reply) {
        // Without salvage the answer is SUCCESS_INVENTORY_FULL, which despite its name must count
        // as a failure and leave the rewards where they are.
        reply.set_result(request.salvage() ? reply.SUCCESS : reply.SUCCESS_INVENTORY_FULL);
    });
    EXPECT_FALSE(server.Finish(api.CollectForfeitingRewards(false)).Success());
    EXPECT_TRUE(manager.LostRewardsExists());
    EXPECT_TRUE(server.Finish(api.CollectForfeitingRewards(true)).Success());
    // There is no refresh after the collection, so the rewards have to be removed locally.
    EXPECT_FALSE(manager.LostRewardsExists());
}

TEST_F(InventoryTest, CountsWhatTakesRoom) {
    EXPECT_TRUE(manager.DevCardsFull() && manager.QuestsFull()) << "nothing fits before the limits are known";
    server.On<Method::GET_ALL_CARDS>(TextMessage<Iap::GetAllDevCardsResponseProto>(R"(result: SUCCESS
        cards { id: 'hut' type: DEV_CARD } cards { id: 'game' type: MINIGAME_CARD minigame_type: ORE_0 })"));
    server.Finish(cards.GetAllCards());
    for (const char* item :
         {"card { uid: '1' id: 'hut' }", "card { uid: '2' id: 'hut' }", "card { uid: '3' id: 'game' }",
          "card { uid: '4' id: 'unheard of' }", "quest { id: 'a' }", "quest { id: 'b' }", "quest { id: 'c' }",
          "player_stats { limits { dev_card_limit: 3 minigame_card_limit: 1 quest_limit: 2 resource_limit: 3 "
          "} }"})
        Send(item);
    wallet = TextMessage<GetWalletResponseProto>(
        "success: true balances { currency: 'ORE' amount: 299 } balances { currency: 'WOOL' amount: 199 }");
    Refresh();

    EXPECT_EQ(manager.AllCardsCount(), 4);
    // The limit of 3 less the two 'hut' cards. Neither the minigame card nor the card of unknown
    // type takes room here, although both are in the count of 4 above.
    EXPECT_EQ(manager.RemainingDevCardSpace(), 1);
    EXPECT_FALSE(manager.DevCardsFull());
    EXPECT_TRUE(manager.MiniGameCardsFull() && manager.HasMinigameCard());
    EXPECT_TRUE(manager.ResourceCardsFull());

    EXPECT_EQ(manager.QuestCountNormal(), 3) << "as long as nobody knows their types";
    server.On<Method::GET_ALL_QUESTS>(TextMessage<Quest::GetAllQuestsResponseProto>(R"(result: SUCCESS
        quests { id: 'a' type: 'NORMAL' } quests { id: 'b' type: 'CHALLENGE' } quests { id: 'c' type: 'TUTORIAL' })"));
    server.Finish(api.GetAllQuests());
    EXPECT_EQ(manager.QuestCountNormal(), 1);
    EXPECT_EQ(manager.QuestCountStory(), 1);
    EXPECT_EQ(manager.QuestCountMain(), 0);
    // MainQuests() holds the CHALLENGE quest while QuestCountMain() is 0, so the two can't stand
    // in for each other.
    ASSERT_EQ(manager.MainQuests().size(), 1u);
    EXPECT_EQ(manager.MainQuests()[0].Status.id(), "b");
    // Three quests are held against a limit of 2, so not every type takes room.
    EXPECT_FALSE(manager.QuestsFull());
}

TEST_F(InventoryTest, FriendsOfferAQuestAtEachLevel) {
    GmPage settings = CompletePage();
    ChangeTemplate(settings, "NpcProperties",
                   [](auto& all) { all.mutable_npc_properties()->set_max_friendship_level(2); });
    server.On<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES>(settings);
    gameMaster.RequestClientGmts();
    // The templates arrive over several steps, and the cases below need the friendship level limit
    // of 2 set above.
    for (int i = 0; i < 100 && !gameMaster.IsInitialized(); ++i) server.Step();
    const auto npc = TextMessage<Npc::NpcProto>(R"(id: 'n' inventory {
        friendship_quest_ids { key: 'one' value: 1 } friendship_quest_ids { key: 'two' value: 2 } })");
    // Only queued here; it reaches the holdings with the first refresh in the loop. The check that
    // follows therefore sees an NPC without any friendship entry.
    Send("completed_quest { id: 'one' }");
    EXPECT_FALSE(manager.FriendQuestAvailable(npc));

    struct Case {
        const char* friendship;
        bool available;
    };
    // In order: 9 of 10 xp is too little; full xp doesn't help while level 2 can still be
    // achieved; full xp at the highest achievable level opens a quest; level 3 lies beyond the
    // limit of 2; at level 2, the limit itself, no xp is needed.
    for (const Case& c : std::initializer_list<Case>{
             {"level: 1 max_level_achievable: 1 current_xp: 9 next_level_xp: 10", false},
             {"level: 1 max_level_achievable: 2 current_xp: 10 next_level_xp: 10", false},
             {"level: 1 max_level_achievable: 1 current_xp: 10 next_level_xp: 10", true},
             {"level: 3 max_level_achievable: 3", false},
             {"level: 2 max_level_achievable: 2", true}}) {
        Send(std::string("npc_friendship { npc_id: 'n' ") + c.friendship + " }");
        // Each case replaces the friendship of the same NPC, and needs its own refresh to take
        // effect.
        Refresh();
        EXPECT_EQ(manager.FriendQuestAvailable(npc), c.available) << c.friendship;
    }
    Send("completed_quest { id: 'two' }");
    Refresh();
    EXPECT_FALSE(manager.FriendQuestAvailable(npc)) << "the last one only once";
}

TEST_F(InventoryTest, ASoloSettlementStays) {
    EXPECT_FALSE(manager.HasSoloSettlement());
    Send("solo_settlement { id: 's' }");
    Send("personal_settlement { id: 'p' }");
    Refresh();
    EXPECT_TRUE(manager.HasSoloSettlement() && manager.HasPersonalSettlement());
    // Nothing is queued, so this full reply has a delta without items. That clears the personal
    // settlement, while the solo one is kept like the avatar.
    Refresh(true);
    EXPECT_EQ(manager.SoloSettlement().id(), "s");
    EXPECT_FALSE(manager.HasPersonalSettlement());
}

TEST_F(InventoryTest, KnowsWhatCanBeResearchedAndCrafted) {
    const auto& crafting = scope.Get<CraftingUtility>();
    const auto titles = [](const CraftingUtility::Cards& cards) {
        std::string all;
        for (const Card::CardProto* card : cards) all += card->title();
        return all;
    };
    server.On<Method::GET_ALL_CARDS>(TextMessage<Iap::GetAllDevCardsResponseProto>(R"(result: SUCCESS
        cards { id: 'epic' title: 'E' building_id: 'x' rarity: EPIC }
        cards { id: '1b47e870' title: 'S' building_id: 'x' cost { resource_bundle { brick: 200 } } }
        cards { id: 'hut' title: 'h' building_id: 'x' } cards { id: 'game' title: 'G' })"));
    server.Finish(cards.GetAllCards());
    // 'unheard of' has no card among those loaded and must simply be missing from the lists below.
    Send("player_stats { unlockable_cards: ['epic', 'hut', '1b47e870', 'unheard of'] }");
    Send("catalog_card { id: 'game' unlocked: true }");
    Send("catalog_card { id: 'epic' }");
    Send("card { uid: '1' id: '1b47e870' }");
    wallet = TextMessage<GetWalletResponseProto>("success: true balances { currency: 'BRICK' amount: 199 }");
    Refresh();
    EXPECT_EQ(titles(crafting.CurrentResearchableCards()), "");
    EXPECT_EQ(titles(crafting.ResearchedBuildingCards()), "GS") << "known, or merely owned";
    // The owned card S is in this list and in the one above, so the two don't exclude each other.
    // Nor is the order that of `unlockable_cards`, which would give "EhS".
    EXPECT_EQ(titles(crafting.UnresearchedBuildingCards()), "ESh");
    EXPECT_FALSE(crafting.CanResearchNextCard() || crafting.CanCraftBuilding());

    Send("client_ui_unlocks { id: 'BACKPACK_UNLOCK_TAB' }");
    // One brick more meets the cost of 200. The tab unlock arrives with the same refresh, so the
    // checks below cover both together.
    wallet.mutable_balances(0)->set_amount(200);
    Refresh();
    EXPECT_EQ(titles(crafting.CurrentResearchableCards()), "S");
    EXPECT_TRUE(crafting.CanResearchNextCard() && crafting.CanCraftBuilding());
    Send("client_ui_unlocks { id: 'BUILDING_CARDS_DECK' }");
    Refresh();
    // The deck unlock widens the choice from S alone to the three cards, and the order is part of
    // what is checked.
    EXPECT_EQ(titles(crafting.CurrentResearchableCards()), "hSE");
}

}  // namespace
}  // namespace Orvex
