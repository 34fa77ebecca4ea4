/*
 * Opens SceneName at once on a click, or on a tap after an optional camera move towards this node.
 * Both ways end in ChangeSceneImmediately.
 */
#include "world/camera/ChangeSceneButton.h"

#include "engine/ui/Control.h"
#include "engine/ui/Gestures.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

void ChangeSceneButton::OnEnable() {
    if (auto* button = Host().Get<Button>())
        button->Clicked.Add(*this, &ChangeSceneButton::ChangeSceneImmediately);
    if (auto* tap = Host().Get<TapGesture>())
        tap->Tapped.Add(*this, &ChangeSceneButton::ZoomInThenChangeScene);
}

void ChangeSceneButton::ChangeSceneImmediately() {
    if (LoadAdditively)
        _scenes->AddScene(SceneName);
    else
        _scenes->LoadScene(SceneName);
}

Task<> ChangeSceneButton::ZoomInThenChangeScene() {
    static constexpr float kDistance = 10, kMove = 0.4f, kThenChange = 0.26666668f;
    if (zoomIn && _camera) {
        Node& camera = _camera->Host();
        const glm::vec3 place = Host().Position(), away = camera.Position() - place;
        // In InteractionMode the orbit controller would place the camera anew in each late update
        // and undo the move.
        _camera->SetCameraMode(OrbitMode::ComposeShotMode);
        // Ends 10 units from the node, on the line to the camera: from 50 away the vector is
        // scaled by 0.2. The lower bound prevents a division by zero.
        Move(camera, place + away * (kDistance / std::max(glm::length(away), 1e-3f)), kMove);
        // Two thirds of the move, so the scene changes while the camera is still under way.
        co_await Seconds(kThenChange);
    }
    ChangeSceneImmediately();
}

}  // namespace Orvex
