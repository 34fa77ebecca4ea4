#pragma once

#include <glm/mat4x4.hpp>
#include <span>
#include <vector>

#include "sightframe/kit/records/ModelParams.h"

namespace Sightframe {

// Makes a point in the scene of each value of a depth picture.
class MonoDepthPointCloudGenerator {
public:
    struct Settings {
        float VerticalOffsetPerMeter = -0.025f;  // the model sees things somewhat too high
    };

    MonoDepthPointCloudGenerator(const ModelParams& modelParams, const Settings& settings);

    // From disparities seen by a camera that stands there. Valid until the next call.
    const std::vector<glm::vec3>& GeneratePointCloud(std::span<const float> disparities,
                                                     const glm::mat4& cameraMat);

private:
    const ModelParams _modelParams;
    const Settings _settings;
    std::vector<glm::vec3> _pointCloud;
};

}  // namespace Sightframe
