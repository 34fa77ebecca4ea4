#pragma once

#include "engine/motion/Tween.h"
#include "guide/TutorialHandSequencer.h"
#include "world/objects/MapEntity.h"

namespace Engine {
class Device;
class Mesh;
class Physics;
class StoredSettings;
}  // namespace Engine

namespace Orvex {

class CollectionHistory;
class GPSProvider;
class HarvestShrub;
class InventoryManager;
class JuiceVacuum;
class Map;
class MapLook;
class MapObjects;
class MapPickup;
class ModuleSpawner;
class OrvexTelemetry;
class PlayerAvatarMovementController;
class QuestChainController;
class SoundManager;
class TapLimiter;
class TileManager;
class WorldRewards;

// It has come up and can be fetched.
struct ShrubSpawned {
    MapPickup& Shrub;
};
struct ResourceBundleSpawned {
    MapPickup& ResourceBundle;
};
// Bundles that have come up are to say so again.
struct BoostScoutRequestTargetLocations {};

// Something that lies about: a shrub, a scroll, a card, a treasure map, a bundle of resources. It comes up
// when the player is near, and one tap takes it along; a treasure map has to be found first.
class MapPickup : public Component {
public:
    explicit MapPickup(Orvex::MapEntity entity) : _entity(std::move(entity)) {}

    // Without a tap, such as by the scout.
    void ForceTap();
    bool IsCollecting() const { return _state == State::Collecting; }

    void OnCreate() override;
    void OnUpdate() override;

private:
    enum class State { Placing, Hidden, Uncollected, Collecting, Collected };

    Task<> FindPlace();
    void Appear();
    void Disappear();
    void Announce();
    void Hint(bool near);
    bool IsLessonDue() const;
    void OnTapped();
    void Use();
    Task<> Collect();
    Task<> Leave();
    void ShowModel(std::shared_ptr<Mesh> model);
    std::shared_ptr<Mesh> GetModel() const;
    bool IsShrub() const;
    float SqrDistanceToPlayer() const;

    Inject<Physics> _physics;
    Inject<Device> _device;
    Inject<StoredSettings> _settings;
    Inject<CollectionHistory> _history;
    Inject<GPSProvider> _gps;
    Inject<HarvestShrub> _harvest;
    Inject<InventoryManager> _inventoryManager;
    Inject<Map> _map;
    Inject<MapLook> _look;
    Inject<MapObjects> _mapObjects;
    Inject<ModuleSpawner> _modules;
    Inject<OrvexTelemetry> _telemetry;
    Inject<PlayerAvatarMovementController> _player;
    Inject<QuestChainController> _quests;
    Inject<SoundManager> _sound;
    Inject<TapLimiter> _taps;
    Inject<TileManager> _tiles;
    Inject<WorldRewards> _rewards;

    Orvex::MapEntity _entity;
    Ref<Node> _body;
    Ref<JuiceVacuum> _juice;
    std::optional<TutorialHand> _hand;
    Tween _pop;
    State _state = State::Placing;
    double _nextCheck = 0;
    bool _hasVibrated = false, _isRevealed = false;
};

}  // namespace Orvex
