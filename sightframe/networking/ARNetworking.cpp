/*
 * Keeps what is known of an AR session shared with others, and passes its events on to its own
 * listeners and to the hub. A derived class calls Begin when it is built and End when it goes;
 * between them it is the hub's current one. What comes in through TakeState and TakePose is stored
 * first and told afterwards, so listeners already find the new values.
 */
#include "sightframe/networking/ARNetworking.h"

namespace Sightframe {

// Asked anew at each replay, so a late listener gets the one that is there then, or nothing.
ARNetworkingEvents::ARNetworkingEvents(std::function<IARNetworking*()> current)
    : DidInitialize([current = std::move(current)] {
          std::vector<std::tuple<IARNetworking&>> now;
          if (IARNetworking* there = current()) now.emplace_back(*there);
          return now;
      }) {}

ARNetworking::ARNetworking() : ARNetworkingEvents([this] { return _current; }) {}

IARNetworking::IARNetworking(Container& scope, IARSession& session, IMultipeerNetworking& networking)
    : ARNetworkingEvents([this] { return this; }),
      _scope(scope),
      _hub(scope.Get<ARNetworking>()),
      _session(session),
      _networking(networking) {
    if (session.StageIdentifier != networking.StageIdentifier)
        throw std::invalid_argument("ARSession and MultipeerNetworking must have the same StageIdentifier!");
    // Only checks; the place in the hub is taken in Begin.
    if (_hub._current) throw std::logic_error("An ARNetworking instance already exists!!");
    const auto forget = [this] {
        _latestPeerPoses.clear();
        _localPeerState = PeerState::Unknown;
    };
    networking.WillDisconnect.Add(*this, forget);
    networking.DidRemovePeer.Add(*this, [this, forget](auto&, const Peer& peer) {
        _latestPeerPoses.erase(peer);
        // When this device itself leaves, or has no identity yet, the poses of all others go too.
        if (!_networking.Self() || peer == _networking.Self()) forget();
    });
}
IARNetworking::~IARNetworking() = default;

void IARNetworking::Begin() {
    // Must come before Tell, which reaches the hub's listeners only for its current one.
    _hub._current = this;
    Tell(&ARNetworkingEvents::DidInitialize);
}
void IARNetworking::End() {
    // Makes a second call do nothing. The hub lets go after the telling, so its listeners still
    // hear of the end.
    if (_hub._current != this) return;
    Tell(&ARNetworkingEvents::WillDeinitialize);
    _hub._current = nullptr;
}

void IARNetworking::TakeState(PeerState state, const Peer& peer) {
    if (peer == _networking.Self()) _localPeerState = state;
    Tell(&ARNetworkingEvents::DidReceiveStateFromPeer, state, peer);
}
void IARNetworking::TakePose(const glm::mat4& pose, const Peer& peer) {
    _latestPeerPoses[peer] = pose;
    Tell(&ARNetworkingEvents::DidReceivePoseFromPeer, pose, peer);
}

}  // namespace Sightframe
