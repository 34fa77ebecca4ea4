/*
 * Gives an object shared by all devices its group of channels, decides which peers may destroy it,
 * and settles who holds the authority over it. Initialize creates the group first; the behaviours
 * then wait for the session and take channel numbers by counting up in SetUp. Those numbers only
 * match between devices if the behaviours are set up in the same order everywhere.
 */
#include "sightframe/networking/objects/ReplicatedSceneObject.h"

#include "sightframe/networking/objects/NetworkSpawner.h"
#include "sightframe/networking/objects/SceneNetworkMaster.h"

namespace Sightframe {

// Tests bits: with Spawner and Authority the value is 6, so the spawner passes (6 & 2), while a
// peer that is neither fails (6 & 1 is 0).
bool MayDestroy(DestructionAuthorizedPeerOptions options, bool spawner, bool authority) {
    using enum DestructionAuthorizedPeerOptions;
    if (options == Anyone) return true;
    const auto includes = [options](auto option) { return (int32_t(options) & int32_t(option)) != 0; };
    return (includes(UnrelatedPeers) && !spawner && !authority) || (includes(Spawner) && spawner) ||
           (includes(Authority) && authority);
}

void ReplicatedSceneObject::Initialize(NetworkMaster& master) {
    _master = master;
    _auth = Host().GetInChildren<AuthBehaviour>(true);
    master.CreateGroup(Id);
    for (ReplicatedBehaviour* behaviour : Host().GetAllInChildren<ReplicatedBehaviour>(true))
        behaviour->Initialize();
}

void ReplicatedSceneObject::OpenNextChannel(INetworkChannelHandler& handler) {
    if (_master) _master->Open(Id, _nextChannel++, handler);
}

// Without a SpawningPeer the answer is no, even for Anyone. Ready is asked first because
// RoleOfPeer throws before the connection.
bool ReplicatedSceneObject::IsDestructionAuthorizedPeer(const Peer& peer) const {
    const bool authority = _auth && _auth->Ready() && _auth->RoleOfPeer(peer) == Role::Authority;
    return SpawningPeer && MayDestroy(DestructionAuthorizedPeers, peer == SpawningPeer, authority);
}
bool ReplicatedSceneObject::CanDestroyIfDestructorLeaves(const Peer& peer) const {
    using enum DestructionAuthorizedPeerOptions;
    return DestroyIfDestroyerLeaves && (int32_t(DestructionAuthorizedPeers) & int32_t(Spawner | Authority)) &&
           IsDestructionAuthorizedPeer(peer);
}

void ReplicatedSceneObject::OnStart() {
    if (_master) return;
    if (auto* scene = Scope().Find<SceneNetworkMaster>()) Initialize(scene->Master);
}
// The flag is set before the call, so an object already marked as destroyed is not announced
// again.
void ReplicatedSceneObject::OnDestroy() {
    if (_spawner && !std::exchange(Destroyed, true)) _spawner->NetworkDestroy(*this);
    if (_master) _master->CloseGroup(Id);
}

void ReplicatedBehaviour::Initialize() {
    const auto begin = [this](IMultipeerNetworking& session) {
        const NetworkMaster* master = Owner().Master();
        if (!master || master->Networking() != &session) return;
        // A session can connect again after leaving; _isSetUp keeps a behaviour from taking a
        // second channel then.
        session.DidConnect.Add(*this, [this](IMultipeerNetworking& connected) {
            if (!std::exchange(_isSetUp, true)) SetUp(connected);
        });
    };
    Scope().Get<MultipeerNetworking>().RegisterDidInitializeCallback(*this, begin, _order,
                                                                     Owner().Networking.Get());
}

const GreedyAuthorityReplicator& AuthBehaviour::Replicator() const {
    if (!_replicator)
        throw std::logic_error("Attempting to use AuthBehaviour without connecting to a session");
    return *_replicator;
}
void AuthBehaviour::TryClaimRole(Role role, std::function<void()> onPass, std::function<void()> onFail) {
    if (_replicator) return _replicator->TryClaimRole(role, std::move(onPass), std::move(onFail));
    _startupRole = role;
    _pass = std::move(onPass);
    _fail = std::move(onFail);
}
void AuthBehaviour::SetUp(IMultipeerNetworking& session) {
    _replicator = std::make_unique<GreedyAuthorityReplicator>(session);
    Owner().OpenNextChannel(*_replicator);
    // On the host, OwnedByHost replaces a role asked for earlier, whereas ObserveByDefault only
    // fills in a missing one.
    if (OwnedByHost && session.IsHost()) _startupRole = Role::Authority;
    if (!_startupRole && ObserveByDefault) _startupRole = Role::Observer;
    if (_startupRole) _replicator->TryClaimRole(*_startupRole, _pass, _fail);
}

}  // namespace Sightframe
