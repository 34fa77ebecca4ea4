/*
 * Runs a desk, a phone and a third device in one process and checks the remote link from both
 * ends. The fixture's Connect gives desk and phone the same version and PIN, and Step runs the
 * loop so that messages can arrive before a check. The desk's multipeer session is only a front:
 * the phone holds the matching one, found by its stage.
 */
#include <gtest/gtest.h>

#include "sightframe/kit/Install.h"
#include "sightframe/networking/tests/Devices.h"
#include "sightframe/remote/EditorMultipeerNetworking.h"
#include "sightframe/remote/Install.h"
#include "sightframe/remote/NetworkingMessages.h"
#include "sightframe/remote/PlayerMultipeerNetworking.h"

using namespace Sightframe;
using Version = RemoteConnection::Version;

namespace {

struct RemoteTest : testing::Test {
    RemoteTest() {
        for (TestDevice* end : {&desk, &phone}) InstallRemoteConnection(end->Scope);
        // Only the phone gets these, as it holds the sessions for the desk.
        InstallKit(phone.Scope);
        InstallPlayers(phone.Scope);
    }
    // Twelve frames of 0.02 each advance the loop by 0.24.
    void Step(int frames = 12) {
        while (frames-- > 0) loop.Step(0.02);
    }
    RemoteConnection& Link(TestDevice& end) { return end.Scope.Get<RemoteConnection>(); }
    void Connect(Version version) {
        // The desk goes first and so opens the group, which makes it the application in
        // RemoteConnectionV2.
        for (TestDevice* end : {&desk, &phone}) {
            Link(*end).Init(version);
            Link(*end).Connect("KOLIBR");
        }
        Step();
    }

    // Loop and hall are declared before the devices that use them, so they are destroyed after
    // them.
    FrameLoop loop;
    Orvex::StandIns::PeerHall hall;
    TestDevice desk{loop, hall, "Desk"}, phone{loop, hall, "Phone"}, ann{loop, hall, "Ann"};
};

}  // namespace

TEST_F(RemoteTest, ADeskTakesPartThroughAPhone) {
    // The same steps run with each version; Init replaces the link of the round before.
    for (const auto version :
         {Version::RemoteConnectionV1, Version::RemoteConnectionV2Proto, Version::RemoteConnectionV2}) {
        SCOPED_TRACE(int(version));
        Connect(version);
        EXPECT_TRUE(Link(desk).IsConnected() && Link(phone).IsConnected());
        std::string told;
        const Guid stage = "00000000-0000-0000-0000-000000000001"_guid;
        auto session =
            std::make_unique<EditorMultipeerNetworking>(desk.Scope, ServerConfiguration::ARBE(), stage);
        session->DidReceiveDataFromPeer.Add([&](auto&, uint32_t tag, const Bytes& data, const Peer& from) {
            // The sender is Ann herself, not the phone that passes her data on.
            EXPECT_EQ(from, ann.Id());
            told += std::to_string(tag) + ToText(data);
        });
        session->DidUpdatePersistentKeyValue.Add([&](auto&, const std::string& key, auto&) { told += key; });
        session->Join(ToBytes("yard"));
        ann.Open().Join(ToBytes("yard"));
        ann.Session->DidReceiveDataFromPeer.Add(
            [&](auto&, uint32_t, const Bytes& data, auto&) { told += "Ann hears " + ToText(data); });
        Step();
        EXPECT_TRUE(session->Connected());
        // Just one of the two is the host, whichever it is.
        EXPECT_EQ(session->IsHost(), session->Host() != ann.Id());
        // The phone in between doesn't show as a peer.
        EXPECT_EQ(session->Peers(), std::vector{ann.Id()});
        EXPECT_EQ(session->ToString(8), "StageID: 00000000");
        ann.Session->BroadcastData(7, ToBytes("hi"), TransportType::ReliableOrdered);
        Step();
        // The exchange empties told, so the next check sees only what is new.
        EXPECT_EQ(std::exchange(told, {}), "7hi");
        session->BroadcastData(7, ToBytes("ho"), TransportType::ReliableOrdered);
        Step();
        EXPECT_EQ(std::exchange(told, {}), "Ann hears ho");
        session->StorePersistentKeyValue("weather", ToBytes("sun"));
        Step();
        EXPECT_EQ(std::exchange(told, {}), "weather");

        session->Leave();
        Step();
        EXPECT_FALSE(session->Connected());
        EXPECT_TRUE(ann.Session->Peers().empty());
        auto& players = phone.Scope.Get<PlayerMultipeerNetworking>();
        // Leaving keeps the phone's player; it goes only when the desk's session is destroyed.
        EXPECT_TRUE(players.Find(stage));
        session = nullptr;
        Step();
        EXPECT_FALSE(players.Find(stage));
    }
}

TEST_F(RemoteTest, MessagesWaitForTheOtherSide) {
    std::string got;
    // No transport yet, so this waits in the queue until Connect.
    Link(desk).Send(NetworkingJoinMessage{ToBytes("a")});
    // Without effect, as Listen does nothing before Init: its words must not show up below.
    Link(phone).Register<NetworkingJoinMessage>(phone.Spawner(), [&](const auto&) { got += "too early"; });
    // OnInit runs inside Init, in time for what has waited.
    Link(phone).OnInit.Add([&] {
        Link(phone).Register<NetworkingJoinMessage>(
            phone.Spawner(), [&](const auto& message) { got += ToText(message.Metadata); });
        Link(phone).Register<NetworkingDidRemovePeerMessage>(phone.Spawner(),
                                                             [&](const auto&) { got += "-"; });
        Link(phone).Register<NetworkingDidUpdatePersistentKeyValueMessage>(phone.Spawner(),
                                                                           [&](const auto&) { got += "="; });
    });
    Link(desk).Send(NetworkingJoinMessage{ToBytes("b")});
    EXPECT_EQ(Link(desk).Secret() + Link(desk).ConnectionID(), "");
    EXPECT_EQ(Link(desk).TargetFramerate(), 0);
    Connect(Version::RemoteConnectionV2Proto);
    // Both arrive, in the order they were sent.
    EXPECT_EQ(std::exchange(got, {}), "ab");
    EXPECT_EQ(Link(desk).Secret(), "KOLIBR");
    EXPECT_EQ(Link(desk).TargetFramerate(), 1);

    // These two have the same short tag.
    EXPECT_EQ(NetworkingDidRemovePeerMessage::ID.Hash(),
              NetworkingDidUpdatePersistentKeyValueMessage::ID.Hash());
    // Sent in the opposite order to their registration, so "=-" shows that the type decides, not
    // the first listener with the hash.
    Link(desk).Send(NetworkingDidUpdatePersistentKeyValueMessage());
    Link(desk).Send(NetworkingDidRemovePeerMessage());
    Step();
    EXPECT_EQ(got, "=-");
    EXPECT_THROW(Link(desk).Init(Version::None), std::out_of_range);
    // Init had already dropped the old transport when it threw.
    EXPECT_FALSE(Link(desk).IsReady());
}

TEST_F(RemoteTest, OnlyTwoOfAGroupSpeakWithEachOther) {
    InstallRemoteConnection(ann.Scope);
    Connect(Version::Default);
    Link(ann).InitIfNone(RemoteConnection::ConnectionMethod::Internet);
    EXPECT_EQ(Link(ann).CurrentVersion(), Version::RemoteConnectionV2);
    // A link is there already, so the USB choice changes nothing.
    Link(ann).InitIfNone(RemoteConnection::ConnectionMethod::USB);
    EXPECT_EQ(Link(ann).CurrentVersion(), Version::RemoteConnectionV2);
    Link(ann).Connect("KOLIBR");
    std::string got;
    for (TestDevice* end : {&phone, &ann})
        Link(*end).Register<NetworkingJoinMessage>(end->Spawner(),
                                                   [&got, end](const auto&) { got += end->Name; });
    // Ann knows the PIN and listens too, but the desk sends to its remote alone.
    Link(desk).Send(NetworkingJoinMessage());
    Step();
    EXPECT_EQ(got, "Phone");
    EXPECT_FALSE(Link(ann).IsReady());
    // In the group, though without a role.
    EXPECT_EQ(Link(ann).Status().State, RemoteConnectionState::Connected);
    // Two peers and Ann's own device.
    EXPECT_EQ(Link(ann).Devices().size(), 3);
    EXPECT_EQ(Link(ann).GetDeviceWithRole(RemoteDeviceRole::Application), Link(desk).LocalDevice());
    EXPECT_EQ(Link(ann).GetDeviceWithRole(RemoteDeviceRole::Remote), Link(phone).LocalDevice());
    // The remote leaves, and the desk as host appoints the next peer.
    Link(phone).Disconnect();
    Step();
    Link(desk).Send(NetworkingJoinMessage());
    Step();
    EXPECT_EQ(got, "PhoneAnn") << "who comes next takes the place";
    EXPECT_EQ(Link(desk).GetDeviceWithRole(RemoteDeviceRole::Remote), Link(ann).LocalDevice());
    EXPECT_EQ(Link(phone).Status().State, RemoteConnectionState::Initialized);
}

TEST_F(RemoteTest, APhoneRefusesWhatMakesNoSense) {
    Connect(Version::RemoteConnectionV2);
    const Guid stage = Guid::New();
    HeardLines log;
    ServerConfiguration secure = ServerConfiguration::ARBE();
    // The phone is to refuse this init, so no player appears for the stage.
    secure.SecureConnection = true;
    Link(desk).Send(NetworkingInitMessage{secure, stage});
    Step();
    EXPECT_FALSE(phone.Scope.Get<PlayerMultipeerNetworking>().Find(stage));
    Link(desk).Send(NetworkingInitMessage{.StageIdentifier = stage});
    Link(desk).Send(NetworkingJoinMessage{ToBytes("yard")}, stage);
    Link(desk).Send(NetworkingSendDataToPeersMessage{.Data = {1}, .TransportType = 9}, stage);
    Step();
    // Two refusals, the secure init and the transport type 9, make two lines; the session opened
    // in between goes on.
    ASSERT_EQ(log.size(), 2);
    EXPECT_TRUE(phone.Scope.Get<PlayerMultipeerNetworking>().Find(stage)->Connected());

    // Those of a desk that was killed don't stay for ever.
    std::vector<Guid> later(8);
    // Each new stage is kept in later as it is sent, to be looked up below.
    for (Guid& one : later) Link(desk).Send(NetworkingInitMessage{.StageIdentifier = one = Guid::New()});
    Step();
    // Eight newer stages have pushed the first out, and those eight remain.
    EXPECT_FALSE(phone.Scope.Get<PlayerMultipeerNetworking>().Find(stage));
    for (const Guid& one : later) EXPECT_TRUE(phone.Scope.Get<PlayerMultipeerNetworking>().Find(one));
}
