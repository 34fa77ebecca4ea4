/*
 * Tests the client as a whole: the calls that its life cycle makes, how pushed things reach their
 * listeners, when it syncs, how work for the main thread is done or dropped, and what must stay
 * out of the logs. Two tests install it over a table whose functions merely record their names, so
 * the order of calls can be compared as a list. Most of the others run on the bridge; the one
 * about waiting work uses the task queue directly.
 */
#include "platform/plugin/MimeoPlugin.h"

#include "platform/plugin/Tasks.h"
#include "platform/plugin/tests/Bridge.h"

namespace Corvane::Platform::Mimeo {
namespace {

using Texts = std::vector<std::string>;

Texts calls;

// N2_ENTRIES applies the macro to the table's entries. A lambda that captures nothing and takes
// any arguments fits each function's type, and the macro's name argument becomes the recorded
// text.
void GetRecordingApi(N2NativeBindings* table) {
#define N2_RECORD(name, ...)      \
    table->name = [](auto...) {   \
        calls.push_back(#name);   \
        return ApiError::Success; \
    };
    N2_ENTRIES(N2_RECORD)
#undef N2_RECORD
    table->N2PluginAddSnitchLog = [](const char*, const char*, LogLevel, const char* text) {
        // Records the text instead of the function's name, which puts log lines and calls into one
        // order.
        calls.push_back(text);
        return ApiError::Success;
    };
    // Fails without being recorded, so that only the client's reaction shows: an empty timezone
    // and a logged line.
    table->N2PluginGetDeviceTimezone = [](const char**) { return ApiError::NotSupported; };
}

// Reading empties the list, so each comparison covers what happened since the last one.
Texts Calls() { return std::exchange(calls, {}); }

TEST(MimeoPluginTest, FollowsTheApplication) {
    Engine::FrameLoop loop;
    auto scope = std::make_unique<Engine::Container>(loop);
    const PluginStartInfo info{.GetApi = GetRecordingApi,
                               .ProductName = "Orvex",
                               .ProductVersion = "1.0",
                               .GameEntityParser = [](auto, auto) { return nullptr; }};
    MimeoPlugin& plugin = MimeoPlugin::Install(*scope, info);
    // The product, the callbacks and the rest are set before N2PluginOnStart, and the resume
    // follows within Install, before any frame.
    EXPECT_EQ(Calls(), (Texts{"Starting Mimeo.", "N2PluginSetUserAgent", "N2PluginSetProduct",
                              "N2PluginSetBackgroundMode", "N2PluginSetCallbacks", "N2PluginOnStart",
                              "N2MapClearCache", "Resuming Mimeo.", "N2PluginOnResume"}));
    // A second Install in the same scope returns the first client and calls nothing.
    EXPECT_EQ(&MimeoPlugin::Install(*scope, info), &plugin);
    EXPECT_EQ(scope->Find<RpcManager>(), &plugin.RpcManager);
    EXPECT_EQ(Calls(), Texts());

    EXPECT_EQ(plugin.DeviceManager.Timezone(), "");
    EXPECT_EQ(Calls(), (Texts{"Plugin API PluginBindings.GetDeviceTimezone failed with NotSupported"}));

    loop.Step(0.1);
    EXPECT_EQ(Calls(), (Texts{"N2PluginOnUpdate", "N2ServerProcessEvents"}));
    loop.SetPaused(true);
    // Pausing twice counts once, as the single N2PluginOnPause below shows.
    loop.SetPaused(true);
    int done = 0;
    // Work that posts more work: nothing of it runs while paused, but the first frame after the
    // pause does both parts, as the queue is run until it is empty or the time is up.
    RunOnMain([&] { RunOnMain([&] { ++done; }); });
    loop.Step(0.1);
    EXPECT_EQ(done, 0);
    EXPECT_EQ(Calls(), (Texts{"Pausing Mimeo.", "N2PluginOnPause"}));
    loop.SetPaused(false);
    loop.Step(0.1);
    EXPECT_EQ(done, 1);
    // Quitting from the paused state must add neither a resume nor a second pause, just the stop.
    loop.SetPaused(true);
    Calls();
    loop.Quit();
    scope.reset();
    EXPECT_EQ(Calls(), (Texts{"Stopping Mimeo.", "N2PluginOnStop"}));
}

TEST(MimeoPluginTest, NeedsEveryFunctionOfThePlugin) {
    Engine::FrameLoop loop;
    Engine::Container scope(loop);
    const auto incomplete = [](N2NativeBindings* table) {
        GetRecordingApi(table);
        // A single gap in an otherwise full table is enough for Install to throw.
        table->N2MapGetView = nullptr;
    };
    EXPECT_THROW(MimeoPlugin::Install(scope, {.GetApi = incomplete}), std::runtime_error);
}

TEST(MimeoPluginTest, PushedThingsReachTheirListeners) {
    Bridge bridge;
    Texts heard;
    auto& actions = bridge.client.ActionManager;
    auto& settings = bridge.client.SettingsManager;
    // Makes a handler that marks what it hears with a name. The name is copied, since the handler
    // is called long after this returns.
    const auto note = [&](const std::string& who) {
        return [&, who](const DownstreamActions<StringValue>& pushed) {
            for (const auto& [action, id] : pushed) heard.push_back(who + " " + action.value());
        };
    };
    EXPECT_TRUE(actions.ListenTo<StringValue>(1, note("first")));
    EXPECT_TRUE(actions.ListenTo<StringValue>(1, note("second")));
    // A method has one message type, set by its first listener; another type is refused and
    // logged.
    EXPECT_FALSE(actions.ListenTo<google::protobuf::Int32Value>(1, [] {}));
    settings.ListenTo<StringValue>(
        [&](const StringValue& text) { heard.push_back("settings " + text.value()); });

    bridge.plugin.Push(1, Text("chat").SerializeAsString());
    // This push and the next reach no listener. Each leaves a line in the log, and neither keeps
    // the settings after them from arriving.
    bridge.plugin.Push(1, "\xff");
    bridge.plugin.Push(2, "");
    bridge.plugin.PushSettings(Text("tiles").SerializeAsString());
    bridge.Step(3);
    EXPECT_EQ(heard, (Texts{"first chat", "second chat", "settings tiles"}));
    for (const char* line :
         {"Differing types for method 1", "Unable to parse action for method 1", "No listeners for method 2"})
        EXPECT_TRUE(bridge.Logged(line)) << line;

    heard.clear();
    // The cached settings go through the shared list again, so the earlier listener hears "tiles"
    // a second time, before the late one.
    settings.ListenTo<StringValue>([&](const StringValue& text) { heard.push_back("late " + text.value()); });
    bridge.Step(2);
    EXPECT_EQ(heard, (Texts{"settings tiles", "late tiles"}));
}

TEST(MimeoPluginTest, SyncsWhenThePluginAsks) {
    // Static so that the table's function can count without capturing; set to zero for repeated
    // runs of the test.
    static int syncs;
    syncs = 0;
    const auto counting = [](N2NativeBindings* table) {
        Orvex::StandIns::Plugin::GetN2Api(table);
        table->N2PluginSync = [] { return ++syncs, ApiError::Success; };
    };
    Bridge bridge(false, counting);
    bridge.Step(3);
    // Three frames bring one sync, not three; the next comes after the pause and resume.
    EXPECT_EQ(syncs, 1);
    bridge.loop.SetPaused(true);
    bridge.loop.SetPaused(false);
    bridge.Step(3);
    EXPECT_EQ(syncs, 2);
}

TEST(MimeoPluginTest, WorkWaitsForItsTurnUnlessItIsCalledOff) {
    const auto token = std::make_shared<CancellationToken>();
    Texts done;
    token->OnCancelling([&] { done.push_back("cancelling"); });
    RunOnMain([&] { done.push_back("first"); });
    RunOnMain([&] { done.push_back("called off"); }, token);
    RunOnMain([&] { RunOnMain([&] { done.push_back("last"); }); });
    // With no time given nothing is run. The 3 holds only if the queue, which all tests in the
    // process share, was empty at the start.
    EXPECT_EQ(ProcessOnMain(0), 3u);
    token->Cancel();
    // Called at once because the token is already cancelled, so "cancelled" stands before "first",
    // which was queued earlier.
    token->OnCancelling([&] { done.push_back("cancelled"); });
    // The called-off work is taken from the queue but skipped, and "last", posted during this
    // call, is still done in it.
    EXPECT_EQ(ProcessOnMain(1), 0u);
    EXPECT_EQ(done, (Texts{"cancelling", "cancelled", "first", "last"}));
}

TEST(MimeoPluginTest, ReportsThePositionAndKeepsSecretsOutOfTheLog) {
    Bridge bridge;
    std::vector<Location> fixes;
    bridge.client.DeviceManager.LocationUpdate.Add([&](const Location& fix) { fixes.push_back(fix); });
    ASSERT_TRUE(bridge.LogIn("secret-token"));
    bridge.Step(25);
    ASSERT_EQ(fixes.size(), 2u);
    EXPECT_EQ(fixes[1].ProviderStatus, ProviderStatus::Running);
    // Beyond the start at 52.123456, so the position has moved.
    EXPECT_GT(fixes[1].LatitudeDeg, 52.1235);
    // The path leads 0.0765 degrees north and 0.0457 east. The latter shrinks to about 0.028 at
    // this latitude, and the arctangent of 0.028 / 0.0765 is about 20 degrees.
    EXPECT_NEAR(bridge.client.DeviceManager.CurrentHeading().HeadingDeg, 20, 5);
    EXPECT_EQ(bridge.client.DeviceManager.CountryCode(), "US");

    Texts lines = bridge.Lines();
    // Without any lines the search below would pass while proving nothing.
    EXPECT_FALSE(lines.empty());
    lines.insert(lines.end(), bridge.handled.begin(), bridge.handled.end());
    // Beginnings such as "52.1" also find the coordinates when they are logged with more digits.
    for (const std::string& line : lines)
        for (const char* secret : {"secret-token", "player@example.com", "52.1", "13.6"})
            EXPECT_EQ(line.find(secret), line.npos) << line;
}

}  // namespace
}  // namespace Corvane::Platform::Mimeo
