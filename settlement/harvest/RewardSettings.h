#pragma once

#include <glm/vec3.hpp>

// How rewards of the board are shown: seconds, and units of the screen's canvas.
namespace Orvex::RewardSettings {

constexpr float FocusItemInViewportPadding = 0.08f;  // of the screen
constexpr float ChitFlyDuration = 0.8f;
constexpr float ChitUiSpacing = 250;
constexpr float ChitUiFocusScale = 1.2f;
constexpr float SpecialBuildingDelayHideUi = 1;
constexpr float CollectAllEffectsDelay = 1;
constexpr float DelayAfterTileCollect = 2;
constexpr float DelayAfterBuildingCollect = 2;
constexpr float DelayAfterSpecialBuildingCollect = 2;
constexpr float DelayAfterAllCollect = 3;

// From where the camera looks at a place of the sector that lies straight ahead.
constexpr glm::vec3 IntroCameraOffset{0, 62, -52};
constexpr glm::vec3 TileCameraOffset{0, 62, -70};
constexpr glm::vec3 SpecialBuildingCameraOffset{0, 48, -62};
constexpr glm::vec3 CollectAllCameraOffset{0, 62, -60};
constexpr glm::vec3 RobberCameraOffset{0, 78, -92};

}  // namespace Orvex::RewardSettings
