/*
 * Carries the messages of RemoteConnection over a peer session, in three ways. Session joins and
 * leaves a group, tracks the status and passes incoming data to Receive; each subclass settles how
 * Send packs the tag, how Receive unpacks it for _hear, and who is addressed. Both ends need the
 * same version, since the formats and the group names differ. MakeTransport picks the class.
 */
#include "sightframe/remote/Transports.h"

#include "engine/core/Log.h"
#include "sightframe/networking/NativeMultipeerNetworking.h"

namespace Sightframe {
namespace {

// 8388608 bytes, twice what RemoteConnection lets wait.
constexpr size_t kMostBytes = 8 << 20;  // pictures are large

// A session of its own, which nobody else in the app learns of.
class Session : public IRemoteConnectionCompat {
public:
    Session(Container& scope, Hear hear, std::string prefix = "")
        : _hear(std::move(hear)),
          _prefix(std::move(prefix)),
          _session(scope, ServerConfiguration::ARBE(), Guid::New(), false) {
        _session.MostBytes = kMostBytes;
        // Whoever kept the group has gone: somebody else will.
        _session.ConnectionDidFailWithError.Add(_session, [this] {
            // A failure before the session is connected ends the attempt and shows as an error.
            // Later it leaves and joins the same group again.
            if (!_session.Connected()) {
                _status = {RemoteConnectionState::Initialized, RemoteConnectionError::ConnectionError};
                return;
            }
            _session.Leave();
            _session.Join(ToBytes(_prefix + _group));
        });
        _session.DidReceiveDataFromPeer.Add(_session, [this](auto&, uint32_t tag, const Bytes& data,
                                                             const Peer& peer) { Receive(tag, data, peer); });
    }

    bool IsReady() const override { return _session.Connected(); }
    bool IsConnected() const override { return IsReady() && !_session.Peers().empty(); }
    std::string DeviceGroupIdentifier() const override { return _group; }
    std::optional<DeviceHandle> LocalDevice() const override { return _session.Self(); }
    std::vector<DeviceHandle> Devices() const override {
        std::vector<DeviceHandle> devices = _session.Peers();
        if (_session.Connected()) devices.push_back(*_session.Self());
        return devices;
    }
    RemoteConnectionStatus Status() const override {
        // Connected means in the group, even alone. Whether the other side is there is told by
        // IsConnected.
        return _session.Connected() ? RemoteConnectionStatus{RemoteConnectionState::Connected} : _status;
    }
    void Connect(const std::string& groupName) override {
        // Kept for the failure handler, which joins again by this name; Disconnect leaves it as it
        // is.
        _group = groupName;
        _status = {RemoteConnectionState::Connecting};
        _session.Join(ToBytes(_prefix + groupName));
    }
    void Disconnect() override {
        if (_session.Connected()) _session.Leave();
        _status = {RemoteConnectionState::Initialized};
    }

protected:
    virtual void Receive(uint32_t tag, const Bytes& data, const Peer& sender) = 0;

    const Hear _hear;
    const std::string _prefix;  // of the session's name, so that each kind is among its own
    NativeMultipeerNetworking _session;
    std::string _group;

private:
    RemoteConnectionStatus _status{RemoteConnectionState::Initialized};  // while it isn't connected
};

// The cable between a desk and a device. It is always plugged in.
class RemoteConnectionV1 : public Session {
public:
    RemoteConnectionV1(Container& scope, Hear hear) : Session(scope, std::move(hear)) {
        // The PIN plays no part: both ends meet in one fixed group, joined at once. The base
        // method is named because this class's own Connect does nothing.
        Session::Connect("Sightframe cable");
    }
    bool IsReady() const override { return true; }
    // Session::IsConnected asks the overridden IsReady, which is true here, so the session's own
    // state is checked as well.
    bool IsConnected() const override { return Session::IsReady() && Session::IsConnected(); }
    float TargetFramerate() const override { return 30; }
    void Connect(const std::string&) override {}
    void Send(const Guid& tag, const Bytes& body) override {
        // One fixed short tag serves for whatever is sent; the message's own tag travels whole
        // inside the record.
        _session.BroadcastData(kGlobalMessageGuid.Hash(),
                               SerializeToArray(RemoteMessage{body, ToBytes(tag.Bytes())}),
                               TransportType::ReliableOrdered);
    }

private:
    static constexpr Guid kGlobalMessageGuid = "235da759-52e0-4542-adb5-226e1b994328"_guid;
    void Receive(uint32_t, const Bytes& data, const Peer&) override {
        const auto message = DeserializeFromArray<RemoteMessage>(data);
        // An unreadable record and an unreadable ID both leave the tag empty and end in the throw,
        // before Contents is touched.
        const auto tag = message ? Guid::From(AsChars(message->ID)) : std::nullopt;
        if (!tag) throw StreamError("A message of the remote link has no tag.");
        _hear({tag, tag->Hash()}, message->Contents);
    }
};

// Everybody hears everything, and tags are short.
class ProtoRemoteConnection : public Session {
public:
    using Session::Session;
    float TargetFramerate() const override { return 1; }
    void Send(const Guid& tag, const Bytes& body) override {
        // Only the hash goes along, so the receiver compares hashes and tells equal ones apart by
        // type.
        _session.BroadcastData(tag.Hash(), body, TransportType::ReliableOrdered);
    }

private:
    void Receive(uint32_t tag, const Bytes& data, const Peer&) override { _hear({{}, tag}, data); }
};

// Two of those who know the PIN have a role each, and speak only with each other. Who has opened the group is
// the application; it says who is its remote.
class RemoteConnectionV2 : public Session {
public:
    // With the prefix the PIN KOLIBR joins "RemoteConnectionV2 KOLIBR", while
    // ProtoRemoteConnection joins "KOLIBR".
    RemoteConnectionV2(Container& scope, Hear hear) : Session(scope, std::move(hear), "RemoteConnectionV2 ") {
        _session.DidAddPeer.Add(_session, [this] { Appoint(); });
        _session.DidRemovePeer.Add(_session, [this] { Appoint(); });
        _session.DidUpdatePersistentKeyValue.Add(
            _session, [this](auto&, const std::string& key, const Bytes& value) {
                // The host's choice reaches the others as a stored value; other keys and
                // unreadable ids are ignored.
                if (const auto id = Guid::From(AsChars(value)); id && key == kRemote) _remote = Peer{*id};
            });
    }
    RemoteDeviceRole GetRoleOfDevice(const DeviceHandle& device) const override {
        // Someone who has left has no role, even while _remote still names them.
        if (device != _session.Self() && !std::ranges::count(_session.Peers(), device))
            return RemoteDeviceRole::None;
        return device == _session.Host() ? RemoteDeviceRole::Application
               : device == _remote       ? RemoteDeviceRole::Remote
                                         : RemoteDeviceRole::None;
    }
    bool IsReady() const override {
        // Being in the group isn't enough: a third device with the PIN has no role and isn't
        // ready. Self() is read only after the check for a connection.
        return Session::IsReady() && GetRoleOfDevice(*_session.Self()) != RemoteDeviceRole::None;
    }
    bool IsConnected() const override { return IsReady() && Other(); }
    float TargetFramerate() const override { return 12; }
    void Send(const Guid& tag, const Bytes& body) override {
        const std::optional<Peer> other = Other();
        if (!other) throw std::logic_error("Unknown destination, remote connection not ready.");
        // The 16 bytes of the tag lead, so a body of 100 bytes makes a message of 116. Receive
        // takes them off again.
        Bytes message = ToBytes(tag.Bytes());
        message.insert(message.end(), body.begin(), body.end());
        _session.SendDataToPeer(0, message, *other, TransportType::ReliableOrdered);
    }

private:
    static constexpr std::string_view kRemote = "Remote";

    std::optional<Peer> Other() const {
        // The host looks to its remote, the rest to the host. A partner that is no longer among
        // the peers counts as none.
        const std::optional<Peer> other = _session.IsHost() ? _remote : _session.Host();
        return other && std::ranges::count(_session.Peers(), *other) ? other : std::nullopt;
    }
    void Appoint() {
        // Only the host appoints, and only when the place is free. With B as remote and C waiting,
        // C gets the place once B has gone.
        if (!_session.IsHost() || Other() || _session.Peers().empty()) return;
        _remote = _session.Peers().front();
        _session.StorePersistentKeyValue(std::string(kRemote), ToBytes(_remote->Identifier.Bytes()));
    }
    void Receive(uint32_t, const Bytes& data, const Peer& sender) override {
        if (sender != Other()) return;
        ByteReader in(data);
        const Guid tag = *Guid::From(AsChars(in.Take(16)));
        _hear({tag, tag.Hash()}, in.Rest());
    }

    std::optional<Peer> _remote;
};

}  // namespace

std::unique_ptr<IRemoteConnectionCompat> MakeTransport(RemoteConnection::Version version, Container& scope,
                                                       IRemoteConnectionCompat::Hear hear) {
    switch (version) {
        case RemoteConnection::Version::RemoteConnectionV1:
            return std::make_unique<RemoteConnectionV1>(scope, std::move(hear));
        case RemoteConnection::Version::RemoteConnectionV2Proto:
            return std::make_unique<ProtoRemoteConnection>(scope, std::move(hear));
        case RemoteConnection::Version::RemoteConnectionV2:
            return std::make_unique<RemoteConnectionV2>(scope, std::move(hear));
        // None ends here. Default has the value of RemoteConnectionV2, 3, and so needs no case of
        // its own.
        default:
            throw std::out_of_range("There is no such version of the remote connection: " +
                                    std::to_string(static_cast<int>(version)));
    }
}

}  // namespace Sightframe
