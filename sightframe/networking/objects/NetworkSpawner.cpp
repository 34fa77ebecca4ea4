/*
 * Spawns and destroys objects on the devices of a session, matched by a shared id and built from
 * templates that manifests load. Begin opens one stream for spawns and one for destructions per
 * session. Local calls and received messages then go through the same Instantiate, Enter and
 * Remove. _spawnedObjects holds the objects of all sessions together, and ObjectsOf picks out
 * those of one. A template has to be loaded before a spawn names it, whether that comes from here
 * or from a peer.
 */
#include "sightframe/networking/objects/NetworkSpawner.h"

#include <random>

#include "sightframe/networking/objects/NetTransform.h"
#include "sightframe/networking/objects/SceneNetworkMaster.h"

namespace Sightframe {

void NetworkSpawner::OnCreate() {
    _hub->DidInitialize.Add(*this, &NetworkSpawner::Begin);
    _hub->WillDeinitialize.Add(*this, &NetworkSpawner::End);
    _hub->DidRemovePeer.Add(*this, &NetworkSpawner::PeerLeaves);
    _hub->WillDisconnect.Add(*this, [this](IMultipeerNetworking& session) {
        // The loop runs over a copy, because removing objects runs handlers that could change the
        // list of peers.
        for (const Peer& peer : std::vector(session.Peers())) PeerLeaves(session, peer);
    });
    _hub->DidConnect.Add(*this, [this](IMultipeerNetworking& session) {
        // An object spawned before the connection took whatever Self gave then, so its spawning
        // peer is set again now.
        for (const auto& object : ObjectsOf(session))
            if (object->WasSpawnedByMe) object->SpawningPeer = session.Self();
    });
}

void NetworkSpawner::Begin(IMultipeerNetworking& session) {
    // The streams live on the heap, so the reference that the handler below captures stays valid
    // until End erases them.
    auto& streams = *(_streams[&session] = std::make_unique<Streams>(session));
    streams.spawns.MessageReceive.Add(*this,
                                      [this, &session](const SpawnMessage& message, const Peer& sender) {
                                          Receive(session, message, sender);
                                      });
    streams.destructions.MessageReceive.Add(*this, [this, &session](NetworkId destroyed, const Peer& sender) {
        Receive(session, destroyed, sender);
    });
    NetworkMaster& master = _masters->GetOrCreateMaster(session);
    master.CreateGroup(SpawnGroupId);
    master.Open(SpawnGroupId, SpawnChannelId, streams.spawns);
    master.Open(SpawnGroupId, DestructorChannelId, streams.destructions);
    // Who comes later gets what stands there.
    session.DidAddPeer.Add(*this, [this, &streams](IMultipeerNetworking& joined, const Peer& peer) {
        // Each device sends just its own objects, so a newcomer doesn't get the same one from
        // everybody. It gets the place where the object is now, not where it was spawned.
        for (const auto& object : ObjectsOf(joined))
            if (object->WasSpawnedByMe)
                streams.spawns.SendMessage(
                    {object->TemplateId, object->Id, object->Host().Position(), object->Host().Rotation()},
                    {peer});
    });
}
// Ends the objects on this device alone: no message goes out and DidNetworkDestroyObject doesn't
// run.
void NetworkSpawner::End(IMultipeerNetworking& session) {
    for (const auto& object : ObjectsOf(session)) {
        object->Destroyed = true;
        object->Host().Destroy();
        _spawnedObjects.erase(object->Id);
    }
    _streams.erase(&session);
}

void NetworkSpawner::LoadManifest(const TemplateManifest& manifest) {
    for (const auto& [id, make] : manifest.Templates)
        if (!_loadedTemplates.emplace(id, make).second)
            throw std::invalid_argument("There is a template with the id " + std::to_string(id) + " already");
}
void NetworkSpawner::UnloadManifest(const TemplateManifest& manifest) {
    for (const auto& [id, make] : manifest.Templates) _loadedTemplates.erase(id);
}

// Returns null if the template is unknown or if Place isn't set; both log the same error.
ReplicatedSceneObject* NetworkSpawner::Instantiate(NetworkId templateId, NetworkId id) {
    const auto found = _loadedTemplates.find(templateId);
    if (found == _loadedTemplates.end() || !Place) {
        Log::Error("There is no template with the id " + std::to_string(templateId));
        return nullptr;
    }
    Node& copy = Place->AddChild("Object " + std::to_string(id));
    auto& object = copy.Add<ReplicatedSceneObject>();
    object.Id = id;
    object.TemplateId = templateId;
    object._spawner = *this;
    // The template fills the node last, so the components it adds can already find the object with
    // its id.
    found->second(copy);
    return &object;
}

// Handlers of the event get an object that is registered, tied to its session and initialized, so
// the event has to come last.
void NetworkSpawner::Enter(ReplicatedSceneObject& object, IMultipeerNetworking& session) {
    _spawnedObjects[object.Id] = object;
    object.Networking = session;
    object.Initialize(_masters->GetOrCreateMaster(session));
    DidNetworkSpawnObject.Run(object, session, object.SpawningPeer.value_or(Peer()));
}

ReplicatedSceneObject* NetworkSpawner::NetworkSpawn(NetworkId templateId, IMultipeerNetworking& session,
                                                    const Options& options) {
    // Devices choose ids without asking each other; random 64-bit numbers make a clash unlikely.
    static std::mt19937_64 random{std::random_device{}()};
    const NetworkId id = options.newNetId ? *options.newNetId : random();
    if (_spawnedObjects.contains(id)) {
        Log::Warning("Object with id " + std::to_string(id) + " already exists. Cannot spawn another one.");
        return nullptr;
    }
    ReplicatedSceneObject* object = Instantiate(templateId, id);
    if (!object) return nullptr;
    object->SpawningPeer = session.Self();
    object->WasSpawnedByMe = true;
    Node& copy = object->Host();
    if (options.position) copy.SetPosition(*options.position);
    if (options.rotation) copy.SetRotation(*options.rotation);
    if (options.startingLocalRole)
        if (auto* auth = copy.GetInChildren<AuthBehaviour>(true))
            auth->TryClaimRole(*options.startingLocalRole);
    // A session that didn't pass through Begin has no streams, and the object then exists on this
    // device alone. The message goes out before Enter, so whatever the object or its handlers send
    // follows the news that it exists.
    if (const auto streams = _streams.find(&session); streams != _streams.end())
        streams->second->spawns.SendMessage({templateId, id, copy.Position(), copy.Rotation()},
                                            options.targetPeers.value_or(session.Peers()));
    Enter(*object, session);
    return object;
}
ReplicatedSceneObject* NetworkSpawner::NetworkSpawn(NetworkId templateId, const Options& options) {
    if (_hub->Networkings().empty()) throw std::logic_error("There is no session to spawn in");
    return NetworkSpawn(templateId, *_hub->Networkings().front(), options);
}

void NetworkSpawner::Receive(IMultipeerNetworking& session, const SpawnMessage& message, const Peer& sender) {
    // A repeated spawn message is harmless: the first object with an id stays, and keeps its
    // place.
    if (_spawnedObjects.contains(message.NewId))
        return Log::Info("Object with id " + std::to_string(message.NewId) + " already exists.");
    // The count includes this device's own objects, but the limit stops only those that others
    // send.
    if (_spawnedObjects.size() >= kMostObjects) return Log::Warning("There are too many objects");
    // Both checks throw on bad values, so they come before Instantiate; otherwise a half-made node
    // would stay in the scene.
    const glm::vec3 place = ValidPlace(message.Location);
    const glm::quat turn = ValidTurn(message.Rotation);
    ReplicatedSceneObject* object = Instantiate(message.TemplateId, message.NewId);
    if (!object) return;
    object->SpawningPeer = sender;
    object->Host().SetPosition(place);
    object->Host().SetRotation(turn);
    Enter(*object, session);
}

void NetworkSpawner::Remove(ReplicatedSceneObject& object, IMultipeerNetworking& session, const Peer& by) {
    _spawnedObjects.erase(object.Id);
    // Only the first call gets past this. If a handler of the event asks for destruction again,
    // the event doesn't run twice.
    if (std::exchange(object.Destroyed, true)) return;
    // A handler may end the node itself, so the reference is tested before the node is destroyed
    // here.
    const Ref<ReplicatedSceneObject> removed = object;
    DidNetworkDestroyObject.Run(object, session, by);
    if (removed) removed->Host().Destroy();
}

void NetworkSpawner::NetworkDestroy(ReplicatedSceneObject& object) {
    IMultipeerNetworking* session = object.Networking.Get();
    const std::optional<Peer> self = SelfIn(object.Networking);
    // Without a known self, the empty Peer is put to the test, and the object decides whether that
    // will do.
    if (!session || !object.IsDestructionAuthorizedPeer(self.value_or(Peer())))
        return Log::Warning("Local peer is not a valid destructor for object: " + std::to_string(object.Id));
    // The id is sent first, since Remove destroys the node that the object belongs to.
    if (const auto streams = _streams.find(session); streams != _streams.end())
        streams->second->destructions.SendMessage(object.Id, session->Peers());
    Remove(object, *session, self.value_or(Peer()));
}

void NetworkSpawner::Receive(IMultipeerNetworking& session, NetworkId destroyed, const Peer& sender) {
    const auto found = _spawnedObjects.find(destroyed);
    if (found == _spawnedObjects.end() || !found->second) return;
    ReplicatedSceneObject& object = *found->second;
    // The sender's right is tested here again, not just on its own device. The session has to
    // match as well, because the map is shared and an id from one session must not end an object
    // of another. What fails is dropped silently.
    if (object.Networking.Get() == &session && object.IsDestructionAuthorizedPeer(sender))
        Remove(object, session, sender);
}

void NetworkSpawner::PeerLeaves(IMultipeerNetworking& session, const Peer& peer) {
    // Removing one object can take others on the list with it, through its node or a handler, so
    // each reference is tested again.
    for (const auto& object : ObjectsOf(session))
        if (object && object->CanDestroyIfDestructorLeaves(peer)) Remove(*object, session, peer);
}

// Returns a list of its own, so callers can erase from _spawnedObjects while they go through it.
// Entries whose object is gone are left out.
std::vector<Ref<ReplicatedSceneObject>> NetworkSpawner::ObjectsOf(const IMultipeerNetworking& session) const {
    std::vector<Ref<ReplicatedSceneObject>> objects;
    for (const auto& [id, object] : _spawnedObjects)
        if (object && object->Networking.Get() == &session) objects.push_back(object);
    return objects;
}

void NetworkSceneSpawnManifest::OnStart() {
    _spawner->LoadManifest(Manifest);
    // Set only after loading succeeds. If LoadManifest throws because another manifest holds an
    // id, OnDestroy must not unload that one's template.
    _loaded = true;
}
void NetworkSceneSpawnManifest::OnDestroy() {
    if (_loaded) _spawner->UnloadManifest(Manifest);
}

}  // namespace Sightframe
