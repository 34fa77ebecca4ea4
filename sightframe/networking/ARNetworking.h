#pragma once

#include "sightframe/kit/ARSession.h"
#include "sightframe/networking/MultipeerNetworking.h"

namespace Sightframe {

class IARNetworking;
class IMarkerScanner;
class IMetadataSerializer;
class MarkerScanCoordinator;
struct MarkerMetadata;

// How well a device knows where it is among the others.
enum class PeerState : int32_t {
    Unknown,
    Initializing,
    WaitingForLocalizationData,
    Localizing,
    Stabilizing,
    Stable,
    Limited,
    Failed,
};
constexpr std::string_view WireName(PeerState) { return "Sightframe.AR.Networking.PeerState"; }

// What a marker is looked for; both together are possible.
enum class MarkerScanOption : int32_t { ScanToJoin = 1, ScanToSync = 2 };
constexpr std::string_view WireName(MarkerScanOption) { return "Sightframe.AR.Networking.MarkerScanOption"; }
constexpr MarkerScanOption operator|(MarkerScanOption a, MarkerScanOption b) {
    return MarkerScanOption(int32_t(a) | int32_t(b));
}
constexpr bool Includes(MarkerScanOption options, MarkerScanOption option) {
    return int32_t(options) & int32_t(option);
}

// What AR networking tells: itself, and once more the hub.
struct ARNetworkingEvents {
    explicit ARNetworkingEvents(std::function<IARNetworking*()> current);

    Replayed<IARNetworking&> DidInitialize;
    HandlerList<IARNetworking&> WillDeinitialize;
    HandlerList<IARNetworking&, PeerState, const Peer&> DidReceiveStateFromPeer;
    HandlerList<IARNetworking&, const glm::mat4&, const Peer&> DidReceivePoseFromPeer;
};

// Where those listen who don't own it. There is at most one at a time.
class ARNetworking : public Service, public ARNetworkingEvents {
public:
    ARNetworking();
    IARNetworking* Current() const { return _current; }

private:
    friend class IARNetworking;
    IARNetworking* _current = nullptr;
};

// Devices that see the same place: an AR session whose poses others know, over a session with them. It owns
// neither, and ends before both.
class IARNetworking : public Owner, public ARNetworkingEvents {
public:
    ~IARNetworking() override;

    IMultipeerNetworking& Networking() const { return _networking; }
    IARSession& ARSession() const { return _session; }
    const std::map<Peer, glm::mat4>& LatestPeerPoses() const { return _latestPeerPoses; }
    PeerState LocalPeerState() const { return _localPeerState; }

    virtual void EnablePoseBroadcasting() {}
    virtual void DisablePoseBroadcasting() {}
    virtual void SetTargetPoseLatency(int64_t /*milliseconds*/) {}
    // On the host, whose code the others look for: where its corners are.
    virtual void InitializeForMarkerScanning(const std::vector<glm::vec3>& markerPointLocations) = 0;
    // On the others. Tells what the code says, each time that it is seen. Without a scanner or a serializer
    // it takes the usual ones.
    virtual void ScanForMarker(MarkerScanOption options,
                               std::function<void(const MarkerMetadata&)> gotResult = {},
                               std::shared_ptr<IMarkerScanner> scanner = nullptr,
                               std::shared_ptr<const IMetadataSerializer> deserializer = nullptr) = 0;

protected:
    // Raises a failure while there is another one.
    IARNetworking(Container& scope, IARSession& session, IMultipeerNetworking& networking);

    void Begin();  // the last thing in the constructor of whoever derives from this
    void End();    // the first in the destructor, if not earlier
    void TakeState(PeerState state, const Peer& peer);
    void TakePose(const glm::mat4& pose, const Peer& peer);

    template <class List, class... Args>
    void Tell(List ARNetworkingEvents::*event, const Args&... args) {
        const Ref<IARNetworking> self = *this;
        (this->*event).Run(*this, args...);
        if (self && _hub._current == this) (_hub.*event).Run(*this, args...);
    }

    Container& _scope;

private:
    ARNetworking& _hub;
    IARSession& _session;
    IMultipeerNetworking& _networking;
    std::map<Peer, glm::mat4> _latestPeerPoses;
    PeerState _localPeerState = PeerState::Unknown;
};

}  // namespace Sightframe
