/*
 * Keeps the player's figure where the phone or the joystick says it is, and reports that place. A
 * device location passes the checks in OnLocation and becomes a tweened walk in WalkTo, while the
 * joystick moves the host at once; both write _target, the world position the host is bound for,
 * and announce it through TellPosition. OnUpdate runs beside them on countdowns that end the walk
 * animation, post the position and ask for the inventory. The reply to a post sets _hasInternet,
 * which CheckLocationServices uses to decide whether movement is allowed.
 */
#include "world/camera/PlayerAvatarMovementController.h"

#include "app/login/InternetConnectivityCheck.h"
#include "app/screens/Screen.h"
#include "avatar/AvatarContainer.h"
#include "avatar/AvatarSignals.h"
#include "engine/core/Euler.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "platform/plugin/DeviceManager.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "rpc/RpcSignals.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/MathExt.h"
#include "runtime/media/CommonSkipButton.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/RangeIndicatorRenderer.h"
#include "world/safety/Governor.h"
#include "world/scene/HideWhenPOIOpens.h"
#include "world/scene/Map.h"

namespace Orvex {

// The world without anything else.
static const ShownBy<> kRow{"RevealWorld", {.behind = Behind::Sun | Behind::Map | Behind::Camera}};
// Marks the tween that WalkTo starts, so that the joystick, a rebase or a newer walk can stop it.
static constexpr const char* kWalk = "PlayerGPSTween";

void PlayerAvatarMovementController::OnJoin() {
    // Siblings below the host, so the figure can turn and scale without taking the camera's target
    // along.
    _cameraTarget = Host().AddChild("CameraTarget");
    _figure = Host().AddChild("PlayerContainer");
}

void PlayerAvatarMovementController::OnCreate() {
    Scope().Get<Device>().location.Start();
    _character = _figure->Create<AvatarContainer>();
    auto& sight = _figure->Add<HideWhenPOIOpens>();
    sight.PoiType = ShowPoiTypeMask::Player;
    sight.Target = _character->Host();
    Dress();
    On<SetAvatarSignal>([this](const SetAvatarSignal& signal) {
        _character->InitCustomizations(signal.avatarProto, _playerApi->PlayerFaction());
    });
    // OnLocation converts through the map, so it isn't subscribed before the map is ready;
    // _initialized holds back the posts in OnUpdate as well.
    On<MapInitialized>([this] {
        _initialized = true;
        _device->LocationUpdate.Add(*this, &PlayerAvatarMovementController::OnLocation);
    });
    On(&PlayerAvatarMovementController::OnJoystick);
    On(&PlayerAvatarMovementController::OnFreeze);
    On<RefreshMapOffset>(&PlayerAvatarMovementController::OnRebase);
    _targets->ActivateTarget(this);
}

void PlayerAvatarMovementController::Dress() {
    _character->InitCustomizations(_inventoryManager->Avatar(), _playerApi->PlayerFaction());
}

void PlayerAvatarMovementController::Play(const char* trigger) {
    _character->CharacterAnimator().SetTrigger(trigger);
}

void PlayerAvatarMovementController::DisablePlayerControls(bool disable) {
    Animator& animator = _character->CharacterAnimator();
    if (disable) _cachedMoveSpeed = animator.GetFloat("MoveSpeed");
    animator.SetFloat("MoveSpeed", disable ? 0 : _cachedMoveSpeed);
    SetEnabled(!disable);
}

// Seen from right above first, then from the side while the ground comes nearer.
Task<> PlayerAvatarMovementController::Parachute() {
    auto& orbit = Scope().Get<CameraOrbitController>();
    Scope().Get<CameraFocus>().ResetCameraZoom(orbit.settings.MinDistance, 1);
    _figure->SetActive(false);
    auto& ring = Scope().Get<RangeIndicatorRenderer>();
    ring.ShowRing(false);
    const float low = orbit.settings.YRotationMinLimit, high = orbit.settings.YRotationMaxLimit;
    // Limits of 90 and 91 pin the pitch straight down. Lowering the lower limit to 20 then leaves
    // the camera room to tilt; with the delay that ends after 0.4 + 1.6 = 2 seconds, together with
    // the fall of the camera's target.
    orbit.Host().SetLocalRotation(FromEuler({90, 0, 0}));
    orbit.settings.YRotationMinLimit = 90;
    orbit.settings.YRotationMaxLimit = 91;
    Engine::Animate(*this, 90.f, 20.f, 1.6f,
                    [&orbit](float pitch) { orbit.settings.YRotationMinLimit = pitch; })
        .SetEase(Ease::OutCirc)
        .SetDelay(0.4f);
    constexpr glm::vec3 kHigh{0, 100, 0};
    // Raised and lowered by the same offset, so the target ends at its former local position,
    // whatever that was.
    _cameraTarget->SetLocalPosition(_cameraTarget->LocalPosition() + kHigh);
    Fire(OpenScreenSignal{.Screen = "RevealWorld", .CloseCurrentScreen = true});
    MoveLocalBy(*_cameraTarget, -kHigh, 2).SetEase(Ease::OutSine);

    _skipButton->AllowSkipping();
    co_await Seconds(1.3);
    _figure->SetActive(true);
    _figure->SetRotation(FromEuler({0, 180, 0}));
    _sound->PlaySfx("wm_intro_player_land");
    co_await _character->CharacterAnimator().PlayToEnd("Drop");
    _skipButton->StopSkipping();
    ring.ShowRing(true);
    co_await Seconds(1);
    // The two waits alone take 2.3 seconds, longer than the 2 seconds of the tilt, so its tween no
    // longer writes over the restored limit.
    orbit.settings.YRotationMinLimit = low;
    orbit.settings.YRotationMaxLimit = high;
    Fire(OpenScreenSignal{.Screen = kWorldView, .CloseCurrentScreen = true});
    Scope().Get<CameraFocus>().ResetCameraZoom(orbit.OwnDistance(), 1.5f);
}

void PlayerAvatarMovementController::OnUpdate() {
    const float seconds = Loop().clock.delta, real = Loop().clock.realDelta;
    if (const auto* camera = Camera::Main(Scope())) {  // from afar it is larger than life
        constexpr float kSize = 1.5f, kTrueDistance = 300;
        // Up to 300 units away the scale stays 1.5; beyond, it grows in proportion, such as 3 at
        // 600, so the figure doesn't shrink further on the screen.
        const float distance = glm::distance(camera->Host().Position(), Host().Position());
        _figure->SetLocalScale(glm::vec3(kSize * std::max(distance / kTrueDistance, 1.f)));
    }
    // During a walk the figure faces where it goes, so the compass has to wait until the walk time
    // has run out.
    if (_walkSeconds <= 0)
        _figure->SetRotation(FromEuler({0, float(_device->CurrentHeading().HeadingDeg), 0}));
    // The countdown comes last in the condition, so it stands still while the player is frozen or
    // posting is switched off. It starts at 0, which makes the first frame that qualifies post at
    // once.
    if (_initialized && !_frozen && !_gmt->IsFeatureEnabled(FeatureFlags::SOCIAL_DISTANCE) &&
        (_untilPost -= real) <= 0)
        PostPosition();
    if ((_untilInventory -= real) <= 0) {
        _untilInventory = 30;
        _inventory->RequestInventoryAndPoiCollection(false);
    }
    if (_walkSeconds <= 0) return;
    _walkSeconds -= seconds;
    // Slows by 1 per second but not below 1 until the time is up, then drops to 0. A walk of 60
    // units starts at 60 / 15 = 4 and is near 2.75 when its 1.25 seconds end.
    _moveSpeed = _walkSeconds <= 0 ? 0 : std::max(_moveSpeed - seconds, 1.f);
    _character->CharacterAnimator().SetFloat("MoveSpeed", _moveSpeed);
}

Task<> PlayerAvatarMovementController::PostPosition() {
    // Set before the wait, so OnUpdate doesn't post again every frame while a reply is due. The
    // reply replaces it with the interval from the game master, or 7 seconds if that isn't
    // positive.
    _untilPost = 30;
    TellPosition(PositionSource::PostToServer);
    const auto reply = co_await _playerApi->UpdatePlayerLocation();
    const auto seconds = float(_gmt->LocationUpdateSeconds());
    _untilPost = seconds > 0 ? seconds : 7;
    // A timeout blocks movement, but the posts don't depend on _allowMovement, so a later reply
    // can lift the block again.
    _hasInternet = !reply.TimedOut();
    Fire(MimeoActionStatusSignal{StatusType::InternetServices, "", _hasInternet});
}

void PlayerAvatarMovementController::TellPosition(PositionSource source) {
    // Reports the goal of the walk, not the point the host has reached on its way there.
    const glm::vec3 place = _map->Host().ToLocal(_target);
    Fire(PlayerPositionUpdated{place, _map->GetLatLngFromMap(place), source});
}

void PlayerAvatarMovementController::CheckLocationServices() {
    const bool granted = Scope().Get<Device>().HasPermission(Device::kFineLocation);
    // Equal means that the remembered state is out of date: granted false with lost false is a
    // fresh loss. The signals thus go out on a change and not with every location.
    if (granted == _locationServicesLost) {
        _locationServicesLost = !granted;
        Fire(MimeoActionFailedSignal{granted ? "LocationServicesRestored" : "LocationServicesLost", {}});
        Fire(MimeoActionStatusSignal{StatusType::LocationServices, "", granted});
    }
    const bool posts = !_gmt->IsFeatureEnabled(FeatureFlags::SOCIAL_DISTANCE);
    // Without posts there are no replies to judge the connection by, so the connectivity check is
    // asked instead.
    _allowMovement = granted && (posts ? _hasInternet : _connection->HasInternet());
}

static bool IsNowhere(const Corvane::Platform::Mimeo::Location& location) {
    return std::abs(float(location.LatitudeDeg + location.LongitudeDeg)) < 1e-6f;
}

void PlayerAvatarMovementController::OnLocation(const Location& location) {
    using Corvane::Platform::Mimeo::LocationType;
    // Comes before the early returns, so a lost permission is noticed while frozen too.
    CheckLocationServices();
    if (_frozen) {
        if (!IsNowhere(location)) _cachedLocation = location;
        return;
    }
    // Computed places don't move the player; one warning stays up until a location of another type
    // arrives.
    if (location.LocationType == LocationType::Computed) {
        if (!_gpsSpoofWarning) _gpsSpoofWarning = _warnings->Create(WarningType::GpsSpoof);
        return;
    }
    if (_gpsSpoofWarning) _gpsSpoofWarning->Host().Destroy();
    if (!_allowMovement || IsNowhere(location)) return;
    _governor->ClearDebugInfo();
    // Kept even if the step is too short or the figure isn't live, since OnRebase places the
    // player by it.
    _currentLocation = location;
    const glm::vec3 place = _map->LocationToGlobalMapPosition({location.LatitudeDeg, location.LongitudeDeg});
    constexpr float kShortestWalk = 0.8f;  // less is the phone's inaccuracy
    // Measured from the last goal, so small steps add up: after two of 0.5 in one direction the
    // second is 1.0 away and starts a walk.
    if (IsLive() && glm::distance(place, _target) > kShortestWalk) WalkTo(place);
}

void PlayerAvatarMovementController::WalkTo(const glm::vec3& place) {
    const float way = glm::distance(place, _target);
    // Needs the old _target, so it comes before the assignment. The place must differ from it, as
    // a zero vector can't be normalized; the threshold in OnLocation sees to that.
    _heading = glm::normalize(place - _target);
    _target = place;
    // Used up by a single walk: the first one after regaining focus jumps, later ones take a
    // second however long the way.
    const bool snap = std::exchange(_snapToLocation, false);
    Animate(snap ? 1 : way, 1.25f);
    KillTweens(kWalk);
    Move(Host(), _target, snap ? 0 : 1).SetEase(Ease::Linear).SetId(kWalk);
    Turn(MathExt::LookRotation(_heading));
    TellPosition(PositionSource::DeviceManager);
}

void PlayerAvatarMovementController::Turn(const glm::quat& to) {
    _turn.Kill();
    _turn = RotateLocal(*_figure, to, 0.2f).SetEase(Ease::Linear);
}

void PlayerAvatarMovementController::Animate(float speed, float seconds) {
    // 15 units or fewer give 1, 75 or more give 5.
    _moveSpeed = std::clamp(speed / 15, 1.f, 5.f);
    _character->CharacterAnimator().SetFloat("MoveSpeed", _moveSpeed);
    _walkSeconds = seconds;
}

void PlayerAvatarMovementController::OnJoystick(const MovementInputController::JoystickMovedSignal& signal) {
    CheckLocationServices();
    if (!_allowMovement || _frozen) return;
    if (signal.Amplitude > 1e-6f) {
        const auto* camera = Camera::Main(Scope());
        const float yaw = camera ? MathExt::ToEuler(camera->Host().Rotation()).y : 0;
        // Makes the stick relative to the view: with yaw 0, an angle of 0 leads along +x and 90
        // along +z; with yaw 90, an angle of 90 leads along +x.
        const float angle = glm::radians(yaw - signal.Angle);
        _target += glm::vec3(std::cos(angle), 0, -std::sin(angle)) * signal.Amplitude;
        // A walk still running would pull the host away from the position set next.
        KillTweens(kWalk);
        Host().SetPosition(_target);
        const LatLng place = _map->GetLatLngFromWorld(_target);
        // Worked back from the new position, so a rebase in the totem view doesn't return the
        // player to the phone's last place.
        _currentLocation = {.LatitudeDeg = place.Latitude, .LongitudeDeg = place.Longitude};
        TellPosition(PositionSource::Joystick);
        // Each signal renews the 0.1 seconds, so the walk animation ends soon after the signals
        // do.
        Animate(signal.Speed, 0.1f);
    }
    Turn(FromEuler(signal.Rotation));
}

// A place that came meanwhile is caught up with.
void PlayerAvatarMovementController::OnFreeze(const FreezePlayerMovement& signal) {
    // Must be set before the replay, or OnLocation would only cache the place again.
    _frozen = signal.FreezeMovement;
    const auto cached = std::exchange(_cachedLocation, std::nullopt);
    if (!_frozen && cached) OnLocation(*cached);
}

void PlayerAvatarMovementController::OnRebase() {
    // The running walk aims at a position from before the map's offset changed.
    KillTweens(kWalk);
    const bool totem = _map->IsCurrent(MapViewMode::TotemView);
    _target =
        totem
            ? _map->LocationToGlobalMapPosition({_currentLocation.LatitudeDeg, _currentLocation.LongitudeDeg})
            : glm::vec3(0);
    Host().SetPosition(_target);
}

}  // namespace Orvex
