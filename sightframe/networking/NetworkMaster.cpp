/*
 * Gathers what many handlers write into common packets, and deals arriving packets out to handlers
 * by group and channel. Session events only note who left and rebuild the target list; the work is
 * done in Tick and Receive. Both call Settle first, which makes handlers forget those who left and
 * hands over messages that came before their handler was opened. A handler may end the master
 * during this, so a false from Settle means that no member may be touched any more.
 */
#include "sightframe/networking/NetworkMaster.h"

namespace Sightframe {

INetworkChannelHandler::~INetworkChannelHandler() {
    // Another handler may have taken the channel since, and its entry must stay. The same check
    // covers a group that was closed.
    if (!_master || _master->Find(_group, _channel) != this) return;
    _master->_groups.at(_group).erase(_channel);
}

void NetworkMaster::Attach(IMultipeerNetworking& networking) {
    if (_networking) return;
    _networking = networking;
    networking.DidReceiveDataFromPeerWithProtocol.Add(
        *this, [this](auto&, const DataInfo& info, const Bytes& data) { Receive(info, data); });
    networking.DidAddPeer.Add(*this, &NetworkMaster::RefreshTargets);
    networking.DidRemovePeer.Add(*this, [this](auto&, const Peer& peer) {
        _left.push_back(peer);
        RefreshTargets();
    });
    // All peers are copied while the list still has them, for Settle to forget later.
    networking.WillDisconnect.Add(*this, [this] { _left = _networking->Peers(); });
    networking.DidConnect.Add(*this, &NetworkMaster::RefreshTargets);
}

void NetworkMaster::CreateGroup(NetworkId group) {
    if (!_groups.try_emplace(group).second)
        throw std::invalid_argument("Group id " + std::to_string(group) + " already exists");
}

void NetworkMaster::Open(NetworkId group, NetworkId channel, INetworkChannelHandler& handler) {
    // The group must have been created before.
    _groups.at(group)[channel] = &handler;
    handler._master = *this;
    handler._group = group;
    handler._channel = channel;
    _opened = true;
}

INetworkChannelHandler* NetworkMaster::Find(NetworkId group, NetworkId channel) {
    const auto channels = _groups.find(group);
    if (channels == _groups.end()) return nullptr;
    const auto found = channels->second.find(channel);
    return found == channels->second.end() ? nullptr : found->second;
}

void NetworkMaster::RefreshTargets() {
    _targets.clear();
    const std::vector<Peer>& peers = _networking->Peers();
    // Peers A, B and C give four targets: each alone with all false, then the three together with
    // all true. A single peer gives one target, which is already everybody, so no second is added.
    for (const Peer& peer : peers) _targets.push_back({{peer}, peers.size() == 1});
    if (peers.size() > 1) _targets.push_back({peers, true});
    _areNew = true;
}

void NetworkMaster::Tick() {
    if (!Settle() || !_networking || !_networking->Connected()) return;
    // Handlers are asked once for each pair of transport and target: with three peers that is 4 x
    // 4 = 16 calls of SendData in a tick.
    for (const auto transport : {TransportType::ReliableOrdered, TransportType::ReliableUnordered,
                                 TransportType::UnreliableOrdered, TransportType::UnreliableUnordered})
        for (const Targets& targets : _targets) {
            const ReplicationMode mode{transport, _areNew};
            _packet.bytes.clear();
            _packet.Put(mode.IsInitial);
            NetTable groups(_packet);
            for (const auto& [group, channels] : _groups)
                groups.Add(group, [&] {
                    NetTable sections(_packet);
                    for (const auto& [channel, handler] : channels)
                        sections.Add(channel, [&] { handler->SendData(_packet, targets, mode); });
                    sections.Finish();
                });
            groups.Finish();
            // The first byte is the initial flag, so a packet of one byte has nothing from any
            // handler.
            if (_packet.bytes.size() > 1)
                _networking->SendDataToPeers(_messageTag, _packet.bytes, targets.peers, transport);
        }
    // Cleared only after a full round. A tick that returned early, without a connection, leaves
    // the flag for the next.
    _areNew = false;
}

void NetworkMaster::Receive(const DataInfo& info, const Bytes& data) {
    // Settling first also means that older waiting messages reach a handler before this packet
    // does.
    if (info.tag != _messageTag || !Settle()) return;
    Log::Guard("A packet from " + info.peer.ToString(8), [&] {
        NetReader in(data);
        const ReplicationMode mode{info.transportType, in.Byte() == 1};
        NetTable::Read<NetworkId>(*this, in, [&](NetworkId group, NetReader& channels) {
            NetTable::Read<NetworkId>(*this, channels, [&](NetworkId channel, NetReader& section) {
                // A reliable message won't be sent again, so it waits for its handler; an
                // unreliable one is dropped. The bytes are copied because the section only reads
                // from the packet.
                if (INetworkChannelHandler* handler = Find(group, channel))
                    handler->ReceiveData(section, info.peer, mode);
                else if (IsReliable(mode.Transport))
                    Keep({group, channel, {section.Rest().begin(), section.Rest().end()}, info.peer, mode});
            });
        });
    });
}

// The oldest go when there are too many.
void NetworkMaster::Keep(Early early) {
    constexpr size_t kMost = 256 * 1024;
    _earlyBytes += early.data.size() + sizeof early;
    _early.push_back(std::move(early));
    // A message that is over the limit by itself, say of 300,000 bytes, pushes out all the others
    // and then itself, which leaves an empty queue and a count of 0.
    for (; _earlyBytes > kMost; _early.pop_front()) _earlyBytes -= _early.front().data.size() + sizeof(Early);
}

// What has changed since the last tick or packet: who left, and who is there for what came early.
bool NetworkMaster::Settle() {
    const Ref<NetworkMaster> self = *this;
    for (const Peer& peer : std::exchange(_left, {})) {
        for (const auto& [group, channels] : _groups)
            for (const auto& [channel, handler] : channels) handler->Forget(peer);
        std::erase_if(_early, [&](const Early& early) {
            if (early.sender != peer) return false;
            // Has to take off just what Keep added, or the limit would drift.
            _earlyBytes -= early.data.size() + sizeof early;
            return true;
        });
    }
    // A handler may open further channels while it receives, which sets _opened again. A message
    // put back in the first round, because its channel wasn't open yet, is then delivered in the
    // next.
    while (std::exchange(_opened, false)) {
        std::deque<Early> waiting;
        // Emptied first, as Keep refills _early during the loop. Those still without a handler go
        // back in their old order.
        waiting.swap(_early);
        _earlyBytes = 0;
        for (Early& early : waiting)
            if (INetworkChannelHandler* handler = Find(early.group, early.channel)) {
                NetReader in(early.data);
                Log::Guard("A packet that came early",
                           [&] { handler->ReceiveData(in, early.sender, early.mode); });
                if (!self) return false;
            } else {
                Keep(std::move(early));
            }
    }
    return true;
}

}  // namespace Sightframe
