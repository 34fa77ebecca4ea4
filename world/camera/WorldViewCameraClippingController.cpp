/*
 * Sets clip planes, shadows and fog each frame from the camera's height and its orbit distance,
 * and hands the environment back on destruction.
 */
#include "world/camera/WorldViewCameraClippingController.h"

#include "engine/render/SceneRenderer.h"
#include "world/camera/CameraOrbitController.h"
#include "world/scene/Map.h"

namespace Orvex {

void WorldViewCameraClippingController::OnLateUpdate() {
    constexpr float kNear = 3, kMostNear = 40, kFar = 1800, kMostFar = 7000;
    constexpr float kLow = Map::MinCameraDistance, kHigh = Map::MaxCameraDistance;
    Camera& camera = _camera->Camera();
    if (!camera.IsLive()) return;
    // When the map doesn't follow the target, height counts as 0, which gives the closest clip
    // planes and keeps shadows on.
    const float height = _map->FollowsTarget() ? std::max(camera.Host().Position().y, 0.f) : 0;
    const auto share = [&](float from) { return std::clamp((height - from) / (kHigh - from), 0.f, 1.f); };
    // Starts to rise at twice kLow, so low views keep the near plane at 3 and nothing close is cut
    // off.
    camera.nearClip = glm::mix(kNear, kMostNear, share(2 * kLow));
    camera.farClip = glm::mix(kFar, kMostFar, share(0));
    camera.shadows = height < kLow;

    auto& environment = _renderer->environment;
    const float distance = _camera->Distance();
    environment.shadowDistance = distance * 1.7f;
    environment.fog = true;
    environment.fogStart = distance * 1.6f + 60;
    environment.fogEnd = distance * 3.4f + 250;
}

// The renderer outlives the world.
void WorldViewCameraClippingController::OnDestroy() { _renderer->environment = {}; }

}  // namespace Orvex
