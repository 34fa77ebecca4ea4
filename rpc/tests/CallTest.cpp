/*
 * Drives calls of a small test service through the client's queue to a scripted server and checks
 * what comes back: the response, its error code, the signals fired and the batches sent. The
 * fixture records four kinds of signal from the start, and a test scripts an answer before the
 * call that needs it. Calls end only while frames are stepped, by Finish for one response or by
 * Step where a coroutine or the batching itself is watched. A method without a script gets an
 * empty reply, which GetPlayer counts as a failure.
 */
#include "protocol/inventory/MinigameActions.pb.h"
#include "protocol/platform/LoginActions.pb.h"
#include "protocol/platform/Ping.pb.h"
#include "protocol/platform/Proxy.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/Region.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "rpc/BasePlatformApi.h"
#include "rpc/CrashReporter.h"
#include "rpc/RpcSignals.h"
#include "rpc/calls/Game.h"
#include "rpc/calls/Platform.h"
#include "rpc/tests/ScriptedServer.h"

namespace Orvex {
namespace {

using Rpc::SetPlayerNicknameResponseProto;
using StandIns::Fault;

// Operations of different kinds.
struct TestApi : BasePlatformApi {
    ResponseTo<Method::SET_PLAYER_NICKNAME> ChangeNickname(const std::string& nickname,
                                                           const ProcessActionParams& params = {}) {
        return Call<Method::SET_PLAYER_NICKNAME>([&](auto& request) { request.set_nickname(nickname); },
                                                 params);
    }
    auto GetPlayer() { return Call<Method::GET_OR_CREATE_PLAYER>(); }
    auto AddLogin() { return Call<PlatformClientAction::ADD_LOGIN_ACTION>(); }
    auto UpdatePlayerLocation() { return Call<Method::UPDATE_PLAYER_POSITION>(); }
};

// Order matters among the members: the service is made in the server's scope, so the server stands
// first and is destroyed last, and api refers to what made owns.
struct CallTest : testing::Test {
    void Answer(SetPlayerNicknameResponseProto::Result result) {
        SetPlayerNicknameResponseProto reply;
        reply.set_result(result);
        server.On<Method::SET_PLAYER_NICKNAME>(reply);
    }
    auto Rename(const ProcessActionParams& params = {}) {
        return server.Finish(api.ChangeNickname("Ada", params));
    }

    ScriptedServer server;
    Own<TestApi> made = server.scope.Make<TestApi>();
    TestApi& api = *made;
    std::vector<MimeoActionStatusSignal> statuses;
    std::vector<MimeoActionFailedSignal> failed;
    std::vector<ServerErrorSignal> errors;
    std::vector<CheatStatusChange> cheats;

    void SetUp() override {
        server.Record(statuses);
        server.Record(failed);
        server.Record(errors);
        server.Record(cheats);
    }
};

TEST_F(CallTest, TellsTheReply) {
    // Succeeds only when the nickname arrives, so the request's content is checked too.
    server.On<Method::SET_PLAYER_NICKNAME>([](const auto& request, auto& reply) {
        reply.set_result(request.nickname() == "Ada" ? SetPlayerNicknameResponseProto::SUCCESS
                                                     : SetPlayerNicknameResponseProto::UNSET);
    });
    // No frame has been stepped yet, so the response is still under way in the checks that follow.
    auto response = api.ChangeNickname("Ada");
    EXPECT_TRUE(response.InProgress());
    EXPECT_FALSE(response.Success());
    EXPECT_EQ(response->result(), SetPlayerNicknameResponseProto::UNSET);  // nothing has come yet

    server.Finish(response);
    EXPECT_TRUE(response.Success());
    EXPECT_EQ(response->result(), SetPlayerNicknameResponseProto::SUCCESS);
    EXPECT_EQ(response.Label(), "SET_PLAYER_NICKNAME");
    ASSERT_EQ(statuses.size(), 1u);
    EXPECT_TRUE(statuses[0].Success);
    EXPECT_TRUE(errors.empty());
}

TEST_F(CallTest, JudgesByTheReplysOwnMeans) {
    Answer(SetPlayerNicknameResponseProto::UNCHANGED);  // also counts as success here
    EXPECT_TRUE(Rename().Success());

    // A flag in place of results.
    EXPECT_FALSE(server.Finish(api.GetPlayer()).Success());
    server.On<Method::GET_OR_CREATE_PLAYER>([](const auto&, auto& reply) { reply.set_success(true); });
    EXPECT_TRUE(server.Finish(api.GetPlayer()).Success());
    // The one error is from the first GetPlayer, whose unscripted reply left the flag false; its
    // code ends in an underscore where others quote a result number.
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_EQ(errors[0].Response.GetErrorCode(), "r10e_");

    // Beside the flag there may be a status, in which 1 is a failure.
    for (const bool isAdded : {true, false}) {
        server.On<PlatformClientAction::ADD_LOGIN_ACTION>([&](const auto&, auto& reply) {
            reply.set_success(isAdded);
            reply.set_status(isAdded ? reply.UNSET : reply.AUTH_FAILURE);
        });
        EXPECT_EQ(server.Finish(api.AddLogin()).Success(), isAdded);
    }
}

TEST_F(CallTest, EndsWithACodeWhateverHappens) {
    Answer(SetPlayerNicknameResponseProto::Result(2));
    // The code quotes the result when a reply was read, so the scripted 2 gives r63e2. With e-1
    // there was no answer to judge, and the call counts as timed out.
    const struct {
        Fault fault;
        const char* code;
        bool timedOut;
    } cases[] = {{Fault::None, "r63e2", false},         {Fault::Garbage, "r63s1", false},
                 {Fault::Partial, "r63e0", false},      {Fault::ServerError, "r63e-1", true},
                 {Fault::BrokenRecord, "r63e-1", true}, {Fault::GivenUp, "r63e-1", true},
                 {Fault::NoId, "r63e-1", true},         {Fault::Refused, "r63e-1", true}};
    for (const auto& [fault, code, timedOut] : cases) {
        // Both lists are emptied so that the counts below belong to this case alone.
        errors.clear();
        failed.clear();
        server.plugin.Misbehave(fault);
        const auto response = Rename();
        EXPECT_FALSE(response.Success()) << code;
        EXPECT_EQ(response.GetErrorCode(), code);
        EXPECT_EQ(response.TimedOut(), timedOut) << code;
        // The player sees the server's refusals; that nobody answered is told by other means.
        EXPECT_EQ(errors.size(), timedOut ? 0u : 1u) << code;
        EXPECT_EQ(failed.size(), timedOut ? 1u : 0u) << code;
    }
}

// The call fails either way; naming the result as expected only keeps ServerErrorSignal from
// firing. Result 2 against Expected(3) is still reported.
TEST_F(CallTest, KeepsExpectedRefusalsFromThePlayer) {
    Answer(SetPlayerNicknameResponseProto::Result(2));
    EXPECT_FALSE(Rename({.IgnoreErrorMessage = Expected(2)}).Success());
    EXPECT_TRUE(errors.empty());
    Rename({.IgnoreErrorMessage = Expected(3)});
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(CallTest, ReportsCheats) {
    // The position's reply tells both that the player is speeding and that they no longer are.
    for (const auto cheat : {Cheat::OVER_SPEED_LIMIT, Cheat::OUT_OF_RANGE}) {
        // The reply itself is a success, so cheats are reported apart from failures.
        server.On<Method::UPDATE_PLAYER_POSITION>([&](const auto&, auto& reply) {
            reply.set_result(Rpc::UpdatePlayerLocationResponseProto::SUCCESS);
            reply.add_cheat_cases(cheat);
        });
        server.Finish(api.UpdatePlayerLocation());
    }
    ASSERT_EQ(cheats.size(), 2u);
    EXPECT_TRUE(cheats[0].Speeding);
    EXPECT_EQ(cheats[0].Method, "Orvex.Rpc.UpdatePlayerLocationResponseProto");
    EXPECT_FALSE(cheats[1].Speeding);
}

// Handlers run in the order they were added. One that throws doesn't stop those after it, and one
// bound to an Owner is dropped when that owner is gone.
TEST_F(CallTest, ContinuesInOrderAndOnlyForTheLiving) {
    Answer(SetPlayerNicknameResponseProto::SUCCESS);
    std::string order;
    struct Screen : Owner {
        void Show(const ApiResponse<SetPlayerNicknameResponseProto>& response) {
            *order += response.Success() ? 'S' : '-';
        }
        std::string* order;
    } screen;
    screen.order = &order;
    auto response = api.ChangeNickname("Ada");
    {
        // Had this screen been called too, the order would begin with an extra S: S1S3 instead of
        // 1S3.
        Screen closed;
        closed.order = &order;
        response.Then(closed, &Screen::Show);
    }
    response.Then([&] { order += '1'; })
        .Then([](const auto&) { throw std::runtime_error("a faulty handler"); })
        .Then(screen, &Screen::Show)
        .Then([&](const auto& ended) { order += ended.InProgress() ? '-' : '3'; });
    server.Finish(response);
    EXPECT_EQ(order, "1S3");
    response.Then([&] { order += '4'; });  // too late for the others, at once for this one
    EXPECT_EQ(order, "1S34");
}

// The first co_await suspends until the answer, the second goes on with a response that has ended;
// each adds one, so done reaches 2.
TEST_F(CallTest, CanBeAwaited) {
    Answer(SetPlayerNicknameResponseProto::SUCCESS);
    struct Screen : Owner {
        Task<> Rename(TestApi& api) {
            const auto response = co_await api.ChangeNickname("Ada");
            done += response.Success();
            done += (co_await response).Success();  // has ended already
        }
        int done = 0;
    } screen;
    screen.Rename(api);
    // This screen goes while its coroutine is suspended; resuming it would write to a done that is
    // already freed.
    auto closed = std::make_unique<Screen>();
    closed->Rename(api);
    closed.reset();
    // A Task has no response for Finish to watch, so twenty frames of 0.05 s are stepped instead.
    server.Step(20);
    EXPECT_EQ(screen.done, 2);
}

// Without the flag a failed call just ends and the task goes on to set "none". With it a refusal
// throws the caller's message, while a failure of the RPC itself keeps its own.
TEST_F(CallTest, CanFailTheTaskThatAwaitsIt) {
    Answer(SetPlayerNicknameResponseProto::Result(2));
    struct Screen : Owner {
        Task<> Rename(TestApi& api, bool throwErrorOnFail) {
            try {
                co_await api.ChangeNickname("Ada").Await(throwErrorOnFail, "no new name");
                failure = "none";
            } catch (const std::exception& exception) {
                failure = exception.what();
            }
        }
        std::string failure;
    } screen;
    for (const auto& [fault, throws, failure] : {std::tuple(Fault::None, false, "none"),
                                                 {Fault::None, true, "no new name"},
                                                 {Fault::ServerError, true, "RPC error (3): ServerError"}}) {
        server.plugin.Misbehave(fault);
        screen.Rename(api, throws);
        server.Step(20);
        EXPECT_EQ(screen.failure, failure);
    }
}

TEST_F(CallTest, AnswersThatNeedNoServer) {
    // A default response is neither under way nor successful. One made from a reply has ended and
    // is judged by the same rule as a real answer, so UNCHANGED passes.
    ApiResponse<SetPlayerNicknameResponseProto> none;
    EXPECT_FALSE(none.InProgress() || none.Success());
    SetPlayerNicknameResponseProto reply;
    reply.set_result(SetPlayerNicknameResponseProto::UNCHANGED);
    const ApiResponse known(reply);
    EXPECT_TRUE(known.Success());
    EXPECT_EQ(known->result(), SetPlayerNicknameResponseProto::UNCHANGED);
}

// Positions, payloads, user details and region fields are left out altogether rather than blanked,
// so a message with nothing else gives an empty object. Harmless fields such as the action number
// stay.
TEST_F(CallTest, ReportsNothingPrivate) {
    Rpc::GetOrCreatePlayerResponseProto reply;
    reply.set_was_created(true);
    reply.set_lat_degrees(52.5);
    reply.set_lon_degrees(13.4);
    EXPECT_EQ(DiscreetJson(reply), R"({"wasCreated":true})");

    Com::Corvaneproject::Platform::ProxyRequestProto contacts;
    contacts.set_action(20013);
    contacts.set_payload("ada@example.com");
    EXPECT_EQ(DiscreetJson(contacts), R"({"action":20013})");
    Corvane::Platform::Protos::PingResponseProto ping;
    ping.set_user_info("User{email=ada@example.com}");
    EXPECT_EQ(DiscreetJson(ping), "{}");
    Region::SocialRegionProto region;
    region.add_s2_cells("47a851");
    region.set_polygon("POLYGON((13.4 52.5))");
    region.set_chat_poi_address("1 Main Street");
    EXPECT_EQ(DiscreetJson(region), "{}");
}

TEST_F(CallTest, OutlivesItsService) {
    Answer(SetPlayerNicknameResponseProto::SUCCESS);
    auto response = api.ChangeNickname("Ada");
    // From here on api refers to a destroyed object; the response must hold what it needs to end
    // by itself.
    made.reset();
    EXPECT_TRUE(server.Finish(response).Success());
}

TEST_F(CallTest, TravelsInBatches) {
    server.loop.clock.scale = 0;  // calls go on while the game stands still
    for (int i = 0; i < 4; ++i) api.GetPlayer();
    server.Step(1, 0.1);
    ASSERT_EQ(server.batches.size(), 1u);  // three at once
    EXPECT_EQ(server.batches[0].size(), 3u);
    // 0.05 s after the first batch is too soon; the three frames that follow bring the wait to 0.2
    // s.
    server.Step(1, 0.05);
    EXPECT_EQ(server.batches.size(), 1u);
    server.Step(3, 0.05);
    ASSERT_EQ(server.batches.size(), 2u);  // the fourth after 0.2 s
    EXPECT_EQ(server.batches[1], std::vector{int(Method::GET_OR_CREATE_PLAYER)});
}

// Or one lost packet would cost whatever happened to travel with it.
TEST_F(CallTest, WhatMayNotBeRepeatedTravelsWithoutTheOthers) {
    constexpr int kRead = int(Method::GET_OR_CREATE_PLAYER), kName = int(Method::SET_PLAYER_NICKNAME);
    api.GetPlayer();
    // NoRetry marks a call that must not be sent twice. Such calls may share a batch with each
    // other but not with those that can be repeated.
    for (int i = 0; i < 2; ++i) api.ChangeNickname("Ada", {.RetryDelayMs = RpcManager::NoRetry});
    api.GetPlayer();
    server.Step(10);
    // Four calls make three batches though three fit in one: the second read isn't moved ahead of
    // the renames to join the first.
    EXPECT_EQ(server.batches, (std::vector<std::vector<int>>{{kRead}, {kName, kName}, {kRead}}));
}

TEST_F(CallTest, BatchesTellHowTheyFared) {
    server.On<Method::GET_OR_CREATE_PLAYER>([](const auto&, auto& reply) { reply.set_success(true); });
    auto& batches = server.scope.Get<OrvexRpcManager>().BatchQueue();
    const struct {
        Fault fault;
        OrvexRpcState state;
        int successes, failures;
    } cases[] = {{Fault::None, OrvexRpcState::Succeeded, 3, 0},
                 {Fault::ServerError, OrvexRpcState::Failed, 0, 3},
                 {Fault::NoId, OrvexRpcState::Failed, 0, 3}};
    for (const auto& [fault, state, successes, failures] : cases) {
        server.plugin.Misbehave(fault);
        // Three calls fill one batch, so a fault that hits the batch fails them all and the counts
        // are 3 or 0.
        for (int i = 0; i < 2; ++i) api.GetPlayer();
        const auto last = api.GetPlayer();
        server.Finish(last);
        ASSERT_FALSE(batches.empty());
        EXPECT_EQ(batches.back().State, state);
        EXPECT_EQ(batches.back().Successes, successes);
        EXPECT_EQ(batches.back().Failures, failures);
    }
    server.Finish(api.GetPlayer());
    EXPECT_EQ(batches.size(), 1u);  // nobody asks for the others any more
}

}  // namespace
}  // namespace Orvex
