/*
 * Checks that the client's copy of the inventory follows the deltas a scripted server sends, and
 * that calls made while others are under way are shared. A test queues changes in the fixture,
 * refreshes, and looks at what is held; the recorded timestamps show from which point the client
 * asked. The last test uses the same server for a cached list and for a request through the social
 * proxy.
 */
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "rpc/CachedCall.h"
#include "rpc/tests/ScriptedServer.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/social/SocialService.h"

namespace Orvex {
namespace {
using namespace Inventory;

struct InventoryMirror : testing::Test {
    ScriptedServer server;
    Own<PlayerInventoryUpdate> inventory = server.scope.Make<PlayerInventoryUpdate>();
    // What the next inventory answer will carry. It is handed over and emptied by that answer, so
    // a change is delivered once.
    Corvane::Platform::Inventory::InventoryDeltaProto next;
    // Timestamps of the inventory requests that reached the handler; a call that fails before it
    // leaves no entry.
    std::vector<int64_t> asked;

    InventoryMirror() {
        server.On<PlatformClientAction::GET_WALLET>([](const auto&, auto& reply) {
            reply.set_success(true);
            auto& gold = *reply.add_balances();
            gold.set_currency("GOLD");
            gold.set_amount(7);
        });
        server.On<PlatformClientAction::GET_INVENTORY>([this](const auto& request, auto& reply) {
            asked.push_back(request.timestamp_millis());
            next.set_original_timestamp(request.timestamp_millis());
            // Each answer moves the clock on by one: asked from 0 it says 1, and the next ordinary
            // refresh asks from 1.
            next.set_new_timestamp(request.timestamp_millis() + 1);
            *reply.mutable_inventory_delta() = std::exchange(next, {});
            reply.set_success(true);
        });
    }
    OrvexInventoryItemProto Item() { return {}; }
    // Items and keys travel as serialized bytes inside the delta, so each has to be encoded on its
    // own first.
    void Send(const OrvexInventoryItemProto& item) { next.add_inventory_item()->set_item(item.SerializeAsString()); }
    void Send(const OrvexInventoryKeyProto& key) { next.add_inventory_item()->set_deleted_item_key(key.SerializeAsString()); }
    void SendCard(const std::string& uid, const std::string& id) {
        OrvexInventoryItemProto item;
        item.mutable_card()->set_uid(uid);
        item.mutable_card()->set_id(id);
        Send(item);
    }
    void Refresh(bool full = false) {
        auto task = inventory->RequestInventoryAndPoiCollection(full);
        // Stops after 100 steps and doesn't look at the outcome, so a test can refresh through a
        // fault and then check what is held.
        for (int i = 0; i < 100 && !task.Done(); ++i) server.Step();
    }
    // Lists uid and id in the order held, so the expected strings also pin down that order.
    std::string Cards() {
        std::string all;
        for (const CardItemProto& card : inventory->Held().All<CardItemProto>()) all += card.uid() + card.id() + " ";
        return all;
    }
};

TEST_F(InventoryMirror, FollowsTheServer) {
    SendCard("1", "a");
    SendCard("2", "b");
    OrvexInventoryItemProto quest;
    quest.mutable_quest()->set_id("q");
    quest.mutable_quest()->set_npc_id("n");
    Send(quest);
    quest.mutable_building_meter();
    quest.mutable_building_meter()->set_building_guid("g");
    Send(quest);
    quest.mutable_building_timestamp()->set_building_guid("g");
    Send(quest);
    Refresh();
    EXPECT_EQ(Cards(), "1a 2b ");
    // Comes from the wallet handler, so the one refresh has to fetch the balances too.
    EXPECT_EQ(inventory->Balances().gold(), 7);
    // A quest's key is its id followed by the npc's: q and n make qn.
    EXPECT_TRUE(inventory->Held().Find<QuestStatusProto>("qn"));

    // The same uid with another id replaces the card and moves it to the end, hence 2b before 1c
    // below.
    SendCard("1", "c");
    // A lone 0xff is a varint cut short, so it can't be parsed. The changes queued around it must
    // still be applied.
    next.add_inventory_item()->set_item("\xff");
    OrvexInventoryKeyProto key;
    key.set_npc_quest_id("qn");
    Send(key);
    // One building key removes both the meter and the timestamp sent for g.
    key.set_building_guid("g");
    Send(key);
    Refresh();
    EXPECT_EQ(Cards(), "2b 1c ");
    EXPECT_FALSE(inventory->Held().Find<QuestStatusProto>("qn"));
    EXPECT_TRUE(inventory->Held().All<Rpc::BuildingMeterProto>().empty());
    EXPECT_TRUE(inventory->Held().All<Rpc::BuildingTimestampProto>().empty());

    server.plugin.Misbehave(StandIns::Fault::ServerError);
    // The full refresh fails, and the old cards must stay until a new answer has come.
    Refresh(true);
    EXPECT_EQ(Cards(), "2b 1c ");
    // An ordinary refresh, yet it asks from 0, since the full one is still owed. The answer is
    // empty, so the cards go. The timestamps are thus 0, 1, 0, with nothing for the failed call.
    Refresh();
    EXPECT_EQ(Cards(), "");
    EXPECT_EQ(asked, (std::vector<int64_t>{0, 1, 0}));
}

TEST_F(InventoryMirror, WhoWaitsSharesTheNextAnswer) {
    auto first = inventory->RequestInventoryAndPoiCollection();
    // Gets the first request under way before the others are made. They can't use its answer and
    // wait for one more, so three callers make two requests.
    server.Step();
    auto second = inventory->RequestInventoryAndPoiCollection();
    auto third = inventory->RequestInventoryAndPoiCollection();
    for (int i = 0; i < 100 && !third.Done(); ++i) server.Step();
    EXPECT_TRUE(first.Done() && second.Done() && third.Done());
    EXPECT_EQ(asked.size(), 2u);
}

struct Lists : SocialService {
    // Keeps a successful answer for later callers; a refused one isn't kept.
    CachedCall<Method::GET_ALL_NPCS> npcs;
    auto Npcs() { return npcs.Get(*this); }
    Task<AnswerTo<SocialAction::LIST_FRIENDS_V2>> Friends() {
        return Send<SocialAction::LIST_FRIENDS_V2>([](auto&) {});
    }
};

TEST_F(InventoryMirror, ListsAreAskedForOnce) {
    auto lists = server.scope.Make<Lists>();
    int calls = 0;
    server.On<Method::GET_ALL_NPCS>([&](const auto&, auto& reply) {
        // The first call is refused and later ones succeed. The refused reply carries an npc as
        // well, so the size of 0 below shows that its content is dropped.
        reply.set_result(calls++ ? reply.SUCCESS : reply.FORBIDDEN);
        reply.add_npcs();
    });
    server.Finish(lists->Npcs());
    EXPECT_EQ(lists->npcs->npcs_size(), 0);
    // Not waited for, so the next call comes while this one is under way. These three together
    // cost one request, which with the refused one makes 2.
    lists->Npcs();
    server.Finish(lists->Npcs());
    server.Finish(lists->Npcs());
    EXPECT_EQ(lists->npcs->npcs_size(), 1);
    EXPECT_EQ(calls, 2);

    server.On<PlatformClientAction::PROXY_SOCIAL_ACTION>([&](const auto& request, auto& reply) {
        EXPECT_EQ(request.action(), 20006u);
        Corvane::Platform::Protos::ListFriendsResponse friends;
        friends.add_friend_summary();
        reply.set_payload(friends.SerializeAsString());
        reply.set_status(reply.COMPLETED);
    });
    auto friends = lists->Friends();
    for (int i = 0; i < 100 && !friends.Done(); ++i) server.Step();
    EXPECT_EQ(friends.Take()->friend_summary_size(), 1);
}
}  // namespace
}  // namespace Orvex
