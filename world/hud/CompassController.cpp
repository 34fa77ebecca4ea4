/*
 * Turns the needle to the camera's angle and steers whether the camera follows the compass. The
 * button and the open screen change that state; the camera alone holds it, so it is asked afresh
 * each time. On the map, a camera that doesn't follow starts a countdown, kept in _return, which
 * switches it back.
 */
#include "world/hud/CompassController.h"

#include "engine/core/Euler.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

void CompassController::OnCreate() {
    _compassButton->Clicked.Add(*this, &CompassController::Toggle);
    On(&CompassController::OnOpenScreen);
}
void CompassController::OnStart() { _camera->ToggleFollowCompass(true); }

void CompassController::Toggle() {
    _camera->ToggleFollowCompass();
    if (_camera->IsCompassFollowing()) _return.Stop();
}

void CompassController::OnLateUpdate() {
    if (_isOnMap && !_camera->IsCompassFollowing() && !_return.Running()) _return = FollowAgain();
    const float angle = _camera->XDeg();
    if (std::exchange(_shownAngle, angle) != angle)
        _needle->Host().SetLocalRotation(FromEuler({0, 0, angle}));
}

Task<> CompassController::FollowAgain() {
    const float seconds = float(_gameMaster->CameraToCompassSeconds());
    // Counts in whole steps, so 2.5 seconds wait three times; it ends early once following is
    // back.
    for (float waited = 0; waited < seconds && !_camera->IsCompassFollowing(); ++waited) co_await Seconds(1);
    if (!_camera->IsCompassFollowing()) _camera->ToggleFollowCompass(true);
}

void CompassController::OnOpenScreen(const OpenScreenSignal& signal) {
    _isOnMap = signal.Screen == kWorldView || signal.Screen == kTotemWorld;
    if (!_isOnMap && _camera->IsCompassFollowing()) _camera->ToggleFollowCompass(false);
    // A countdown from the last screen must not run on; OnLateUpdate starts a new one on the map.
    _return.Stop();
}

}  // namespace Orvex
