#pragma once

#include <memory>
#include <span>

#include "sightframe/kit/depth/MonoDepthWalkablePlane.h"
#include "sightframe/kit/records/ModelParams.h"

namespace Sightframe {

// Finds the ground among the points of depth pictures, and then where one can walk on it.
class MonoDepthWalkablePlaneGenerator {
public:
    struct Settings {
        int VoxelBufferWidthBitCount = 10;              // 1 to 12
        int VoxelBufferWidth = 0, VoxelBufferSize = 0;  // told by the generator
        float VoxelSize = 0.15f;                        // along a side
        float PlaneFindingTolerance = 0.2f;             // how far apart the heights of one plane may be
        float BelowPlaneContributionTolerance = -0.2f, AbovePlaneContributionTolerance = 0.1f;
        float MinCosineForUp = 0.95f;        // of what counts as level
        float MinRequiredDisparity = 0.03f;  // what is farther away says nothing
    };

    // Completes the settings. Raises a failure when they make no sense.
    MonoDepthWalkablePlaneGenerator(const ModelParams& modelParams, Settings& settings);

    // The same plane each time.
    const std::shared_ptr<const MonoDepthWalkablePlane>& ProcessPointCloud(
        std::span<const glm::vec3> pointCloud, std::span<const float> disparities);

private:
    struct CandidateGroundPlane {
        explicit CandidateGroundPlane(float height) : heightSum(height), height(height) {}
        bool TryMatchPlane(float other, float tolerance);
        float heightSum, samples = 1, height;
    };

    using Points = std::span<const glm::vec3>;
    void MarkSamples(Points pointCloud, std::span<const float> disparities);
    // Against the plane that was found.
    void Planarize(Points pointCloud);
    void LookForGroundPlane(Points pointCloud);
    void ProcessVoxels(Points pointCloud);

    const ModelParams _modelParams;
    const Settings _settings;
    std::shared_ptr<MonoDepthWalkablePlane> _plane;
    std::shared_ptr<const MonoDepthWalkablePlane> _walkablePlane;
    std::vector<uint32_t> _indexAndFlags;  // of each sample: its voxel, and what is wrong with it
    std::vector<CandidateGroundPlane> _candidates;
    uint32_t _voxelFrameCount = 0;
};

}  // namespace Sightframe
