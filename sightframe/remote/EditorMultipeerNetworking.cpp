#include "sightframe/remote/EditorMultipeerNetworking.h"

#include "sightframe/remote/NetworkingMessages.h"

namespace Sightframe {

template <class Message>
void EditorMultipeerNetworking::Hear(PeerCall (*translate)(const Message&)) {
    _link.Register<Message>(
        *this, [this, translate](const Message& told) { Take(translate(told)); }, StageIdentifier);
}

EditorMultipeerNetworking::EditorMultipeerNetworking(Container& scope, ServerConfiguration configuration,
                                                     const Guid& stageIdentifier)
    : IMultipeerNetworking(&scope.Get<MultipeerNetworking>(), stageIdentifier),
      _link(scope.Get<RemoteConnection>()) {
    if (!configuration.ClientMetadata) configuration.GenerateRandomClientId();
    _link.Send(NetworkingInitMessage{std::move(configuration), stageIdentifier});
    Hear<NetworkingDidConnectMessage>([](const auto& told) {
        return PeerCall{.kind = PeerCall::Connected, .peers = {told.SelfIdentifier, told.HostIdentifier}};
    });
    Hear<NetworkingConnectionDidFailWithErrorMessage>(
        [](const auto& told) { return PeerCall{.kind = PeerCall::Failed, .tag = told.ErrorCode}; });
    Hear<NetworkingDidReceiveDataFromPeerMessage>([](const auto& told) {
        return PeerCall{.kind = PeerCall::Received,
                        .tag = told.Tag,
                        .transport = static_cast<TransportType>(told.TransportType),
                        .peers = {told.PeerIdentifier},
                        .data = told.Data};
    });
    Hear<NetworkingDidAddPeerMessage>(
        [](const auto& told) { return PeerCall{.kind = PeerCall::Added, .peers = {told.PeerIdentifier}}; });
    Hear<NetworkingDidUpdatePersistentKeyValueMessage>([](const auto& told) {
        return PeerCall{.kind = PeerCall::Updated, .name = told.Key, .data = told.Value};
    });
    _link.Register<NetworkingDidRemovePeerMessage>(
        *this,
        [this](const auto& told) {
            const Peer gone{told.PeerIdentifier};
            if (_self == gone) _self.reset();
            if (_host == gone) _host.reset();
            Take({.kind = PeerCall::Removed, .peers = {gone.Identifier}});
        },
        stageIdentifier);
    _link.Register<NetworkingWillDisconnectMessage>(
        *this, [this](const auto&) { Disconnect(); }, stageIdentifier);
    _link.Register<NetworkingWillDeInitializeMessage>(
        *this, [this](const auto&) { End(); }, stageIdentifier);
    Begin();
}

EditorMultipeerNetworking::~EditorMultipeerNetworking() {
    if (!Ended()) _link.Send(NetworkingDestroyMessage(), StageIdentifier);
    End();
    EndOwned();
}

void EditorMultipeerNetworking::Join(const Bytes& metadata, const Bytes&, int64_t) {
    _link.Send(NetworkingJoinMessage{metadata}, StageIdentifier);
}
void EditorMultipeerNetworking::Leave(const std::optional<Bytes>& metadata) {
    _link.Send(NetworkingLeaveMessage{metadata}, StageIdentifier);
}
void EditorMultipeerNetworking::StorePersistentKeyValue(const std::string& key, const Bytes& value) {
    _link.Send(NetworkingStorePersistentKeyValueMessage{ToBytes(key), value}, StageIdentifier);
}
void EditorMultipeerNetworking::Send(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers,
                                     TransportType transportType, bool sendToSelf) {
    NetworkingSendDataToPeersMessage message{.Data = data,
                                             .SendToSelf = sendToSelf,
                                             .Tag = tag,
                                             .TransportType = static_cast<uint8_t>(transportType)};
    for (const Peer& peer : peers.empty() ? _peers : peers) message.Peers.push_back(peer.Identifier);
    _link.Send(message, StageIdentifier);
}

}  // namespace Sightframe
