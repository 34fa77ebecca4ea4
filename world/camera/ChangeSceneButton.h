#pragma once

#include "runtime/scenes/SceneManager.h"

namespace Orvex {

class CameraOrbitController;

// Beside a button or a tap gesture: opens another scene. After a tap in the world the camera may first move
// there.
class ChangeSceneButton : public Component {
public:
    std::string SceneName;
    bool LoadAdditively = false;  // beside the open ones
    bool zoomIn = false;

    void OnEnable() override;
    void ChangeSceneImmediately();
    Task<> ZoomInThenChangeScene();

private:
    Inject<SceneManager> _scenes;
    Inject<CameraOrbitController> _camera{Need::Optional};
};

}  // namespace Orvex
