#pragma once

#include "engine/core/Component.h"

namespace Orvex {

class CameraOrbitController;

// While it is on, the world is seen from here.
class TutorialMockCamera : public Component {
public:
    // Whether switching it off gives the camera back. Else it stays where it is until somebody else does.
    bool ShouldFireClosedSignal = true;
    float InitialSmoothTime = 0;  // seconds in which the view glides here
    std::optional<float> OverrideFieldOfView;

    void SmoothMoveCameraToHere();
    void SnapWorldCameraToHere();

    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    Inject<CameraOrbitController> _cameraOrbitController;
};

}  // namespace Orvex
