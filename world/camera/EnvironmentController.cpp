/*
 * Turns the sun and switches parts of the world on or off to suit the open screens. Each opening
 * or closing signal searches the screen history for the row that decides, and Show applies it to
 * sun, map, objects, camera and touch layers. The sun has a default rotation that can be
 * overridden for a time.
 */
#include "world/camera/EnvironmentController.h"

#include "app/screens/ScreenEntry.h"
#include "app/screens/ScreenHistoryManager.h"
#include "engine/core/Euler.h"
#include "engine/render/Light.h"
#include "engine/ui/CameraTouchLayer.h"
#include "world/camera/CameraOrbitController.h"
#include "world/scene/Map.h"

namespace Orvex {

static constexpr float kTurnSeconds = 0.2f;

void EnvironmentController::OnCreate() {
    _sun = Host().Create<Light>().Host();
    SetDefaultSunRotation(FromEuler({52, 40, 0}));
    On<OpenScreenSignal>([this] { ShowWhatIsSeen(); });
    On<CloseScreenSignal>([this] { ShowWhatIsSeen(); });
}

void EnvironmentController::SetSunRotation(const glm::quat& rotation) {
    _overridden = true;
    // A return to the default that is still running or waiting for its delay would otherwise turn
    // the sun against this.
    KillTweensOf(_sun.Get());
    RotateLocal(*_sun, rotation, kTurnSeconds).SetEase(Ease::OutCubic);
}

void EnvironmentController::UseDefaultSunRotation(float delay) {
    RotateLocal(*_sun, _defaultRotation, kTurnSeconds)
        .SetEase(Ease::OutCubic)
        .SetDelay(delay)
        .OnComplete([this] { _overridden = false; });
}

void EnvironmentController::SetDefaultSunRotation(const glm::quat& rotation) {
    _defaultRotation = rotation;
    // During an override the new default is only remembered; UseDefaultSunRotation turns to it
    // later.
    if (!_overridden) _sun->SetLocalRotation(rotation);
}

void EnvironmentController::EnableAllEnvironment() { Show({.behind = Behind::World}); }

// A screen that lies on another leaves things as they are there.
void EnvironmentController::ShowWhatIsSeen() {
    const auto screens = _history->ScreenHistory();
    for (auto screen = screens.rbegin(); screen != screens.rend(); ++screen) {
        const ScreenRow& row = ScreenEntry::Of(*screen);
        // Goes from the latest screen back and stops at the first that shows the world or does not
        // show a screen behind it. If none does, everything stays as it is.
        if (row.Shows(Behind::World) || !row.Shows(Behind::Screen)) return Show(row);
    }
}

void EnvironmentController::Show(const ScreenRow& row) {
    _sun->SetActive(row.Shows(Behind::Sun));
    _map->Host().SetActive(row.Shows(Behind::Map));
    if (Node* objects = Host().Parent()->Find("MapObjects")) objects->SetActive(row.Shows(Behind::Objects));
    _camera->Camera().SetEnabled(row.Shows(Behind::Camera));
    // The touch layers go with the camera, so that a world that is not drawn takes no gestures.
    for (auto* layer : _camera->Host().GetAllInChildren<TouchLayer>(true))
        layer->SetEnabled(row.Shows(Behind::Camera));
}

}  // namespace Orvex
