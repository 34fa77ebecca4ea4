#pragma once

#include <glm/vec3.hpp>

namespace Orvex {

// How the camera of the world turns around its target.
struct CameraOrbitSettings {
    float XRotationSpeed = 200;
    float YRotationMinLimit = 32, YRotationMaxLimit = 78;  // the pitch when nearest and farthest
    float ZoomSpeed = 1, PanSpeed = 1;
    float ZoomDampening = 5, RotationDampening = 8;
    float MaxPanRadius = 60;
    float MinDistance = 40, MaxDistance = 1200;
    glm::vec3 TargetOffset{0};
    // Instead of it, one that changes with the distance.
    bool InterpolateOffset = false;
    glm::vec3 MinTargetOffset{0, 0, 1}, MaxTargetOffset{0, 0, 1};
    bool InterpolateFov = false;
    float MinFov = 40, MaxFov = 40;
    glm::vec3 RelativeRotationTargetOffset{0};
};

// Those of the world, and of what the camera looks at more closely.
namespace CameraOrbitPresets {
inline constexpr CameraOrbitSettings kWorldView{};
}

}  // namespace Orvex
