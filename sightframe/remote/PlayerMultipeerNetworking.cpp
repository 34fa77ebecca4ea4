#include "sightframe/remote/PlayerMultipeerNetworking.h"

#include "engine/core/Log.h"
#include "sightframe/remote/NetworkingMessages.h"

namespace Sightframe {

void PlayerMultipeerNetworking::OnCreate() {
    _link->OnInit.Add(*this, [this] {
        _link->Register<NetworkingInitMessage>(
            *this, [this](const auto& asked) { Begin(asked.Configuration, asked.StageIdentifier); });
    });
}

NativeMultipeerNetworking* PlayerMultipeerNetworking::Find(const Guid& stageIdentifier) const {
    for (const auto& session : _sessions)
        if (session->native.StageIdentifier == stageIdentifier) return &session->native;
    return nullptr;
}

void PlayerMultipeerNetworking::Begin(const ServerConfiguration& configuration, const Guid& stage) {
    constexpr size_t kMost = 8;
    End(stage);
    if (_sessions.size() == kMost) End(_sessions.front()->native.StageIdentifier);  // its desk may be gone
    Session& session = *_sessions.emplace_back(std::make_unique<Session>(Scope(), configuration, stage));
    Obey(session);
    Report(session);
    AnyDidInitialize.Run(session.native);
}

void PlayerMultipeerNetworking::End(const Guid& stage) {
    const auto found = std::ranges::find_if(
        _sessions, [&](const auto& session) { return session->native.StageIdentifier == stage; });
    if (found == _sessions.end()) return;
    const auto ended = std::move(*found);
    _sessions.erase(found);
    ended->ears.EndOwned();  // the desk knows
    AnyWillDeinitialize.Run(ended->native);
}

void PlayerMultipeerNetworking::Obey(Session& session) {
    NativeMultipeerNetworking& native = session.native;
    const auto on = [&]<class Message>(std::type_identity<Message>, auto act) {
        _link->Register<Message>(session.ears, act, native.StageIdentifier);
    };
    on(std::type_identity<NetworkingJoinMessage>(),
       [&native](const auto& asked) { native.Join(asked.Metadata); });
    on(std::type_identity<NetworkingLeaveMessage>(),
       [&native](const auto& asked) { native.Leave(asked.Metadata); });
    on(std::type_identity<NetworkingDestroyMessage>(), [this, stage = native.StageIdentifier](const auto&) {
        Loop().AtEndOfFrame([self = Ref<PlayerMultipeerNetworking>(this), stage] {
            if (self) self->End(stage);
        });
    });
    on(std::type_identity<NetworkingStorePersistentKeyValueMessage>(),
       [&native](const auto& asked) { native.StorePersistentKeyValue(ToText(asked.Key), asked.Value); });
    on(std::type_identity<NetworkingSendDataToPeersMessage>(), [&native](const auto& asked) {
        if (asked.TransportType < 1 || asked.TransportType > 4)
            throw StreamError("There is no such transport.");
        const auto transport = static_cast<TransportType>(asked.TransportType);
        std::vector<Peer> peers;
        for (const Guid& peer : asked.Peers) peers.push_back({peer});
        if (peers.empty()) return native.BroadcastData(asked.Tag, asked.Data, transport, asked.SendToSelf);
        native.SendDataToPeers(asked.Tag, asked.Data, peers, transport, asked.SendToSelf);
    });
}

void PlayerMultipeerNetworking::Report(Session& session) {
    NativeMultipeerNetworking& native = session.native;
    Owner& ears = session.ears;
    const auto tell = [this, stage = native.StageIdentifier](const auto& message) {
        _link->Send(message, stage);
    };
    native.DidConnect.Add(ears, [tell](IMultipeerNetworking& told) {
        tell(NetworkingDidConnectMessage{told.Host()->Identifier, told.Self()->Identifier});
    });
    native.ConnectionDidFailWithError.Add(
        ears, [tell](auto&, uint32_t code) { tell(NetworkingConnectionDidFailWithErrorMessage{code}); });
    native.WillDisconnect.Add(ears, [tell] { tell(NetworkingWillDisconnectMessage()); });
    native.DidReceiveDataFromPeerWithProtocol.Add(
        ears, [tell](auto&, const DataInfo& info, const Bytes& data) {
            tell(NetworkingDidReceiveDataFromPeerMessage{data, info.peer.Identifier, info.tag,
                                                         static_cast<uint8_t>(info.transportType)});
        });
    native.DidAddPeer.Add(
        ears, [tell](auto&, const Peer& peer) { tell(NetworkingDidAddPeerMessage{peer.Identifier}); });
    native.DidRemovePeer.Add(
        ears, [tell](auto&, const Peer& peer) { tell(NetworkingDidRemovePeerMessage{peer.Identifier}); });
    native.WillDeinitialize.Add(ears, [tell] { tell(NetworkingWillDeInitializeMessage()); });
    native.DidUpdatePersistentKeyValue.Add(ears, [tell](auto&, const std::string& key, const Bytes& value) {
        tell(NetworkingDidUpdatePersistentKeyValueMessage{ToBytes(key), value});
    });
}

}  // namespace Sightframe
