/*
 * Warps the last depth picture to a later frame by way of one plane. The corners of the old view
 * are put onto that plane in the world and then seen from the new frame; the homography from there
 * back to the old picture tells, for each target point, which old value to take. Going from target
 * to source leaves no holes. The result lies in _synchronized, which the next call overwrites.
 */
#include "sightframe/kit/depth/DisparityBufferSynchronization.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Sightframe {

static constexpr float kNothing = 1e-37f;  // what isn't worth dividing by

glm::vec3 DisparityBufferSynchronization::ViewportPointToWorldPosition(glm::vec2 viewPosition,
                                                                       const glm::mat4& projection,
                                                                       const glm::mat4& view,
                                                                       float distanceNormalized) {
    // Viewport and depth run from 0 to 1, clip space from -1 to 1.
    const glm::vec4 clip(viewPosition * 2.f - 1.f, distanceNormalized * 2 - 1, 1);
    const glm::vec4 point = glm::inverse(view) * (glm::inverse(projection) * clip);
    return std::abs(point.w) < kNothing ? glm::vec3(0) : glm::vec3(point) / point.w;
}

glm::vec2 DisparityBufferSynchronization::WorldPositionToViewportPoint(const glm::vec3& worldPosition,
                                                                       const glm::mat4& projection,
                                                                       const glm::mat4& view) {
    const glm::vec4 point = projection * (view * glm::vec4(worldPosition, 1));
    return std::abs(point.w) < kNothing ? glm::vec2(0) : glm::vec2(point) / point.w * 0.5f + 0.5f;
}

glm::mat3 DisparityBufferSynchronization::CalculateInverseHomography(const Corners& q) {
    // The matrix is first built from the unit square to the corners, (1, 0) going to q[3] and (0,
    // 1) to q[1], and then inverted. For a parallelogram sum is zero, and so are right and up,
    // which leaves an affine map; otherwise these two carry the perspective.
    const glm::vec2 sum = q[0] - q[1] + q[2] - q[3], d1 = q[1] - q[2], d2 = q[3] - q[2];
    const float area = d1.y * d2.x - d1.x * d2.y;
    const float right = (d1.y * sum.x - d1.x * sum.y) / area, up = (d2.x * sum.y - d2.y * sum.x) / area;
    return glm::inverse(glm::mat3(glm::vec3(q[3] - q[0] + q[3] * right, right),
                                  glm::vec3(q[1] - q[0] + q[1] * up, up), glm::vec3(q[0], 1)));
}

glm::vec2 DisparityBufferSynchronization::ApplyHomography(glm::vec2 viewPosition,
                                                          const Homography& homography) {
    const glm::vec3 point = homography * glm::vec3(viewPosition, 1);
    return glm::vec2(point) / point.z;
}

// Also for what is no number.
static size_t Within(float at, int last) { return at > 0 ? size_t(std::min(at, float(last))) : 0; }

std::span<const float> DisparityBufferSynchronization::GetAsSynchronizedFloatArray(
    const DisparityBuffer& buffer, const ARFrame& forFrame) {
    // Depth isn't linear in a perspective projection: 0.9 between the extents 0.5 and 100 means a
    // distance of about 4.8, times the world scale.
    constexpr float kPlane = 0.9f;
    const glm::vec2 size(buffer.Size());
    const float near = DisparityBuffer::ExtentNear * forFrame.WorldScale(),
                far = DisparityBuffer::ExtentFar * forFrame.WorldScale();
    // Upright the model sees as much as the camera, to the sides more.
    const glm::mat4 intrinsics = forFrame.Camera().Intrinsics();
    // The tangent of half the upright angle: 720 over 1440 is 0.5, which makes about 53 degrees in
    // all.
    const float tall = intrinsics[3][1] / intrinsics[1][1];
    const glm::mat4 projection =
        tall > 0 ? glm::perspectiveLH_NO(2 * std::atan(tall), size.x / size.y, near, far)
                 : forFrame.Camera().CalculateProjectionMatrix({buffer.Size()}, near, far);
    return GetAsSynchronizedFloatArray(buffer, forFrame, projection, kPlane, false);
}

std::span<const float> DisparityBufferSynchronization::GetAsSynchronizedFloatArray(
    const DisparityBuffer& buffer, const ARFrame& forFrame, const glm::mat4& usingIntrinsics,
    float planeDistance, bool isFlipped) {
    const std::span<const float> source = buffer.GetAsFloatArray();
    const glm::ivec2 size = buffer.Size(), last = size - 1;
    const glm::mat4 frameView = forFrame.Camera().GetViewMatrix(ScreenOrientation::Portrait);
    // In the order CalculateInverseHomography wants, as viewport points, whose y goes up.
    // isFlipped swaps top and bottom here and also picks the target row below; the two choices
    // belong together.
    Corners corners =
        isFlipped ? Corners{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}} : Corners{{{0, 1}, {0, 0}, {1, 0}, {1, 1}}};
    for (glm::vec2& corner : corners)
        corner = WorldPositionToViewportPoint(
            ViewportPointToWorldPosition(corner, usingIntrinsics, buffer.ViewMatrix, planeDistance),
            usingIntrinsics, frameView);
    const Homography back = CalculateInverseHomography(corners);

    _synchronized.resize(source.size());
    for (int row = 0; row < size.y; ++row) {
        float* const target = &_synchronized[size_t(isFlipped ? row : last.y - row) * size_t(size.x)];
        for (int column = 0; column < size.x; ++column) {
            const glm::vec2 from =
                ApplyHomography(glm::vec2(column, row) / glm::vec2(size), back) * glm::vec2(size);
            // Cut to a whole cell and held at the edge: with last.x at 3, 2.7 takes 2, 5.2 takes 3
            // and -1 takes 0. What the old picture didn't see thus repeats its border.
            target[column] = source[Within(from.y, last.y) * size_t(size.x) + Within(from.x, last.x)];
        }
    }
    return _synchronized;
}

}  // namespace Sightframe
