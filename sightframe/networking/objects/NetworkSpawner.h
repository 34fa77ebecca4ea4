#pragma once

#include "sightframe/networking/MessageStreamReplicator.h"
#include "sightframe/networking/objects/ReplicatedSceneObject.h"

namespace Sightframe {

class SessionSpecificNetworkMasterManager;

// What can be spawned: each adds to a new node what the thing consists of. The same on all devices.
struct TemplateManifest {
    std::vector<std::pair<NetworkId, std::function<void(Node& copy)>>> Templates;
};

// Puts things into the scenes of all devices of a session, and takes them out again.
class NetworkSpawner : public Service {
public:
    static constexpr NetworkId SpawnGroupId = 94842342, SpawnChannelId = 38901231,
                               DestructorChannelId = 38209183;

    struct SpawnMessage {
        NetworkId TemplateId = 0, NewId = 0;
        glm::vec3 Location{0};
        glm::quat Rotation{1, 0, 0, 0};
        static void Fields(auto field, auto& self) {
            field("TemplateId", self.TemplateId);
            field("NewId", self.NewId);
            field("Location", self.Location);
            field("Rotation", self.Rotation);
        }
    };
    struct Options {
        std::optional<glm::vec3> position;  // else where the template puts it
        std::optional<glm::quat> rotation;
        std::optional<Role> startingLocalRole;
        std::optional<NetworkId> newNetId;
        std::optional<std::vector<Peer>> targetPeers;  // else everybody
    };

    Ref<Node> Place;  // under which things then stand
    HandlerList<ReplicatedSceneObject&, IMultipeerNetworking&, const Peer&> DidNetworkSpawnObject,
        DidNetworkDestroyObject;

    // Raises a failure at the first template whose id is taken.
    void LoadManifest(const TemplateManifest& manifest);
    void UnloadManifest(const TemplateManifest& manifest);

    // Null when the template is unknown or the id is taken.
    ReplicatedSceneObject* NetworkSpawn(NetworkId templateId, IMultipeerNetworking& session,
                                        const Options& options = {});
    // In the first session there is; raises a failure without one.
    ReplicatedSceneObject* NetworkSpawn(NetworkId templateId, const Options& options = {});
    // Only when this device may.
    void NetworkDestroy(ReplicatedSceneObject& object);

    void OnCreate() override;

private:
    static constexpr size_t kMostObjects = 10'000;  // that others put into a session

    struct Streams {
        explicit Streams(IMultipeerNetworking& session) : spawns(session), destructions(session) {}
        MessageStreamReplicator<SpawnMessage> spawns;
        MessageStreamReplicator<NetworkId> destructions;
    };
    void Begin(IMultipeerNetworking& session);
    void End(IMultipeerNetworking& session);
    void Receive(IMultipeerNetworking& session, const SpawnMessage& message, const Peer& sender);
    void Receive(IMultipeerNetworking& session, NetworkId destroyed, const Peer& sender);
    void PeerLeaves(IMultipeerNetworking& session, const Peer& peer);
    ReplicatedSceneObject* Instantiate(NetworkId templateId, NetworkId id);
    void Enter(ReplicatedSceneObject& object, IMultipeerNetworking& session);
    void Remove(ReplicatedSceneObject& object, IMultipeerNetworking& session, const Peer& by);
    std::vector<Ref<ReplicatedSceneObject>> ObjectsOf(const IMultipeerNetworking& session) const;

    Inject<MultipeerNetworking> _hub;
    Inject<SessionSpecificNetworkMasterManager> _masters;
    std::map<NetworkId, std::function<void(Node&)>> _loadedTemplates;
    std::map<NetworkId, Ref<ReplicatedSceneObject>> _spawnedObjects;
    std::map<IMultipeerNetworking*, std::unique_ptr<Streams>> _streams;
};

// The templates of a scene, as long as it is there.
class NetworkSceneSpawnManifest : public Component {
public:
    TemplateManifest Manifest;
    void OnStart() override;
    void OnDestroy() override;

private:
    Inject<NetworkSpawner> _spawner;
    bool _loaded = false;
};

}  // namespace Sightframe
