/*
 * Speaks for this device to the peer service through one line. Outgoing requests become a PeerCall
 * each and leave through Call. Incoming calls are posted to the loop and reach Hear there, which
 * hands states and poses to the listeners of Heard and the rest to the base class. Join and Leave
 * also keep the metadata of the session, by which later calls are compared.
 */
#include "sightframe/networking/NativeMultipeerNetworking.h"

#include "engine/core/Log.h"

namespace Sightframe {

NativeMultipeerNetworking::NativeMultipeerNetworking(Container& scope, ServerConfiguration configuration,
                                                     const Guid& stageIdentifier, bool broadcastExistence)
    : IMultipeerNetworking(broadcastExistence ? &scope.Get<MultipeerNetworking>() : nullptr, stageIdentifier),
      _clock(scope.Loop().clock) {
    if (configuration.SecureConnection)
        throw std::invalid_argument("Sightframe: There are no secure connections.");
    if (!configuration.ClientMetadata) configuration.GenerateRandomClientId();
    // A posted call may run after this session has ended. It therefore holds only a weak pointer
    // to _alive, which no longer locks once the session is destroyed, and the call is then
    // dropped.
    auto hear = [&queue = scope.Loop().posted, alive = std::weak_ptr(_alive)](PeerCall call) {
        queue.Post([alive, call = std::move(call)] {
            if (const auto session = alive.lock()) (*session)->Hear(call);
        });
    };
    _line = scope.Get<PeerService>().Open(configuration, std::move(hear));
    Begin();
}

NativeMultipeerNetworking::~NativeMultipeerNetworking() {
    End();
    // Call goes through _line without a check, so nothing may use Call from here on.
    _line = nullptr;
    EndOwned();
}

void NativeMultipeerNetworking::Hear(const PeerCall& call) {
    if (call.kind == PeerCall::Connected) _clock.Synchronize(call.time);
    // With the default of 1 << 20, a message of 1,048,576 bytes still passes and one byte more is
    // dropped. Send keeps to the same limit.
    if (call.data.size() > MostBytes) return Log::Warning("Sightframe: A message from a peer is too long.");
    if (call.kind == PeerCall::State || call.kind == PeerCall::Pose) return Heard.Run(call);
    Take(call);
}

void NativeMultipeerNetworking::Join(const Bytes& metadata, const Bytes& token, int64_t) {
    // The metadata only picks the wording here; a connected session never joins again before it
    // has left.
    if (_connected)
        return Log::Warning(metadata == _joinedSessionMetadata
                                ? "Sightframe: Already joined this session."
                                : "Sightframe: Already connected to a different session.");
    if (!token.empty()) Log::Warning("Sightframe: Nobody checks the token of a session.");
    // Remembered when asking, not when the service answers, so that Leave has something to compare
    // with.
    _joinedSessionMetadata = metadata;
    Call({.kind = PeerCall::Join, .name = metadata});
}

void NativeMultipeerNetworking::Leave(const std::optional<Bytes>& metadata) {
    if (!_connected)
        return Log::Warning("Sightframe: Cannot leave a multipeer networking session that is not connected.");
    // Without metadata, whatever session is current is left.
    if (metadata && *metadata != _joinedSessionMetadata)
        return Log::Error(
            "Sightframe: Cannot leave a multipeer networking session with different metadata than the one "
            "currently connected to. Connected to " +
            ToText(_joinedSessionMetadata) + ", but tried to leave " + ToText(*metadata));
    // Handlers that run during Disconnect may end this object. The reference shows whether it is
    // still there before the service is told and the metadata cleared.
    const Ref<NativeMultipeerNetworking> self = *this;
    Disconnect();
    if (!self) return;
    Call({.kind = PeerCall::Leave});
    _joinedSessionMetadata.clear();
}

void NativeMultipeerNetworking::Send(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers,
                                     TransportType transportType, bool sendToSelf) {
    if (!_connected)
        return Log::Warning(
            "Sightframe: Cannot send data through a multipeer networking session that is not connected.");
    if (data.empty()) return Log::Warning("Sightframe: Cannot send empty data array.");
    if (data.size() > MostBytes) return Log::Error("Sightframe: This message to peers is too long.");
    // The call gets a copy of the data, since the caller's bytes are needed again below for
    // sendToSelf.
    PeerCall call{.kind = PeerCall::Send, .tag = tag, .transport = transportType, .data = data};
    for (const Peer& peer : peers) call.peers.push_back(peer.Identifier);
    Call(std::move(call));
    // Raised right here, before Send returns and without a way through the service. It comes last,
    // so nothing is touched after the handlers have run.
    if (sendToSelf) DidReceiveDataFromPeer.Run(*this, tag, data, *_self);
}

void NativeMultipeerNetworking::StorePersistentKeyValue(const std::string& key, const Bytes& value) {
    // Unlike Send, this asks for no connection first.
    Call({.kind = PeerCall::Store, .name = ToBytes(key), .data = value});
}

void NativeMultipeerNetworking::StartARMSession(const Bytes& sessionID, const Bytes& configData,
                                                const Bytes& token, int64_t timestamp) {
    Call({.kind = PeerCall::StartARM,
          .name = sessionID,
          .data = configData,
          .token = token,
          .time = timestamp});
}
void NativeMultipeerNetworking::JoinARMSession(const Bytes& sessionID, const Bytes& token,
                                               int64_t timestamp) {
    Call({.kind = PeerCall::JoinARM, .name = sessionID, .token = token, .time = timestamp});
}
void NativeMultipeerNetworking::LeaveARMSession(const Bytes& sessionID) {
    Call({.kind = PeerCall::LeaveARM, .name = sessionID});
}

}  // namespace Sightframe
