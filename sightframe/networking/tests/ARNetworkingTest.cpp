/*
 * Runs two simulated devices through shared AR: exchanging states and poses, joining by a scanned
 * code, and finding a code in camera pictures. A Visitor joins a session, its eyes and the shared
 * networking, and notes each state it hears in a string. Nothing crosses between devices until the
 * frame loop is stepped, so the tests step before they look at the other side. Scanning is driven
 * by a fake scanner, except in the last test, which decodes a real picture.
 */
#include <gtest/gtest.h>

#include "sightframe/markers/MarkerScanCoordinator.h"
#include "sightframe/markers/QrMarkerGenerator.h"
#include "sightframe/networking/NativeARNetworking.h"
#include "sightframe/networking/tests/Devices.h"
#include "sightframe/networking/tests/TestARSession.h"

using namespace Sightframe;

namespace {

// A device that sees the place.
struct Visitor : TestDevice {
    // The order matters: the eyes take their stage identifier from the session that Open creates,
    // and the shared networking needs both.
    Visitor(FrameLoop& loop, PeerService& hall, std::string name) : TestDevice(loop, hall, std::move(name)) {
        Scope.Single<ARSession>();
        Open();
        Eyes = std::make_unique<TestARSession>(Scope, Session->StageIdentifier);
        Shared = std::make_unique<NativeARNetworking>(Scope, *Eyes, *Session);
        Shared->DidReceiveStateFromPeer.Add([this](auto&, PeerState state, const Peer& peer) {
            told += (peer == Id() ? "" : "other ") + std::to_string(int(state)) + " ";
        });
    }
    // Members go in reverse order, so told would be destroyed before Shared, whose handler writes
    // to it. Letting go of Shared here avoids that.
    ~Visitor() { Shared = nullptr; }

    std::unique_ptr<TestARSession> Eyes;
    std::unique_ptr<NativeARNetworking> Shared;
    std::string told;
};

struct ARNetworkingTest : testing::Test {
    void Step(int frames = 2) {
        while (frames-- > 0) loop.Step(0.1);
    }
    FrameLoop loop;
    Orvex::StandIns::PeerHall hall;
    // Both refer to the loop and the hall, so they are declared after them and destroyed before
    // them.
    Visitor ann{loop, hall, "Ann"}, ben{loop, hall, "Ben"};
};

// Has whatever it is given.
struct TestScanner : IMarkerScanner {
    void Scan() override { SetStatus(MarkerScannerStatus::Running); }
    void Stop() override { SetStatus(MarkerScannerStatus::Paused); }
    // Does nothing unless the scanner is running, so codes shown while it is paused are lost. An
    // empty session stands for a foreign code: its data is replaced by three bytes that are no
    // marker.
    void Find(const std::string& session,
              MarkerMetadata::MarkerSource source = MarkerMetadata::MarkerSource::Device) {
        if (Status() != MarkerScannerStatus::Running) return;
        BarcodeParserResult result{
            .Data = MarkerMetadata{.SessionIdentifier = session, .Source = source}.Serialize()};
        if (session.empty()) result.Data = {1, 2, 3};
        result.Camera.emplace(ARCamera::Serialized());
        GotResult.Run(result);
    }
};

constexpr auto kBoth = MarkerScanOption::ScanToJoin | MarkerScanOption::ScanToSync;

}  // namespace

TEST_F(ARNetworkingTest, DevicesKnowWhereTheOthersAre) {
    ann.Session->Join(ToBytes("yard")), ben.Session->Join(ToBytes("yard"));
    Step();
    // Ann was first and is the host: she gets 1 for herself and 2 from Ben, and Ben hears the same
    // two from his side.
    EXPECT_EQ(ann.told, "1 other 2 ");
    EXPECT_EQ(ben.told, "other 1 2 ");
    EXPECT_EQ(ann.Shared->LocalPeerState(), PeerState::Initializing)
        << "whatever the others say of themselves";
    ann.Eyes->Look({1, 2, 3});
    Step();
    EXPECT_EQ(glm::vec3(ben.Shared->LatestPeerPoses().at(ann.Id())[3]), glm::vec3(1, 2, 3));
    // The receiver's scale counts: Ann's (2, 2, 3) becomes (20, 20, 30) at Ben's.
    ben.Eyes->WorldScale = 10;
    ann.Eyes->Look({2, 2, 3});
    Step();
    EXPECT_EQ(glm::vec3(ben.Shared->LatestPeerPoses().at(ann.Id())[3]), glm::vec3(20, 20, 30));
    ann.Shared->DisablePoseBroadcasting();
    ann.Eyes->Look({3, 2, 3});
    Step();
    // Still 20 from the pose before; had the last look been sent, it would be 30.
    EXPECT_EQ(ben.Shared->LatestPeerPoses().at(ann.Id())[3].x, 20);
    // Gives Ann a pose of Ben's, so that there is something for her leaving to clear.
    ben.Eyes->Look({1, 2, 3});
    Step();
    EXPECT_FALSE(ann.Shared->LatestPeerPoses().empty());
    ann.Session->Leave();
    // The one who leaves forgets the poses at once, while Ben learns of it only after the next
    // step.
    EXPECT_TRUE(ann.Shared->LatestPeerPoses().empty());
    EXPECT_EQ(ann.Shared->LocalPeerState(), PeerState::Unknown);
    Step();
    EXPECT_TRUE(ben.Shared->LatestPeerPoses().empty());
}

TEST_F(ARNetworkingTest, ThereIsOneAtATime) {
    auto& hub = ann.Scope.Get<ARNetworking>();
    EXPECT_THROW(NativeARNetworking(ann.Scope, *ann.Eyes, *ann.Session), std::logic_error);
    // Ann's eyes do not go with Ben's session. That is what is reported, although Ben's scope also
    // has a shared networking already.
    EXPECT_THROW(NativeARNetworking(ben.Scope, *ann.Eyes, *ben.Session), std::invalid_argument);
    std::string told;
    Owner listener;
    hub.DidInitialize.Add(listener, [&] { told += "+"; });
    hub.WillDeinitialize.Add(listener, [&] { told += "-"; });
    EXPECT_EQ(hub.Current(), ann.Shared.get());
    // The old one must be gone before the next is made, since make_unique would run before the
    // assignment released it. The first plus in told comes from adding the listener while one was
    // already there.
    ann.Shared = nullptr;
    EXPECT_FALSE(hub.Current());
    ann.Shared = std::make_unique<NativeARNetworking>(ann.Scope, *ann.Eyes, *ann.Session);
    EXPECT_EQ(told, "+-+");
}

TEST_F(ARNetworkingTest, ACodeLeadsIntoTheSessionAndToOnesPlace) {
    ann.Session->Join(ToBytes("yard"));
    Step();
    ann.Shared->InitializeForMarkerScanning({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}});
    auto owned = std::make_unique<TestScanner>();
    // Ownership moves into ScanForMarker below, so the test keeps a reference to go on showing
    // codes.
    TestScanner& scanner = *owned;
    std::string read;
    ben.Shared->ScanForMarker(
        kBoth, [&](const MarkerMetadata& marker) { read += marker.SessionIdentifier + " "; },
        std::move(owned), nullptr);
    scanner.Find("");
    EXPECT_EQ(scanner.Status(), MarkerScannerStatus::Running) << "a code of somebody else's is passed over";
    scanner.Find("yard");
    EXPECT_EQ(scanner.Status(), MarkerScannerStatus::Paused);
    Step();
    EXPECT_TRUE(ben.Session->Connected());
    // Feeds Ben a failure of his own by hand, which sets the paused scanner going again.
    ben.Shared->DidReceiveStateFromPeer.Run(*ben.Shared, PeerState::Failed, ben.Id());
    EXPECT_EQ(scanner.Status(), MarkerScannerStatus::Running) << "it goes on looking";
    for (const char* code : {"yard", "field", "yard", "yard", "yard"}) {
        scanner.Find(code);
        Step();
    }
    // Seven codes were shown in all, but the callback hears of two: the foreign code, the one for
    // another session and the repeats are left out.
    EXPECT_EQ(read, "yard yard ");
    EXPECT_EQ(ben.Shared->LocalPeerState(), PeerState::Stable);
    // The 5 of the other is Ann, who is stable as host. Ben's own run is 2 on joining, 7 for the
    // failure made above, then 3, 4 and 5 while he finds his place.
    EXPECT_EQ(ben.told, "other 5 2 7 3 4 5 ");
    EXPECT_EQ(scanner.Status(), MarkerScannerStatus::Paused);

    // Who has found their place can show the way to others later.
    ben.Session->Leave();
    ben.Session->Join(ToBytes("field"));
    Step();
    // Only a host may do this; Ben is one now because nobody was in this session before him.
    ben.Shared->InitializeForMarkerScanning({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}});
    Step();
    EXPECT_EQ(ben.Shared->LocalPeerState(), PeerState::Stable);
}

TEST_F(ARNetworkingTest, APrintedCodeLeadsIntoTheSession) {
    HeardLines log;
    const auto printed = MarkerMetadata::MarkerSource::Stationary;
    auto owned = std::make_unique<TestScanner>();
    TestScanner& scanner = *owned;
    ben.Shared->ScanForMarker(kBoth, {}, std::move(owned), nullptr);
    scanner.Find("yard", printed);
    Step();
    EXPECT_TRUE(ben.Session->Connected());
    // The first scan used the code to join. Now that Ben is connected, the same code would have to
    // give him his place, and for a printed one that is refused with a message.
    scanner.Find("yard", printed);
    EXPECT_EQ(log.back(), "Stationary markers are not supported in Sightframe 2.3");
}

TEST_F(ARNetworkingTest, ScanningIsRefusedWhereItMakesNoSense) {
    HeardLines log;
    const auto scan = [&](Visitor& who, MarkerScanOption options) {
        who.Shared->ScanForMarker(options, {}, std::make_unique<TestScanner>(), nullptr);
        // Takes the last line and leaves an empty one, so a scan that logs nothing returns an
        // empty string instead of the previous message.
        return log.empty() ? "" : std::exchange(log.back(), "");
    };
    ann.Shared->InitializeForMarkerScanning({});
    EXPECT_EQ(log.back(), "The peer calling this method must be the host in an existingnetworking session.");
    EXPECT_EQ(scan(ben, MarkerScanOption::ScanToSync),
              "Cannot scan for syncable markers without first being connected to a networking session.");
    EXPECT_EQ(scan(ben, {}), "No valid options were given for marker scanning.") << "the first one has ended";
    // This one is accepted and goes on running, which is why the same call is refused right after.
    EXPECT_EQ(scan(ben, MarkerScanOption::ScanToJoin), "");
    EXPECT_EQ(
        scan(ben, MarkerScanOption::ScanToJoin),
        "Either a marker mapper or scanner session was already started with this AR networking session.");
    ann.Session->Join(ToBytes("yard"));
    Step();
    EXPECT_EQ(
        scan(ann, MarkerScanOption::ScanToJoin),
        "This peer has already joined a networking session, and so cannot join a session using a marker.");
    EXPECT_EQ(scan(ann, MarkerScanOption::ScanToSync),
              "The peer calling this method cannot be the host in an existingnetworking session.");
}

TEST_F(ARNetworkingTest, TheCameraFindsACode) {
    const Image code = QrMarkerGenerator::GenerateBarcode({.SessionIdentifier = "yard"}, 200, 240).RawPixels;
    // Each row takes 208 bytes for 200 pixels. Pixel (x, y) is therefore at y * 208 + x, and the 8
    // bytes left over test that the stride is respected.
    ImageBuffer::SerializedPlane plane{200, 240, 208, 1, Bytes(208 * 240)};
    for (int y = 0; y < 240; ++y)
        for (int x = 0; x < 200; ++x) plane.data[size_t(y * 208 + x)] = *code.At(x, y);
    for (const bool background : {false, true}) {
        ARFrameMarkerScanner scanner(loop, *ben.Shared, {.ScannerBackgroundThread = background});
        int found = 0;
        scanner.GotResult.Add([&](const BarcodeParserResult& result) {
            ++found;
            EXPECT_EQ(BasicMetadataSerializer().Deserialize(result.Data).SessionIdentifier, "yard");
            EXPECT_GT(result.DetectedPoints[0].y, 120) << "counted from below";
        });
        scanner.Scan();
        Step();
        EXPECT_EQ(found, 0);
        ben.Eyes->Look({}, ImageBuffer(ImageFormat::Grayscale, {plane}));
        // Whoever gets the first result may stop it, also when that comes of the very first look.
        scanner.GotResult.Add([&] { scanner.Stop(); });
        for (int scan = 1; scan <= 2; ++scan) {
            // A background thread needs real time, not just frames, hence the short sleeps; after
            // 2000 tries the check below fails rather than hanging.
            for (int i = 0; i < 2000 && found < scan; ++i) {
                Step(1);
                if (background) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
            // More frames with the code still in view must not raise the count, as the scanner was
            // stopped by its first result.
            Step(5);
            EXPECT_EQ(found, scan);
            EXPECT_EQ(scanner.Status(), MarkerScannerStatus::Paused);
            scanner.Scan();
        }
        ben.Eyes->Pause();
    }
    // A plane that says more than it holds.
    plane.data.resize(1000);
    // The last row would end at 239 * 208 + 200 = 49912 bytes but only 1000 are there, so no
    // luminance is given.
    EXPECT_FALSE(Luminance(ImageBuffer(ImageFormat::Grayscale, {plane})));
}
