#pragma once

#include "engine/core/Node.h"
#include "engine/render/Camera.h"

namespace Orvex {

// Keeps its object's size on screen, whatever the distance to the camera. Hidden while there is no camera.
class ConstantScreenSize : public Component {
public:
    float ScaleFactor = 1;
    float maxScale = 0;  // 0: none
    Ref<Camera> camera;  // the main one if no other is given

    void OnUpdate() override;
};

}  // namespace Orvex
