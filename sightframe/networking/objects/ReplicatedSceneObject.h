#pragma once

#include "engine/core/Node.h"
#include "sightframe/networking/GreedyAuthorityReplicator.h"

namespace Sightframe {

class AuthBehaviour;
class NetworkSpawner;

// Who may take an object away from everybody; any of them together.
enum class DestructionAuthorizedPeerOptions : int32_t {
    None = 0,
    UnrelatedPeers = 1,
    Spawner = 2,
    Authority = 4,
    Anyone = -1,
};
constexpr std::string_view WireName(DestructionAuthorizedPeerOptions) {
    return "Sightframe.Networking.HLAPI.Object.Scene.DestructionAuthorizedPeerOptions";
}
constexpr DestructionAuthorizedPeerOptions operator|(DestructionAuthorizedPeerOptions a,
                                                     DestructionAuthorizedPeerOptions b) {
    return DestructionAuthorizedPeerOptions(int32_t(a) | int32_t(b));
}
bool MayDestroy(DestructionAuthorizedPeerOptions options, bool spawner, bool authority);

// A thing that all devices of a session have. Its behaviours speak through the group with its id: each opens
// the next channel, in the same order on all devices.
class ReplicatedSceneObject : public Component {
public:
    NetworkId Id = 0, TemplateId = 0;
    DestructionAuthorizedPeerOptions DestructionAuthorizedPeers = DestructionAuthorizedPeerOptions::Anyone;
    bool DestroyIfDestroyerLeaves = false;

    // Set by the spawner. A thing that stands in the scene from the start has neither.
    Ref<IMultipeerNetworking> Networking;
    std::optional<Peer> SpawningPeer;
    bool WasSpawnedByMe = false;
    bool Destroyed = false;  // everybody knows

    AuthBehaviour* Auth() const { return _auth.Get(); }
    NetworkMaster* Master() const { return _master.Get(); }

    void Initialize(NetworkMaster& master);
    void OpenNextChannel(INetworkChannelHandler& handler);

    bool IsDestructionAuthorizedPeer(const Peer& peer) const;
    bool CanDestroyIfDestructorLeaves(const Peer& peer) const;

    void OnStart() override;
    void OnDestroy() override;

private:
    friend class NetworkSpawner;
    Ref<NetworkSpawner> _spawner;
    Ref<NetworkMaster> _master;
    Ref<AuthBehaviour> _auth;
    NetworkId _nextChannel = 0;
};

// Part of a thing that says something to itself on the other devices.
class ReplicatedBehaviour : public Component {
public:
    ReplicatedSceneObject& Owner() const { return *Host().GetInParents<ReplicatedSceneObject>(); }
    // Calls SetUp when the session is there; those of a lower order first.
    void Initialize();

protected:
    explicit ReplicatedBehaviour(int32_t order = 0) : _order(order) {}
    // Opens its channel. The session is connected.
    virtual void SetUp(IMultipeerNetworking& session) = 0;

private:
    const int32_t _order;
    bool _isSetUp = false;
};

// Who does what for the object, from the moment the session is connected.
class AuthBehaviour : public ReplicatedBehaviour, public IAuthorityReplicator {
public:
    AuthBehaviour() : ReplicatedBehaviour(std::numeric_limits<int32_t>::min()) {}

    bool OwnedByHost = true;       // the host begins with the authority
    bool ObserveByDefault = true;  // the others observe

    // These raise a failure before it is connected.
    Role LocalRole() const override { return Replicator().LocalRole(); }
    Role RoleOfPeer(const Peer& peer) const override { return Replicator().RoleOfPeer(peer); }
    std::vector<Peer> PeersOfRole(Role role) const override { return Replicator().PeersOfRole(role); }
    // This waits until then; what was asked last counts.
    void TryClaimRole(Role role, std::function<void()> onPass = {},
                      std::function<void()> onFail = {}) override;

    bool Ready() const { return _replicator != nullptr; }

private:
    void SetUp(IMultipeerNetworking& session) override;
    const GreedyAuthorityReplicator& Replicator() const;

    std::unique_ptr<GreedyAuthorityReplicator> _replicator;
    std::optional<Role> _startupRole;
    std::function<void()> _pass, _fail;
};

}  // namespace Sightframe
