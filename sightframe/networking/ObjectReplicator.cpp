/*
 * Writes and reads the fields of one object as a table keyed by field name. Each field decides for
 * itself whether a peer is due, and only what comes from the field's present sender is taken in.
 */
#include "sightframe/networking/ObjectReplicator.h"

#include "sightframe/networking/GreedyAuthorityReplicator.h"

namespace Sightframe {

ReplicatedMemberDescriptor ReplicatedMemberDescriptor::AuthToObservers(std::string name,
                                                                       IAuthorityReplicator& auth,
                                                                       TransportType transport) {
    // The roles are looked up at each call, so a change of authority counts at once. The
    // replicator is held by reference and must outlive the descriptor.
    return {.Name = std::move(name),
            .Sender = [&auth] { return auth.PeerOfRole(Role::Authority); },
            .Receivers = [&auth] { return auth.PeersOfRole(Role::Observer); },
            .Transport = [transport] { return transport; }};
}

ObjectReplicator::~ObjectReplicator() = default;

void ObjectReplicator::Add(std::unique_ptr<Member> member) {
    const std::string& name = member->Descriptor().Name;
    if (_members.contains(name))
        throw std::invalid_argument("There is a field of that name already: " + name);
    // The name belongs to the member on the heap, so it stays valid while the pointer moves.
    _members[name] = std::move(member);
}

void ObjectReplicator::SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) {
    // Who has a value is tracked peer by peer. Of the targets {A}, {B} and {A, B} the last is
    // passed over, or both would get the value twice.
    if (targets.peers.size() != 1) return;
    NetTable fields(out);
    for (const auto& [name, member] : _members)
        fields.Add(name, [&] { member->SendData(out, targets.peers[0], mode.Transport); });
    fields.Finish();
}

void ObjectReplicator::ReceiveData(NetReader& in, const Peer& sender, ReplicationMode) {
    NetTable::Read<std::string>(*this, in, [&](const std::string& name, NetReader& value) {
        const auto member = _members.find(name);
        if (member == _members.end()) throw StreamError("Could not find field of name " + name + ".");
        // With no known sender nobody matches, so the value is refused.
        if (sender != member->second->Descriptor().Sender())
            return Log::Warning("Received field info from " + sender.ToString() +
                                " who is not a sender for field " + name + ".");
        member->second->ReceiveData(value);
    });
}

void ObjectReplicator::Forget(const Peer& peer) {
    // Should the peer come back, it counts as one who lacks the value.
    for (const auto& [name, member] : _members) std::erase(member->_cleanPeers, peer);
}

// Who may have missed it is told again.
bool ObjectReplicator::Member::IsDue(const Peer& peer, TransportType transport) const {
    return IsSender() && transport == _descriptor.Transport() && !std::ranges::count(_cleanPeers, peer) &&
           std::ranges::count(_descriptor.Receivers(), peer);
}

}  // namespace Sightframe
