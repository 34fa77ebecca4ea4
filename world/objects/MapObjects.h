#pragma once

#include <deque>
#include <unordered_set>

#include "engine/core/Node.h"
#include "engine/core/Task.h"
#include "engine/data/InsertionMap.h"
#include "platform/plugin/GameEntityManager.h"
#include "world/objects/MapKinds.h"
#include "world/objects/NearbyMapObject.h"

namespace Corvane::Platform::Mimeo {
class MimeoPlugin;
}

namespace Orvex {

class CameraOrbitController;
class CollectionHistory;
class InventoryManager;
class Map;
class PingApi;
class PlayerAvatarMovementController;
class PlayerInventoryUpdate;
class Sight;
struct RefreshMapOffset;

// What the server tells of things on the map, as it comes.
struct GameEntityUpdateSignal {
    Corvane::Platform::Mimeo::GameEntityUpdates Entities;
};
// Something that the player has put where it can't stay: the server gives it back.
struct SpawnedInvalidPlacement {
    bool InvalidPPP = false;  // a garden; else a settlement
};

// Everything that the server places around the player, on the map as long as it is there. Each object hangs
// on an anchor that goes with it, whatever is still being made.
class MapObjects : public Component {
public:
    // --- What there is. By the id of the server; null when it isn't there.
    MapEntity GetMapEntity(const std::string& id) const;  // as the server last told, on the map or not
    Node* Find(std::string_view id) const;
    IPoiEnterable* FindEnterable(std::string_view id) const;
    // Whether the player has been to a settlement or resource center before.
    bool HasPlayerDiscoveredPoi(const Rpc::Entity& entity) const;
    // What the server places around the player, and around the totem.
    std::unordered_set<std::string> GetEntitiesInView() const;
    // Some of what the server has told isn't on the map yet.
    bool IsUpdatingEntities() const { return !_updates.empty(); }

    // --- For what the player does before the stream tells of it
    // Puts it on the map, or anew; elsewhere than it says, if a place is given.
    Task<> Show(MapEntity entity, std::optional<LatLng> elsewhere = {});
    void Remove(std::string_view id);
    // What stands there falls into its place, once.
    static Task<> Drop(Ref<Node> anchor, float delay = 0);
    // While kept, the server doesn't take it away; let go, it leaves if it should have.
    void Keep(std::string_view id, bool keep);
    // All of one Rpc::Entity::ObjectTypeCase, and StaticTypeCase.
    std::vector<std::string> All(int type, int subtype = 0) const;

    // Everything comes anew, with the inventory that decides what is discovered.
    void ForceRefresh();

    // --- What is near, the nearest settlement first
    std::vector<NearbyMapObject> QueryNearbySettlements();
    std::optional<NearbyMapObject> QueryNearbySettlement();
    // How far it is now, and in which direction.
    void Measure(NearbyMapObject& nearby) const;
    const NearbyMapObject* IsNpcNearby(std::string_view npcId) const;
    bool UpdateNearbyEntity(std::string_view id);
    void ProcessNearbyMapObjects(bool outputLogging);

    void OnCreate() override;
    void OnUpdate() override;

private:
    struct Object {
        MapEntity entity;
        NearbyMapObject nearby;
        Ref<Node> anchor;
        bool kept = false;
    };
    using Update = Corvane::Platform::Mimeo::GameEntityUpdate;

    void OnEntities(Corvane::Platform::Mimeo::GameEntityUpdates updates);
    void OnOffset(const RefreshMapOffset& signal);
    void FollowZoom();
    void ExpireEntities();
    void ApplyUpdates();
    void Create(const MapEntity& entity);
    void Refresh(const MapEntity& entity);
    bool Shows(const Rpc::Entity& entity);
    Task<> AskServerForSettlement();

    Inject<Map> _map;
    Inject<CameraOrbitController> _camera;
    Inject<Sight> _sight;
    Inject<MapKinds> _kinds;
    Inject<CollectionHistory> _history;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryManager> _inventoryManager;
    Inject<PingApi> _pingApi;
    Inject<Corvane::Platform::Mimeo::MimeoPlugin> _plugin;
    InsertionMap<std::string, Object> _objects;
    std::deque<Update> _updates;
    int _ticks = 0;  // that found updates
    float _elapsed = 0, _placeSize = 1;
};

}  // namespace Orvex
