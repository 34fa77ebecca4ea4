#include "rpc/calls/Platform.h"
#include "standins/server/Server.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <fstream>

#include "engine/core/Log.h"
#include "protocol/auth/Token.pb.h"
#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/platform/ClientUpgrade.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/platform/Localization.pb.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/platform/Wallet.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/messages/Message.h"
#include "standins/server/Actions.h"
#include "standins/server/ContentFaults.h"

namespace Orvex::StandIns {
namespace {

using namespace Corvane::Platform::GameMaster;
using namespace Corvane::Platform::Inventory;
using namespace Corvane::Platform::Protos;
using namespace Corvane::Platform::Wallet;
using namespace Inventory;
using namespace Rpc;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// The server wants a client to push to at login. This one drops the pushes, so the tests here see
// only what comes back as a reply.
struct Client : GameClient {
    void Push(int32_t, std::string) override {}
    void PushSettings(std::string) override {}
    void PushAuthEvent(NativeChannelAuthEvent) override {}
};

// Members are destroyed from last to first, so the server goes before the client, clock and folder
// that were handed to it, but after the log. Keep new members that the server refers to above it.
struct ServerTest : testing::Test {
    // The process id keeps test processes that run at the same time out of each other's folder.
    std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("orvex-server-" + std::to_string(getpid()));
    // A relative path: the tests must run from the directory that holds the content folder. A
    // change takes effect at the next Start().
    std::string content = "content";
    // Milliseconds. Many protocol fields hold seconds, hence the divisions by 1000 below: this
    // start is second 1'800'000'000. The server reads the clock through a lambda, so a new value
    // counts at once, without a restart.
    int64_t now = 1'800'000'000'000;
    Client client;
    std::optional<Server> server;
    // Set by each LogIn, even a failed one, and used by Send. A test with two people has to copy
    // the first id before the second logs in.
    std::string account;
    std::vector<std::string> log;
    Engine::Log::Sink oldSink;

    ServerTest() {
        // An earlier process with the same id may have left a world file, which would bring its
        // accounts into this test.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        // Set before Start(), so that complaints made while content and world are loaded land in
        // the log too.
        oldSink = Engine::Log::SetSink(
            [this](Engine::Log::Level, std::string_view line) { log.emplace_back(line); });
        Start();
    }
    // The sink writes into this object's log, which is destroyed before the server is. Putting the
    // old sink back first means that nothing logged later can reach a dead vector.
    ~ServerTest() override {
        Engine::Log::SetSink(oldSink);
        std::filesystem::remove_all(folder);
    }

    // Called again, this is a restart: the old server is gone before the new one opens the same
    // world file. Clock, folder, log and the account id stay as they were, but the new server
    // knows no session until somebody logs in.
    void Start() {
        server.reset();
        server.emplace(content, folder / "world.textproto", [this] { return now; });
    }
    // Wraps the name in the token message of the Google provider, so the same name gives the same
    // bytes and leads back to the same account. With mayCreate false an unknown name yields
    // UserNotFound instead of a new account.
    NativeChannelAuthEvent LogIn(const std::string& who = "ada", bool mayCreate = true) {
        Corvane::Platform::Auth::Token::GoogleToken token;
        token.set_id_token(who);
        const std::string bytes = token.SerializeAsString();
        const SignIn signIn = server->LogIn({"google", bytes, mayCreate}, client);
        account = signIn.account;
        return signIn.result;
    }
    // Sends a batch of one action and returns the reply unchecked, for tests that expect a bad
    // status or a refusal. Ask is the stricter way.
    Reply Send(int32_t method, const std::string& payload) {
        const Action action{method, payload};
        return server->Handle({account, {&action, 1}});
    }
    // Takes the method as auto because game methods and platform actions are two enums that share
    // one number on the wire. The checks don't stop the test, as a function with a result can't
    // use ASSERT, so a missing payload is replaced by an empty one. Mind that a refused action has
    // status Success and an empty payload, which parses as a message of defaults: callers must
    // check a field of the reply to notice it.
    template <class ReplyProto>
    ReplyProto Ask(auto method, const Message& request) {
        const Reply reply = Send(int32_t(method), request.SerializeAsString());
        EXPECT_EQ(reply.status, RpcStatus::Success);
        EXPECT_EQ(reply.payloads.size(), 1u);
        ReplyProto message;
        EXPECT_TRUE(message.ParseFromString(reply.payloads.empty() ? "" : reply.payloads[0]));
        return message;
    }
    // Logging in gives an account but no player; only the request with the create flag makes one.
    // It may follow another LogIn of the same name.
    void Join() {
        LogIn();
        GetOrCreatePlayerRequestProto request;
        request.set_create_if_needed(true);
        EXPECT_TRUE(Ask<GetOrCreatePlayerResponseProto>(Method::GET_OR_CREATE_PLAYER, request).success());
    }
    // Pass 0 for the whole inventory, or the new timestamp of an earlier delta for what has
    // changed since.
    InventoryDeltaProto Refresh(int64_t since) {
        GetInventoryProto request;
        request.set_timestamp_millis(since);
        const auto reply = Ask<GetInventoryResponseProto>(PlatformClientAction::GET_INVENTORY, request);
        EXPECT_TRUE(reply.success());
        return reply.inventory_delta();
    }
    // Returns all steps completed so far, not just the new one. An empty step adds nothing, so
    // AddStep("") serves to read the list.
    std::vector<std::string> AddStep(const std::string& step) {
        AddPlayerCompletedTutorialStepRequestProto request;
        request.set_completed_step(step);
        const auto reply =
            Ask<AddPlayerCompletedTutorialStepResponseProto>(Method::ADD_COMPLETED_TUTORIAL_STEP, request);
        return {reply.completed_steps().begin(), reply.completed_steps().end()};
    }
    // Each change holds its item as serialized bytes, which need a second parse. Deletions carry a
    // key instead and are skipped, so the result can be shorter than the delta.
    static std::vector<OrvexInventoryItemProto> Items(const InventoryDeltaProto& delta) {
        std::vector<OrvexInventoryItemProto> items;
        for (const auto& change : delta.inventory_item())
            if (change.has_item()) items.emplace_back().ParseFromString(change.item());
        return items;
    }
};

TEST_F(ServerTest, NewcomerGetsAllThatTheLoginAsksFor) {
    ASSERT_EQ(LogIn(), NativeChannelAuthEvent::GotAuthToken);
    // A message with no field set serializes to no bytes at all, so this one default instance can
    // stand for the empty request of any method.
    const google::protobuf::Message& nothing = ResetPlayerRequestProto::default_instance();

    // Who comes back without ever having played has no player.
    EXPECT_FALSE(Ask<GetOrCreatePlayerResponseProto>(Method::GET_OR_CREATE_PLAYER, nothing).success());
    GetOrCreatePlayerRequestProto create;
    create.set_create_if_needed(true);
    const auto created = Ask<GetOrCreatePlayerResponseProto>(Method::GET_OR_CREATE_PLAYER, create);
    EXPECT_TRUE(created.success() && created.was_created());
    EXPECT_EQ(created.player().level(), 1);
    // The request that failed above now succeeds, because the player exists.
    EXPECT_TRUE(Ask<GetOrCreatePlayerResponseProto>(Method::GET_OR_CREATE_PLAYER, nothing).success());

    std::map<std::string, OrvexClientGameMasterTemplateProto> templates;
    DownloadGmTemplatesRequestProto page;
    DownloadGmTemplatesResponseProto settings;
    // The first request names no batch. Each later one hands back the batch id and offset of the
    // last reply, until a result other than MORE_RESULTS ends the loop; the check after it tells a
    // complete download from an error.
    do {
        settings =
            Ask<DownloadGmTemplatesResponseProto>(PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES, page);
        for (const auto& entry : settings.template_())
            EXPECT_TRUE(templates[entry.template_id()].ParseFromString(entry.data()));
        page.set_batch_id(settings.batch_id());
        page.set_page_offset(settings.page_offset());
    } while (settings.result() == settings.MORE_RESULTS);
    EXPECT_EQ(settings.result(), settings.COMPLETE);
    // Pairs a template id with the number of the field that must be set in it. A missing template
    // is made empty by the map lookup and so fails with its id instead of crashing. A number must
    // exist in the message, since an unknown one gives a null descriptor.
    for (const auto& [id, field] : std::map<std::string, int>{{"DEFAULT_GAME_CONFIG", 4},
                                                              {"DEFAULT_CARD_CONFIG", 5},
                                                              {"DEFAULT_TREASURE_CONFIG", 6},
                                                              {"DEFAULT_MODIFIER_CONFIG", 7},
                                                              {"DEFAULT_PARK_CONFIG", 8},
                                                              {"DEFAULT_SETTLEMENT_CONFIG", 9},
                                                              {"DEFAULT_NPC_CONFIG", 10},
                                                              {"DEFAULT_ROAD_CONFIG", 11},
                                                              {"DEFAULT_PURCHASE_CONFIG", 12},
                                                              {"DEFAULT_PRIVATE_GAME_CONFIG", 13},
                                                              {"DEFAULT_PRIVACY_CONFIG", 15},
                                                              {"DEFAULT_DAILY_RECAP_REWARD_CONFIG", 17},
                                                              {"DEFAULT_SEASON_CONFIG", 18},
                                                              {"DEFAULT_FEATURE_CONFIG", 19},
                                                              {"DEFAULT_TOTEM_PROPERTIES", 21},
                                                              {"DEFAULT_STRATEGY_MAP_PROPERTIES", 22},
                                                              {"DEFAULT_PLAYER_PROFILE", 3},
                                                              {"DEFAULT_XP_CONFIG", 28},
                                                              {"DEFAULT_FABLED_HARVEST_CONFIG", 29}}) {
        const auto& entry = templates[id];
        EXPECT_TRUE(entry.GetReflection()->HasField(entry, entry.GetDescriptor()->FindFieldByNumber(field)))
            << id;
    }
    // For these fields it only matters that some template carries them, whichever id it has.
    for (const int list : {23, 24, 26, 27})
        EXPECT_TRUE(std::ranges::any_of(templates, [&](const auto& entry) {
            const auto& settings = entry.second;
            return settings.GetReflection()->HasField(settings,
                                                      settings.GetDescriptor()->FindFieldByNumber(list));
        })) << list;

    EXPECT_EQ(Ask<GetServerTimeResponseProto>(Method::GET_SERVER_TIME, nothing).server_time_gmt(),
              now / 1000);
    EXPECT_EQ(Ask<GetAssetBundlesResponseProto>(Method::GET_ASSET_URLS, nothing).result(), 1);
    EXPECT_GE(Ask<Iap::GetAllDevCardsResponseProto>(Method::GET_ALL_CARDS, nothing).cards_size(), 18);
    EXPECT_GE(
        Ask<Building::GetAllBuildingsResponseProto>(Method::GET_ALL_BUILDINGS, nothing).buildings_size(), 10);
    EXPECT_EQ(Ask<Level::GetAllLevelsResponseProto>(Method::GET_ALL_LEVELS, nothing).levels_size(), 30);
    EXPECT_TRUE(Ask<Npc::GetAllStoreItemsResponseProto>(Method::GET_ALL_STORE_ITEMS, nothing).items_size());
    EXPECT_TRUE(Ask<Npc::GetAllNpcsResponseProto>(Method::GET_ALL_NPCS, nothing).npcs_size());
    EXPECT_TRUE(Ask<Npc::GetAllNpcTradesResponseProto>(Method::GET_ALL_NPC_TRADES, nothing).trades_size());
    EXPECT_TRUE(Ask<Quest::GetAllQuestsResponseProto>(Method::GET_ALL_QUESTS, nothing).quests_size());
    EXPECT_TRUE(Ask<Event::GetNewsPostsResponseProto>(Method::GET_NEWS_POSTS, nothing).news_posts_size());
    EXPECT_TRUE(Ask<Loot::GetAllLootPackagesResponseProto>(Method::GET_ALL_LOOT, nothing).packages_size());
    EXPECT_EQ(Ask<Faction::GetFactionScoresResponseProto>(Method::GET_FACTION_SCORES, nothing)
                  .faction_scores()
                  .faction_scores_size(),
              3);

    const auto season = Ask<Season::GetCurrentSeasonResponseProto>(Method::GET_CURRENT_SEASON, nothing);
    const auto next = Ask<Season::GetNextSeasonResponseProto>(Method::GET_NEXT_SEASON, nothing);
    const auto last = Ask<Season::GetPreviousSeasonResponseProto>(Method::GET_PREVIOUS_SEASON, nothing);
    // With the rules as shipped the seasons join without a gap: one ends in the second in which
    // the next starts.
    EXPECT_EQ(last.previous_season().end_time(), season.current_season().start_time());
    EXPECT_EQ(next.next_season().start_time(), season.current_season().end_time());

    const auto items = Items(Refresh(0));
    const auto stats = std::ranges::find_if(items, [](const auto& item) { return item.has_player_stats(); });
    // Has to stop the test, as the iterator is dereferenced next.
    ASSERT_NE(stats, items.end());
    EXPECT_EQ(stats->player_stats().season_id(), season.current_season().id());
    EXPECT_GT(stats->player_stats().limits().resource_limit(), 0);
}

TEST_F(ServerTest, InventoryRefreshBringsOnlyChangesAndDeletions) {
    Join();
    const InventoryDeltaProto all = Refresh(0);
    EXPECT_EQ(all.original_timestamp(), 0);
    EXPECT_EQ(Refresh(all.new_timestamp()).inventory_item_size(), 0);

    EXPECT_THAT(AddStep("V3_GPS_UNLOCK"), ElementsAre("V3_GPS_UNLOCK"));
    // The repeat must neither list the step twice nor bring a second item in the refresh below.
    EXPECT_THAT(AddStep("V3_GPS_UNLOCK"), ElementsAre("V3_GPS_UNLOCK"));
    // The clock hasn't moved since the first refresh, yet the change must be found after that
    // stamp. So inventory stamps have to advance with each change and can't be the bare time.
    const InventoryDeltaProto changes = Refresh(all.new_timestamp());
    EXPECT_EQ(changes.original_timestamp(), all.new_timestamp());
    const auto items = Items(changes);
    ASSERT_EQ(items.size(), 1u);
    EXPECT_THAT(items[0].player_stats().completed_tutorial_steps(), ElementsAre("V3_GPS_UNLOCK"));

    // After a new start the whole inventory comes, whatever the client knows.
    Ask<ResetPlayerResponseProto>(Method::RESET_PLAYER, ResetPlayerRequestProto());
    const InventoryDeltaProto anew = Refresh(changes.new_timestamp());
    // An original timestamp of 0 tells the client that this is a full inventory and not an
    // addition to what it holds, even though it asked with a later stamp.
    EXPECT_EQ(anew.original_timestamp(), 0);
    EXPECT_EQ(anew.inventory_item_size(), all.inventory_item_size());
    EXPECT_EQ(Refresh(anew.new_timestamp()).inventory_item_size(), 0);
}

// Works on a Player and its world without a server, because these changes have no simple request
// of their own.
TEST_F(ServerTest, RulesChangeTheInventory) {
    GameWorld world("content", "", [this] { return now; });
    Player player(world, "1");
    player.Edit(&Account::mutable_player);
    player.StartAnew();
    // Calls the same inventory action as Refresh, but hands the player straight to Answer. A
    // refused request has no value, so value() throws and fails the test.
    const auto refresh = [&](int64_t since) {
        GetInventoryProto request;
        request.set_timestamp_millis(since);
        GetInventoryResponseProto reply;
        reply.ParseFromString(
            Answer(player, PlatformClientAction::GET_INVENTORY, request.SerializeAsString()).value());
        return reply.inventory_delta();
    };
    // Taken after the starting inventory was handed out, so that the next delta holds just the
    // changes made here.
    const int64_t start = refresh(0).new_timestamp();
    player.Change<CardItemProto>("c1").set_id(Known::Cards.Monument);
    player.Change<PlayerBoostProto>(int(Modifier::SCOUT)).set_start_time(5);
    player.Change<PlayerBoostProto>(int(Modifier::DOUBLE_XP));
    // The second change to SCOUT replaces the first in the delta: four changes give three items,
    // c1, DOUBLE_XP and then SCOUT with start time 6, which is the order of their last changes.
    player.Change<PlayerBoostProto>(int(Modifier::SCOUT)).set_start_time(6);
    const auto items = Items(refresh(start));
    ASSERT_EQ(items.size(), 3u);
    EXPECT_EQ(items[0].card().uid(), "c1");
    EXPECT_EQ(items[1].boost_data().type(), Modifier::DOUBLE_XP);
    EXPECT_EQ(items[2].boost_data().start_time(), 6);

    const int64_t full = refresh(start).new_timestamp();
    EXPECT_TRUE(player.Remove<CardItemProto>("c1"));
    // The result tells whether there was anything to remove. This second try must not add another
    // deletion, as the delta below has exactly two.
    EXPECT_FALSE(player.Remove<CardItemProto>("c1"));
    EXPECT_TRUE(player.Remove<PlayerBoostProto>(int(Modifier::SCOUT)));
    const InventoryDeltaProto deletions = refresh(full);
    ASSERT_EQ(deletions.inventory_item_size(), 2);
    OrvexInventoryKeyProto key;
    EXPECT_TRUE(key.ParseFromString(deletions.inventory_item(0).deleted_item_key()));
    EXPECT_EQ(key.card_uid(), "c1");
    EXPECT_TRUE(key.ParseFromString(deletions.inventory_item(1).deleted_item_key()));
    EXPECT_EQ(key.boost_type(), Modifier::SCOUT);

    // A client that starts anew never held them; one that missed it gets everything.
    const InventoryDeltaProto anew = refresh(0);
    for (const auto& change : anew.inventory_item()) EXPECT_TRUE(change.has_item());
    // The same stamp brought two deletions above, but after the refresh from 0 it is answered with
    // the full inventory. A refresh is thus more than a read: what a stamp gets depends on the
    // refreshes before it.
    EXPECT_EQ(refresh(full).original_timestamp(), 0);
    EXPECT_EQ(refresh(deletions.new_timestamp()).inventory_item_size(), 0);

    // Prices are paid whole or not at all; experience brings levels, room and a letter.
    Resource::CurrencyProto price;
    // All the lumber, but one gold more than there is. If the refused payment had taken the lumber
    // anyway, the second one, with a single gold, could not be paid.
    price.set_lumber(player.Account.balances().lumber());
    price.set_gold(player.Account.balances().gold() + 1);
    EXPECT_FALSE(player.Pay(price));
    price.set_gold(1);
    EXPECT_TRUE(player.Pay(price));
    EXPECT_EQ(player.Account.balances().lumber(), 0);
    const int room = player.Stats().limits().resource_limit();
    player.GiveExperience(100);
    EXPECT_EQ(player.Stats().level(), 2);
    EXPECT_GT(player.Stats().limits().resource_limit(), room);
    // The player already has 100 experience, so the next threshold must lie above that.
    EXPECT_GT(player.Stats().limits().next_level_exp(), 100);
    ASSERT_EQ(player.All<PrivateMessageProto>().size(), 1u);
    EXPECT_EQ(player.All<PrivateMessageProto>()[0]->additional_contents().level(), 2u);
}

TEST_F(ServerTest, GameGoesOnTomorrow) {
    Join();
    // Start() leaves the fixture's account as it is, but the login below overwrites it.
    const std::string before = account;
    AddStep("INTRO_TUTORIAL_V2");
    const InventoryDeltaProto known = Refresh(0);
    // One day in milliseconds.
    now += 86'400'000;
    Start();
    // The account is on file, but its session ended with the old server, so it is refused until it
    // logs in again.
    EXPECT_EQ(Send(int32_t(Method::GET_SERVER_TIME), "").status, RpcStatus::UnauthorizedError);
    // Creating is forbidden here, so success proves that the account was read from the world file.
    ASSERT_EQ(LogIn("ada", false), NativeChannelAuthEvent::GotAuthToken);
    EXPECT_EQ(account, before);
    // A stamp from before the restart still counts, so stamps are kept along with the inventory;
    // otherwise the client would get everything again.
    EXPECT_EQ(Refresh(known.new_timestamp()).inventory_item_size(), 0);
    EXPECT_THAT(AddStep(""), ElementsAre("INTRO_TUTORIAL_V2"));
    // The message is evaluated only if the check fails, so log[0] is not touched while the log is
    // empty.
    EXPECT_TRUE(log.empty()) << log[0];
}

TEST_F(ServerTest, AccountsAreToldApart) {
    // Must come before Join(), which creates this very account.
    EXPECT_EQ(LogIn("ada", false), NativeChannelAuthEvent::UserNotFound);
    EXPECT_EQ(LogIn(""), NativeChannelAuthEvent::AuthTokenRequestFailed);
    Join();
    const std::string ada = account;
    // Two web tokens of one person: {"sub":"7","email":"bob@example.com"}, signed at different times.
    const std::string bob = "e30.eyJzdWIiOiI3IiwiZW1haWwiOiJib2JAZXhhbXBsZS5jb20ifQ.";
    // The part after the last dot is the signature. The two tokens differ only there, so the
    // account must be found by the person named inside and not by the token's bytes. A plain name
    // such as "ada" is no web token and is accepted as it stands.
    LogIn(bob + "a");
    EXPECT_NE(account, ada);
    const std::string first = account;
    LogIn(bob + "b");
    EXPECT_EQ(account, first);

    // A login that somebody else has is taken; the last one stays.
    AddLoginActionProto add;
    add.set_auth_provider_id("google");
    // The token message from LogIn, written by hand: "\n" is the tag of field 1 with a length (1 *
    // 8 + 2 = 10), \x03 the length and "ada" the text. The literal is split because a, d and a are
    // hex digits and would otherwise be read as part of the \x escape.
    add.set_inner_message(
        "\n\x03"
        "ada");
    EXPECT_EQ(Ask<AddLoginActionOutProto>(PlatformClientAction::ADD_LOGIN_ACTION, add).status(),
              AddLoginActionOutProto::LOGIN_TAKEN);
    RemoveLoginActionProto remove;
    remove.set_auth_provider_id("google");
    // The account has no other login yet, and without one nobody could get back into it.
    EXPECT_FALSE(Ask<RemoveLoginActionOutProto>(PlatformClientAction::REMOVE_LOGIN_ACTION, remove).success());
    // The inner message is still "ada", but with another provider it is a different login, so it
    // is free.
    add.set_auth_provider_id("facebook");
    const auto added = Ask<AddLoginActionOutProto>(PlatformClientAction::ADD_LOGIN_ACTION, add);
    EXPECT_TRUE(added.success());
    // The first entry is the login the account was created with; its address comes from the web
    // token.
    EXPECT_EQ(added.login_detail(0).email(), "bob@example.com");
    // The same request as before is granted now, because the other login remains.
    EXPECT_TRUE(Ask<RemoveLoginActionOutProto>(PlatformClientAction::REMOVE_LOGIN_ACTION, remove).success());
}

TEST_F(ServerTest, WrongRequestsAreRefused) {
    LogIn();
    // A refused action doesn't spoil the reply: the status stays Success, and its payload is
    // empty.
    const auto refused = [&](Method method, const std::string& payload) {
        const Reply answer = Send(int32_t(method), payload);
        return answer.status == RpcStatus::Success && answer.payloads == std::vector<std::string>{""};
    };
    // The login has succeeded, but there is no player yet, and this method needs one. The first
    // log line checked below names that reason.
    EXPECT_TRUE(refused(Method::JOIN_TEAM, ""));
    Join();
    EXPECT_TRUE(refused(Method::BUY_ROAD_CARD, ""));
    // \xff can't be parsed: its top bit promises another byte, and none follows.
    EXPECT_TRUE(refused(Method::JOIN_TEAM, "\xff"));
    // Exactly three lines, one for each refusal and in their order, so the Join() in between must
    // log nothing.
    EXPECT_THAT(log, ElementsAre(HasSubstr("wants a player first for JOIN_TEAM"), HasSubstr("BUY_ROAD_CARD"),
                                 HasSubstr("JOIN_TEAM")));

    // Its neighbours stand.
    const Action batch[] = {{int32_t(Method::GET_SERVER_TIME), ""},
                            {int32_t(Method::JOIN_TEAM), "\xff"},
                            {int32_t(Method::GET_SERVER_TIME), ""}};
    const Reply answers = server->Handle({account, batch});
    EXPECT_EQ(answers.status, RpcStatus::Success);
    // Payloads keep the places of their actions. The refused one leaves an empty string in the
    // middle, so a client can still match answers to questions by position.
    EXPECT_THAT(answers.payloads, ElementsAre(Not(""), "", Not("")));

    JoinTeamRequestProto team;
    // A well-formed request with a bad value gets a real reply that names the problem, unlike the
    // refusals above.
    EXPECT_EQ(Ask<JoinTeamResponseProto>(Method::JOIN_TEAM, team).result(),
              JoinTeamResponseProto::UNKNOWN_TEAM);
    team.set_team(Faction::BLUE);
    EXPECT_EQ(Ask<JoinTeamResponseProto>(Method::JOIN_TEAM, team).result(), JoinTeamResponseProto::SUCCESS);

    SetAvatarRequestProto dress;
    // A map goes through its keys in order, so the valid clothing comes first and the two invalid
    // ones after it. The check at the end therefore also shows that a rejected avatar leaves the
    // accepted one in place.
    for (const auto& [clothing, result] : std::map<std::string, SetAvatarResponseProto::Result>{
             {"ClothingItem_UpperA", SetAvatarResponseProto::SUCCESS},
             {"ClothingItem_UpperCloak", SetAvatarResponseProto::INVALID_AVATAR},
             {"no-such", SetAvatarResponseProto::INVALID_AVATAR}}) {
        // The message is used again in each round, so the channel of the last one has to go.
        dress.mutable_avatar()->clear_channels();
        dress.mutable_avatar()->add_channels()->set_clothing_id(clothing);
        EXPECT_EQ(Ask<SetAvatarResponseProto>(Method::SET_AVATAR, dress).result(), result) << clothing;
    }
    const auto player =
        Ask<GetOrCreatePlayerResponseProto>(Method::GET_OR_CREATE_PLAYER, ResetPlayerRequestProto());
    EXPECT_EQ(player.player().faction(), Faction::BLUE);
    EXPECT_EQ(player.player().avatar().channels(0).clothing_id(), "ClothingItem_UpperA");
}

TEST_F(ServerTest, KeepsTermsConsentsAndBalances) {
    Join();
    GetOrUpdatePlayerTermsOfServiceVersionRequestProto terms;
    // One request both reads and writes: a version that is set gets stored, one left out is only
    // returned. The lambda refers to terms, so it sends whatever that holds at the time.
    const auto ask = [&] {
        return Ask<GetOrUpdatePlayerTermsOfServiceVersionResponseProto>(
            Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE, terms);
    };
    EXPECT_EQ(ask().terms_of_service_version(), "");
    terms.set_terms_of_service_version("1");
    ask();
    terms.Clear();
    terms.set_privacy_policy_version("2");
    // Storing the privacy version alone must not wipe the terms version stored before.
    EXPECT_EQ(ask().terms_of_service_version(), "1");
    Ask<ResetPlayerResponseProto>(Method::RESET_PLAYER, ResetPlayerRequestProto());
    terms.Clear();
    // Consents belong to the account and outlive a reset of the player.
    EXPECT_EQ(ask().privacy_policy_version(), "2");

    std::map<std::string, int> balances;
    const auto wallet =
        Ask<GetWalletResponseProto>(PlatformClientAction::GET_WALLET, GetWalletRequestProto());
    for (const auto& balance : wallet.balances()) balances[balance.currency()] = balance.amount();
    // at() throws if the currency is missing, which fails the test as well.
    EXPECT_GE(balances.at("BRICK"), 100);
    EXPECT_GE(balances.at("RESEARCH_POINT"), 10);
    EXPECT_TRUE(balances.contains("FABLED_TIMED"));

    OptOutProto optOut;
    optOut.add_categories("news");
    Com::Corvaneproject::Platform::ProxyRequestProto proxy;
    // The proxy request wraps another action: its number and its serialized payload.
    proxy.set_action(10104);
    proxy.set_payload(optOut.SerializeAsString());
    using ProxyReply = Com::Corvaneproject::Platform::ProxyResponseProto;
    EXPECT_EQ(Ask<ProxyReply>(PlatformClientAction::PROXY_SOCIAL_ACTION, proxy).status(),
              ProxyReply::COMPLETED);
    EXPECT_EQ(Send(int32_t(PlatformClientAction::GET_CLIENT_TELEMETRY_SETTINGS), "").status,
              RpcStatus::Success);
    proxy.set_action(1);
    // An unknown inner action is reported in the wrapped status. The outer reply still succeeds,
    // so the checks in Ask pass.
    EXPECT_EQ(Ask<ProxyReply>(PlatformClientAction::PROXY_SOCIAL_ACTION, proxy).status(),
              ProxyReply::ACTION_NOT_FOUND);
}

TEST_F(ServerTest, SeasonsNeverRunOut) {
    Join();
    const auto season = [&] {
        return Ask<Season::GetCurrentSeasonResponseProto>(Method::GET_CURRENT_SEASON,
                                                          ResetPlayerRequestProto())
            .current_season();
    };
    const Season::SeasonProto first = season();
    // Season times are seconds and the clock is milliseconds, so this is the last millisecond of
    // the season. One more and the next has begun: the end itself no longer belongs to a season.
    now = first.end_time() * 1000 - 1;
    EXPECT_EQ(season().id(), first.id());
    ++now;
    EXPECT_EQ(season().random_seed(), first.random_seed() + 1);
    // A year with no request in between; the season for that moment must still be found, and it
    // must enclose the present.
    now += 365ll * 86'400'000;
    EXPECT_GT(season().end_time(), now / 1000);
    EXPECT_LE(season().start_time(), now / 1000);

    const std::string running = season().id();
    // Moves the end of the running season to 40 seconds from now. It stays the same season, as its
    // id shows.
    server->World().EndSeasonIn(40);
    EXPECT_EQ(season().id(), running);
    EXPECT_EQ(season().end_time(), now / 1000 + 40);
}

TEST_F(ServerTest, BetweenSeasonsNobodyPlaysForPoints) {
    Join();
    const auto current = [&] {
        return Ask<Season::GetCurrentSeasonResponseProto>(Method::GET_CURRENT_SEASON,
                                                          ResetPlayerRequestProto());
    };
    const std::string ended = current().current_season().id();
    // Puts two hours between seasons, where the shipped rules have none.
    server->World().MutableRules().set_break_hours(2);
    server->World().EndSeasonIn(10);
    // The season ends 10 seconds after the start T, so T + 11 is one second into the break.
    now += 11'000;
    EXPECT_EQ(current().result(), Season::GetCurrentSeasonResponseProto::NO_SEASON);
    const auto last =
        Ask<Season::GetPreviousSeasonResponseProto>(Method::GET_PREVIOUS_SEASON, ResetPlayerRequestProto());
    EXPECT_EQ(last.previous_season().id(), ended);
    const auto next =
        Ask<Season::GetNextSeasonResponseProto>(Method::GET_NEXT_SEASON, ResetPlayerRequestProto());
    // Two hours are 7200 seconds.
    EXPECT_EQ(next.next_season().start_time(), last.previous_season().end_time() + 7200);
    // No new season has begun, so the player still belongs to the last one and there is nothing to
    // move.
    EXPECT_EQ(Ask<Season::TransferSeasonalDataResponseProto>(Method::TRANSFER_SEASONAL_DATA,
                                                             ResetPlayerRequestProto())
                  .result(),
              Season::TransferSeasonalDataResponseProto::ALREADY_TRANSFERRED);
    now += 7'200'000;
    // The next season starts at T + 10 + 7200 and the clock now stands at T + 11 + 7200, one
    // second into it.
    EXPECT_EQ(current().current_season().id(), next.next_season().id());
}

TEST_F(ServerTest, PlayersGoOnIntoTheNextSeason) {
    Join();
    JoinTeamRequestProto team;
    team.set_team(Faction::RED);
    Ask<JoinTeamResponseProto>(Method::JOIN_TEAM, team);
    using Season::TransferSeasonalDataResponseProto;
    const auto transfer = [&] {
        return Ask<TransferSeasonalDataResponseProto>(Method::TRANSFER_SEASONAL_DATA,
                                                      Season::TransferSeasonalDataRequestProto())
            .result();
    };
    const auto season = [&] {
        return Ask<Season::GetCurrentSeasonResponseProto>(Method::GET_CURRENT_SEASON,
                                                          ResetPlayerRequestProto())
            .current_season();
    };
    const Season::SeasonProto first = season();
    CollectSeasonEndRewardRequestProto end;
    end.set_season_id(first.id());
    // Sends end as it is at the time, so a test picks the season by setting its id first.
    const auto collect = [&] {
        return Ask<CollectSeasonEndRewardResponseProto>(Method::COLLECT_SEASON_END_REWARD, end);
    };
    // A new player is already part of the running season.
    EXPECT_EQ(transfer(), TransferSeasonalDataResponseProto::ALREADY_TRANSFERRED);
    EXPECT_EQ(collect().result(), CollectSeasonEndRewardResponseProto::TOO_EARLY);
    // Gives points straight to the player of whoever is logged in, in place of playing for them.
    const auto help = [&](int points) {
        server->World().With(account, [&](Player& player) { player.GiveVictoryPoints(points); });
    };
    help(25);

    now = first.end_time() * 1000;
    EXPECT_EQ(transfer(), TransferSeasonalDataResponseProto::SUCCESS);
    const auto items = Items(Refresh(0));
    // Items of other kinds return empty stats with no season id, so they need no check of their
    // own.
    EXPECT_TRUE(std::ranges::any_of(
        items, [&](const auto& item) { return item.player_stats().season_id() == season().id(); }));
    const auto reward = collect();
    EXPECT_EQ(reward.result(), CollectSeasonEndRewardResponseProto::SUCCESS);
    // For the first place here, the last in the world, the most victory points, and some cards.
    EXPECT_EQ(reward.rewards().currencies().explorer(), 25 + 10 + 1);
    EXPECT_EQ(collect().result(), CollectSeasonEndRewardResponseProto::ALREADY_CLAIMED);

    const Season::SeasonProto second = season();
    // One point fewer than in the first season: 25 were enough for a share in the places, 24 are
    // not.
    help(24);
    now = second.end_time() * 1000;
    transfer();
    end.set_season_id(second.id());
    EXPECT_EQ(collect().rewards().currencies().explorer(), 10 + 10)
        << "for victory points and explorer points; there were too few for a share in the places";

    LogIn("bob");  // was not there yet
    GetOrCreatePlayerRequestProto create;
    create.set_create_if_needed(true);
    Ask<GetOrCreatePlayerResponseProto>(Method::GET_OR_CREATE_PLAYER, create);
    // end still names the second season, but the account is now that of bob, who first played in
    // the third.
    EXPECT_EQ(collect().result(), CollectSeasonEndRewardResponseProto::SEASON_NOT_FOUND);
}

TEST_F(ServerTest, DamagedContentIsNamedAndKeepsPlayersOut) {
    // Damages a copy, as the real content is shared by the other tests.
    content = folder / "content";
    // The recursive copy creates its target folder but not the folders above it.
    std::filesystem::create_directories(content);
    std::filesystem::copy("content/server", content + "/server", std::filesystem::copy_options::recursive);
    // The leading newline puts the bad card on a line of its own, and the closing one makes it the
    // last line, so the number of newlines equals its line number. With 10 lines before, the blank
    // one is the 11th and the card the 12th. The temporary stream is closed at the end of the
    // statement, before the file is read.
    std::ofstream(content + "/server/cards.textproto", std::ios::app) << "\ncard { rarity: SHINY }\n";
    std::ifstream cards(content + "/server/cards.textproto");
    const auto lines = std::count(std::istreambuf_iterator<char>(cards), {}, '\n');
    Start();
    EXPECT_THAT(log, ElementsAre(HasSubstr("cards.textproto:" + std::to_string(lines) + ":")));
    // The server starts despite the fault, but lets nobody in, rather than run a game with half
    // its rules.
    EXPECT_EQ(LogIn(), NativeChannelAuthEvent::SessionFailed);
    EXPECT_EQ(Send(int32_t(Method::GET_SERVER_TIME), "").status, RpcStatus::UnauthorizedError);
}

TEST_F(ServerTest, DamagedWorldIsNotOverwritten) {
    Join();
    // The server has to be gone first, so that its own writing can't replace the damage done next.
    server.reset();
    const auto file = folder / "world.textproto";
    std::ofstream(file, std::ios::app) << "oops";
    const auto size = std::filesystem::file_size(file);
    Start();
    EXPECT_THAT(log, ElementsAre(HasSubstr("world.textproto:")));
    EXPECT_EQ(LogIn(), NativeChannelAuthEvent::SessionFailed);
    // Ending the server is its last chance to save. The unchanged size shows that a world it
    // couldn't read was left for someone to repair.
    server.reset();
    EXPECT_EQ(std::filesystem::file_size(file), size);
}

TEST_F(ServerTest, EveryNeighbourhoodIsPopulated) {
    Join();
    const ViewPoint home{8.5, 47.4, 500, 100}, away{-71, 42.3, 500, 100};
    // Looks around and fetches each object seen by its guid, as a client would. An object that is
    // sighted but can't be fetched has no value, and value() throws.
    const auto look = [&](const ViewPoint& view) {
        std::map<std::string, Entity> seen;
        for (const Sighting& sighting : server->Look(account, view))
            EXPECT_TRUE(
                seen[sighting.guid].ParseFromString(server->MapObject(account, sighting.guid).value()));
        return seen;
    };
    const auto objects = look(home);
    std::map<int, int> kinds;
    for (const auto& [id, object] : objects) {
        EXPECT_EQ(object.id(), id);
        ++kinds[object.object_type_case()];
        if (object.static_object().has_settlement_info()) {
            EXPECT_EQ(object.static_object().settlement_info().tiles_size(), 37);
            EXPECT_EQ(object.static_object().settlement_info().plots_size(), 9);
        }
    }
    for (const int kind :
         {Entity::kStaticObject, Entity::kNpcObject, Entity::kParkRegion, Entity::kResourceObject})
        EXPECT_TRUE(kinds[kind]) << kind;
    // Looking again must not add to what is there.
    EXPECT_EQ(look(home).size(), objects.size());

    const auto nearest = Ask<GetNearestSettlementResponseProto>(Method::GET_NEAREST_SETTLEMENT,
                                                                GetNearestSettlementRequestProto());
    EXPECT_EQ(nearest.nearest_settlement().title(), "Oakbridge");
    GetMapObjectByIdRequestProto byId;
    byId.set_poi_id(nearest.nearest_settlement().id());
    EXPECT_EQ(
        Ask<GetMapObjectByIdResponseProto>(Method::GET_MAP_OBJECT_BY_ID, byId).static_map_entity().title(),
        "Oakbridge");
    byId.set_poi_id("nowhere");
    EXPECT_EQ(Ask<GetMapObjectByIdResponseProto>(Method::GET_MAP_OBJECT_BY_ID, byId).result(),
              GetMapObjectByIdResponseProto::NOT_FOUND);

    // People and shrubs come and go, places stay.
    now += 86'400'000;
    const auto later = look(home);
    // Checks both ways: settlements, parks and other fixed places must still be there with the
    // same id, and everything else must be gone.
    for (const auto& [id, object] : objects)
        EXPECT_EQ(later.contains(id), object.has_static_object() || object.has_park_region()) << id;
    for (const auto& [id, object] : later)
        EXPECT_TRUE(!object.has_npc_object() || object.npc_object().visible_until() > uint64_t(now / 1000))
            << id;
    // Another part of the world, on another day, is as full as the first.
    EXPECT_EQ(look(away).size(), objects.size());
}

TEST_F(ServerTest, EverybodySeesTheirOwnMap) {
    Join();
    const std::string ada = account;
    // Bob gets no player here; an account is enough to look at the map.
    LogIn("bob");
    const std::string bob = account;
    const ViewPoint home{8.5, 47.4, 500, 100};
    // Counts instead of searching, so an object that is listed twice fails too.
    const auto sees = [&](const std::string& who, const std::string& id) {
        const auto seen = server->Look(who, home);
        return std::ranges::count(seen, id, &Sighting::guid) == 1;
    };
    const auto seen = server->Look(ada, home);
    const auto shrub = std::ranges::find_if(
        seen, [](const Sighting& sighting) { return sighting.guid.starts_with("shrub"); });
    ASSERT_NE(shrub, seen.end());
    server->World().With(ada, [&](Player& player) {
        // The place belongs to the shared world, but it notes who has taken it, and is hidden from
        // them alone.
        player.World.EditPlace(shrub->guid)->add_taken_by(ada);
        auto& solo = player.Change<SoloSettlementProto>("1");
        solo.set_lat_degrees(home.latitudeDeg);
        solo.set_lon_degrees(home.longitudeDeg);
    });
    EXPECT_FALSE(sees(ada, shrub->guid));
    EXPECT_TRUE(sees(bob, shrub->guid));
    EXPECT_TRUE(sees(ada, "SOLO_SETTLEMENT"));
    EXPECT_FALSE(sees(bob, "SOLO_SETTLEMENT"));
    Entity own;
    EXPECT_TRUE(own.ParseFromString(server->MapObject(ada, "SOLO_SETTLEMENT").value()));
    // On the map it goes by a fixed name, while the id within is that of the inventory item. Each
    // player asking for that name means their own, so bob gets nothing.
    EXPECT_EQ(own.solo_settlement().solo_settlement().id(), "1");
    EXPECT_FALSE(server->MapObject(bob, "SOLO_SETTLEMENT"));
}

TEST_F(ServerTest, ContentHoldsTogether) {
    const GameWorld world("content", "", [] { return 0; });
    EXPECT_THAT(FaultsOf(world.Rules()), IsEmpty());

    Content damaged = world.Rules();
    // The expected fault rests on the order of the content: the first card must be the one with
    // this id. Moving the cards about means changing this test.
    damaged.mutable_card()->DeleteSubrange(0, 1);
    EXPECT_THAT(FaultsOf(damaged), Contains("the client names 316623dd, which is missing"));
}

TEST_F(ServerTest, OldClientsMustUpgrade) {
    // "1.0" counts as older than "1.0.0": a missing part is not taken for zero. No login is needed
    // to ask.
    for (const auto& [version, old] :
         std::map<std::string, bool>{{"0.9.9", true}, {"1.0", true}, {"1.0.0", false}, {"1.63.2", false}}) {
        Corvane::Platform::Rpc::ClientUpgradeRequestProto request;
        request.set_version(version);
        Corvane::Platform::Rpc::ClientUpgradeResponseProto reply;
        reply.ParseFromString(server->ClientUpgrade(request.SerializeAsString()));
        EXPECT_EQ(reply.needs_upgrade(), old) << version;
    }
}

}  // namespace
}  // namespace Orvex::StandIns
