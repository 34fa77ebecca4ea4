#pragma once

#include "sightframe/kit/records/ARAnchor.h"
#include "sightframe/kit/records/ARHitTestResult.h"
#include "sightframe/kit/records/ARMap.h"
#include "sightframe/kit/records/ARPointCloud.h"

namespace Sightframe {

class DisparityBuffer;

// The frame of the AR engine differs from the scene's by the direction of y. Both ways are the same.
struct NARConversions {
    static glm::vec3 FromNARToEngine(const glm::vec3& point) { return {point.x, -point.y, point.z}; }
    static glm::mat4 FromNARToEngine(glm::mat4 matrix) {
        for (int i = 0; i < 4; ++i) matrix[i][1] = -matrix[i][1];
        matrix[1] = -matrix[1];
        return matrix;
    }
};

// The one border between the engine's frame with its metres and the scene. A scale above 1 makes the real
// world grow around the phone.
glm::mat4 IntoScene(const glm::mat4& matrix, float worldScale);
ARAnchor IntoScene(ARAnchor anchor, float worldScale);
ARPlaneAnchor IntoScene(ARPlaneAnchor plane, float worldScale);
ARImageAnchor IntoScene(ARImageAnchor image, float worldScale);
Anchors IntoScene(Anchors anchors, float worldScale);
Maps IntoScene(Maps maps, float worldScale);
ARPointCloud IntoScene(ARPointCloud cloud, float worldScale);
ARHitTestResult IntoScene(ARHitTestResult hit, float worldScale);
std::shared_ptr<const DisparityBuffer> IntoScene(const DisparityBuffer& depth, float worldScale);
// And back.
glm::mat4 OutOfScene(const glm::mat4& matrix, float worldScale);

}  // namespace Sightframe
