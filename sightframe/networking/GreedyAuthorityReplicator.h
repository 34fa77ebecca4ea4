/*
 * Declares the roles that peers can have for an object, the questions and claims about them, and a
 * replicator that decides claims from local knowledge. Roles travel between devices through the
 * channel handler's SendData and ReceiveData, so each device builds its own table.
 */
#pragma once

#include "sightframe/networking/NetworkMaster.h"

namespace Sightframe {

// Sent as a 16-bit number, so the values must be the same on all devices.
enum class Role : uint16_t { None, Observer, Authority = 0xFFFF };

// Who does what for an object.
class IAuthorityReplicator {
public:
    virtual ~IAuthorityReplicator() = default;
    virtual Role LocalRole() const = 0;
    virtual Role RoleOfPeer(const Peer& peer) const = 0;
    virtual std::vector<Peer> PeersOfRole(Role role) const = 0;
    // The first in the list if several have the role, none if nobody has it.
    std::optional<Peer> PeerOfRole(Role role) const {
        const std::vector<Peer> peers = PeersOfRole(role);
        return peers.empty() ? std::nullopt : std::optional(peers[0]);
    }
    virtual void TryClaimRole(Role role, std::function<void()> onPass = {},
                              std::function<void()> onFail = {}) = 0;
};

// Who asks first gets the authority, as far as this device knows.
class GreedyAuthorityReplicator : public IAuthorityReplicator, public INetworkChannelHandler {
public:
    explicit GreedyAuthorityReplicator(IMultipeerNetworking& networking) : _networking(networking) {}

    Role LocalRole() const override;
    Role RoleOfPeer(const Peer& peer) const override;
    std::vector<Peer> PeersOfRole(Role role) const override;
    void TryClaimRole(Role role, std::function<void()> onPass = {},
                      std::function<void()> onFail = {}) override;

    void SendData(NetWriter& out, const Targets& targets, ReplicationMode mode) override;
    void ReceiveData(NetReader& in, const Peer& sender, ReplicationMode mode) override;
    // Frees the role of a peer: if it had the authority, a later claim here no longer fails
    // because of it.
    void Forget(const Peer& peer) override { _roles.erase(peer); }

private:
    // May outlive the session; without one there is no own identity, the local role is None and
    // claims fail.
    const Ref<IMultipeerNetworking> _networking;
    // Holds this device's role beside those of the others. A peer that is missing counts as None.
    InsertionMap<Peer, Role, PeerHash> _roles;
    bool _isDirty = false;  // all must hear of the own role
};

}  // namespace Sightframe
