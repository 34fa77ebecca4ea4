#pragma once

#include <glm/mat4x4.hpp>

#include "engine/render/Rect.h"
#include "sightframe/kit/records/ModelParams.h"

namespace Engine {
class Camera;
}

namespace Sightframe {

class ARCamera;

// How the depth model's picture, the phone's camera and a camera of the scene fit together.
struct MonoDepthUtils {
    // The part of a picture that has the other's sides, in its middle: it may reach beyond the picture.
    static Rect GetCroppedSize(glm::ivec2 source, glm::ivec2 destination);
    // Where a point of a picture lies that was taken from there. The point runs from 0 to 1, from the bottom
    // left; the focal length is in pixels.
    static glm::vec3 ImageCoordToWorldPosition(const glm::mat4& cameraMatrix, glm::vec2 coord, glm::vec2 size,
                                               float focalLength, float distance);

    static float GetFocalLength(const ModelParams& modelParams, const ARCamera& arCamera);
    static float GetScreenFocalLengthMatchCamera(const ARCamera& arCamera, const Camera& sceneCamera);
    static float GetScreenFocalLengthMatchMonoDepth(const ModelParams& modelParams, const ARCamera& arCamera,
                                                    const Camera& sceneCamera);
    static float GetCameraFieldOfViewMatchMonoDepth(const ModelParams& modelParams, const ARCamera& arCamera,
                                                    const Camera& sceneCamera);  // degrees
    static float GetZoomScaleFactorMatchMonoDepth(const ModelParams& modelParams, const ARCamera& arCamera,
                                                  const Camera& sceneCamera);
};

}  // namespace Sightframe
