/*
 * Checks the service for server time, map objects and pings against a scripted server, and how a
 * ping's user text is read. Replies reach the game by two ways that are watched here: the
 * process-wide Epoch and recorded signals. The device's clock is stopped by hand, so stepping
 * frames doesn't move it.
 */
#include "rpc/PingApi.h"

#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "protocol/world/Mapobjectrpc.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/tests/ScriptedServer.h"
#include "runtime/Epoch.h"

namespace Orvex {
namespace {

struct PingApiTest : testing::Test {
    // Both settings are process-wide and would otherwise leak into the tests that run next.
    ~PingApiTest() override {
        Utils::Epoch::SetServerTime(std::nullopt);
        DateTime::StopClock(std::nullopt);
    }
    ScriptedServer server;
    Own<PingApi> ping = server.scope.Make<PingApi>();
};

TEST_F(PingApiTest, TheServersTimeIsTheGames) {
    using Reply = Rpc::GetServerTimeResponseProto;
    const DateTime noon{std::chrono::seconds(1'700'000'000)};
    DateTime::StopClock(noon);
    Reply reply;
    reply.set_result(Reply::SUCCESS);
    reply.set_server_time_gmt(5000);
    server.On<Method::GET_SERVER_TIME>(reply);
    server.Finish(ping->GetServerTime());
    // The answer put 5000 at noon, so 9.9 s later it is 5009.9; CurrentLong drops the fraction.
    DateTime::StopClock(noon + std::chrono::milliseconds(9900));
    EXPECT_EQ(Utils::Epoch::CurrentLong(), 5009);
    EXPECT_EQ(Utils::Epoch::CurrentDateTime().Reading, std::chrono::milliseconds(5009900));

    // A refusal brings no time.
    server.On<Method::GET_SERVER_TIME>(
        [](const auto&, auto& refusal) { refusal.set_result(Reply::FORBIDDEN); });
    // Had the refusal's unset time been taken as zero, the time read next would be 0.
    server.Finish(ping->GetServerTime());
    EXPECT_EQ(Utils::Epoch::CurrentLong(), 5009);
}

TEST_F(PingApiTest, MapObjectsFallBackToWhatWasKnown) {
    auto known = std::make_shared<Rpc::Entity>();
    known->mutable_static_object()->set_title("old");
    std::vector<StaticMapEntityUpdated> updates;
    server.Record(updates);

    // No script yet, so the reply is empty and the known entity is used, with the id that was
    // asked for.
    server.Finish(ping->GetMapObjectById("park", known));
    server.On<Method::GET_MAP_OBJECT_BY_ID>(
        [](const auto&, auto& reply) { reply.mutable_static_map_entity()->set_title("new"); });
    server.Finish(ping->GetMapObjectById("park", known));

    // Compared only after both answers, so writing the second into the entity of the first would
    // show.
    ASSERT_EQ(updates.size(), 2u);
    for (const auto& [update, title] : {std::pair(updates[0], "old"), std::pair(updates[1], "new")}) {
        EXPECT_EQ(update.Entity->id(), "park");
        EXPECT_EQ(update.Entity->static_object().title(), title);
    }
}

TEST_F(PingApiTest, PingsGoOutAlone) {
    std::vector<MimeoActionStatusSignal> statuses;
    server.Record(statuses);
    ping->GetNearestSettlement();
    const auto response = ping->Ping("how far");
    server.Finish(response);
    EXPECT_TRUE(response.Success());
    EXPECT_EQ(response.Label(), "how far");
    EXPECT_TRUE(statuses.empty());
    ASSERT_EQ(server.batches.size(), 1u);  // the other call still waits for company
    EXPECT_EQ(server.batches[0], std::vector{int(PlatformClientAction::PING)});
}

// The keys are all alike, so only the order tells the fields apart; the third isn't looked at.
// Whoever has no readable fifth field counts as a minor.
TEST(PingUser, IsReadByPosition) {
    const PingUser user("User{k=a,k=b,k=c,k=d,k=False}");
    EXPECT_EQ(user.Email + user.UserId + user.AuthProvider, "abd");
    EXPECT_FALSE(user.IsMinor);
    for (const char* text : {"", "User{}", "User{email=a", ",,,,,,", "User{k=a,k=b,k=c,k=d,k=maybe}"})
        EXPECT_TRUE(PingUser(text).IsMinor) << text;
}

}  // namespace
}  // namespace Orvex
