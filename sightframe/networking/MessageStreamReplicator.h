/*
 * Queues messages for each peer separately and sends them in batches, while messages to this
 * device itself skip the queue. SendMessage fills the queues, SendData empties one of them as far
 * as a packet allows, and ReceiveData on the other side raises MessageReceive for what arrives. A
 * message leaves its queue once it is written into a batch, so the transport must be reliable and
 * ordered.
 */
#pragma once

#include "sightframe/networking/NetworkMaster.h"

namespace Sightframe {

// Messages of one type, each for certain peers. All of them arrive, in order.
template <class Message>
class MessageStreamReplicator : public INetworkChannelHandler, public Owner {
public:
    explicit MessageStreamReplicator(IMultipeerNetworking& session) : _session(session) {}
    IMultipeerNetworking* SessionInfo() const { return _session.Get(); }

    HandlerList<const Message&, const Peer&> MessageReceive;

    // This device, if it is among them, gets it at once.
    void SendMessage(const Message& message, const std::vector<Peer>& targets) {
        const std::optional<Peer> self = SelfIn(_session);
        // A peer named twice gets the message twice; this device gets it once, after the others
        // are queued.
        for (const Peer& peer : targets)
            if (peer != self) _peerMessageQueues[peer].push_back(message);
        if (self && std::ranges::count(targets, *self)) MessageReceive.Run(message, *self);
    }

    void SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) override {
        // Queues differ from peer to peer, so a batch must have exactly one target.
        if (mode.Transport != TransportType::ReliableOrdered || targets.peers.size() != 1) return;
        const auto found = _peerMessageQueues.find(targets.peers[0]);
        if (found == _peerMessageQueues.end()) return;
        std::deque<Message>& queue = found->second;
        constexpr size_t kMost = 48 * 1024;  // for one packet; the others follow
        int32_t count = 0;
        _batch.bytes.clear();
        // Here size is the length before the current message. With messages of 30 and 20 KiB the
        // second brings the batch to 50, over the limit of 48, so it is cut back to 30 and stays
        // in the queue. The first always goes, however large, or it would block the queue forever.
        for (size_t size = 0; !queue.empty(); ++count, queue.pop_front(), size = _batch.bytes.size()) {
            _batch.Put(queue.front());
            if (count == 0 || _batch.bytes.size() <= kMost) continue;
            _batch.bytes.resize(size);
            break;
        }
        // Queues are never kept empty, so a peer found in the map has something to send.
        if (queue.empty()) _peerMessageQueues.erase(found);
        out.Put(count);
        out.Block(_batch.bytes);
    }
    void ReceiveData(NetReader& in, const Peer& sender, ReplicationMode) override {
        TakeEach(*this, in.Get<int32_t>(), [&] {
            // The outer function reads a message, the inner one tells it. The inner one holds the
            // sender by reference and must not be kept beyond this call.
            return [this, &sender, message = in.Get<Message>()] { MessageReceive.Run(message, sender); };
        });
    }
    // What was still waiting for the peer is dropped.
    void Forget(const Peer& peer) override { _peerMessageQueues.erase(peer); }

private:
    const Ref<IMultipeerNetworking> _session;
    std::map<Peer, std::deque<Message>> _peerMessageQueues;
    NetWriter _batch;
};

}  // namespace Sightframe
