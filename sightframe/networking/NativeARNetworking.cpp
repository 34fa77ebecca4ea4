/*
 * Shares camera poses and peer states over a multipeer session, and starts marker scans for it.
 * Frames of the AR session drive TellPose, which sends this device's pose at a limited rate; what
 * peers send comes back through Heard into Hear, which sorts it into states and poses. Both marker
 * calls go to one scan coordinator, and a new one is made only when none is still at work.
 */
#include "sightframe/networking/NativeARNetworking.h"

#include "engine/core/Log.h"
#include "sightframe/kit/NARConversions.h"
#include "sightframe/markers/MarkerScanCoordinator.h"
#include "sightframe/serialization/NetStream.h"

namespace Sightframe {

NativeARNetworking::NativeARNetworking(Container& scope, IARSession& session,
                                       NativeMultipeerNetworking& networking, Mode mode)
    : IARNetworking(scope, session, networking), _native(networking) {
    _native.Heard.Add(*this, [this](const PeerCall& call) { Hear(call); });
    // The mode travels as the tag of a State call and is told anew after each connect.
    _native.DidConnect.Add(
        *this, [this, mode] { _native.Call({.kind = PeerCall::State, .tag = static_cast<uint32_t>(mode)}); });
    session.DidUpdateFrame.Add(*this, [this](auto&, const Frame& frame) { TellPose(frame->Camera()); });
    Begin();
}

std::pair<std::unique_ptr<NativeMultipeerNetworking>, std::unique_ptr<NativeARNetworking>>
NativeARNetworking::Open(Container& scope, IARSession& session, const ServerConfiguration& configuration,
                         Mode mode) {
    if (scope.Get<ArEngine>().GetDbowUrl().empty())
        throw std::logic_error(
            "Cannot launch multipeer session without setting DBow URL in SightframeGlobalConfig!");
    auto networking =
        std::make_unique<NativeMultipeerNetworking>(scope, configuration, session.StageIdentifier);
    // Keeps a plain reference to the session, so the session must outlive it. The pair sees to
    // that as long as it is whole: its second member is destroyed before its first.
    auto arNetworking = std::make_unique<NativeARNetworking>(scope, session, *networking, mode);
    return {std::move(networking), std::move(arNetworking)};
}

NativeARNetworking::~NativeARNetworking() {
    End();
    _scanCoordinator = nullptr;
    // The handlers added in the constructor capture this, so they have to go before the members
    // do.
    EndOwned();
}

void NativeARNetworking::Hear(const PeerCall& call) {
    if (call.peers.empty() || !_native.Connected()) return;
    // The first entry is the peer whose state or pose this is.
    const Peer peer{call.peers.front()};
    if (call.kind == PeerCall::State) return TakeState(static_cast<PeerState>(call.tag), peer);
    NetReader in(call.data);
    glm::mat4 pose;
    // Four columns of four floats, in the order in which TellPose puts them; the two must change
    // together.
    for (int column = 0; column < 4; ++column) pose[column] = in.Get<glm::vec4>();
    TakePose(IntoScene(pose, ARSession().WorldScale), peer);
}

void NativeARNetworking::TellPose(const ARCamera& camera) {
    // The clock counts seconds and the latency milliseconds. With 50 and a frame every 33 ms, the
    // first frame after a pose is skipped (33 < 50) and the second is sent (66), so about 15 poses
    // go out a second.
    const double now = _scope.Loop().clock.realTime;
    if (!_broadcastsPoses || !_native.Connected() || (now - _toldPose) * 1000 < double(_targetPoseLatency))
        return;
    _toldPose = now;
    const glm::mat4 pose = OutOfScene(camera.Transform(), camera.WorldScale());
    NetWriter out;
    for (int column = 0; column < 4; ++column) out.Put(pose[column]);
    _native.Call({.kind = PeerCall::Pose,
                  .transport = TransportType::UnreliableOrdered,
                  .data = std::move(out.bytes)});
}

// A finished coordinator stays until the next one replaces it, so having one doesn't mean that a
// scan is running.
bool NativeARNetworking::IsAtMarker() const { return _scanCoordinator && !_scanCoordinator->HasFinished(); }

void NativeARNetworking::InitializeForMarkerScanning(const std::vector<glm::vec3>& markerPointLocations) {
    if (IsAtMarker())
        return Log::Error(
            "Either a marker mapper or scanner session was already started with this AR networking session.");
    if (!IsHost())
        return Log::Error("The peer calling this method must be the host in an existingnetworking session.");
    _scanCoordinator = std::make_unique<MarkerScanCoordinator>(_scope, *this);
    _scanCoordinator->InitializeForMarkerScanning(markerPointLocations);
}

void NativeARNetworking::ScanForMarker(MarkerScanOption options,
                                       std::function<void(const MarkerMetadata&)> gotResult,
                                       std::shared_ptr<IMarkerScanner> scanner,
                                       std::shared_ptr<const IMetadataSerializer> deserializer) {
    if (IsAtMarker())
        return Log::Warning(
            "Either a marker mapper or scanner session was already started with this AR networking session.");
    // Only joining needs a peer that isn't connected; with other options a connected peer may
    // scan, unless it is the host.
    if (Includes(options, MarkerScanOption::ScanToJoin) && _native.Connected())
        return Log::Error(
            "This peer has already joined a networking session, and so cannot join a session using a "
            "marker.");
    if (IsHost())
        return Log::Error(
            "The peer calling this method cannot be the host in an existingnetworking session.");
    _scanCoordinator = std::make_unique<MarkerScanCoordinator>(_scope, *this);
    _scanCoordinator->ScanForMarker(options, std::move(gotResult), std::move(scanner),
                                    std::move(deserializer));
}

}  // namespace Sightframe
