#pragma once

#include "world/camera/CameraOrbitController.h"

namespace Orvex {

class PlayerAvatarMovementController;

// Moves the camera of the world to what the player looks at, and back to the player.
class CameraFocus : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

    // The last move home has ended.
    bool IsCameraReset() const { return _cameraReset; }

    // To a place in the world, or one on the target's parent. With a curve instead of the usual ease.
    void MoveCameraTarget(const glm::vec3& place, float distance, float seconds, bool local = false,
                          std::function<float(float)> ease = {});
    void SetCameraZoom(float distance, float seconds);
    void ResetCameraZoom(float distance, float seconds);
    // The target goes home, at once or as slowly as the zoom.
    void ResetCameraTarget(float distance, float seconds, bool atOnce = false);

    // Shows for a moment where something lies.
    Task<> ShowWhere(Ref<Node> place);

    // Stays with it, from that side, until the camera returns.
    void Look(Node& at, const CameraOrbitSettings& preset, float distance, std::optional<float> yaw);
    // As if nothing was looked at.
    void SetWorldViewControls();
    void ReturnToWorld(float turnSeconds = 0);

    void FogOfWarRevealed(Node& place, bool isSettlement);
    void FogOfWarRevealComplete() { ReturnToWorld(); }

    void OnEnterSettlementPlacement();
    void OnExitSettlementPlacement() { ReturnToWorld(); }

    struct Shot {
        glm::vec3 position;
        glm::quat rotation;
    };
    // A shot of something in the world, from so far, so high and from that side, in which it shows at a point
    // of the viewport. The camera stays there until something else moves it. What is to happen at the end
    // also happens after later shots, unless they bring something of their own.
    Shot FrameTarget(const glm::vec3& target, glm::vec2 viewport, float distance, float pitch, float orbit,
                     float seconds, std::function<float(float)> ease, std::function<void()> onComplete = {});

private:
    Task<> LookIntoStore(Ref<Node> store);
    void ShowPlayer(bool show);
    void SaveYaw() { _savedYaw = _orbit->XDeg(); }
    Sequence NewMove();

    Inject<CameraOrbitController> _orbit;
    Inject<Map> _map;
    Inject<WorldTargetController> _targets;
    Inject<PlayerAvatarMovementController> _player;
    Ref<Node> _watched;
    Tween _move;
    float _savedYaw = 0;
    bool _cameraReset = true;
    std::function<void()> _onShotComplete;
};

}  // namespace Orvex
