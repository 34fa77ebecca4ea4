/*
 * Keeps the state of sessions with other devices and spreads their events, first to a session's
 * own listeners and mostly then to the hub's. A derived session calls Begin, feeds what comes in
 * to Take, and calls End. The hub lists the sessions between Begin and End, and only those reach
 * its listeners. Callbacks registered for new sessions wait in the hub, sorted by order, and run
 * later from the frame loop. Listeners may destroy a session while they are told, which is why a
 * Ref is checked between steps.
 */
#include "sightframe/networking/MultipeerNetworking.h"

#include "engine/core/Log.h"

namespace Sightframe {

static auto Replaying(const NetworkingEvents::Sessions& sessions, bool connected) {
    return [sessions, connected] {
        std::vector<std::tuple<IMultipeerNetworking&>> now;
        // Looks at the sessions at the time of the replay. DidConnect leaves out those that are
        // not connected.
        for (IMultipeerNetworking* session : sessions())
            if (!connected || session->Connected()) now.emplace_back(*session);
        return now;
    };
}
NetworkingEvents::NetworkingEvents(Sessions sessions)
    : DidInitialize(Replaying(sessions, false)), DidConnect(Replaying(sessions, true)) {}

MultipeerNetworking::MultipeerNetworking() : NetworkingEvents([this] { return _networkings; }) {}

void MultipeerNetworking::RegisterDidInitializeCallback(Owner& owner,
                                                        std::function<void(IMultipeerNetworking&)> callback,
                                                        int32_t order, IMultipeerNetworking* networking) {
    CallbackInfo info{order, owner, std::move(callback), {}};
    if (networking) info.Networking = *networking;
    // Behind those of the same order: with 0, 0 and 5 waiting, another 0 becomes the third.
    const auto place = std::ranges::upper_bound(_orderedCallbacks, order, {}, &CallbackInfo::Order);
    _orderedCallbacks.insert(place, std::move(info));
    TryConsumeOrderedCallbacks();
}

void MultipeerNetworking::TryConsumeOrderedCallbacks() {
    // At most one run is posted at a time, and none while a session or a callback is lacking.
    // Begin tries again for callbacks that came first.
    if (_isQueued || _networkings.empty() || _orderedCallbacks.empty()) return;
    _isQueued = true;
    Loop().posted.Post([self = Ref<MultipeerNetworking>(this)] {
        if (self) self->ConsumeOrderedCallbacks();
    });
}

void MultipeerNetworking::ConsumeOrderedCallbacks() {
    // Cleared first, and the list is taken out below, so a callback that registers another one
    // fills a new list and can post a new run.
    _isQueued = false;
    for (const CallbackInfo& info : std::exchange(_orderedCallbacks, {})) {
        // A fresh copy for each callback, since the one before may have begun or ended sessions.
        std::vector<Ref<IMultipeerNetworking>> sessions(_networkings.begin(), _networkings.end());
        // If the named session is gone, the Ref is empty and the callback is dropped with the
        // list.
        if (info.Networking) sessions = {*info.Networking};
        for (const auto& session : sessions)
            if (session && info.Whose)
                Log::Guard("A callback of a new session", [&] { info.Callback(*session); });
    }
}

IMultipeerNetworking::IMultipeerNetworking(MultipeerNetworking* hub, const Guid& stageIdentifier)
    : NetworkingEvents([this] { return std::vector{this}; }), StageIdentifier(stageIdentifier), _hub(hub) {}
IMultipeerNetworking::~IMultipeerNetworking() {
    // For a session that goes without End; otherwise it is already off the list.
    if (_hub) std::erase(_hub->_networkings, this);
}

void IMultipeerNetworking::Begin() {
    // Must precede the telling, because TellHub passes over sessions that are not listed.
    if (_hub) _hub->_networkings.push_back(this);
    Tell(&NetworkingEvents::DidInitialize);
    if (_hub) _hub->TryConsumeOrderedCallbacks();
}
void IMultipeerNetworking::End() {
    // Makes a second call do nothing, and makes Take ignore what arrives while listeners hear of
    // the end.
    if (std::exchange(_ended, true)) return;
    Tell(&NetworkingEvents::WillDeinitialize);
    if (_hub) std::erase(_hub->_networkings, this);
    _connected = false;
}

void IMultipeerNetworking::SendDataToPeers(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers,
                                           TransportType transportType, bool sendToSelf) {
    // For Send an empty list means everybody, so a message to nobody has to stop here.
    if (!peers.empty()) Send(tag, data, peers, transportType, sendToSelf);
}

void IMultipeerNetworking::Disconnect() {
    const Ref<IMultipeerNetworking> self = *this;
    // The hub hears of it first here, unlike in Tell. Peers and connection are cleared afterwards,
    // so listeners can still look at them.
    TellHub(&NetworkingEvents::WillDisconnect);
    if (self) TellOwn(&NetworkingEvents::WillDisconnect);
    if (!self) return;
    _peers.clear();
    _connected = false;
}

void IMultipeerNetworking::Take(const PeerCall& call) {
    // What was under way when it left.
    if (_ended) return;
    // Before the connection stands, anything but its success or failure is dropped.
    if (!_connected && call.kind != PeerCall::Connected && call.kind != PeerCall::Failed) return;
    const Peer peer{call.peers.empty() ? Guid() : call.peers.front()};
    switch (call.kind) {
        case PeerCall::Connected: {
            // Read before the state changes: if a connection is reported again, the session's own
            // listeners hear it once more, but the hub's do not.
            const bool known = _connected;
            _self = peer;
            // The first peer is this device, the last is the host. If just one is named, it is
            // both, and IsHost is true.
            _host = Peer{call.peers.empty() ? Guid() : call.peers.back()};
            _connected = true;
            const Ref<IMultipeerNetworking> self = *this;
            TellOwn(&NetworkingEvents::DidConnect);
            if (self && !known) TellHub(&NetworkingEvents::DidConnect);
            return;
        }
        case PeerCall::Failed:
            Log::Info("Failed with err code " + std::to_string(call.tag));
            return Tell(&NetworkingEvents::ConnectionDidFailWithError, call.tag);
        case PeerCall::Received: {
            const DataInfo info{call.tag, peer, call.transport};
            const Ref<IMultipeerNetworking> self = *this;
            // Both forms of the event go to the session's own listeners before the hub's get
            // either.
            TellOwn(&NetworkingEvents::DidReceiveDataFromPeer, call.tag, call.data, peer);
            if (self) TellOwn(&NetworkingEvents::DidReceiveDataFromPeerWithProtocol, info, call.data);
            if (self) TellHub(&NetworkingEvents::DidReceiveDataFromPeer, call.tag, call.data, peer);
            if (self) TellHub(&NetworkingEvents::DidReceiveDataFromPeerWithProtocol, info, call.data);
            return;
        }
        case PeerCall::Added:
            // A peer reported twice is listed once, but DidAddPeer is told both times.
            if (!std::ranges::count(_peers, peer)) _peers.push_back(peer);
            return Tell(&NetworkingEvents::DidAddPeer, peer);
        case PeerCall::Removed:
            // When this device itself is removed, it no longer knows of any others. The list
            // changes before the telling.
            if (_self == peer)
                _peers.clear();
            else
                std::erase(_peers, peer);
            return Tell(&NetworkingEvents::DidRemovePeer, peer);
        case PeerCall::Updated:
            return Tell(&NetworkingEvents::DidUpdatePersistentKeyValue, ToText(call.name), call.data);
        default:
            return;  // only devices say these
    }
}

}  // namespace Sightframe
