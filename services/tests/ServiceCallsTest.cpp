/*
 * Checks what the news, safety, harvest and asset bundle services send and what they keep of the
 * replies. Each test makes its own scripted server and service, sets a handler that records the
 * request, and runs the call to its end before looking. Much of it turns on the difference between
 * having a result and having a successful one.
 */
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/net/Http.h"
#include "protocol/platform/Warnings.pb.h"
#include "protocol/player/FabledHarvestRpc.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/tests/ScriptedServer.h"
#include "services/AssetBundleApi.h"
#include "services/NewsApi.h"
#include "services/SafetyApi.h"
#include "services/inventory/HarvestApi.h"

namespace Orvex {
namespace {

using Corvane::Platform::Actions::PLATFORM_WARNING_STRIKE1,
    Corvane::Platform::Actions::PLATFORM_WARNING_STRIKE2;

TEST(NewsApi, KeepsTheLastReply) {
    using Reply = Event::GetNewsPostsResponseProto;
    ScriptedServer server;
    auto news = server.scope.Make<NewsApi>();
    EXPECT_FALSE(news->LastResponse.Result());

    server.On<Method::GET_NEWS_POSTS>(
        [](const auto&, auto& reply) { reply.set_result(Reply::NOT_AVAILABLE); });
    bool kept = false;
    // The continuation reads LastResponse as the call ends, so this holds only if the reply is
    // stored before continuations run.
    server.Finish(news->GetAllNewsPosts().Then([&] { kept = news->LastResponse.Result(); }));
    EXPECT_TRUE(kept);  // before the caller hears of it
    // NOT_AVAILABLE is a result from the server, but no success.
    EXPECT_FALSE(news->LastResponse.Success());

    server.plugin.Misbehave(StandIns::Fault::ServerError);
    // The failed call itself has no result, while LastResponse goes on holding the earlier reply.
    EXPECT_FALSE(server.Finish(news->GetAllNewsPosts()).Result());
    EXPECT_TRUE(news->LastResponse.Result());
}

TEST(NewsApi, MarksPostsAndPrivateMessages) {
    ScriptedServer server;
    auto news = server.scope.Make<NewsApi>();
    std::vector<Event::SetMessageStatusRequestProto> requests;
    server.On<Method::SET_MESSAGE_STATUS>([&](const auto& request, auto& reply) {
        requests.push_back(request);
        reply.set_result(Event::SetMessageStatusResponseProto::SUCCESS);
    });
    EXPECT_TRUE(server.Finish(news->SetNewsPostStatus("id", Event::READ)).Success());
    EXPECT_TRUE(server.Finish(news->SetPrivateMessageStatus("id", Event::READ)).Success());
    ASSERT_EQ(requests.size(), 2u);
    // Both calls use the same request type, but a post id and a private message id travel in
    // different fields.
    EXPECT_EQ(requests[0].post_id(), "id");
    EXPECT_EQ(requests[1].private_message_uid(), "id");
    EXPECT_EQ(requests[1].read_status(), Event::READ);
}

TEST(SafetyApi, KeepsWarningsUntilTheyAreAcknowledged) {
    ScriptedServer server;
    auto safety = server.scope.Make<SafetyApi>();
    // Also no warnings are an answer.
    EXPECT_TRUE(server.Finish(safety->GetOutstandingWarnings()).Success());
    EXPECT_TRUE(safety->LastOutstandingWarningsResponse.Success());

    std::vector<int> acknowledged;
    server.On<PlatformClientAction::ACKNOWLEDGE_WARNINGS>([&](const auto& request, auto& reply) {
        // Copied out, because the request belongs to the handler's caller; the order of the
        // warnings is kept for the comparison below.
        acknowledged.assign(request.warning().begin(), request.warning().end());
        reply.set_success(true);
    });
    const PlatformWarningType warnings[] = {PLATFORM_WARNING_STRIKE2, PLATFORM_WARNING_STRIKE1};
    EXPECT_TRUE(server.Finish(safety->AcknowledgeOutstandingWarnings(warnings)).Success());
    EXPECT_EQ(acknowledged, (std::vector<int>{PLATFORM_WARNING_STRIKE2, PLATFORM_WARNING_STRIKE1}));
}

TEST(SafetyApi, RecordsAcceptedTerms) {
    ScriptedServer server;
    auto safety = server.scope.Make<SafetyApi>();
    server.On<Method::GET_OR_UPDATE_TERMS_OF_SERVICE_STATE>([](const auto& request, auto& reply) {
        reply.set_result(Rpc::GetOrUpdatePlayerTermsOfServiceVersionResponseProto::SUCCESS);
        reply.set_terms_of_service_version(request.terms_of_service_version());
        reply.set_privacy_policy_version(request.privacy_policy_version());
    });
    const auto accepted = server.Finish(safety->GetOrUpdateTermsOfService("3", "", "2"));
    // Joining the two versions also checks their places: swapped fields would give "23".
    EXPECT_EQ(accepted->terms_of_service_version() + accepted->privacy_policy_version(), "32");
}

TEST(HarvestApi, AsksOfAFabledHarvestOrTellsOfDice) {
    ScriptedServer server;
    server.scope.Single<GameMasterTemplateUpdate>();
    auto harvest = server.scope.Make<HarvestApi>();
    std::vector<ServerErrorSignal> errors;
    server.Record(errors);
    std::string asked;
    server.On<Method::GET_OR_UPDATE_FABLED_HARVEST>([&](const auto& request, auto& reply) {
        // It only asks when there are no dice and the third argument is false. Either one turns
        // the call into a report, which gives one "ask" and two "tell".
        asked += request.get_only() ? "ask " : "tell ";
        EXPECT_EQ(request.is_ready(), request.NOT_READY);
        // Every call gets this result, but an error signal is expected for "game" alone; calls
        // with "fake_game_id" stay silent.
        reply.set_result(reply.INVALID_HARVEST);
    });
    const FabledHarvest::FabledHarvestDiceRollProto dice[2];
    server.Finish(harvest->GetOrUpdateFabledHarvest("fake_game_id", {}, false, false));
    server.Finish(harvest->GetOrUpdateFabledHarvest("fake_game_id", {}, true, false));
    EXPECT_TRUE(errors.empty());
    server.Finish(harvest->GetOrUpdateFabledHarvest("game", dice, false, false));
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_EQ(asked, "ask tell tell ");
}

TEST(AssetBundleApi, LoadsFromSignedAddresses) {
    ScriptedServer server;
    server.scope.Single<Device>();
    const TestFolder folder;
    const Files files(folder, folder);
    // Files, the HTTP service and the content bundles have to be in the scope before the asset
    // service is made.
    server.scope.Instance(files);
    server.scope.Single<Http>();
    std::string asked;
    // Answers in place of the network and remembers the address, so the test can see which
    // catalogue was fetched.
    server.scope.Get<Http>().standIn = [&](const HttpRequest& request) {
        asked = request.url;
        return HttpReply{.status = 200, .body = R"({"bundles": {}, "content": {}})"};
    };
    server.scope.Single<ContentBundles>();
    auto assets = server.scope.Make<AssetBundleApi>();
    // Until signed addresses have arrived, a remote file has none to give and the answer is empty.
    EXPECT_EQ(assets->TransformAddressableId("https://files/a"), "");
    server.On<Method::GET_ASSET_URLS>([&](const auto& request, auto& reply) {
        reply.set_result(reply.SUCCESS);
        const std::string version = server.scope.Get<Device>().appVersion;
        // The names "a" and "a.b" begin alike, so a lookup by mere prefix could pick the wrong
        // one. The catalogue is named after the app version, which is taken from the same Device.
        for (const std::string& file : std::vector<std::string>{"a", "a.b", "catalog_" + version + ".json"})
            reply.add_urls("https://files/" + file + "?bucket=" + request.bucket_id());
    });
    server.Finish(assets->GetAssetBundleUrls("release", "build"));
    EXPECT_EQ(assets->TransformAddressableId("https://files/a"), "https://files/a?bucket=release");
    // Local and relative addresses need no signature and pass through unchanged.
    EXPECT_EQ(assets->TransformAddressableId("http://localhost/a"), "http://localhost/a");
    EXPECT_EQ(assets->TransformAddressableId("bundles/a"), "bundles/a");
    EXPECT_TRUE(assets->GetCatalogUrl().ends_with(".json?bucket=release"));
    EXPECT_EQ(asked, assets->GetCatalogUrl()) << "the content's catalogue";
}

}  // namespace
}  // namespace Orvex
