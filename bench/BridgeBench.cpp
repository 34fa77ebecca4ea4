#include <benchmark/benchmark.h>
#include <google/protobuf/wrappers.pb.h>

#include "bench/Allocations.h"
#include "engine/core/FrameLoop.h"
#include "platform/plugin/MimeoPlugin.h"
#include "standins/plugin/Plugin.h"

using namespace Corvane::Platform::Mimeo;
using google::protobuf::StringValue;

namespace {

// Sends each action's payload back unchanged and in order, so the sender can tell from the length
// of a reply that its request came through.
struct Echo : Orvex::StandIns::GameServer {
    Orvex::StandIns::SignIn LogIn(const Orvex::StandIns::Credentials&,
                                  Orvex::StandIns::GameClient&) override {
        return {NativeChannelAuthEvent::GotAuthToken, "player"};
    }
    void LogOut(std::string_view) override {}
    Orvex::StandIns::Reply Handle(const Orvex::StandIns::Batch& batch) override {
        Orvex::StandIns::Reply reply;
        for (const auto& action : batch.actions) reply.payloads.emplace_back(action.payload);
        return reply;
    }
    std::vector<Orvex::StandIns::Sighting> Look(std::string_view, const ViewPoint&) override { return {}; }
    std::optional<std::string> MapObject(std::string_view, std::string_view) override { return std::nullopt; }
};

struct Source : IAuthSource {
    std::string AuthenticationProviderId() const override { return "google"; }
    std::string AccountName() const override { return "player"; }
    // The token is handed over before the call returns, so signing in waits for nothing on this
    // side.
    void GetCredentials(Callback callback) override { callback("token"); }
    void ClearCredentials() override {}
};

// Members are built in the order of declaration: the loop, the scope on it, then the plugin
// installed into that scope. The plugin has to stay last, since its initialiser already uses the
// scope. The parser ignores its arguments and hands out one message made beforehand, so parsing
// adds no allocations to the count.
struct Client {
    explicit Client(GetN2Api getApi)
        : plugin(MimeoPlugin::Install(scope, {.GetApi = getApi,
                                              .ProductName = "Orvex",
                                              .ProductVersion = "1.0",
                                              .GameEntityParser = [message = std::make_shared<StringValue>()](
                                                                      auto, auto) { return message; }})) {}
    Engine::FrameLoop loop;
    Engine::Container scope{loop};
    MimeoPlugin& plugin;
};

// 100,000 actions to the server and back, in batches of the given size.
void ActionsThroughTheBridge(benchmark::State& state) {
    Echo server;
    Orvex::StandIns::PositionSource position({{0, 52, 13}});
    Orvex::StandIns::Plugin standIn(server, position);
    Client client(Orvex::StandIns::Plugin::GetN2Api);
    // Once set it stays set, whatever events follow, so the loop below can't miss a short-lived
    // state.
    bool authorized = false;
    client.plugin.AuthManager.AuthEvents.Add(
        [&](AuthEvent event) { authorized |= event == AuthEvent::Authorized; });
    client.plugin.AuthManager.StartSession("localhost", std::make_shared<Source>());
    while (!authorized) client.loop.Step(0.001);

    const auto request = std::make_shared<StringValue>();
    // These are 43 characters, 45 bytes once protobuf has added the tag and the length. The reply
    // handler counts only payloads of more than 40 bytes, so an empty reply is not taken for an
    // answer.
    request->set_value("a request of about forty bytes, as they are");
    constexpr int kActions = 100'000;
    const auto size = static_cast<int>(state.range(0));
    for (auto _ : state) {
        int answered = 0;
        // The size has to divide kActions: 10 gives 10,000 batches and exactly 100,000 replies.
        // With another size more would be sent than is waited for, and late replies would write to
        // an `answered` that no longer exists.
        for (int sent = 0; sent < kActions; sent += size)
            client.plugin.RpcManager.Send(std::vector<ActionRequest>(
                size,
                {1, request, [&](const ActionResponse& reply) { answered += reply.Payload.size() > 40; }}));
        while (answered < kActions) client.loop.Step(0);  // the clock stands: nothing is given up
    }
    state.SetItemsProcessed(state.iterations() * kActions);
}
BENCHMARK(ActionsThroughTheBridge)->Arg(1)->Arg(10)->Unit(benchmark::kMillisecond)->UseRealTime();

constexpr int kObjects = 1000;

// First gives the listed entries a function that only reports success, then sets the one for
// events. That order matters, because the macro would overwrite an event function set before it.
void GetBusyApi(N2NativeBindings* table) {
#define N2_NOTHING(name, ...) table->name = [](auto...) { return ApiError::Success; };
    N2_ENTRIES(N2_NOTHING)
#undef N2_NOTHING
    table->N2ServerProcessEvents = [](EventFunction event, AllocateFunction allocate, ReleaseFunction,
                                      int32_t*) {
        // The lambda becomes a plain function pointer and can capture nothing, so the counter is
        // static. It grows with each call, which gives every object a newer timestamp than in the
        // frame before.
        static uint64_t timestamp = 0;
        ++timestamp;
        event(GameEvent::SCENE_BEGIN, nullptr);
        for (int i = 0; i < kObjects; ++i) {
            // The longest id, with 999 at its end, has 31 characters and fits with its closing
            // zero. The ids are too long for the inline buffer of the usual std::string, so a copy
            // of one shows up as an allocation.
            char guid[40];
            std::snprintf(guid, sizeof guid, "a-map-object-with-a-long-id-%d", i);
            GameEntityTranslateParams record{guid, timestamp, nullptr};
            void* data;
            // What the 200 bytes hold doesn't matter, as Client's parser never looks at them.
            allocate(200, &data, &record.entityData);
            event(GameEvent::GAME_ENTITY_TRANSLATE, &record);
            event(GameEvent::GAME_ENTITY_UPDATE, &record);
        }
        event(GameEvent::SCENE_END, nullptr);
        return ApiError::Success;
    };
}

// A frame in which every one of 1000 map objects has changed. The messages are ready-made: what is allocated
// is the bridge's.
void MapObjectUpdates(benchmark::State& state) {
    Client client(GetBusyApi);
    size_t heard = 0;
    client.plugin.GameEntityManager->ListenTo<StringValue>(
        [&](GameEntityUpdates updates) { heard += updates.size(); });
    // The first frames meet all objects for the first time; they run before the count, so that it
    // covers updates only.
    for (int i = 0; i < 5; ++i) client.loop.Step(0.016);
    const int64_t before = Allocations();
    for (auto _ : state) client.loop.Step(0.016);
    // Per object, not per frame: 2000 allocations in a frame would read as 2.
    state.counters["allocations/update"] =
        static_cast<double>(Allocations() - before) / static_cast<double>(state.iterations() * kObjects);
    state.SetItemsProcessed(static_cast<int64_t>(heard));
}
BENCHMARK(MapObjectUpdates)->Unit(benchmark::kMicrosecond);

}  // namespace
