/*
 * Checks how game entities get from the plugin to listeners and what the manager keeps of them.
 * The first test changes objects on the bridge's server and waits for the client to notice; the
 * second feeds scripted events straight into the client's callbacks, which allows orders and
 * payloads that the server wouldn't produce. Both turn each update into a line of text and compare
 * lists. Events of a scene are gathered in one frame and reach the listeners in the next.
 */
#include "platform/plugin/GameEntityManager.h"

#include "platform/plugin/tests/Bridge.h"

namespace Corvane::Platform::Mimeo {
namespace {

using enum GameEvent;
using Texts = std::vector<std::string>;

std::string Describe(const GameEntityUpdate& update) {
    // Indexed by the value of UpdateType, so the names have to follow the order of that enum. The
    // update must hold a StringValue.
    static constexpr const char* kKinds[] = {"?", "visible", "updated", "deleted", "hidden"};
    return update.Guid + " " + kKinds[static_cast<int>(update.UpdateType)] + " " +
           update.As<StringValue>()->value();
}

void Listen(Bridge& bridge, Texts& heard) {
    bridge.client.GameEntityManager->ListenTo<StringValue>([&](GameEntityUpdates updates) {
        for (const auto& update : updates) heard.push_back(Describe(update));
    });
}

TEST(GameEntityManagerTest, ObjectsOfTheServerComeAndGo) {
    Bridge bridge;
    Texts heard;
    Listen(bridge, heard);
    const auto expect = [&](Texts expected) {
        // 15 frames are 1.5 seconds of game time. Sorting leaves the order of the objects out of
        // the comparison, and clearing makes each call cover only its own changes.
        bridge.Step(15);
        std::sort(heard.begin(), heard.end());
        EXPECT_EQ(heard, expected);
        heard.clear();
    };
    bridge.server.objects = {{"park", {1, "p1"}}, {"tree", {1, "t1"}}, {"far", {1, "f1", false}}};
    ASSERT_TRUE(bridge.LogIn());
    bridge.client.MapViewManager.SetView(MapViewManager::MainViewId, {13.6, 52.1, 500, 500});
    expect({"park visible p1", "tree visible t1"});
    EXPECT_EQ(bridge.client.GameEntityManager->FindEntities(0), (Texts{"park", "tree"}));
    EXPECT_EQ(bridge.client.GameEntityManager->Find<StringValue>("park")->value(), "p1");
    // Asking for another message type than the stored one gives null, as for an unknown guid.
    EXPECT_EQ(bridge.client.GameEntityManager->Find<google::protobuf::Int32Value>("park"), nullptr);

    bridge.server.objects["park"] = {2, "p2"};
    // Out of sight is not gone: "tree" is reported as hidden, while "park", once erased below, is
    // deleted and can't be found.
    bridge.server.objects["tree"].near = false;
    expect({"park updated p2", "tree hidden t1"});
    bridge.server.objects.erase("park");
    expect({"park deleted p2"});
    EXPECT_EQ(bridge.client.GameEntityManager->Find<StringValue>("park"), nullptr);
    bridge.server.objects["park"] = {3, "p3"};
    // The same timestamp as before is enough here, since only the sight of "tree" has changed.
    bridge.server.objects["tree"] = {1, "t1"};
    expect({"park visible p3", "tree visible t1"});
    // After this the unchanged objects are reported as visible once more, as though seen for the
    // first time.
    bridge.client.ClearCache();
    expect({"park visible p3", "tree visible t1"});
}

struct Event {
    GameEvent event;
    std::string guid;
    uint64_t timestamp = 0;
    std::string text;
};
// Global because the plugin's table holds plain functions, which can't capture anything.
std::vector<Event> script;

// The stand-in's functions, but for events that are given here.
void GetScriptedApi(N2NativeBindings* table) {
    Orvex::StandIns::Plugin::GetN2Api(table);
    table->N2ServerProcessEvents = [](EventFunction event, AllocateFunction allocate, ReleaseFunction release,
                                      int32_t*) {
        // Takes the script out, so its events are delivered once and later frames find none. The
        // taken list lives until the loop ends, which keeps the record's guid pointer valid.
        for (const Event& next : std::exchange(script, {})) {
            GameEntityTranslateParams record{next.guid.c_str(), next.timestamp, nullptr};
            if (next.event == GAME_ENTITY_TRANSLATE) {
                // "!" asks for a payload that can't be parsed: a lone 0xff is a protobuf number
                // that breaks off.
                const std::string payload = next.text == "!" ? "\xff" : Text(next.text).SerializeAsString();
                void* data = nullptr;
                // The memory comes from the client: the payload is copied to the data pointer,
                // while the handle travels in the record. Events without a payload keep a null
                // handle.
                allocate(static_cast<int32_t>(payload.size()), &data, &record.entityData);
                std::memcpy(data, payload.data(), payload.size());
            }
            event(next.event, &record);
            release(record.entityData);  // once too often
        }
        return ApiError::Success;
    };
}

TEST(GameEntityManagerTest, KeepsTheNewestAndForgetsWhatIsDeleted) {
    Bridge bridge(false, GetScriptedApi);
    Texts heard;
    Listen(bridge, heard);
    // The cases share one bridge, so each starts from what those before it left behind, and their
    // order matters.
    const struct {
        // A translation counts only if its timestamp is newer: after "five" at 5, both 3 and
        // another 5 are ignored. A deleted "a" refuses even a newer 10, until a dispose clears the
        // way and 1 is accepted.
        std::vector<Event> events;
        // One scene's events are merged. Two visible events and an update give one line each,
        // visible first; a delete displaces the visible event before it and still shows the last
        // text, "nine". A visible event may also come before its translation.
        Texts heard;
        // What Find gives for "a" afterwards, or an empty text for nothing. The bad payload at
        // timestamp 8 leaves "five" in place.
        std::string kept;
    } cases[] = {
        {{{GAME_ENTITY_TRANSLATE, "a", 5, "five"},
          {GAME_ENTITY_TRANSLATE, "a", 3, "three"},
          {GAME_ENTITY_TRANSLATE, "a", 5, "five again"},
          {GAME_ENTITY_UPDATE, "a"},
          {GAME_ENTITY_VISIBLE, "a"},
          {GAME_ENTITY_VISIBLE, "a"}},
         {"a visible five", "a updated five"},
         "five"},
        {{{GAME_ENTITY_TRANSLATE, "a", 8, "!"},
          {GAME_ENTITY_TRANSLATE, "b", 1, "!"},
          {GAME_ENTITY_VISIBLE, "b"},
          {GAME_ENTITY_DELETE, "b"}},
         {},
         "five"},
        {{{GAME_ENTITY_TRANSLATE, "b", 2, "two"}, {GAME_ENTITY_VISIBLE, "b"}}, {"b visible two"}, "five"},
        {{{GAME_ENTITY_TRANSLATE, "a", 9, "nine"},
          {GAME_ENTITY_VISIBLE, "a"},
          {GAME_ENTITY_DELETE, "a"},
          {GAME_ENTITY_DELETE, "unknown"},
          {GAME_ENTITY_VISIBLE, "unknown"},
          {GameEvent(99), "a"}},
         {"a deleted nine"},
         ""},
        {{{GAME_ENTITY_TRANSLATE, "a", 10, "ten"}, {GAME_ENTITY_VISIBLE, "a"}}, {}, ""},
        {{{GAME_ENTITY_VISIBLE, "a"},
          {GAME_ENTITY_DISPOSE, "a"},
          {GAME_ENTITY_TRANSLATE, "a", 1, "new"},
          {GAME_ENTITY_HIDDEN, "a"}},
         {"a hidden new"},
         "new"},
        {{{GAME_ENTITY_VISIBLE, "early"}, {GAME_ENTITY_TRANSLATE, "early", 1, "bird"}},
         {"early visible bird"},
         "new"},
    };
    for (size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(i);
        heard.clear();
        script = cases[i].events;
        script.insert(script.begin(), {SCENE_BEGIN, ""});
        script.push_back({SCENE_END, ""});
        // This frame takes the events in; the listeners hear of them in the next one.
        bridge.Step();
        EXPECT_TRUE(heard.empty());
        bridge.Step();
        EXPECT_EQ(heard, cases[i].heard);
        const auto kept = bridge.client.GameEntityManager->Find<StringValue>("a");
        EXPECT_EQ(kept ? kept->value() : "", cases[i].kept);
    }
    EXPECT_TRUE(bridge.Logged("Game entity doesn't exist"));
}

}  // namespace
}  // namespace Corvane::Platform::Mimeo
