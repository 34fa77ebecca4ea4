#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Scoped.h"
#include "sightframe/kit/Replayed.h"
#include "sightframe/networking/CoordinatedClock.h"
#include "sightframe/networking/PeerService.h"

namespace Sightframe {

class IMultipeerNetworking;

// A device in a session.
struct Peer {
    Guid Identifier;

    std::string ToString(size_t count = 36) const {
        return "Peer: " + Identifier.ToString().substr(0, count);
    }
    auto operator<=>(const Peer&) const = default;
};

struct PeerHash {
    size_t operator()(const Peer& peer) const { return std::hash<Guid>()(peer.Identifier); }
};

struct DataInfo {
    uint32_t tag;
    Peer peer;
    TransportType transportType;
};

// Everything that a session tells. Each session has them, and the hub has them once more for all sessions.
struct NetworkingEvents {
    using Sessions = std::function<std::vector<IMultipeerNetworking*>()>;
    explicit NetworkingEvents(Sessions sessions);

    Replayed<IMultipeerNetworking&> DidInitialize, DidConnect;
    HandlerList<IMultipeerNetworking&> WillDisconnect, WillDeinitialize;
    HandlerList<IMultipeerNetworking&, uint32_t> ConnectionDidFailWithError;
    HandlerList<IMultipeerNetworking&, uint32_t, const Bytes&, const Peer&> DidReceiveDataFromPeer;
    HandlerList<IMultipeerNetworking&, const DataInfo&, const Bytes&> DidReceiveDataFromPeerWithProtocol;
    HandlerList<IMultipeerNetworking&, const Peer&> DidAddPeer, DidRemovePeer;
    HandlerList<IMultipeerNetworking&, const std::string&, const Bytes&> DidUpdatePersistentKeyValue;
};

// Where those listen who don't own the sessions.
class MultipeerNetworking : public Service, public NetworkingEvents {
public:
    MultipeerNetworking();
    const std::vector<IMultipeerNetworking*>& Networkings() const { return _networkings; }

    // Calls it once, in the frame after the next that has a session: with that one, or with each there is.
    // Lower orders go first. It is dropped with its owner.
    void RegisterDidInitializeCallback(Owner& owner, std::function<void(IMultipeerNetworking&)> callback,
                                       int32_t order = 0, IMultipeerNetworking* networking = nullptr);

private:
    friend class IMultipeerNetworking;
    struct CallbackInfo {
        int32_t Order;
        Ref<Owner> Whose;
        std::function<void(IMultipeerNetworking&)> Callback;
        std::optional<Ref<IMultipeerNetworking>> Networking;
    };
    void TryConsumeOrderedCallbacks();
    void ConsumeOrderedCallbacks();

    std::vector<IMultipeerNetworking*> _networkings;
    std::vector<CallbackInfo> _orderedCallbacks;
    bool _isQueued = false;
};

// A session with other devices. What it knows of them is the same whether this device is there itself or
// another one is there for it; only how it speaks differs.
class IMultipeerNetworking : public Owner, public NetworkingEvents {
public:
    ~IMultipeerNetworking() override;

    const Guid StageIdentifier;
    bool Connected() const { return _connected; }
    const std::optional<Peer>& Self() const { return _self; }
    const std::optional<Peer>& Host() const { return _host; }
    bool IsHost() const { return _self && _self == _host; }
    const std::vector<Peer>& Peers() const { return _peers; }  // all others
    virtual const ICoordinatedClock& CoordinatedClock() const = 0;
    std::string ToString(size_t count = 36) const {
        return "StageID: " + StageIdentifier.ToString().substr(0, count);
    }

    // With everybody who joins with the same metadata.
    virtual void Join(const Bytes& metadata, const Bytes& token = {}, int64_t timestamp = 0) = 0;
    virtual void Leave(const std::optional<Bytes>& metadata = {}) = 0;

    void SendDataToPeer(uint32_t tag, const Bytes& data, const Peer& peer, TransportType transportType,
                        bool sendToSelf = false) {
        SendDataToPeers(tag, data, {peer}, transportType, sendToSelf);
    }
    // To nobody when there are none: to all is a broadcast.
    void SendDataToPeers(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers,
                         TransportType transportType, bool sendToSelf = false);
    void BroadcastData(uint32_t tag, const Bytes& data, TransportType transportType,
                       bool sendToSelf = false) {
        Send(tag, data, {}, transportType, sendToSelf);
    }
    // For all who are there or come later.
    virtual void StorePersistentKeyValue(const std::string& key, const Bytes& value) = 0;

    // Sessions that share a map of the place, for who is there itself.
    virtual void StartARMSession(const Bytes& /*sessionID*/, const Bytes& /*configData*/,
                                 const Bytes& /*token*/, int64_t /*timestamp*/) {}
    virtual void JoinARMSession(const Bytes& /*sessionID*/, const Bytes& /*token*/, int64_t /*timestamp*/) {}
    virtual void LeaveARMSession(const Bytes& /*sessionID*/) {}

protected:
    // Without a hub nobody else learns of it.
    IMultipeerNetworking(MultipeerNetworking* hub, const Guid& stageIdentifier);

    // To all when no peers are named.
    virtual void Send(uint32_t tag, const Bytes& data, const std::vector<Peer>& peers,
                      TransportType transportType, bool sendToSelf) = 0;

    void Begin();  // the last thing in the constructor of whoever derives from this
    void End();    // the first in the destructor, if not earlier
    bool Ended() const { return _ended; }
    // What comes in, from wherever: changes what is known here, then tells everybody.
    void Take(const PeerCall& call);
    void Disconnect();

    // First those who listen to this session, then those of the hub. One who fails keeps nobody from hearing.
    template <class List, class... Args>
    void Tell(List NetworkingEvents::*event, const Args&... args) {
        const Ref<IMultipeerNetworking> self = *this;
        TellOwn(event, args...);
        if (self) TellHub(event, args...);
    }
    template <class List, class... Args>
    void TellOwn(List NetworkingEvents::*event, const Args&... args) {
        Log::Guard("A listener of a session", [&] { (this->*event).Run(*this, args...); });
    }
    template <class List, class... Args>
    void TellHub(List NetworkingEvents::*event, const Args&... args) {
        if (!_hub || !std::ranges::count(_hub->_networkings, this)) return;
        Log::Guard("A listener of all sessions", [&] { (_hub->*event).Run(*this, args...); });
    }

    MultipeerNetworking* const _hub;
    std::optional<Peer> _self, _host;
    std::vector<Peer> _peers;
    bool _connected = false;

private:
    bool _ended = false;
};

// As whom this device takes part in a session that may have ended.
inline std::optional<Peer> SelfIn(const Ref<IMultipeerNetworking>& session) {
    return session ? session->Self() : std::nullopt;
}

}  // namespace Sightframe
