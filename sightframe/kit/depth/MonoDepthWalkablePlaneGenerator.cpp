/*
 * Sorts the samples of each depth picture by whether they can be ground, and gathers from them a
 * height for the ground and a grid of walkable cells. MarkSamples starts the flags of each sample
 * afresh. Until an anchor is found, LookForGroundPlane collects candidate heights over many calls;
 * after that, Planarize adds cell and height flags, and ProcessVoxels turns them into evidence.
 * The flags are shared between these steps, so their order matters. Callers get a read-only view
 * of the one plane that is updated in place.
 */
#include "sightframe/kit/depth/MonoDepthWalkablePlaneGenerator.h"

#include <glm/geometric.hpp>

namespace Sightframe {

namespace {

// Of a sample: the voxel that it lies in, and what speaks against it.
enum IndexAndFlags : uint32_t {
    // The cell index and the flags share one number, so an index must stay within the lower 24
    // bits.
    IndexMask = 0x00FFFFFF,
    FlagsMask = 0xFF000000,
    TooFarFlag = 0x80000000,
    NoDataBorderFlag = 0x40000000,
    NotHorizontalPlaneFlag = 0x20000000,
    BeyondVoxelBufferFlag = 0x10000000,
    AboveFlag = 0x02000000,
    BelowFlag = 0x01000000,
};

MonoDepthWalkablePlaneGenerator::Settings& Completed(MonoDepthWalkablePlaneGenerator::Settings& settings) {
    // 12 bits make 4096 by 4096 cells, whose last index, 16777215, just fills IndexMask. One bit
    // more would run into the flags.
    constexpr int kMost = 12;
    if (settings.VoxelBufferWidthBitCount < 1)
        throw std::out_of_range("VoxelBufferWidthBitCount must be greater than 0");
    if (settings.VoxelBufferWidthBitCount > kMost)
        throw std::out_of_range("VoxelBufferWidthBitCount must be no more than " + std::to_string(kMost));
    if (settings.VoxelSize <= 0) throw std::out_of_range("VoxelSize must be greater than 0");
    // A negative tolerance would match no height at all, not even an equal one.
    settings.PlaneFindingTolerance = std::abs(settings.PlaneFindingTolerance);
    settings.VoxelBufferWidth = 1 << settings.VoxelBufferWidthBitCount;
    settings.VoxelBufferSize = settings.VoxelBufferWidth * settings.VoxelBufferWidth;
    return settings;
}

}  // namespace

// The caller's settings are changed too. _settings has to be initialized before _plane, because
// Completed works out the width that the plane is made with: 10 bits become 1024.
MonoDepthWalkablePlaneGenerator::MonoDepthWalkablePlaneGenerator(const ModelParams& modelParams,
                                                                 Settings& settings)
    : _modelParams(modelParams),
      _settings(Completed(settings)),
      _plane(std::make_shared<MonoDepthWalkablePlane>(settings.VoxelBufferWidth)),
      _walkablePlane(_plane),
      _indexAndFlags(size_t(modelParams.width) * size_t(modelParams.height)) {}

const std::shared_ptr<const MonoDepthWalkablePlane>& MonoDepthWalkablePlaneGenerator::ProcessPointCloud(
    std::span<const glm::vec3> pointCloud, std::span<const float> disparities) {
    // Pictures of another size than the model's are passed over, and the plane stays as it was.
    if (pointCloud.size() != _indexAndFlags.size() || disparities.size() != _indexAndFlags.size())
        return _walkablePlane;
    MarkSamples(pointCloud, disparities);
    // The call that finds the anchor marks no voxels yet; that begins with the next one.
    if (_plane->VoxelAnchorFound()) {
        Planarize(pointCloud);
        ProcessVoxels(pointCloud);
    } else {
        LookForGroundPlane(pointCloud);
    }
    return _walkablePlane;
}

void MonoDepthWalkablePlaneGenerator::MarkSamples(Points pointCloud, std::span<const float> disparities) {
    const size_t width = _modelParams.width, height = _modelParams.height;
    for (size_t y = 0, i = 0; y < height; ++y)
        for (size_t x = 0; x < width; ++x, ++i) {
            uint32_t& flags = _indexAndFlags[i] = 0;
            if (disparities[i] < _settings.MinRequiredDisparity) flags |= TooFarFlag;
            // The last column and row have no neighbour to the right or below, so no slope can be
            // worked out.
            if (x + 1 == width || y + 1 == height) {
                flags |= NoDataBorderFlag;
                continue;
            }
            const glm::vec3 right = pointCloud[i + 1] - pointCloud[i],
                            down = pointCloud[i + width] - pointCloud[i];
            const glm::vec3 normal = glm::cross(right, down);
            // Comparing with the length spares a normalization. Written as a negation so that NaN
            // and normals of zero length count as not level too. The default of 0.95 allows a tilt
            // of about 18 degrees.
            if (!(normal.y > _settings.MinCosineForUp * glm::length(normal))) flags |= NotHorizontalPlaneFlag;
        }
}

void MonoDepthWalkablePlaneGenerator::Planarize(Points pointCloud) {
    const int width = _settings.VoxelBufferWidth;
    for (size_t i = 0; i < pointCloud.size(); ++i) {
        const glm::vec3 way = pointCloud[i] - _plane->VoxelAnchor();
        // The anchor is in the middle of the grid. With 1024 cells of 0.15, an offset of -0.2
        // gives floor(-1.33) + 512 = 510. Rounding down, not towards zero, keeps the cells beside
        // the middle as large as the rest.
        const glm::vec2 cell = glm::floor(glm::vec2(way.x, way.z) / _settings.VoxelSize) + float(width / 2);
        uint32_t& flags = _indexAndFlags[i];
        // Checked while still a float, since converting a negative or huge value to an unsigned
        // number is undefined. NaN fails the check as well.
        if (cell.x >= 0 && cell.y >= 0 && cell.x < float(width) && cell.y < float(width))
            flags |= uint32_t(cell.y) * uint32_t(width) + uint32_t(cell.x);
        else
            flags |= BeyondVoxelBufferFlag;
        if (way.y > _settings.AbovePlaneContributionTolerance) flags |= AboveFlag;
        if (way.y < _settings.BelowPlaneContributionTolerance) flags |= BelowFlag;
    }
}

bool MonoDepthWalkablePlaneGenerator::CandidateGroundPlane::TryMatchPlane(float other, float tolerance) {
    if (!(std::abs(other - height) < tolerance)) return false;
    heightSum += other;
    height = heightSum / ++samples;
    return true;
}

// Looks at what lies in the lower middle of the picture. The heights found there are gathered until one wins
// clearly.
void MonoDepthWalkablePlaneGenerator::LookForGroundPlane(Points pointCloud) {
    const size_t width = _modelParams.width, height = _modelParams.height;
    for (size_t y = height / 2; y < height / 2 + height / 4; ++y)
        for (size_t x = width / 4; x < width / 2 + width / 4; ++x) {
            const size_t i = y * width + x;
            // Compares by size: TooFarFlag, NoDataBorderFlag and NotHorizontalPlaneFlag are the
            // highest bits, so having one or more of them makes the number at least this large.
            // New flags must respect that order.
            if (_indexAndFlags[i] >= NotHorizontalPlaneFlag) continue;
            const float at = pointCloud[i].y;
            const auto matches = [&](auto& candidate) {
                return candidate.TryMatchPlane(at, _settings.PlaneFindingTolerance);
            };
            // The test also adds the height to the candidate that it matches. It stops at the
            // first match, so each height counts once.
            if (std::ranges::none_of(_candidates, matches)) _candidates.emplace_back(at);
        }
    const auto best = std::ranges::max_element(_candidates, {}, &CandidateGroundPlane::samples);
    if (best == _candidates.end()) return;
    // 120 samples against 60 are enough, against 70 they are not. The best is not measured against
    // itself.
    const auto isFarBehind = [&](const auto& other) {
        return &other == &*best || best->samples / other.samples >= 2;
    };
    if ((best->samples > 500 && _candidates.size() == 1) ||
        (best->samples > 100 && std::ranges::all_of(_candidates, isFarBehind)))
        _plane->SetVoxelAnchor({0, best->height, 0});
}

void MonoDepthWalkablePlaneGenerator::ProcessVoxels(Points pointCloud) {
    constexpr uint32_t kLastFrame = 0x7FFFFE;
    // Raised before marking, because an untouched voxel has frame 0 and would turn down a sample
    // of that same frame.
    ++_voxelFrameCount;
    auto& found = _plane->VoxelIndicesSetLastFrame;
    found.clear();
    double count = 0, sum = 0, squares = 0;
    for (size_t i = 0; i < pointCloud.size(); ++i) {
        const uint32_t flags = _indexAndFlags[i] & FlagsMask, index = _indexAndFlags[i] & IndexMask;
        auto& voxel = _plane->Voxels[index];
        // Only samples whose sole flaw is the slope speak against a voxel; those too far, too high
        // or off the grid say nothing about it. Each such sample takes evidence away, while valid
        // ones count once per frame.
        if (flags == NotHorizontalPlaneFlag && !voxel.IsSet()) voxel.MarkInvalidSample();
        if (flags) continue;
        const double height = pointCloud[i].y;
        ++count;
        sum += height;
        squares += height * height;
        if (voxel.MarkValidSample(_voxelFrameCount)) found.push_back(int(index));
    }
    // The next number would no longer fit the 23 bits that a voxel has for its frame. Unsettled
    // voxels lose their evidence, as their old frame numbers would mean nothing after the restart;
    // settled ones stay.
    if (_voxelFrameCount > kLastFrame) {
        for (auto& voxel : _plane->Voxels)
            if (!voxel.IsSet()) voxel.Reset();
        _voxelFrameCount = 1;
    }
    constexpr double kFewest = 51, kWidest = 0.075;
    if (count < kFewest) return;
    // Heights split evenly between -0.05 and 0.05 have a variance of 0.0025, below the limit of
    // 0.005625, and move the anchor to their mean. Only its height changes, as x and z stay 0, so
    // the voxels found so far keep their places.
    const double mean = sum / count, variance = squares / count - mean * mean;
    if (variance >= 0 && variance < kWidest * kWidest) _plane->SetVoxelAnchor({0, float(mean), 0});
}

}  // namespace Sightframe
