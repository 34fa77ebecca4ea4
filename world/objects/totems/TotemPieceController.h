#pragma once

#include "engine/motion/Tween.h"
#include "protocol/Forward.h"
#include "world/camera/WorldTargetController.h"

namespace Engine {
class Particles;
}

namespace Orvex {

class IPlayerApi;
class Map;
class MapLook;
class PlayerInventoryUpdate;
class ScreenHistoryManager;
class TotemsController;

// The player's totem where it stands on the map, beside the place that it was sent to. Without tokens it
// sleeps.
class TotemPieceController : public Component, public IWorldTarget {
public:
    // So far from the place, along the map's north.
    void Place(const Rpc::TotemMapObjectEntity& totem, float offset);
    const Rpc::TotemMapObjectEntity& TotemEntity() const { return *_totem; }
    // Walks the last steps into its place.
    void MoveIntoCurrentPosition();

    Node& WorldTransform() override { return Host(); }
    Node& CameraTransform() override { return *_cameraTarget; }

    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override { _targets->Forget(*this); }

private:
    Task<> RefreshResting(float delay);
    void Greet();

    Inject<Map> _map;
    Inject<MapLook> _look;
    Inject<IPlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<ScreenHistoryManager> _screens;
    Inject<TotemsController> _totems;
    Inject<WorldTargetController> _targets;
    std::shared_ptr<const Rpc::TotemMapObjectEntity> _totem;
    Ref<Node> _cameraTarget, _figure;
    Ref<Particles> _dreams;
    Tween _walk;
    Task<> _tiring;
    bool _resting = false;
    double _steps = 0;
};

}  // namespace Orvex
