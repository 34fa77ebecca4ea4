#pragma once

#include "engine/motion/Tween.h"
#include "platform/plugin/N2Api.h"
#include "runtime/math/LatLng.h"
#include "runtime/media/MovementInputController.h"
#include "world/camera/WorldTargetController.h"
#include "world/safety/GovernorSignals.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class AvatarContainer;
class GameMasterTemplateUpdate;
class Map;
class PlayerApi;
class PlayerInventoryUpdate;
struct FreezePlayerMovement;

// The player's figure on the map. It walks to where the phone is and tells the server about it.
class PlayerAvatarMovementController : public Component, public IWorldTarget {
public:
    using Location = Corvane::Platform::Mimeo::Location;

    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnFocus(bool focused) override { _snapToLocation |= focused; }
    void OnDestroy() override { _targets->Forget(*this); }

    Node& WorldTransform() override { return Host(); }
    Node& CameraTransform() override { return *_cameraTarget; }
    Node& PlayerContainerTransform() const { return *_figure; }  // turned to where the player looks
    AvatarContainer& GetCharacterContainer() const { return *_character; }

    // Where the phone was last.
    const Location& CurrentLocation() const { return _currentLocation; }
    glm::vec3 CheapGetPosition() const { return Host().Position(); }
    const glm::vec3& CurrentHeading() const { return _heading; }
    bool HasInternet() const { return _hasInternet; }

private:
    void Dress();
    void OnLocation(const Location& location);
    void OnJoystick(const MovementInputController::JoystickMovedSignal& signal);
    void OnFreeze(const FreezePlayerMovement& signal);
    void OnRebase();
    void CheckLocationServices();
    void WalkTo(const glm::vec3& place);
    void Animate(float speed, float seconds);
    void TellPosition(PositionSource source);
    Task<> PostPosition();

    Inject<Corvane::Platform::Mimeo::DeviceManager> _device;
    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<GameMasterTemplateUpdate> _gmt;
    Ref<Node> _cameraTarget, _figure;
    Ref<AvatarContainer> _character;

    Location _currentLocation{};
    std::optional<Location> _cachedLocation;  // while frozen
    glm::vec3 _target{0}, _heading{0};
    float _moveSpeed = 0, _walkSeconds = 0, _untilPost = 0, _untilInventory = 30;
    bool _initialized = false, _snapToLocation = false, _frozen = false, _allowMovement = true;
    bool _hasInternet = true, _locationServicesLost = false;
};

}  // namespace Orvex
