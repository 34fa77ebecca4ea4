/*
 * Declares a world target that offers three nodes for different uses: the host is followed across
 * the map, a child gives the camera its centre, and the figure carries size and direction. OnJoin
 * makes the child nodes, OnCreate fills the figure and activates the target, and OnDestroy
 * withdraws it. In between, signals and device updates change the private state, which others read
 * through the getters.
 */
#pragma once

#include "app/safety/WarningUi.h"
#include "engine/motion/Tween.h"
#include "platform/plugin/N2Api.h"
#include "runtime/math/LatLng.h"
#include "runtime/media/MovementInputController.h"
#include "world/WorldSignals.h"
#include "world/camera/WorldTargetController.h"

namespace Corvane::Platform::Mimeo {
class DeviceManager;
}

namespace Orvex {

class AvatarContainer;
class GameMasterTemplateUpdate;
class Governor;
class InternetConnectivityCheck;
class InventoryManager;
class Map;
class PlayerApi;
class CommonSkipButton;
class PlayerInventoryUpdate;
class SoundManager;
struct FreezePlayerMovement;

// The player's figure on the map. It walks to where the phone is and tells the server about it.
class PlayerAvatarMovementController : public Component, public IWorldTarget {
public:
    using Location = Corvane::Platform::Mimeo::Location;

    void OnJoin() override;
    void OnCreate() override;
    void OnUpdate() override;
    // Or-ed in, so losing focus doesn't cancel a snap that is still pending; WalkTo clears it.
    void OnFocus(bool focused) override { _snapToLocation |= focused; }
    // The target controller holds plain pointers to its targets, which must not outlast them.
    void OnDestroy() override { _targets->Forget(*this); }

    Node& WorldTransform() override { return Host(); }
    Node& CameraTransform() override { return *_cameraTarget; }
    Node& PlayerContainerTransform() const { return *_figure; }  // turned to where the player looks
    AvatarContainer& GetCharacterContainer() const { return *_character; }

    // Where the phone was last.
    const Location& CurrentLocation() const { return _currentLocation; }
    // Moves along during a walk, whereas CurrentLocation() already names the newest place.
    glm::vec3 CheapGetPosition() const { return Host().Position(); }
    // Unit direction of the last walk to a device location, zero before the first; the joystick
    // leaves it alone.
    const glm::vec3& CurrentHeading() const { return _heading; }
    bool HasInternet() const { return _hasInternet; }

    // Off, the figure stands still whatever the phone says, but remembers where that was.
    void DisablePlayerControls(bool disable);
    void TriggerTreasureBoxSurpriseAnimation() { Play("TreasureBoxSurprise"); }
    void TriggerHeelClickAnimation() { Play("HeelClick"); }
    // The first time in the world: the player floats down into it.
    Task<> Parachute();

private:
    void Dress();
    void Play(const char* trigger);
    void OnLocation(const Location& location);
    void OnJoystick(const MovementInputController::JoystickMovedSignal& signal);
    void OnFreeze(const FreezePlayerMovement& signal);
    void OnRebase();
    void CheckLocationServices();
    void WalkTo(const glm::vec3& place);
    void Turn(const glm::quat& to);
    void Animate(float speed, float seconds);
    void TellPosition(PositionSource source);
    Task<> PostPosition();

    Inject<Corvane::Platform::Mimeo::DeviceManager> _device;
    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<InventoryManager> _inventoryManager;
    Inject<GameMasterTemplateUpdate> _gmt;
    Inject<InternetConnectivityCheck> _connection;
    Inject<Governor> _governor;
    Inject<WarningUi::Factory> _warnings;
    Inject<SoundManager> _sound;
    Inject<CommonSkipButton> _skipButton;
    Ref<Node> _cameraTarget, _figure;
    Ref<AvatarContainer> _character;
    Tween _turn;
    Ref<WarningUi> _gpsSpoofWarning;

    Location _currentLocation{};
    std::optional<Location> _cachedLocation;  // while frozen
    // _target is in world space and runs ahead of the host during a walk.
    glm::vec3 _target{0}, _heading{0};
    float _cachedMoveSpeed = 0;
    // All but _moveSpeed are seconds left. _untilInventory starts full, so the first request comes
    // after 30 seconds, while _untilPost starts empty.
    float _moveSpeed = 0, _walkSeconds = 0, _untilPost = 0, _untilInventory = 30;
    // _allowMovement is worked out anew with each device location and joystick signal.
    bool _initialized = false, _snapToLocation = false, _frozen = false, _allowMovement = true;
    // Assumed until the first reply says otherwise, so the player can move before any post has
    // been answered.
    bool _hasInternet = true, _locationServicesLost = false;
};

}  // namespace Orvex
