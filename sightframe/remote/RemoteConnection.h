#pragma once

#include <list>

#include "sightframe/networking/MultipeerNetworking.h"

namespace Sightframe {

enum class RemoteDeviceRole : uint8_t { None, Application, Remote };
constexpr std::string_view WireName(RemoteDeviceRole) { return "Sightframe.Remote.RemoteDeviceRole"; }
enum class RemoteConnectionState : uint8_t { None, Initialized, Connecting, Connected };
constexpr std::string_view WireName(RemoteConnectionState) {
    return "Sightframe.Remote.RemoteConnectionState";
}
enum class RemoteConnectionError : uint8_t { None, ConnectionError };
constexpr std::string_view WireName(RemoteConnectionError) {
    return "Sightframe.Remote.RemoteConnectionError";
}

struct RemoteConnectionStatus {
    RemoteConnectionState State = RemoteConnectionState::None;
    RemoteConnectionError Error = RemoteConnectionError::None;
};
using DeviceHandle = Peer;

// A way between a desk, where an app runs, and the phone that sees and speaks for it.
class IRemoteConnectionCompat {
public:
    // The tag of a message, whole or as a short one, with what it holds.
    struct Tag {
        std::optional<Guid> whole;
        uint32_t hash;
    };
    using Hear = std::function<void(const Tag& tag, BytesView body)>;

    virtual ~IRemoteConnectionCompat() = default;
    virtual bool IsReady() const = 0;      // this side is there
    virtual bool IsConnected() const = 0;  // and so is the other
    virtual std::string DeviceGroupIdentifier() const = 0;
    virtual std::optional<DeviceHandle> LocalDevice() const = 0;
    virtual std::vector<DeviceHandle> Devices() const = 0;  // of the group, this one among them
    virtual RemoteDeviceRole GetRoleOfDevice(const DeviceHandle&) const { return RemoteDeviceRole::None; }
    virtual RemoteConnectionStatus Status() const = 0;
    virtual float TargetFramerate() const = 0;  // of the pictures that it can carry

    virtual void Connect(const std::string& groupName) = 0;
    virtual void Disconnect() = 0;
    virtual void Send(const Guid& tag, const Bytes& body) = 0;
};

// The link between a desk and a phone. Each message is a record with an ID; those of several sessions are
// told apart by their stages. What is said before the other side is there waits.
class RemoteConnection : public Service {
public:
    enum class Version : int32_t {
        None,
        RemoteConnectionV1,
        RemoteConnectionV2Proto,
        RemoteConnectionV2,
        Default = 3
    };
    friend constexpr std::string_view WireName(Version) {
        return "Sightframe.Remote.RemoteConnection+Version";
    }
    enum class ConnectionMethod : int32_t { USB, Internet };
    friend constexpr std::string_view WireName(ConnectionMethod) {
        return "Sightframe.Remote.RemoteConnection+ConnectionMethod";
    }

    HandlerList<> OnInit;  // now there is somebody to register with

    // In place of an earlier one, whose listeners are dropped.
    void Init(Version version);
    void InitIfNone(Version version);
    void InitIfNone(ConnectionMethod method);
    void Connect(const std::string& pin);
    void Disconnect();

    bool IsReady() const { return _transport && _transport->IsReady(); }
    bool IsConnected() const { return _transport && _transport->IsConnected(); }
    std::string Secret() const { return _transport ? _transport->DeviceGroupIdentifier() : ""; }
    std::string ConnectionID() const {
        const auto device = LocalDevice();
        return device ? device->Identifier.ToString() : "";
    }
    std::optional<DeviceHandle> LocalDevice() const {
        return _transport ? _transport->LocalDevice() : std::nullopt;
    }
    std::vector<DeviceHandle> Devices() const {
        return _transport ? _transport->Devices() : std::vector<DeviceHandle>();
    }
    RemoteConnectionStatus Status() const {
        return _transport ? _transport->Status() : RemoteConnectionStatus();
    }
    // Only RemoteConnectionV2 gives roles.
    RemoteDeviceRole GetRoleOfDevice(const DeviceHandle& device) const {
        return _transport ? _transport->GetRoleOfDevice(device) : RemoteDeviceRole::None;
    }
    std::optional<DeviceHandle> GetDeviceWithRole(RemoteDeviceRole role) const;
    Version CurrentVersion() const { return _version; }
    float TargetFramerate() const { return _transport ? _transport->TargetFramerate() : 0; }

    // A message that only tells the newest of something takes the place of one that still waits:
    //   static constexpr bool kOnlyNewest = true;
    template <class Message>
    void Send(const Message& message, const Guid& stage = {}) {
        SendBytes(
            Combine(Message::ID, stage), SerializeToArray(message), requires { Message::kOnlyNewest; });
    }
    // As long as the owner lives and there is no other connection. Nothing happens before Init.
    template <class Message, class O>
    void Register(O& owner, std::function<void(const Message&)> take, const Guid& stage = {}) {
        Listen(owner, Combine(Message::ID, stage), Message::kName, [take = std::move(take)](BytesView body) {
            const auto message = DeserializeFromArray<Message>(body);
            if (!message) throw StreamError("Invalid message payload for ID");
            take(*message);
        });
    }

    void OnUpdate() override;
    void OnQuit() override { _transport = nullptr; }
    void OnDestroy() override { _transport = nullptr; }

private:
    struct Waiting {
        Guid tag;
        Bytes body;
    };
    struct Listener {
        Guid tag;
        std::string_view type;
        HandlerList<BytesView> handlers;
    };
    void Listen(Owner& owner, const Guid& tag, std::string_view type, std::function<void(BytesView)> take);
    void SendBytes(const Guid& tag, Bytes body, bool onlyNewest);
    void TryClearBuffer();
    void Deliver(const IRemoteConnectionCompat::Tag& tag, BytesView body);

    std::unique_ptr<IRemoteConnectionCompat> _transport;
    Version _version = Version::None;
    std::list<Listener> _listeners;
    std::deque<Waiting> _waiting;
    size_t _waitingBytes = 0;
};

}  // namespace Sightframe
