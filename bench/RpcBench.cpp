/*
 * Measures the client's side of calls against a ScriptedServer in the same process: many small
 * calls at once, and one large download with its reading. In both, answers arrive only while the
 * server is stepped, so each round steps it until the client has what it waits for.
 */
#include <benchmark/benchmark.h>

#include "protocol/player/SettingsRpc.pb.h"
#include "rpc/PingApi.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/tests/GameMasterPages.h"
#include "rpc/tests/ScriptedServer.h"

namespace Orvex {
namespace {

// To stay under 100 ms.
void ThousandCalls(benchmark::State& state) {
    ScriptedServer server;
    auto ping = server.scope.Make<PingApi>();
    server.On<Method::GET_SERVER_TIME>(
        [](const auto&, auto& reply) { reply.set_result(Rpc::GetServerTimeResponseProto::SUCCESS); });
    for (auto _ : state) {
        // Each successful answer adds 1 and the round ends at 999, so the handler above has to
        // answer every call with SUCCESS.
        int answered = 0;
        for (int i = 0; i < 999; ++i)
            ping->GetServerTime().Then([&](const auto& time) { answered += time.Success(); });
        while (answered < 999) server.Step();
    }
}
BENCHMARK(ThousandCalls)->Unit(benchmark::kMillisecond);

// The settings with a catalogue of clothes and achievements, to stay under 50 ms.
void GameMasterDownload(benchmark::State& state) {
    ScriptedServer server;
    GmPage page = CompletePage();
    // Taken before the page grows, so the loop keeps copying the four templates that were last at
    // first: 2000 copies, 500 of each.
    const auto lists = page.template_().size() - 4;
    for (int i = 0; i < 2000; ++i) *page.add_template_() = page.template_(int(lists + i % 4));
    ChangeTemplate(page, "GameProperties",
                   [](auto& all) { all.mutable_game_properties()->set_max_daily_gold(3); });
    server.On<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES>(page);
    for (auto _ : state) {
        // A new object each round, since one that is initialized already would end the wait at
        // once.
        auto settings = server.scope.Make<GameMasterTemplateUpdate>();
        settings->RequestClientGmts();
        while (!settings->IsInitialized()) server.Step();
        benchmark::DoNotOptimize(settings->MaxDailyGold());
    }
}
BENCHMARK(GameMasterDownload)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Orvex
