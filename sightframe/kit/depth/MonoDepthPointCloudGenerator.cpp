/*
 * Casts a ray for each disparity and puts a point on it at the depth that the disparity stands
 * for. The rays are built from one corner and two steps, so the camera matrix is applied to
 * corners and not to each sample. The points go into one buffer that the next call overwrites.
 */
#include "sightframe/kit/depth/MonoDepthPointCloudGenerator.h"

#include "sightframe/kit/depth/MonoDepthUtils.h"

namespace Sightframe {

MonoDepthPointCloudGenerator::MonoDepthPointCloudGenerator(const ModelParams& modelParams,
                                                           const Settings& settings)
    : _modelParams(modelParams),
      _settings(settings),
      _pointCloud(size_t(modelParams.width) * size_t(modelParams.height)) {}

const std::vector<glm::vec3>& MonoDepthPointCloudGenerator::GeneratePointCloud(
    std::span<const float> disparities, const glm::mat4& cameraMat) {
    const glm::vec2 size(_modelParams.width, _modelParams.height);
    const auto corner = [&](float x, float y) {
        return MonoDepthUtils::ImageCoordToWorldPosition(cameraMat, {x, y}, size, _modelParams.focalLength,
                                                         1);
    };
    // One metre in front of the camera; all else lies on the rays through there.
    const glm::vec3 eye(cameraMat[3]), upperLeft = corner(0, 1) - eye;
    // Steps of one pixel, with the top row first: at a width of 4, value 6 lies in column 2 of row
    // 1.
    const glm::vec3 right = (corner(1, 1) - corner(0, 1)) / size.x,
                    down = (corner(0, 0) - corner(0, 1)) / size.y;
    const float drop = _settings.VerticalOffsetPerMeter * glm::length(glm::vec3(cameraMat[1]));
    const size_t width = _modelParams.width, count = std::min(_pointCloud.size(), disparities.size());
    for (size_t i = 0; i < count; ++i) {
        // A disparity of zero divides to infinity and ends at farDistance.
        const float distance =
            std::clamp(1 / disparities[i], _modelParams.nearDistance, _modelParams.farDistance);
        const glm::vec3 way = upperLeft + right * float(i % width) + down * float(i / width);
        _pointCloud[i] = eye + way * distance;
        // By default a point at a depth of 4 metres is lowered by 0.1, if the matrix does not
        // scale.
        _pointCloud[i].y += drop * distance;
    }
    return _pointCloud;
}

}  // namespace Sightframe
