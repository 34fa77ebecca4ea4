/*
 * Runs a desk and a phone in one process, joined over the remote link, and checks that what is
 * asked of the desk's AR session happens on the phone and that its results come back. The fixture
 * connects both ends before each test. Tests then act on one end, call Step so that messages can
 * cross, and look at the other. Some send raw messages over the link instead, to play a desk that
 * asks for nonsense or has vanished.
 */
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/ui/Ui.h"
#include "sightframe/kit/Install.h"
#include "sightframe/networking/tests/Devices.h"
#include "sightframe/remote/ARNetworkingMessages.h"
#include "sightframe/remote/EditorARNetworking.h"
#include "sightframe/remote/Install.h"
#include "sightframe/remote/NetworkingMessages.h"
#include "sightframe/remote/PlayerARNetworking.h"
#include "sightframe/remote/PlayerARSession.h"
#include "sightframe/remote/SessionMessages.h"
#include "standins/ar/ArPhone.h"
#include "standins/ar/DeskARSession.h"

using namespace Sightframe;
using Orvex::StandIns::DeskARSession;

namespace {

struct RemoteSessionTest : testing::Test {
    RemoteSessionTest() {
        for (TestDevice* end : {&desk, &phone}) {
            end->Scope.Single<Device>();
            end->Scope.Single<Ui, LayoutSource>();
            InstallKit(end->Scope);
            InstallRemoteConnection(end->Scope);
        }
        inYard.Install(phone.Scope);
        InstallPlayers(phone.Scope);
        for (TestDevice* end : {&desk, &phone}) {
            // Init comes before Connect, and both ends give the same code so that they meet. The
            // Step after the loop gives them frames to do it.
            end->Scope.Get<RemoteConnection>().Init(RemoteConnection::Version::Default);
            end->Scope.Get<RemoteConnection>().Connect("KOLIBR");
        }
        Step();
    }
    // Eight frames move the loop on by 8/30, about 0.27 seconds, which is enough for the messages
    // here to cross. Tracking and depth need longer steps.
    void Step(int frames = 8) {
        while (frames-- > 0) loop.Step(1 / 30.f);
    }
    // Null while the phone has no session. Ask again after each Step, since a message may have
    // ended or replaced the session.
    IARSession* OnPhone() { return phone.Scope.Get<PlayerARSession>().Current(); }

    // The order of these fields matters: the camera is built from the yard, the phone's AR from
    // the camera, and both devices from the loop and the hall. Destruction runs the other way
    // round.
    Orvex::StandIns::Yard yard;
    Orvex::StandIns::YardCamera camera{yard};
    Orvex::StandIns::ArPhone inYard{camera};
    FrameLoop loop;
    Orvex::StandIns::PeerHall hall;
    TestDevice desk{loop, hall, "Desk"}, phone{loop, hall, "Phone"};
};

}  // namespace

TEST_F(RemoteSessionTest, ADeskSeesWhatThePhoneSees) {
    const Own<DeskARSession> session(new DeskARSession(desk.Scope));
    std::vector<ARAnchor> added;
    size_t planes = 0, removed = 0;
    // Planes are counted apart, so those the phone finds by itself don't disturb the count of
    // exactly one added anchor below.
    session->DidAddAnchors.Add([&](auto&, const Anchors& anchors) {
        added.insert(added.end(), anchors.anchors.begin(), anchors.anchors.end());
        planes += anchors.planes.size();
    });
    session->DidRemoveAnchors.Add([&](auto&, const Anchors& anchors) { removed += anchors.anchors.size(); });
    Step();
    ASSERT_TRUE(OnPhone());
    EXPECT_EQ(OnPhone()->StageIdentifier, session->StageIdentifier);
    // The phone already has a session here, but frames come only after Run.
    EXPECT_FALSE(session->CurrentFrame());

    session->Run(ARSharedTrackingConfiguration());
    inYard.hold = {.right = 5, .down = 40};
    Step(90);
    ASSERT_TRUE(session->CurrentFrame());
    // Compared without a tolerance: the pose must cross the link unrounded, and both ends must be
    // at the same frame.
    EXPECT_EQ(session->CurrentFrame()->Camera().Transform(), OnPhone()->CurrentFrame()->Camera().Transform());
    EXPECT_GT(planes, 0);
    session->SetWorldScale(2);
    session->AddAnchor(ARAnchor::At(glm::mat4(1)));
    Step();
    EXPECT_EQ(OnPhone()->WorldScale, 2);
    ASSERT_EQ(added.size(), 1);
    // What is removed is the anchor as it was reported back, not the one that was passed to
    // AddAnchor.
    session->RemoveAnchor(added[0]);
    Step();
    EXPECT_EQ(removed, 1);
    session->Pause();
    Step();
    EXPECT_EQ(OnPhone()->State(), ARSessionState::Paused);
}

TEST_F(RemoteSessionTest, TheFirstDepthComesWithItsModel) {
    const Own<DeskARSession> session(new DeskARSession(desk.Scope));
    EXPECT_EQ(session->MonoDepthModelParams().width, 0);
    ARWorldTrackingConfiguration configuration;
    configuration.isDepthEstimationEnabled = true;
    phone.Scope.Get<ArEngine>().SetMonodepthUrl("https://example.com/model");
    // There is no Step since the session was made, so its start and this run have to be handled in
    // order within the same stretch of frames.
    session->Run(configuration);
    Step(30);
    EXPECT_GT(session->MonoDepthModelParams().width, 0);
    EXPECT_TRUE(session->CurrentFrame()->DisparityBuffer());
}

TEST_F(RemoteSessionTest, OneSessionFollowsAnother) {
    auto session = Own<DeskARSession>(new DeskARSession(desk.Scope));
    Step();
    HeardLines log;
    auto& link = desk.Scope.Get<RemoteConnection>();
    link.Send(ARSessionRunMessage());
    // NaN compares false with every number, so a plain "greater than" check would let it through.
    link.Send(ARSessionSetWorldScaleMessage{NAN});
    Step();
    // Comparing the whole list also shows that the refused run doesn't keep the next message from
    // being handled.
    EXPECT_EQ(log, (std::vector<std::string>{
                       "A message of the remote link: No valid configuration passed to PlayerARSession",
                       "A message of the remote link: The world can't be so large."}));
    const Guid next = Guid::New();
    link.Send(ARSessionInitMessage{next});
    Step();
    ASSERT_TRUE(OnPhone());
    EXPECT_EQ(OnPhone()->StageIdentifier, next);
    // The phone's session is expected to go with the desk's, although a bare message began it
    // under another id.
    session = nullptr;
    Step();
    EXPECT_FALSE(OnPhone());
}

TEST_F(RemoteSessionTest, ADeskKnowsWhereTheOthersAre) {
    auto eyes = Own<DeskARSession>(new DeskARSession(desk.Scope));
    auto [networking, shared] = EditorARNetworking::Open(desk.Scope, *eyes);
    networking->Join(ToBytes("yard"));
    Step();
    EXPECT_EQ(shared->LocalPeerState(), PeerState::Initializing);
    // The call goes through the general interface, where scanning for a marker must be refused
    // with an exception.
    IARNetworking& asAnyOther = *shared;
    EXPECT_THROW(asAnyOther.ScanForMarker(MarkerScanOption::ScanToJoin), std::logic_error);

    // Ann joins the same session through the hall directly, without a remote link of her own.
    TestDevice ann(loop, hall, "Ann");
    ann.Open().Join(ToBytes("yard"));
    Step();
    NetWriter pose;
    for (int column = 0; column < 4; ++column) pose.Put(glm::mat4(1)[column]);
    ann.Session->Call({.kind = PeerCall::Pose, .data = pose.bytes});
    Step();
    EXPECT_EQ(shared->LatestPeerPoses().count(ann.Id()), 1);

    auto& players = phone.Scope.Get<PlayerARNetworking>();
    EXPECT_TRUE(players.Current());
    std::vector<PeerState> late;
    players.DidReceiveStateFromPeer.Add([&](PeerState state, const Peer&) { late.push_back(state); });
    // The handler was added after the state was reached and no frame has passed since, so the
    // state must be told at once on adding.
    EXPECT_EQ(late, std::vector{PeerState::Initializing});
    // Sent from the phone to the desk: it says that the desk's own peer has left, which must also
    // clear the poses of others, Ann's included.
    phone.Scope.Get<RemoteConnection>().Send(NetworkingDidRemovePeerMessage{networking->Self()->Identifier},
                                             eyes->StageIdentifier);
    Step();
    EXPECT_EQ(shared->LocalPeerState(), PeerState::Unknown);
    EXPECT_TRUE(shared->LatestPeerPoses().empty());
    shared = nullptr;
    Step();
    EXPECT_FALSE(players.Current());
    // Whoever is asked for it before the sessions are there says so.
    HeardLines log;
    eyes = nullptr;
    Step();
    desk.Scope.Get<RemoteConnection>().Send(ARNetworkingInitMessage());
    Step();
    EXPECT_EQ(log,
              std::vector<std::string>{"A message of the remote link: ARSession must be constructed first!"});
}

TEST_F(RemoteSessionTest, ADeskThatBeginsAnewIsNotEndedByWhatItLeftBehind) {
    auto& link = desk.Scope.Get<RemoteConnection>();
    // These three messages play an earlier desk that vanished without ending anything. The last
    // builds on the networking begun by the second, so their order counts.
    const Guid left = Guid::New();
    link.Send(ARSessionInitMessage{left});
    link.Send(NetworkingInitMessage{.StageIdentifier = left});
    link.Send(ARNetworkingInitMessage{.ConstructFromExistingNetworking = true, .StageIdentifier = left});
    Step();
    const Own<DeskARSession> eyes(new DeskARSession(desk.Scope));
    const auto [networking, shared] = EditorARNetworking::Open(desk.Scope, *eyes);
    Step();
    // Both ends must now hold the new pair: the leftovers neither stay current on the phone nor
    // take the new networking down with them.
    EXPECT_EQ(desk.Scope.Get<ARNetworking>().Current(), shared.get());
    ASSERT_TRUE(phone.Scope.Get<PlayerARNetworking>().Current());
    EXPECT_EQ(phone.Scope.Get<PlayerARNetworking>().Current()->ARSession().StageIdentifier,
              eyes->StageIdentifier);
}
