#pragma once

#include "engine/ui/Gestures.h"
#include "world/camera/CameraOrbitController.h"

namespace Orvex {

// Fingers on the world turn, zoom and drag its camera.
class WorldCameraGestures : public Component {
public:
    void OnCreate() override;

    void SetGesturesEnabled(bool enabled);
    // A second tap that stays down zooms as it moves.
    void AllowDoubleTapZoom(bool allow);

private:
    void Pan();
    void StartPinch();
    void Pinch();
    void Rotate();
    void Press();
    void Release();
    void DragZoom();
    float NearZoom() const;  // 1 when nearest

    Inject<CameraOrbitController> _orbit;
    Ref<TransformGesture> _one, _two;
    Ref<PressGesture> _press;
    Ref<ReleaseGesture> _release;
    Tween _panning, _pinching;
    glm::vec3 _zoomTarget{0};
    double _lastPress = -1;
    bool _doubleTapAllowed = true, _doubleTapZoom = false;
};

}  // namespace Orvex
