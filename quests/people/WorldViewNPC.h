#pragma once

#include "avatar/AvatarContainer.h"
#include "engine/motion/Tween.h"
#include "quests/people/NPCSpawner.h"
#include "world/objects/MapEntity.h"

namespace Engine {
class Device;
class Mesh;
class Physics;
}  // namespace Engine

namespace Orvex {

class Deals;
class GPSProvider;
class Map;
class MapLook;
class MapObjects;
class PlayerAvatarMovementController;
class PlayerProfileManager;
class SoundManager;
class TapLimiter;
class TileManager;

// Whom the guide has called stands wherever that is, also in water.
inline constexpr const char* kCalledPerson = "npc_intro";

// Somebody on the map: comes up when the player is near, and opens their store when tapped.
class WorldViewNPC : public Component {
public:
    // False for who isn't known.
    static Task<bool> Make(Node& anchor, MapEntity entity);
    explicit WorldViewNPC(MapEntity entity);

    void OnCreate() override;
    void OnUpdate() override;

private:
    Task<> FindPlace();
    void Appear();
    void Disappear();
    void CheckQuestStatus();
    void Tap();
    void CloseStore();
    Task<> Meet();

    const MapEntity _entity;
    const std::string _npcId;
    Inject<Deals> _deals;
    Inject<Engine::Device> _device;
    Inject<GPSProvider> _gps;
    Inject<InventoryApi> _inventoryApi;
    Inject<InventoryManager> _inventoryManager;
    Inject<Map> _map;
    Inject<MapLook> _look;
    Inject<MapObjects> _mapObjects;
    Inject<NPCSpawner> _people;
    Inject<Engine::Physics> _physics;
    Inject<PlayerAvatarMovementController> _player;
    Inject<PlayerProfileManager> _gates;
    Inject<Engine::StoredSettings> _settings;
    Inject<SoundManager> _sound;
    Inject<TapLimiter> _taps;
    Inject<TileManager> _tiles;
    Ref<Node> _body, _sign;
    Ref<AvatarContainer> _figure;
    Tween _pop;
    NpcQuestState _shown = NpcQuestState::NoQuests;
    double _nextPoll = 0;
    bool _isPlaced = false, _appeared = false, _hasVibrated = false, _storeIsOpen = false;
};

}  // namespace Orvex
