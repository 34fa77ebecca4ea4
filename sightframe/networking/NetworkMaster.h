#pragma once

#include <deque>

#include "engine/data/InsertionMap.h"
#include "sightframe/networking/MultipeerNetworking.h"
#include "sightframe/serialization/NetTable.h"

namespace Sightframe {

using NetworkId = uint64_t;

struct ReplicationMode {
    TransportType Transport;
    bool IsInitial;  // to these peers together nothing has been sent yet
};
struct Targets {
    std::vector<Peer> peers;
    bool all;  // there are no others
};

class NetworkMaster;

// What it writes here, the same one on the other devices reads. Ends its channel with itself.
class INetworkChannelHandler {
public:
    virtual ~INetworkChannelHandler();
    virtual void SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) = 0;
    virtual void ReceiveData(NetReader& in, const Peer& sender, ReplicationMode mode) = 0;
    virtual void Forget(const Peer&) {}  // who has left the session

private:
    friend class NetworkMaster;
    Ref<NetworkMaster> _master;
    NetworkId _group = 0, _channel = 0;
};

// Lets many small handlers speak over one session: each has a
// channel in a group, and a group is usually one object.
class NetworkMaster : public Owner {
public:
    explicit NetworkMaster(uint32_t messageTag) : _messageTag(messageTag) {}
    ~NetworkMaster() override { EndOwned(); }

    // Not while it has another one.
    void Attach(IMultipeerNetworking& networking);
    IMultipeerNetworking* Networking() const { return _networking.Get(); }

    // Raises a failure when it is there already.
    void CreateGroup(NetworkId group);
    void CloseGroup(NetworkId group) { _groups.erase(group); }
    // In place of who had it before. What came for it earlier is handed over with the next tick or packet.
    void Open(NetworkId group, NetworkId channel, INetworkChannelHandler& handler);

    // Everybody writes what is new, the reliable first.
    void Tick();

private:
    friend class INetworkChannelHandler;
    using Channels = InsertionMap<NetworkId, INetworkChannelHandler*>;
    struct Early {
        NetworkId group, channel;
        Bytes data;
        Peer sender;
        ReplicationMode mode;
    };

    void RefreshTargets();
    void Receive(const DataInfo& info, const Bytes& data);
    INetworkChannelHandler* Find(NetworkId group, NetworkId channel);
    void Keep(Early early);
    bool Settle();  // false when a handler has ended this

    const uint32_t _messageTag;
    Ref<IMultipeerNetworking> _networking;
    InsertionMap<NetworkId, Channels> _groups;
    std::vector<Targets> _targets;
    bool _areNew = false;
    std::vector<Peer> _left;
    std::deque<Early> _early;  // for handlers that aren't there yet
    size_t _earlyBytes = 0;
    bool _opened = false;  // since the last look at these
    NetWriter _packet;
};

}  // namespace Sightframe
