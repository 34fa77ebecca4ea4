/*
 * Leads the world's camera to this node. Signals announce when the view is taken and given back;
 * in between, each late update moves the eye, gliding while InitialSmoothTime lasts and then
 * setting it here directly.
 */
#include "tutorial/stage/TutorialMockCamera.h"

#include "engine/core/Node.h"
#include "engine/motion/Tween.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

void TutorialMockCamera::OnEnable() {
    // The flag says whether there is an override; without one, 60 merely fills the second value.
    Fire(TutorialMockCameraOpened{OverrideFieldOfView.has_value(), OverrideFieldOfView.value_or(60)});
}
void TutorialMockCamera::OnDisable() {
    if (ShouldFireClosedSignal) Fire(TutorialMockCameraClosed{});
}

void TutorialMockCamera::SmoothMoveCameraToHere() {
    constexpr float kSeconds = 0.5f;
    Node& eye = _cameraOrbitController->Host();
    KillTweensOf(&eye);
    Move(eye, Host().Position(), kSeconds);
    // SetTarget ties the turn to the eye, so that KillTweensOf in the next frame ends it too and
    // old turns don't pull against the new one.
    Animate(eye, kSeconds, [&eye, from = eye.Rotation(), to = Host().Rotation()](float part) {
        eye.SetRotation(glm::slerp(from, to, part));
    }).SetTarget(&eye);
}
void TutorialMockCamera::SnapWorldCameraToHere() {
    Node& eye = _cameraOrbitController->Host();
    KillTweensOf(&eye);
    eye.SetPosition(Host().Position());
    eye.SetRotation(Host().Rotation());
}

// It glides anew from where it is until the time is used up, as its aim may move.
void TutorialMockCamera::OnLateUpdate() {
    // With the default of 0 the view jumps here in the first late update.
    if (InitialSmoothTime <= 0) return SnapWorldCameraToHere();
    InitialSmoothTime -= Loop().clock.delta;
    SmoothMoveCameraToHere();
}

}  // namespace Orvex
