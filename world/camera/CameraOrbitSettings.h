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
    float MinDistance = 40, MaxDistance = 1400;
    glm::vec3 TargetOffset{0};
    // Instead of it, one that changes with the distance.
    bool InterpolateOffset = false;
    glm::vec3 MinTargetOffset{0, 0, 1}, MaxTargetOffset{0, 0, 1};
    bool InterpolateFov = false;
    float MinFov = 40, MaxFov = 40;
    glm::vec3 RelativeRotationTargetOffset{0};

    bool operator==(const CameraOrbitSettings&) const = default;
};

// Those of the world, and of what is looked at more closely. Panels cover the lower half of the screen then:
// the camera is moved down so that its target stands above them.
namespace CameraOrbitPresets {

inline constexpr CameraOrbitSettings kWorldView{};
inline constexpr CameraOrbitSettings kSettlementView{
    .YRotationMinLimit = 35, .YRotationMaxLimit = 60, .MinDistance = 30, .MaxDistance = 160};
inline constexpr CameraOrbitSettings kInteraction{.YRotationMinLimit = 30,
                                                  .YRotationMaxLimit = 40,
                                                  .MinDistance = 20,
                                                  .MaxDistance = 80,
                                                  .RelativeRotationTargetOffset = {0, 0, -7}};
inline constexpr CameraOrbitSettings kNpcStore{.YRotationMinLimit = 12,
                                               .YRotationMaxLimit = 20,
                                               .MinDistance = 30,
                                               .MaxDistance = 60,
                                               .RelativeRotationTargetOffset = {0, -2, 0}};
inline constexpr CameraOrbitSettings kResourceCenter{
    .YRotationMinLimit = 35, .YRotationMaxLimit = 45, .MinDistance = 20, .MaxDistance = 90};
inline constexpr CameraOrbitSettings kFogOfWarReveal{
    .YRotationMinLimit = 30, .YRotationMaxLimit = 42, .MinDistance = 70, .MaxDistance = 85};
inline constexpr CameraOrbitSettings kFogOfWarOpened = kInteraction;
inline constexpr CameraOrbitSettings kPlacement{
    .YRotationMinLimit = 50, .YRotationMaxLimit = 60, .MinDistance = 110, .MaxDistance = 260};

}  // namespace CameraOrbitPresets

}  // namespace Orvex
