/*
 * Converts between the pixels of pictures, the focal lengths of cameras and places in the scene.
 * The focal lengths all start from PerPixel, which makes the phone camera's focal length
 * independent of resolution; the other methods multiply it by the size of the model's picture or
 * of the screen. Field of view and zoom are then derived from those results.
 */
#include "sightframe/kit/depth/MonoDepthUtils.h"

#include "engine/render/Camera.h"
#include "sightframe/kit/ARCamera.h"

namespace Sightframe {

// The full height is kept and the width alone adapts. A source of 1920 by 1080 for a square
// destination gives a left edge of 420 and a width of 1080. A destination without area gives the
// whole source.
Rect MonoDepthUtils::GetCroppedSize(glm::ivec2 source, glm::ivec2 destination) {
    if (destination.x < 1 || destination.y < 1) return {0, 0, float(source.x), float(source.y)};
    const float aspect = float(destination.x) / float(destination.y), width = aspect * float(source.y);
    if (float(source.x) / float(source.y) > aspect) {
        const float whole = std::nearbyint(width);
        return {std::nearbyint((float(source.x) - whole) * 0.5f), 0, whole, float(source.y)};
    }
    // Negative when the source is too narrow: 100 by 200 for a square gives -50, and so a width of
    // 200.
    const float left = std::nearbyint(float(source.x - int(width)) * 0.5f);
    return {left, 0, float(source.x) - 2 * left, float(source.y)};
}

glm::vec3 MonoDepthUtils::ImageCoordToWorldPosition(const glm::mat4& cameraMatrix, glm::vec2 coord,
                                                    glm::vec2 size, float focalLength, float distance) {
    // The middle of the picture, 0.5, becomes zero. The distance counts along the camera's third
    // axis, not along the slanted ray, so equal distances lie on a flat plane.
    const glm::vec2 off = (coord - 0.5f) * size / focalLength;
    return glm::vec3(cameraMatrix * glm::vec4(glm::vec3(off, 1) * distance, 1));
}

// The focal length as a share of the picture's long side, which is taken as twice the larger
// centre offset. A focal length of 1600 with offsets of 720 and 960 gives 1600 / 1920, about 0.83.
// Taking the larger one makes it the same for upright and sideways pictures.
static float PerPixel(const ARCamera& arCamera) {
    const glm::mat4 intrinsics = arCamera.Intrinsics();
    return intrinsics[1][1] / (2 * std::max(intrinsics[3][0], intrinsics[3][1]));
}

float MonoDepthUtils::GetFocalLength(const ModelParams& modelParams, const ARCamera& arCamera) {
    return PerPixel(arCamera) * float(modelParams.height);
}

float MonoDepthUtils::GetScreenFocalLengthMatchCamera(const ARCamera& arCamera, const Camera& sceneCamera) {
    const glm::ivec2 size = sceneCamera.PixelSize();
    return PerPixel(arCamera) * float(std::max(size.x, size.y));
}

float MonoDepthUtils::GetScreenFocalLengthMatchMonoDepth(const ModelParams& modelParams,
                                                         const ARCamera& arCamera,
                                                         const Camera& sceneCamera) {
    const glm::ivec2 size = sceneCamera.PixelSize();
    const int longSide = std::max(size.x, size.y), shortSide = std::min(size.x, size.y);
    const auto width = float(modelParams.width), height = float(modelParams.height);
    const float scale =
        height / width > float(longSide / shortSide) ? float(shortSide) / width : float(longSide) / height;
    return GetFocalLength(modelParams, arCamera) * scale;
}

float MonoDepthUtils::GetCameraFieldOfViewMatchMonoDepth(const ModelParams& modelParams,
                                                         const ARCamera& arCamera,
                                                         const Camera& sceneCamera) {
    const glm::ivec2 size = sceneCamera.PixelSize();
    const float focalLength = GetScreenFocalLengthMatchMonoDepth(modelParams, arCamera, sceneCamera);
    // The angle across the screen's long side: 2000 pixels at a focal length of 1000 give 90
    // degrees.
    return glm::degrees(2 * std::atan(float(std::max(size.x, size.y)) * 0.5f / focalLength));
}

float MonoDepthUtils::GetZoomScaleFactorMatchMonoDepth(const ModelParams& modelParams,
                                                       const ARCamera& arCamera, const Camera& sceneCamera) {
    // PerPixel cancels out here, so the factor depends on the sizes of the model's picture and the
    // screen.
    return GetScreenFocalLengthMatchMonoDepth(modelParams, arCamera, sceneCamera) /
           GetScreenFocalLengthMatchCamera(arCamera, sceneCamera);
}

}  // namespace Sightframe
