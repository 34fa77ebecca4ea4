/*
 * Checks sessions between simulated devices in one process: what they tell their listeners and in
 * which order, how misuse is answered, how clocks agree and what a configuration gives away. A
 * Diary subscribes to a session, a hub or an accessor and turns each event into a piece of text,
 * so a whole sequence can be compared at once. Messages to other devices arrive only when the loop
 * is stepped, whereas some local events are heard immediately.
 */
#include <gtest/gtest.h>

#include "sightframe/networking/MultipeerNetworkingAccessor.h"
#include "sightframe/networking/tests/Devices.h"

using namespace Sightframe;

namespace {

struct NetworkingTest : testing::Test {
    void Step(int frames = 2) {
        while (frames-- > 0) loop.Step(0.02);
    }
    // Both in one session, Ann as its host.
    void Meet() {
        // Ann joins first and so becomes the host. Open replaces a session that is already there,
        // and references into the old one end with it.
        ann.Open().Join(ToBytes("yard"));
        ben.Open().Join(ToBytes("yard"));
        Step();
    }

    FrameLoop loop;
    Orvex::StandIns::PeerHall hall;
    TestDevice ann{loop, hall, "Ann"}, ben{loop, hall, "Ben"};
};

// Writes down what a session, a hub or an accessor tells.
struct Diary {
    explicit Diary(NetworkingEvents& events) {
        // Each handler keeps a copy of this, and with it the address of the Diary, which therefore
        // must stay where it is while it listens.
        const auto write = [this](std::string line) { lines += line + "; "; };
        events.DidInitialize.Add(owner, [=] { write("there"); });
        events.DidConnect.Add(owner, [=](auto& session) { write(session.IsHost() ? "host" : "guest"); });
        events.WillDisconnect.Add(owner, [=] { write("leaves"); });
        events.WillDeinitialize.Add(owner, [=] { write("ends"); });
        events.ConnectionDidFailWithError.Add(
            owner, [=](auto&, uint32_t code) { write("fails " + std::to_string(code)); });
        events.DidReceiveDataFromPeer.Add(owner, [=](auto&, uint32_t tag, const Bytes& data, auto&) {
            write(std::to_string(tag) + ToText(data));
        });
        events.DidReceiveDataFromPeerWithProtocol.Add(owner, [=](auto&, const DataInfo& info, auto&) {
            write("by " + std::to_string(int(info.transportType)));
        });
        events.DidAddPeer.Add(owner, [=] { write("+"); });
        events.DidRemovePeer.Add(owner, [=] { write("-"); });
        events.DidUpdatePersistentKeyValue.Add(owner, [=](auto&, const std::string& key, const Bytes& value) {
            write(key + "=" + ToText(value));
        });
    }
    // Empties the text as well, so each comparison covers just what came since the last one.
    std::string Take() { return std::exchange(lines, {}); }
    std::string lines;
    // Declared after lines and so destroyed first, which ends the listening before the text goes.
    Owner owner;
};

}  // namespace

TEST_F(NetworkingTest, SessionsTellWhatHappens) {
    Diary hub(ann.Scope.Get<MultipeerNetworking>());
    ann.Open();
    EXPECT_EQ(hub.Take(), "there; ");
    Diary told(*ann.Session);
    EXPECT_EQ(told.Take(), "there; ");
    ann.Session->Join(ToBytes("yard"));
    Step();
    EXPECT_EQ(told.Take(), "host; ");
    ann.Session->StorePersistentKeyValue("weather", ToBytes("sun"));
    Step();
    ben.Open().Join(ToBytes("yard"));
    Step();
    Diary bens(*ben.Session);
    // Being there and being connected are repeated for a late listener; Ann's presence and the
    // stored weather, which came earlier, are not.
    EXPECT_EQ(bens.Take(), "there; guest; ") << "late listeners hear what is so already";
    EXPECT_EQ(told.Take(), "weather=sun; +; ");
    EXPECT_EQ(ben.Session->Peers(), std::vector{ann.Id()});
    EXPECT_EQ(ben.Session->Host(), ann.Id());

    // With true the sender gets its own message too, at once and without the note about the
    // transport. Ann hears it only after a step.
    ben.Session->BroadcastData(7, ToBytes("hi"), TransportType::ReliableUnordered, true);
    EXPECT_EQ(bens.Take(), "7hi; ");
    Step();
    EXPECT_EQ(told.Take(), "7hi; by 3; ");
    // An empty list of peers means nobody, not everybody.
    ben.Session->SendDataToPeers(7, ToBytes("hi"), {}, TransportType::ReliableOrdered);
    Step();
    EXPECT_EQ(told.Take(), "");

    ben.Session->Leave();
    Step();
    EXPECT_EQ(bens.Take(), "leaves; ");
    EXPECT_TRUE(ben.Session->Peers().empty());
    EXPECT_EQ(ben.Session->Self(), ben.Id());
    EXPECT_EQ(told.Take(), "-; ");
    ben.Session->Join(ToBytes("yard"));
    Step();
    // Stored values belong to the session, so Ben gets the weather again when he returns.
    EXPECT_EQ(bens.Take(), "guest; +; weather=sun; ");
    ben.Session = nullptr;
    EXPECT_EQ(bens.Take(), "ends; ");
    // The hub has repeated all of Ann's session since its beginning. Ben's last departure is
    // missing because no frame has passed since.
    EXPECT_EQ(hub.Take(), "host; weather=sun; +; 7hi; by 3; -; +; ");
}

// Each wrong call adds one line and changes nothing, so the lines match the calls in order. The
// one proper join in between is silent.
TEST_F(NetworkingTest, MisuseIsSaidAndIgnored) {
    HeardLines log;
    auto& session = ann.Open();
    session.Leave();
    session.BroadcastData(1, ToBytes("hi"), TransportType::ReliableOrdered);
    session.Join(ToBytes("yard"));
    Step();
    session.Join(ToBytes("yard"));
    session.Join(ToBytes("field"));
    session.Leave(ToBytes("field"));
    session.BroadcastData(1, {}, TransportType::ReliableOrdered);
    EXPECT_TRUE(session.Connected());
    EXPECT_EQ(
        log,
        (std::vector<std::string>{
            "Sightframe: Cannot leave a multipeer networking session that is not connected.",
            "Sightframe: Cannot send data through a multipeer networking session that is not connected.",
            "Sightframe: Already joined this session.",
            "Sightframe: Already connected to a different session.",
            "Sightframe: Cannot leave a multipeer networking session with different metadata than the one "
            "currently connected to. Connected to yard, but tried to leave field",
            "Sightframe: Cannot send empty data array."}));
    ServerConfiguration secure = ServerConfiguration::ARBE();
    secure.SecureConnection = true;
    EXPECT_THROW(NativeMultipeerNetworking(ann.Scope, secure), std::invalid_argument);
}

TEST_F(NetworkingTest, NobodyIsThereTwice) {
    ann.Open().Join(ToBytes("yard"));
    // The id is a hash of the name, so a second Ann has the same id as the first and is turned
    // away with code 2.
    TestDevice other(loop, hall, "Ann");
    Diary told(other.Open());
    other.Session->Join(ToBytes("yard"));
    Step();
    EXPECT_EQ(told.lines, "there; fails 2; ");
    EXPECT_FALSE(other.Session->Connected());
}

TEST_F(NetworkingTest, AllAgreeOnTheTime) {
    loop.Step(3);
    ann.Open();
    const ICoordinatedClock& clock = ann.Session->CoordinatedClock();
    EXPECT_EQ(clock.SyncStatus(), CoordinatedClockTimestampQuality::Syncing);
    Meet();
    // Meet has opened Ann's session anew, so the clock taken above no longer exists and must be
    // fetched again.
    const ICoordinatedClock &anns = ann.Session->CoordinatedClock(), &bens = ben.Session->CoordinatedClock();
    EXPECT_EQ(bens.SyncStatus(), CoordinatedClockTimestampQuality::Stable);
    EXPECT_NEAR(double(anns.CurrentCorrectedTime()), double(bens.CurrentCorrectedTime()), 500);
    const int64_t before = anns.CurrentCorrectedTime();
    loop.Step(1);
    // The loop moves by seconds and the clock counts milliseconds: a step of 1 gives about 1000.
    EXPECT_NEAR(double(anns.CurrentCorrectedTime() - before), 1000, 1);

    DateTime::StopClock(DateTime{Ticks(9'999'000)});
    // There are 10000 ticks to a millisecond, so 9999000 make 999.9, and the fraction is dropped.
    EXPECT_EQ(LocalCoordinatedClock().CurrentCorrectedTime(), 999);
    DateTime::StopClock({});
}

TEST_F(NetworkingTest, CallbacksOfNewSessionsComeInOrder) {
    auto& hub = ann.Scope.Get<MultipeerNetworking>();
    std::string called;
    Owner owner;
    auto gone = std::make_unique<Owner>();
    const auto add = [&](int32_t order) {
        hub.RegisterDidInitializeCallback(
            owner, [&, order](auto&) { called += std::to_string(order) + " "; }, order);
    };
    add(5), add(INT32_MIN), add(0);
    // Its owner is gone before a session begins, so this callback must never run.
    hub.RegisterDidInitializeCallback(*gone, [&](auto&) { called += "gone "; });
    gone = nullptr;
    Step();
    EXPECT_EQ(called, "");
    ann.Open();
    const NativeMultipeerNetworking second(ann.Scope);
    // Opening a session does not call back directly; the calls wait for the next frame, which lets
    // them be sorted.
    EXPECT_EQ(called, "");
    Step();
    // The order number counts across sessions: each callback runs for both of them before the one
    // with the next higher number.
    EXPECT_EQ(called, "-2147483648 -2147483648 0 0 5 5 ");
    called.clear();
    // Registered after both sessions began, it is still called, but just for the one it names.
    hub.RegisterDidInitializeCallback(
        owner, [&](auto& session) { called += &session == ann.Session.get() ? "Ann's" : "?"; }, 0,
        ann.Session.get());
    Step();
    EXPECT_EQ(called, "Ann's");
}

TEST_F(NetworkingTest, AnAccessorFollowsItsSession) {
    MultipeerNetworkingAccessor accessor;
    Diary told(accessor);
    accessor.Unbind();
    Meet();
    // Binding late repeats what already holds, so the diary hears of the session and of Ann being
    // its host.
    accessor.Bind(*ann.Session);
    EXPECT_EQ(told.Take(), "there; host; ");
    EXPECT_THROW(accessor.Bind(*ben.Session), std::logic_error);
    EXPECT_EQ(accessor.Networking(), ann.Session.get());
    accessor.Unbind();
    // Ann's session loses a peer here, but the accessor is unbound and tells nothing of it.
    ben.Session->Leave();
    Step();
    EXPECT_EQ(told.Take(), "");
    accessor.Bind(*ben.Session);
    EXPECT_EQ(told.Take(), "there; ");
    ben.Session = nullptr;
    EXPECT_EQ(told.Take(), "ends; ");
    // The end of a session releases the accessor by itself, without a call of Unbind.
    EXPECT_FALSE(accessor.Networking());
}

TEST(ServerConfigurationTest, TellsOneAddress) {
    const auto standard = ServerConfiguration::ARBE();
    EXPECT_EQ(standard.HeartbeatFrequency, 1000);
    EXPECT_EQ(standard.GetTCPEndpoint(), ServerConfiguration::ARBEDomainName);
    EXPECT_FALSE(standard.ClientMetadata);
    EXPECT_EQ((ServerConfiguration{.TCPEndpoint = IPEndPoint{"192.0.2.10", 6000}}).GetTCPEndpoint(),
              "192.0.2.10:6000");
    // An IPv6 address has colons of its own, so brackets set it apart from the port.
    EXPECT_EQ((ServerConfiguration{.TCPEndpoint = IPEndPoint{"::1", 6000}}).GetTCPEndpoint(), "[::1]:6000");
}

TEST(ServerConfigurationTest, SecretsDoNotTravel) {
    ServerConfiguration configuration = ServerConfiguration::ARBE();
    configuration.ClientSecretKey = "hush";
    configuration.AuthToken = "hush";
    configuration.ClientPublicKey = "open";
    const Bytes bytes = SerializeToArray(configuration);
    // Looks through the raw bytes, so a secret would be found in whatever field it was written.
    EXPECT_EQ(AsChars(bytes).find("hush"), std::string_view::npos);
    const auto read = DeserializeFromArray<ServerConfiguration>(bytes);
    EXPECT_EQ(read->ClientPublicKey, "open");
    EXPECT_EQ(read->GetTCPEndpoint(), configuration.GetTCPEndpoint());
    configuration.TCPEndpoint = IPEndPoint{"192.0.2.10", 6000};
    // The address survives the trip above in its standard form, but one set as IP and port cannot
    // be written and raises a failure.
    EXPECT_THROW(SerializeToArray(configuration), StreamError);
}
