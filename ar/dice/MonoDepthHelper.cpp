/*
 * Turns the disparities of AR frames into depths, points and normals in the scene, and bounces
 * bodies off them. Follow has to run first; until then everything counts as far away and has no
 * normal.
 */
#include "ar/dice/MonoDepthHelper.h"

#include "engine/core/Node.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "sightframe/kit/depth/MonoDepthUtils.h"

namespace Orvex {

using namespace Sightframe;

void MonoDepthHelper::Follow(const ARFrame& frame) {
    // Any buffer will do at first; after that only keyframes replace it. It is fitted to the
    // current frame each time.
    if (const auto buffer = frame.DisparityBuffer(); buffer && (!_seen || buffer->IsKeyframe)) _seen = buffer;
    if (!_seen) return;
    _worldScale = frame.WorldScale();
    _disparities.Update(_synchronization.GetAsSynchronizedFloatArray(*_seen, frame), _seen->Size(),
                        MonoDepthUtils::GetCroppedSize(_seen->Size(), _camera.PixelSize()));
}

float MonoDepthHelper::GetDepth(glm::vec2 point) const {
    constexpr float kNearest = 0.5f, kFarthest = 100;  // metres
    if (!_seen) return kFarthest * _worldScale;
    // Disparity is one over metres, and the clamp also keeps zero from being a divisor. At a scale
    // of 26, 0.25 means 4 metres or 104 units.
    return _worldScale / std::clamp(_disparities.At(point), 1 / kFarthest, 1 / kNearest);
}
glm::vec3 MonoDepthHelper::GetPoint(glm::vec2 point) const {
    return _camera.ViewportToWorld({point, GetDepth(point)});
}
glm::vec3 MonoDepthHelper::GetNormal(glm::vec2 point) const {
    if (!_seen) return {};
    const glm::vec2 step = 1.f / glm::vec2(_disparities.Size());
    const glm::vec3 at = GetPoint(point);
    const glm::vec3 across =
        glm::cross(GetPoint(point + glm::vec2(0, step.y)) - at, GetPoint(point + glm::vec2(step.x, 0)) - at);
    if (glm::length(across) == 0) return {};
    const glm::vec3 normal = glm::normalize(across);
    // Flipped if it points away from the camera, so that the test for the way out below holds.
    return glm::dot(normal, at - _camera.Host().Position()) > 0 ? -normal : normal;
}

void MonoDepthHelper::CheckAndReactToCollision(RigidBody& body, float width, bool useCubeModel) const {
    constexpr float kReflectionFactor = 0.9f;
    constexpr float kRolling = 2 / 3.f;  // a cube then turns as fast as if it rolled over the surface
    // Either 0, for the middle alone, or 1, for 27 points from corner to corner.
    const int reach = useCubeModel;
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y)
            for (int z = -reach; z <= reach; ++z) {
                const glm::vec3 corner = body.Host().Rotation() * (glm::vec3(x, y, z) * (width / 2));
                const glm::vec3 seen = _camera.WorldToViewport(body.Host().Position() + corner);
                if (GetDepth(seen) >= seen.z) continue;
                // Read anew for each point, since a hit at an earlier one has already turned the
                // body round.
                const glm::vec3 velocity = body.Velocity(), normal = GetNormal(seen);
                if (glm::dot(velocity, normal) >= 0) continue;  // it is on its way out
                const glm::vec3 lever = useCubeModel ? corner : normal * (-width / 2);
                body.AddTorque(glm::cross(velocity, lever) * kRolling * body.Mass(), ForceMode::Impulse);
                body.SetVelocity(glm::reflect(velocity, normal) * kReflectionFactor);
            }
}

}  // namespace Orvex
