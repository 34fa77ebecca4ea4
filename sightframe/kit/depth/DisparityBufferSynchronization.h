#pragma once

#include "sightframe/kit/ARFrame.h"

namespace Sightframe {

// Depth is seen less often than pictures. This moves what was seen last to where it is in a later frame, as
// if all of it lay on one plane.
class DisparityBufferSynchronization {
public:
    // As large as the buffer, the top row first. Valid until the next call.
    std::span<const float> GetAsSynchronizedFloatArray(const DisparityBuffer& buffer,
                                                       const ARFrame& forFrame);
    // The same for any projection: the plane lies that deep in it (0 to 1). Flipped, the bottom row comes
    // first.
    std::span<const float> GetAsSynchronizedFloatArray(const DisparityBuffer& buffer, const ARFrame& forFrame,
                                                       const glm::mat4& usingIntrinsics, float planeDistance,
                                                       bool isFlipped);

    using Corners = std::array<glm::vec2, 4>;
    using Homography = glm::mat3;

    static glm::vec3 ViewportPointToWorldPosition(glm::vec2 viewPosition, const glm::mat4& projection,
                                                  const glm::mat4& view, float distanceNormalized);
    static glm::vec2 WorldPositionToViewportPoint(const glm::vec3& worldPosition, const glm::mat4& projection,
                                                  const glm::mat4& view);
    // From the quadrilateral (top left, bottom left, bottom right, top right) to the unit square.
    static Homography CalculateInverseHomography(const Corners& viewport);
    static glm::vec2 ApplyHomography(glm::vec2 viewPosition, const Homography& homography);

private:
    std::vector<float> _synchronized;
};

}  // namespace Sightframe
