/*
 * Checks the list of open screens, the telemetry about changes to it and the components that send
 * or follow screen signals. The fixture has a bare container and root node with no Ui, and signals
 * take effect before Fire returns, so History can be read on the next line. The clock moves only
 * through `_loop.Step`, which makes the measured times exact.
 */
#include "app/screens/OpenScreenOnSignal.h"
#include "app/screens/tests/ScreenTest.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using List = std::vector<std::string>;

// Writes each event down as "previous>opened milliseconds", followed by the card and sku ids
// without a separator. That is why a test passes " card" and " sku" with a leading space.
struct Telemetry : ITelemetryRecorder {
    bool IsEnabled() const override { return true; }
    void RecordEvent(const google::protobuf::Message& event) override {
        // A cast to a reference throws for an event of another type, so such an event can't pass
        // unnoticed.
        const auto& screen = dynamic_cast<const ScreenTelemetryProto&>(event);
        records.push_back(screen.prev_screen_id() + ">" + screen.open_screen_id() + " " +
                          std::to_string(screen.milliseconds_on_screen()) + screen.card_id() +
                          screen.iap_sku_id());
    }
    void RecordMetric(int32_t, bool, int) override {}
    List records;
};

class ScreenHistoryTest : public testing::Test {
protected:
    ScreenHistoryTest() {
        _scope.Instance<Telemetry, ITelemetryRecorder>(_telemetry);
        _scope.Single<OrvexTelemetry>();
        _scope.Single<ScreenHistoryManager>();
        // Asked for right away so that the manager is there to hear the first signal.
        _scope.Get<ScreenHistoryManager>();
        _root = Node::MakeRoot(_scope, "root");
    }
    template <class Signal>
    void Fire(const Signal& signal) {
        _scope.SignalsFor<Signal>().Fire(signal);
    }
    // Closes the last screen until none is left, opens the given ones in order, then runs the
    // action. The records are cleared in between, so that they hold only what the action caused.
    // The loop relies on closing the last screen to shorten the list.
    List After(const List& open, const std::function<void()>& act) {
        while (!History().empty()) Fire(CloseScreenSignal{History().back()});
        for (auto& id : open) Fire(OpenScreenSignal{id});
        _telemetry.records.clear();
        act();
        return History();
    }
    List History() { return _scope.Get<ScreenHistoryManager>().ScreenHistory(); }

    FrameLoop _loop;
    Container _scope{_loop};
    Telemetry _telemetry;
    // Declared last and so destroyed first: the nodes end while the container and the loop still
    // live.
    Own<Node> _root;
};

TEST_F(ScreenHistoryTest, FollowsTheSignals) {
    // These build actions for After to run later, once it has prepared the list.
    auto open = [this](const char* id, bool closes = false) {
        return [=, this] { Fire(OpenScreenSignal{.Screen = id, .CloseCurrentScreen = closes}); };
    };
    auto close = [this](const char* id) { return [=, this] { Fire(CloseScreenSignal{id}); }; };
    // Puts TotemWorld right above WorldView. Without WorldView in the list nothing changes, except
    // that an empty list takes TotemWorld as its first screen.
    auto insert = [this] { Fire(InsertScreenSignal{"TotemWorld", "WorldView"}); };
    auto back = [this] { Fire(GoBackScreenSignal{}); };

    // Opening the screen that is on top already is no change and sends no telemetry.
    EXPECT_THAT(After({"WorldView"}, open("WorldView")), ElementsAre("WorldView"));
    EXPECT_THAT(_telemetry.records, IsEmpty());
    // A screen may be in the list twice; a close then takes the later one, as the next case shows.
    EXPECT_THAT(After({"A", "B"}, open("A")), ElementsAre("A", "B", "A"));
    EXPECT_THAT(After({"A", "B", "A"}, close("A")), ElementsAre("A", "B"));
    EXPECT_THAT(After({"WorldView", "QuestStatus"}, open("WorldTutorial", true)),
                ElementsAre("WorldView", "WorldTutorial"));
    // The closed QuestStatus is not the previous screen here: the record names WorldView, which
    // lay below it. No time has passed, hence 0.
    EXPECT_THAT(_telemetry.records, ElementsAre("WorldView>WorldTutorial 0"));
    // The same flag leaves WorldView open when it is the only screen.
    EXPECT_THAT(After({"WorldView"}, open("WorldTutorial", true)), ElementsAre("WorldView", "WorldTutorial"));
    // With a sub-screen on top, closing the parent's id takes the sub-screen away and leaves the
    // parent.
    EXPECT_THAT(After({"WorldView", "DiceTossGame", "DiceTossGame/Instructions"}, close("DiceTossGame")),
                ElementsAre("WorldView", "DiceTossGame"));
    EXPECT_THAT(After({"A"}, close("B")), ElementsAre("A"));
    EXPECT_THAT(After({"WorldView", "Chat"}, insert), ElementsAre("WorldView", "TotemWorld", "Chat"));
    EXPECT_THAT(After({"Chat"}, insert), ElementsAre("Chat"));
    EXPECT_THAT(After({}, insert), ElementsAre("TotemWorld"));
    // Going back never empties the list: the last screen stays.
    EXPECT_THAT(After({"WorldView"}, back), ElementsAre("WorldView"));
    EXPECT_THAT(After({"WorldView", "QuestInbox"}, back), ElementsAre("WorldView"));
    EXPECT_THAT(_telemetry.records, IsEmpty());
}

TEST_F(ScreenHistoryTest, TellsHowLongAScreenWasOpen) {
    _loop.Step(1);
    Fire(OpenScreenSignal{"Login"});
    _loop.Step(1.25);
    // The 1250 ms are those Login was open. The signal's own PrevScreen wins over Login, the real
    // one before it, and the first record shows 0 because no screen came before Login.
    Fire(OpenScreenSignal{
        .Screen = "Workshop", .PrevScreen = "Elsewhere", .CardId = " card", .IapSkuId = " sku"});
    EXPECT_THAT(_telemetry.records, ElementsAre(">Login 0", "Elsewhere>Workshop 1250 card sku"));
}

TEST_F(ScreenHistoryTest, ButtonsEmitTheSignals) {
    using Type = EmitScreenSignalButton::ToggleType;
    // Makes a new button for each action and clicks it. Adding the emitter also brings the Button
    // that is fetched here.
    auto press = [this](Type action, const char* id) {
        auto& emitter = _root->AddChild().Add<EmitScreenSignalButton>();
        emitter.Action = action;
        emitter.ScreenId = id;
        emitter.Host().Get<Button>()->Click();
        return History();
    };
    press(Type::Open, "A");
    press(Type::Open, "B");
    EXPECT_THAT(press(Type::Open, "C"), ElementsAre("A", "B", "C"));
    EXPECT_THAT(press(Type::Close, "B"), ElementsAre("A", "C"));
    EXPECT_THAT(press(Type::GoBack, ""), ElementsAre("A"));
}

TEST_F(ScreenHistoryTest, AScreenThatEndsLeavesTheOthers) {
    auto& history = _scope.Get<ScreenHistoryManager>();
    for (const char* screen : {"WorldView", "Dice", "Settings"}) Fire(OpenScreenSignal{screen});
    // Takes a screen out of the middle; Settings above it stays open.
    history.GoBackFrom("Dice");
    EXPECT_THAT(History(), ElementsAre("WorldView", "Settings"));
    // Ids are compared whole, so the beginning of an open one is no match.
    history.GoBackFrom("Set");  // isn't open
    EXPECT_THAT(History(), ElementsAre("WorldView", "Settings"));
    Fire(OpenScreenSignal{"Settings/Sound"});
    // Leaves the sub-screen first and stops at Settings.
    history.GoBackFrom("Settings");
    EXPECT_THAT(History(), ElementsAre("WorldView", "Settings"));

    EXPECT_FALSE(history.BringToFront("Dice"));
    // Comes to the front by closing what lies above it, not by moving.
    EXPECT_TRUE(history.BringToFront("WorldView"));
    EXPECT_THAT(History(), ElementsAre("WorldView"));
}

TEST_F(ScreenHistoryTest, NodesShowAndHideWithTheirScreens) {
    auto make = [this](const char* id) -> Node& {
        Node& node = _root->AddChild(id);
        node.Add<OpenScreenOnSignal>().SetScreenId(id);
        return node;
    };
    // Opened before the nodes exist, so `settings` can only learn of it from the history.
    Fire(OpenScreenSignal{"Settings"});
    Node &game = make("DiceTossGame"), &help = make("DiceTossGame/Instructions"),
         &settings = make("Settings");
    Node &several = _root->AddChild(), &hud = _root->AddChild();
    several.Add<OpenScreenOnSignals>().ScreenIds = {"Setting", "DiceTossGame"};
    hud.Add<CloseScreenOnSignal>().ScreenId = "Settings";
    auto shown = [&] {
        std::string text;
        // One digit for each node, in this order: game, help, settings, several, hud. "00111"
        // means that the last three are active.
        for (Node* node : {&game, &help, &settings, &several, &hud}) text += node->Active() ? '1' : '0';
        return text;
    };
    _loop.Step(0.1);
    EXPECT_EQ(shown(), "00111");
    // The list doesn't change, but the signal still reaches the nodes, and hud goes off.
    Fire(OpenScreenSignal{"Settings"});
    EXPECT_EQ(shown(), "00110");
    Fire(OpenScreenSignal{"DiceTossGame"});
    EXPECT_EQ(shown(), "10010");
    // A sub-screen keeps its parent's node active, so game stays on beside help.
    Fire(OpenScreenSignal{"DiceTossGame/Instructions"});
    EXPECT_EQ(shown(), "11010");
    Fire(OpenScreenSignal{""});
    EXPECT_EQ(shown(), "11010");
    // Goes by the id in the signal: game and several go off, while help, which wasn't named, stays
    // on.
    Fire(CloseScreenSignal{"DiceTossGame"});
    EXPECT_EQ(shown(), "01000");
    Fire(OpenScreenSignal{"Settings/Sound"});  // "Setting" is no parent of it
    EXPECT_EQ(shown(), "00100");
    Fire(GoBackScreenSignal{"Settings"});
    EXPECT_TRUE(hud.Active());
}

}  // namespace
}  // namespace Orvex
