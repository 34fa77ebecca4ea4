/*
 * Tests PlayerApi against a scripted server: what it keeps of the player when a call fails, what
 * it asks for after an avatar change, and how faction scores are cached, merged and stored. Each
 * test sets its handlers first and then steps the server, since requests and replies move only
 * during those steps.
 */
#include "engine/device/Device.h"
#include "engine/device/StoredSettings.h"
#include "engine/device/tests/TestFolder.h"
#include "protocol/gamemaster/FactionRpc.pb.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/platform/Inventory.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/tests/ScriptedServer.h"
#include "services/Install.h"
#include "services/player/PlayerApi.h"

namespace Orvex {
namespace {

struct PlayerApiTest : testing::Test {
    const TestFolder folder;
    ScriptedServer server;
    // Members are initialised in the order of declaration, so the folder and the server must stay
    // above this one. Device, settings and template update are put in the scope before the
    // services are installed, and the player is fetched last.
    PlayerApi& player = [this]() -> PlayerApi& {
        auto& scope = server.scope;
        scope.Single<Device>();
        scope.Single<StoredSettings>(folder / "settings.json");
        scope.Single<GameMasterTemplateUpdate>();
        InstallServices(scope);
        return scope.Get<PlayerApi>();
    }();
};

TEST_F(PlayerApiTest, KeepsThePlayerWhenTheServerFails) {
    EXPECT_EQ(player.Player().nickname(), "(Unset)");
    server.On<Method::GET_OR_CREATE_PLAYER>([](const auto& request, auto& reply) {
        // Succeeds only if creation was asked for and a client version was sent, so the later
        // GetPlayer without an argument is refused.
        reply.set_success(request.create_if_needed() && request.device_info().client_version() != "");
        reply.mutable_player()->set_player_id("p");
        reply.mutable_player()->set_faction(Faction::BLUE);
    });
    server.Finish(player.GetPlayer(true));
    EXPECT_EQ(player.Player().nickname(), "(No name)");

    EXPECT_FALSE(server.Finish(player.GetPlayer()).Success()) << "a reload makes no players";
    server.plugin.Misbehave(StandIns::Fault::ServerError);
    server.Finish(player.GetPlayer());
    // The failure shows in the last response alone; id and faction still come from the first
    // reply.
    EXPECT_TRUE(player.LastPlayerApiResponse.TimedOut());
    EXPECT_EQ(player.Player().player_id(), "p");
    EXPECT_EQ(player.PlayerFaction(), Faction::BLUE);
}

TEST_F(PlayerApiTest, AChangedAvatarIsReadBack) {
    int refreshes = 0;
    server.On<PlatformClientAction::GET_INVENTORY>([&](const auto&, auto&) { ++refreshes; });
    // No handler is set for the avatar, so this call ends without success, yet the inventory is
    // still requested once.
    EXPECT_FALSE(server.Finish(player.SetAvatar({})).Success());
    server.Step(20);
    EXPECT_EQ(refreshes, 1);
}

TEST_F(PlayerApiTest, FactionScoresAreAskedForEveryFiveMinutes) {
    int calls = 0, updates = 0;
    int64_t red = 10;
    server.On<Method::GET_FACTION_SCORES>([&](const auto& request, auto& reply) {
        ++calls;
        EXPECT_TRUE(request.global());
        reply.set_result(reply.SUCCESS);
        (*reply.mutable_faction_scores()->mutable_faction_scores())["RED"] = red;
    });
    // Hands back a reference because the address matters: under a global ranking "here" and
    // "there" must give the same object.
    const auto ask = [&](const char* region) -> ScoreResponse& {
        ScoreResponse& scores = player.GetFactionScores(LeaderboardRankingType::Global, region, "season");
        server.Step(10);
        return scores;
    };
    ScoreResponse& scores = ask("here");
    scores.Updated.Add([&] { ++updates; });
    EXPECT_EQ(scores.Score(Faction::RED), 10);
    EXPECT_EQ(&ask("there"), &scores);
    EXPECT_EQ(calls, 1);

    // Local additions make red 10 + 5 = 15 and leave yellow at 0, not -5. The server's later 12 is
    // below 15 and must not lower it.
    scores.AddFactionScore(Faction::RED, 5);
    scores.AddFactionScore(Faction::YELLOW, -5);
    scores.AddFactionScore(Faction::UNSET_FACTION, 5);
    red = 12;
    server.Step(1, 300);
    ask("");
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(scores.Score(Faction::RED), 15) << "the highest known";
    EXPECT_EQ(scores.Score(Faction::YELLOW), 0);
    EXPECT_EQ(updates, 3);

    auto& settings = server.scope.Get<StoredSettings>();
    // A new object with the same settings, season and id finds the stored score; another season
    // starts from 0.
    EXPECT_EQ(ScoreResponse(settings, "season", "GLOBAL_ID").Score(Faction::RED), 15) << "after a restart";
    EXPECT_EQ(ScoreResponse(settings, "the next season", "GLOBAL_ID").Score(Faction::RED), 0);
    // Stored text where a number belongs reads as 0 and does not throw.
    settings.SetString("SCORE_RESPONSE_x", R"({"SeasonId": "season", "RedVp": "many"})");
    EXPECT_EQ(ScoreResponse(settings, "season", "x").Score(Faction::RED), 0);
}

}  // namespace
}  // namespace Orvex
