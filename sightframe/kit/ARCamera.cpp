/*
 * Answers questions about one camera frame, either from the engine's camera or, for a frame of
 * another device, from a serialized copy. Values that need no screen are always read from _copy.
 * The others ask _engine and, without one, fall back on what Serialize stored or on a neutral
 * value.
 */
#include "sightframe/kit/ARCamera.h"

#include "sightframe/kit/Engine.h"
#include "sightframe/kit/NARConversions.h"

namespace Sightframe {

// The engine must not be null here. Its transform is brought to scene scale once, so Transform
// needs no further conversion.
ARCamera::ARCamera(std::shared_ptr<const EngineCamera> engine, float worldScale)
    : _engine(std::move(engine)),
      _copy{.trackingState = _engine->trackingState,
            .trackingStateReason = _engine->trackingStateReason,
            .imageResolution = _engine->imageResolution,
            .cpuImageResolution = _engine->cpuImageResolution,
            .transform = IntoScene(_engine->transform, worldScale),
            .projectionMatrix = _engine->projectionMatrix,
            .worldScale = worldScale},
      _held(224) {}

static glm::mat4 FourByFour(const glm::mat3& intrinsics) {
    glm::mat4 matrix(1);
    // The third row and column stay those of the identity. The picture's middle moves from column
    // 2 to column 3, as in intrinsics[2][0] to matrix[3][0].
    constexpr int kPlaces[] = {0, 1, 3};
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) matrix[kPlaces[column]][kPlaces[row]] = intrinsics[column][row];
    return matrix;
}
glm::mat4 ARCamera::Intrinsics() const { return _engine ? FourByFour(_engine->intrinsics) : glm::mat4(1); }
glm::mat4 ARCamera::CPUIntrinsics() const {
    return _engine ? FourByFour(_engine->cpuIntrinsics) : glm::mat4(1);
}

glm::mat4 ARCamera::CalculateProjectionMatrix(const Viewport& viewport, float nearClipPlane,
                                              float farClipPlane) const {
    // The stored matrix belongs to the sender's screen and clip planes; the arguments have no
    // effect on it.
    if (!_engine) return _copy.estimatedProjectionMatrix;
    return _engine->CalculateProjectionMatrix(viewport, nearClipPlane, farClipPlane);
}

glm::mat4 ARCamera::GetViewMatrix(ScreenOrientation orientation) const {
    if (!_engine) return _copy.estimatedViewMatrix;
    return IntoScene(_engine->GetViewMatrix(orientation), _copy.worldScale);
}

glm::vec2 ARCamera::ProjectPoint(const glm::vec3& point, const Viewport& viewport) const {
    if (!_engine) return glm::vec2(0);
    // Scene units go back to the engine's: at a world scale of 2, a point 4 units away is 2 away
    // for the engine.
    return _engine->ProjectPoint(NARConversions::FromNARToEngine(point) / _copy.worldScale, viewport);
}

ARCamera::Serialized ARCamera::Serialize(const Viewport& screen) const {
    Serialized copy = _copy;
    copy.estimatedProjectionMatrix = CalculateProjectionMatrix(screen, 0.001f, 100);
    copy.estimatedViewMatrix = GetViewMatrix(screen.orientation);
    return copy;
}

}  // namespace Sightframe
