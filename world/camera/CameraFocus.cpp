/*
 * Turns the orbit camera to what the player opens, and back to the world when it is closed.
 * Signals choose a preset, a state of control and an origin, and Look or MoveCameraTarget then
 * moves the camera's target and zooms. The yaw is saved before a turn so that ReturnToWorld can
 * restore it, and SetWorldViewControls hands control back. OnUpdate holds the target on a watched
 * place once the move is over. FrameTarget works differently: it moves the camera itself to a
 * computed shot.
 */
#include "world/camera/CameraFocus.h"

#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Euler.h"
#include "engine/physics/Physics.h"
#include "runtime/data/Layers.h"
#include "runtime/math/MathExt.h"
#include "world/WorldSignals.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/scene/Map.h"

namespace Orvex {

using namespace CameraOrbitPresets;

// The sequences here all run under this id, so a new move can end the one before it.
static constexpr const char* kMove = "SettlementOrbitMoveCamera";
static constexpr float kPlaceDistance = 64, kHarvestDistance = 50, kStoreDistance = 40, kTotemDistance = 110;

static float YawOf(const Node& node) { return MathExt::ToEuler(node.Rotation()).y; }

void CameraFocus::OnCreate() {
    // A signal without a node leaves the camera as it is.
    const auto lookAtPlace = [this](const auto& signal) {
        if (signal.Transform) Look(*signal.Transform, kInteraction, kPlaceDistance, YawOf(*signal.Transform));
    };
    On<SettlementInteractionOpened>(lookAtPlace);
    On<ResourceCenterInteractionOpened>(lookAtPlace);
    On<ResourceCenterOpened>([this](const ResourceCenterOpened& signal) {
        if (signal.Transform)
            Look(*signal.Transform, CameraOrbitPresets::kResourceCenter, kHarvestDistance,
                 YawOf(*signal.Transform) + 25);
    });
    On<FogOfWarPOIOpened>([this](const FogOfWarPOIOpened& signal) {
        if (signal.Transform) Look(*signal.Transform, kFogOfWarOpened, kPlaceDistance, 20);
    });
    On<SettlementOpened>([this](const SettlementOpened& signal) {
        SaveYaw();
        _orbit->ChangeState(CameraOrbitStates::FullControl);
        _orbit->settings = kSettlementView;
        _orbit->orbitOrigin = signal.Position;
    });
    On<SettlementOutpostOpened>([this] {
        SaveYaw();
        _orbit->ChangeState(CameraOrbitStates::NoControl);
        _orbit->settings = kSettlementView;
    });
    On<NPCStoreOpened>([this](const NPCStoreOpened& signal) { LookIntoStore(signal.Transform); });
    On<NPCStoreClosed>([this] {
        ShowPlayer(true);
        ReturnToWorld(1);
    });
    // The camera target must be current before the move, since MoveCameraTarget moves whatever is
    // current. The view is half a turn from the player's yaw: 30 becomes 210.
    On<LevelUpStart>([this] {
        Node& target = _targets->ActiveTarget()->CameraTransform();
        _orbit->ChangeState(CameraOrbitStates::NoControl);
        _orbit->currentTarget = target;
        SaveYaw();
        _orbit->SetXDeg(YawOf(_player->PlayerContainerTransform()) + 180);
        MoveCameraTarget(target.Position() + glm::vec3(0, 3, 0), 12, 0.5f);
    });
    On<PlacementOpened>([this](const PlacementOpened& signal) {
        _orbit->settings = kPlacement;
        _orbit->orbitOrigin = {};
        SaveYaw();
        if (signal.Target) MoveCameraTarget(signal.Target->Position(), kPlacement.MinDistance, 1);
    });
    On<TutorialMockCameraOpened>([this](const TutorialMockCameraOpened& signal) {
        // The yaw is saved while the orbit is still on; closing the scripted camera switches it on
        // again and then returns to that yaw.
        SaveYaw();
        _orbit->ChangeState(CameraOrbitStates::NoControl);
        _orbit->SetEnabled(false);
        if (signal.OverrideFieldOfView) _orbit->Camera().fieldOfView = signal.FieldOfView;
    });
    On<TutorialMockCameraClosed>([this] {
        _orbit->SetEnabled(true);
        ReturnToWorld();
    });
    const auto back = [this] { ReturnToWorld(); };
    On<SettlementInteractionClosed>(back);
    On<SettlementClosed>(back);
    On<SettlementOutpostClosed>(back);
    On<ResourceCenterInteractionClosed>(back);
    On<ResourceCenterClosed>(back);
    On<FogOfWarPOIClosed>(back);
    On<LevelUpEnd>(back);
    On<RoadViewClosed>(back);
    On<PlacementClosed>(back);
    On<ToggleAvatarLighting>([this](const ToggleAvatarLighting& signal) {
        if (signal.Enabled) SetWorldViewControls();
    });
    On<FabledHarvestCompleteClosed>([this] { SetWorldViewControls(); });
    On<TargetActivated>([this](const TargetActivated& signal) {
        // Moves shift the target away from its parent, so the old one is put back before another
        // takes over.
        if (_orbit->currentTarget) _orbit->currentTarget->SetLocalPosition({});
        _orbit->currentTarget = signal.Target->CameraTransform();
        _orbit->SetXDeg(_savedYaw);
        SetWorldViewControls();
    });
}

void CameraFocus::Look(Node& at, const CameraOrbitSettings& preset, float distance,
                       std::optional<float> yaw) {
    _orbit->ChangeState(CameraOrbitStates::NoControl);
    _orbit->settings = preset;
    _orbit->orbitOrigin = at.Position();
    // Has to come before SetXDeg, or the yaw to return to would be that of the place.
    SaveYaw();
    if (yaw) _orbit->SetXDeg(*yaw);
    MoveCameraTarget(at.Position(), distance, 1);
    // Has to come last, because MoveCameraTarget clears it.
    _watched = at;
}

// The camera's target goes with the player, who may walk on: what is looked at stays in the picture.
void CameraFocus::OnUpdate() {
    if (_watched && !_move.Running() && _orbit->currentTarget)
        _orbit->currentTarget->SetPosition(_watched->Position());
}

// Whatever the player opens meanwhile has the camera.
Task<> CameraFocus::ShowWhere(Ref<Node> place) {
    // The yaw does not change here, but ReturnToWorld turns to the saved one, so it has to be up
    // to date.
    SaveYaw();
    _orbit->ChangeState(CameraOrbitStates::NoControl);
    MoveCameraTarget(place->Position(), _orbit->DesiredDistance(), 1);
    // One second goes to the move, which leaves two and a half to look at the place.
    co_await Seconds(3.5);
    if (Scope().Get<ScreenHistoryManager>().CurrentScreenId() == Orvex::kWorldView) ReturnToWorld(1);
}

Task<> CameraFocus::LookIntoStore(Ref<Node> store) {
    co_await Seconds(0.1);
    // Tested after the wait and before the player is hidden: without a store the player stays
    // visible.
    if (!store) co_return;
    ShowPlayer(false);
    // No yaw is given, so Look does not turn at once and the next line can turn within half a
    // second.
    Look(*store, kNpcStore, kStoreDistance, std::nullopt);
    _orbit->SetXDeg(YawOf(*store) - 180, 0.5f);
}

// Only the player's bit changes in the camera's mask. If that bit were 4, a mask of 7 would become
// 3 when hidden and 7 again when shown.
void CameraFocus::ShowPlayer(bool show) {
    const uint32_t player = uint32_t(Physics::Mask(Layers::Player));
    uint32_t& mask = _orbit->Camera().cullingMask;
    mask = show ? mask | player : mask & ~player;
}

void CameraFocus::ReturnToWorld(float turnSeconds) {
    _cameraReset = false;
    // The move to follow brings the current target home, so the active one, if there is one, has
    // to be current by then.
    if (auto* target = _targets->ActiveTarget()) _orbit->currentTarget = target->CameraTransform();
    _orbit->SetXDeg(_savedYaw, turnSeconds);
    SetWorldViewControls();
}

void CameraFocus::SetWorldViewControls() {
    // Otherwise OnUpdate could pull the target back to the place that was looked at.
    _watched = nullptr;
    _cameraReset = false;
    _orbit->SetCameraMode(OrbitMode::InteractionMode);
    _orbit->ChangeState(CameraOrbitStates::ZoomAndRotateOnly);
    _orbit->settings = CameraOrbitPresets::kWorldView;
    _orbit->orbitOrigin = {};
    const bool own = _map->IsCurrent(MapViewMode::FollowPlayer) || _map->IsCurrent(MapViewMode::CustomView);
    // The zoom starts from here: it jumps to the preset's nearest distance and then takes two
    // seconds to the player's own distance, or to 110 in other map modes. The target itself is
    // home at once.
    _orbit->DesiredDistance() = _orbit->settings.MinDistance;
    ResetCameraTarget(own ? _orbit->OwnDistance() : kTotemDistance, 2, true);
}

// Ends the running move and gives back an empty sequence; the caller still has to run it and set
// its id, or the next move could not end it.
Sequence CameraFocus::NewMove() {
    KillTweens(kMove);
    return Sequence(*this);
}

// The starting distance is read at the first step and not when the tween is made. From 40 to 64,
// half way gives 52.
static Tween ZoomTo(CameraOrbitController& orbit, float distance, float seconds) {
    return Animate(orbit, seconds, [&orbit, distance, from = std::optional<float>()](float t) mutable {
        if (!from) from = orbit.DesiredDistance();
        orbit.DesiredDistance() = glm::mix(*from, distance, t);
    });
}

// The old move and the watched place are dropped even if there is no target or the map does not
// follow one, and nothing new starts then. With local set, place is relative to the target's
// parent.
void CameraFocus::MoveCameraTarget(const glm::vec3& place, float distance, float seconds, bool local,
                                   std::function<float(float)> ease) {
    _orbit->SetCameraMode(OrbitMode::InteractionMode);
    KillTweens(kMove);
    _watched = nullptr;
    if (!_orbit->currentTarget || !_map->FollowsTarget()) return;
    Node& target = *_orbit->currentTarget;
    Tween move = local ? MoveLocal(target, place, seconds) : Move(target, place, seconds);
    Tween zoom = ZoomTo(*_orbit, distance, seconds);
    // Both get the same curve, so that move and zoom keep step.
    if (ease) move.SetEase(ease), zoom.SetEase(ease);
    _move = Sequence(*this).Append(move).Join(zoom).Run().SetId(kMove);
}

void CameraFocus::SetCameraZoom(float distance, float seconds) {
    NewMove().Append(ZoomTo(*_orbit, distance, seconds)).Run().SetId(kMove);
}
// Unlike SetCameraZoom, this marks the camera as reset once the zoom is over.
void CameraFocus::ResetCameraZoom(float distance, float seconds) {
    NewMove()
        .Append(ZoomTo(*_orbit, distance, seconds))
        .Call([this] { _cameraReset = true; })
        .Run()
        .SetId(kMove);
}
void CameraFocus::ResetCameraTarget(float distance, float seconds, bool atOnce) {
    Sequence move = NewMove();
    move.Append(ZoomTo(*_orbit, distance, seconds));
    // Inserted at 0, the move home runs beside the zoom and not after it; with atOnce it takes no
    // time.
    if (_orbit->currentTarget) move.Insert(0, MoveLocal(*_orbit->currentTarget, {}, atOnce ? 0 : seconds));
    move.Call([this] { _cameraReset = true; }).Run().SetId(kMove);
}

// A settlement is seen from the preset's farthest distance, other places from its nearest. The
// place is not watched afterwards.
void CameraFocus::FogOfWarRevealed(Node& place, bool isSettlement) {
    _orbit->ChangeState(CameraOrbitStates::NoControl);
    _orbit->settings = kFogOfWarReveal;
    _orbit->orbitOrigin = place.Position();
    SaveYaw();
    MoveCameraTarget(place.Position(),
                     isSettlement ? kFogOfWarReveal.MaxDistance : kFogOfWarReveal.MinDistance, 2);
}

void CameraFocus::OnEnterSettlementPlacement() {
    _orbit->ChangeState(CameraOrbitStates::RotateOnly);
    _orbit->settings.YRotationMaxLimit = 40;
    SaveYaw();
    // The target is sent to where it is already, so only the distance changes, to 80.
    if (_orbit->currentTarget) MoveCameraTarget(_orbit->currentTarget->Position(), 80, 1);
}

// Moves the camera so that the target appears at the given point of the viewport, and returns the
// final shot at once, before the move has run. The distance must not be zero, or there would be no
// direction to normalize.
CameraFocus::Shot CameraFocus::FrameTarget(const glm::vec3& target, glm::vec2 viewport, float distance,
                                           float pitch, float orbit, float seconds,
                                           std::function<float(float)> ease,
                                           std::function<void()> onComplete) {
    // Without a new callback the one from an earlier shot stays and is called at the end of this
    // one.
    if (onComplete) _onShotComplete = std::move(onComplete);
    _orbit->SetCameraMode(OrbitMode::ComposeShotMode);
    KillTweens(kMove);
    Node& camera = _orbit->Host();
    const Shot before{camera.Position(), camera.Rotation()};
    // Pitch is applied first, then the turn around the target. With both at 0 and a distance of 10
    // the camera stands ten units along kForward and looks back.
    const glm::quat way = FromEuler({0, orbit, 0}) * FromEuler({-pitch, 0, 0});
    const glm::vec3 position = target + way * MathExt::kForward * distance;
    const glm::vec3 direction = glm::normalize(target - position);
    // From there, turned so far that the target comes to lie at its point of the viewport.
    camera.SetPosition(position);
    camera.SetRotation(MathExt::LookRotation(direction));
    // ViewportToWorld needs the camera to stand in the new place, which is why it is moved there
    // for a moment and put back below.
    const glm::vec3 through = _orbit->Camera().ViewportToWorld({viewport, 1});
    // The ray through the viewport point is mirrored about the line to the target. For a point
    // right of the middle the camera turns left by the same angle, and the target appears on the
    // right; for the middle itself nothing changes.
    const Shot shot{position,
                    MathExt::LookRotation(glm::reflect(glm::normalize(position - through), direction))};
    // The tweens start from the camera's real place, so it has to be restored before they run.
    camera.SetPosition(before.position);
    camera.SetRotation(before.rotation);

    Tween move = Move(camera, shot.position, seconds);
    Tween turn = Animate(camera, seconds, [&camera, from = before.rotation, to = shot.rotation](float t) {
        camera.SetRotation(glm::slerp(from, to, t));
    });
    if (ease) move.SetEase(ease), turn.SetEase(ease);
    Sequence(*this)
        .Append(move)
        .Join(turn)
        .Call([this] {
            if (_onShotComplete) _onShotComplete();
        })
        .Run()
        .SetId(kMove);
    return shot;
}

}  // namespace Orvex
