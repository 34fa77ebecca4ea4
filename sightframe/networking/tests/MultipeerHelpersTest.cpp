/*
 * Tries the small interface parts around a session in a scene named Lobby: the field for the
 * session's name, the display of a code, the light for the own state and the panel that shows a
 * pin. The fixture builds one device with a canvas in that scene, and each test adds its widget
 * there and steps the loop so that it can start. A second device joins where a part must react to
 * somebody else, or must not.
 */
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"
#include "runtime/scenes/SceneManager.h"
#include "sightframe/kit/Install.h"
#include "sightframe/markers/MarkerParser.h"
#include "sightframe/networking/NativeARNetworking.h"
#include "sightframe/networking/helpers/ARNetworkingStateVisualizer.h"
#include "sightframe/networking/helpers/BarcodeDisplay.h"
#include "sightframe/networking/helpers/SessionIDField.h"
#include "sightframe/networking/tests/Devices.h"
#include "sightframe/networking/tests/TestARSession.h"
#include "sightframe/remote/Install.h"
#include "sightframe/remote/RemoteConnectionUI.h"

using namespace Sightframe;

namespace {

struct MultipeerHelpersTest : testing::Test {
    // AddScene runs the function given to Define, which is what sets lobby; the canvas can only be
    // added after that. The settings file lies in the test's own folder.
    MultipeerHelpersTest() {
        ann.Scope.Single<Device>();
        ann.Scope.Single<Ui, LayoutSource>();
        ann.Scope.Single<StoredSettings>(folder / "settings.json");
        ann.Scope.Single<Orvex::SceneManager>();
        InstallKit(ann.Scope);
        auto& scenes = ann.Scope.Get<Orvex::SceneManager>();
        scenes.Define("Lobby", [this](Node& scene) { lobby = scene.AddChild(); });
        scenes.AddScene("Lobby");
        lobby->Add<Canvas>();
    }
    ~MultipeerHelpersTest() override { ann.Scope.Get<Orvex::SceneManager>().SetScope(nullptr); }
    void Step(int frames = 3) {
        while (frames-- > 0) loop.Step(0.02);
    }
    const TestFolder folder;
    FrameLoop loop;
    Orvex::StandIns::PeerHall hall;
    TestDevice ann{loop, hall, "Ann"};
    Ref<Node> lobby;
};

}  // namespace

TEST_F(MultipeerHelpersTest, ASessionHasTheNameThatWasTyped) {
    auto& settings = ann.Scope.Get<StoredSettings>();
    auto& helper = lobby->Create<MultipeerJoinHelper>();
    auto& field = helper.Host().Create<SessionIDField>();
    auto& provider = helper.Host().Create<MultipeerTextFieldSessionIDProvider>();
    provider.InputField = field;
    Step();
    // The identifier is the typed text followed by the scene's name, two bytes per character: 3 +
    // 5 characters make 16 bytes. The length is given because the text contains zeros.
    EXPECT_EQ(AsChars(provider.SessionIdentifier()), std::string_view("A\0B\0C\0L\0o\0b\0b\0y\0", 16));
    helper.Join();  // nothing to join yet
    ann.Open();
    helper.Join();
    Step();
    EXPECT_TRUE(ann.Session->Connected());
    EXPECT_EQ(settings.GetString("sessionID"), "ABC");
    auto& next = lobby->Create<SessionIDField>();
    Step();
    // A new field starts from the name stored by the last join, with a 1 appended.
    EXPECT_EQ(next.Value(), "ABC1");
}

TEST_F(MultipeerHelpersTest, ACodeShowsWhereItsCornersAre) {
    auto& display = lobby->Create<BarcodeDisplay>();
    auto* image = display.Host().GetInChildren<Picture>(true);
    image->Transform().SetSize({200, 150});
    Step();
    HeardLines log;
    display.Show();
    EXPECT_EQ(log, std::vector<std::string>{"Must generate the barcode before showing."});
    // Passing true shows the code at once, so no second call of Show is needed.
    const auto made = display.GenerateBarcode({.SessionIdentifier = "yard"}, true);
    ASSERT_TRUE(made);
    EXPECT_TRUE(display.IsShowing() && image->Enabled());
    const auto found = QrBarcodeParser().Decode(made->RawPixels)->DetectedPoints[0];
    // Turns a pixel, counted from the upper left, into a place relative to the middle of the 200
    // by 150 picture. Pixel (30, 20), for example, lies at (-70, 55) from the center.
    const glm::vec2 corner = display.Center + glm::vec2(-100 + found.x, 75 - found.y);
    EXPECT_LT(glm::distance(display.Points[0], corner), 1.5f);
    display.Hide();
    EXPECT_FALSE(image->Enabled());
}

TEST_F(MultipeerHelpersTest, ALightShowsTheOwnState) {
    ann.Open();
    TestARSession eyes(ann.Scope, ann.Session->StageIdentifier);
    NativeARNetworking shared(ann.Scope, eyes, *ann.Session);
    auto& light = lobby->Create<ARNetworkingStateVisualizer>();
    auto* lamp = light.Host().Find("syncIndicator")->Get<Panel>();
    ann.Session->Join(ToBytes("yard"));
    Step();
    // Ann is alone and therefore host, so this makes her state stable and the light green.
    shared.InitializeForMarkerScanning({{0, 0, 0}});
    Step();
    EXPECT_EQ(lamp->GetStyle().fill, Color(0, 1, 0, 1));
    TestDevice ben(loop, hall, "Ben");
    ben.Open().Join(ToBytes("yard"));
    Step();
    // Ben has no shared AR networking here, so he sends a state by hand. Ann's light must not take
    // it for her own.
    ben.Session->Call({.kind = PeerCall::State});
    Step();
    EXPECT_EQ(lamp->GetStyle().fill, Color(0, 1, 0, 1)) << "others have lights of their own";
}

TEST_F(MultipeerHelpersTest, APhoneShowsThePinForItsDesk) {
    TestDevice desk(loop, hall, "Desk");
    // Both ends need the connection in their scope: the phone for its panel, the desk to connect
    // by pin.
    for (TestDevice* end : {&ann, &desk}) InstallRemoteConnection(end->Scope);
    lobby->Create<RemoteConnectionUI>();
    Step();
    const auto text = [&](const char* part) { return lobby->Find(part)->Get<Label>()->Text(); };
    lobby->Find("connectionMode")->Get<Dropdown>()->SetValue(1);
    lobby->Find("connectButton")->Get<Button>()->Click();
    const std::string pin = text("pinDisplay");
    EXPECT_EQ(pin.size(), 6);
    // Finding no other character means that all six are letters from A to Y; Z is not used.
    EXPECT_EQ(pin.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXY"), std::string::npos);
    Step();
    EXPECT_EQ(text("isConnectedText"), "Waiting for connection...");
    auto& link = desk.Scope.Get<RemoteConnection>();
    link.Init(RemoteConnection::Version::Default);
    // The desk uses the pin read from the phone's label, so the shown text itself is what has to
    // work.
    link.Connect(pin);
    Step(6);
    EXPECT_EQ(text("isConnectedText"), "Connected to editor!");
    EXPECT_EQ(text("remoteDeviceID"),
              "Remote Device ID: " + ann.Scope.Get<RemoteConnection>().ConnectionID());
}
