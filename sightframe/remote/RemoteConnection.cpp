/*
 * Sends tagged messages over a replaceable transport and hands incoming ones to listeners.
 * SendBytes queues a message while the other side isn't connected, and TryClearBuffer empties that
 * queue at the next update or before the next send. Init must come before Listen, which does
 * nothing without a transport; the queue needs no transport and outlives a change of it.
 */
#include "sightframe/remote/RemoteConnection.h"

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "sightframe/remote/Transports.h"

namespace Sightframe {

void RemoteConnection::Init(Version version) {
    if (auto* device = Scope().Find<Device>()) {
        device->SetStaysAwake(true);
        device->runsInBackground = true;
    }
    // The old transport ends before the new one is made. If MakeTransport throws, no transport is
    // left and the version stays None.
    _transport = nullptr;
    _listeners.clear();
    _version = Version::None;
    _transport =
        MakeTransport(version, Scope(), [this](const auto& tag, BytesView body) { Deliver(tag, body); });
    _version = version;
    // Last, as handlers may register here and Listen needs the transport.
    OnInit.Run();
}
void RemoteConnection::InitIfNone(Version version) {
    if (!_transport) Init(version);
}
void RemoteConnection::InitIfNone(ConnectionMethod method) {
    InitIfNone(method == ConnectionMethod::USB ? Version::RemoteConnectionV1 : Version::RemoteConnectionV2);
}
void RemoteConnection::Connect(const std::string& pin) {
    if (_transport) _transport->Connect(pin);
}
void RemoteConnection::Disconnect() {
    if (_transport) _transport->Disconnect();
}

std::optional<DeviceHandle> RemoteConnection::GetDeviceWithRole(RemoteDeviceRole role) const {
    for (const DeviceHandle& device : Devices())
        if (GetRoleOfDevice(device) == role) return device;
    return {};
}

void RemoteConnection::SendBytes(const Guid& tag, Bytes body, bool onlyNewest) {
    if (IsConnected()) {
        // What waited goes first, so the order of sending is kept.
        TryClearBuffer();
        return _transport->Send(tag, body);
    }
    if (onlyNewest)
        std::erase_if(_waiting, [&](const Waiting& older) {
            if (older.tag != tag) return false;
            _waitingBytes -= older.body.size();
            return true;
        });
    // 4 << 20 is 4194304 bytes. Past that the new message is dropped, not an older one.
    constexpr size_t kMost = 4 << 20;
    if (_waitingBytes + body.size() > kMost)
        return Log::Warning("A message of the remote link is lost: too many wait for the other side");
    _waitingBytes += body.size();
    _waiting.push_back({tag, std::move(body)});
}
void RemoteConnection::TryClearBuffer() {
    while (!_waiting.empty() && IsConnected()) {
        // Off the queue and the count before it is sent, so a Send that throws doesn't leave it to
        // be tried again.
        const Waiting next = std::move(_waiting.front());
        _waiting.pop_front();
        _waitingBytes -= next.body.size();
        _transport->Send(next.tag, next.body);
    }
}
void RemoteConnection::OnUpdate() { TryClearBuffer(); }

void RemoteConnection::Listen(Owner& owner, const Guid& tag, std::string_view type,
                              std::function<void(BytesView)> take) {
    if (!_transport) return;
    std::erase_if(_listeners, [](const Listener& listener) { return listener.handlers.Empty(); });
    // A tag that is already listed keeps the type it was first registered with.
    auto listener = std::ranges::find(_listeners, tag, &Listener::tag);
    if (listener == _listeners.end()) {
        listener = _listeners.emplace(_listeners.end());
        listener->tag = tag;
        listener->type = type;
    }
    listener->handlers.Add(owner, std::move(take));
}

// Two messages may have the same short tag: then their type tells whom it is for.
void RemoteConnection::Deliver(const IRemoteConnectionCompat::Tag& tag, BytesView body) {
    Log::Guard("A message of the remote link", [&] {
        const std::string type = TypeNameOf(body);
        for (Listener& listener : _listeners) {
            // A short tag can match several listeners, so the search goes on until the type fits
            // too.
            if (tag.whole ? listener.tag != *tag.whole : listener.tag.Hash() != tag.hash) continue;
            if (listener.type == type) return listener.handlers.Run(body);
        }
        // V1 passes on the whole tag with each message, so it can be read here.
        if (_version == Version::RemoteConnectionV1)
            Log::Warning("Message " + tag.whole->ToString() + " has no handlers.");
        else if (_version == Version::RemoteConnectionV2Proto)
            Log::Info("No receivers for tag.");
    });
}

}  // namespace Sightframe
