/*
 * Measures looking up one text by its key. The services that the LocalizationManager works with
 * are set up in the scope of a ScriptedServer beforehand.
 */
#include <benchmark/benchmark.h>

#include "app/localization/LocalizationManager.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "rpc/tests/ScriptedServer.h"

namespace {

void TextLookup(benchmark::State& state) {
    using namespace Orvex;
    using namespace Orvex::PlatformAPI;
    const auto folder = std::filesystem::temp_directory_path() / "orvex-text-bench";
    ScriptedServer server;
    server.scope.Single<Files>(folder, "content");
    server.scope.Single<StoredSettings>(folder / "settings.json");
    server.scope.Single<LocalizationApi>();
    server.scope.Single<LocalizationManager>();
    // Fetched once outside the loop, so that only the lookup is timed and not the search for the
    // service.
    const auto& texts = server.scope.Get<LocalizationManager>();
    for (auto _ : state) benchmark::DoNotOptimize(texts.GetTextByKey("F45F481029006E3C6E5E336582B2DC29"));
}
BENCHMARK(TextLookup);

}  // namespace
