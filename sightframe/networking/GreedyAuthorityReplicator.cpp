/*
 * Keeps a table of the roles of this device and the others, and settles claims against it at once,
 * without asking anybody. A successful claim marks the own role as dirty, and SendData later tells
 * it to the others. ReceiveData enters what they tell in the same table, which the next claim is
 * checked against.
 */
#include "sightframe/networking/GreedyAuthorityReplicator.h"

namespace Sightframe {

Role GreedyAuthorityReplicator::RoleOfPeer(const Peer& peer) const {
    const auto found = _roles.find(peer);
    return found == _roles.end() ? Role::None : found->second;
}
Role GreedyAuthorityReplicator::LocalRole() const {
    const std::optional<Peer> self = SelfIn(_networking);
    return self ? RoleOfPeer(*self) : Role::None;
}
std::vector<Peer> GreedyAuthorityReplicator::PeersOfRole(Role role) const {
    std::vector<Peer> peers;
    for (const auto& [peer, has] : _roles)
        if (has == role) peers.push_back(peer);
    return peers;
}

void GreedyAuthorityReplicator::TryClaimRole(Role role, std::function<void()> onPass,
                                             std::function<void()> onFail) {
    const std::optional<Peer> self = SelfIn(_networking);
    const auto isOther = [&](const auto& known) { return known.second == role && known.first != self; };
    // Authority fails if another known peer has it; claiming it again oneself passes. Other roles
    // need nothing but an identity in the session.
    const bool passes = self && (role != Role::Authority || std::ranges::none_of(_roles, isOther));
    if (passes) {
        _roles[*self] = role;
        _isDirty = true;
    }
    // Runs before TryClaimRole returns, with the new role already in the table. An empty callback
    // is skipped.
    if (const auto& answer = passes ? onPass : onFail) answer();
}

void GreedyAuthorityReplicator::SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) {
    if (mode.Transport != TransportType::ReliableOrdered || !(mode.IsInitial || (_isDirty && targets.all)))
        return;
    // An initial send to some peers leaves the mark, since the rest have yet to hear of the
    // change.
    if (targets.all) _isDirty = false;
    out.Fixed(static_cast<uint16_t>(LocalRole()));
}
void GreedyAuthorityReplicator::ReceiveData(NetReader& in, const Peer& sender, ReplicationMode) {
    // Replaces what was known of the sender, without a check against the own role.
    _roles[sender] = static_cast<Role>(in.Fixed<uint16_t>());
}

}  // namespace Sightframe
