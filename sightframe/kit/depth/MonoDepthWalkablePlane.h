#pragma once

#include <algorithm>
#include <cstdint>
#include <glm/vec3.hpp>
#include <vector>

namespace Sightframe {

// The ground around the phone: a square grid, of which it is found out bit by bit where one can walk.
class MonoDepthWalkablePlane {
public:
    // Gathers evidence until it is settled for good that it can be walked on.
    class Voxel {
    public:
        bool IsSet() const { return _voxel & kSet; }
        uint32_t LastFrameTouched() const { return _voxel & kFrame; }
        uint32_t Count() const { return (_voxel & kCount) >> kCountShift; }
        void Reset() { _voxel = 0; }

        // True when this settles it. Evidence fades with the frames that have passed without any.
        bool MarkValidSample(uint32_t frame) {
            if (IsSet() || LastFrameTouched() == frame) return false;
            const uint32_t faded = std::min(frame - LastFrameTouched(), kEnough), count = Count() + 2;
            const uint32_t left = count > faded ? count - faded : 0;
            _voxel = left >= kEnough ? kSet : frame | left << kCountShift;
            return IsSet();
        }
        void MarkInvalidSample() { _voxel -= std::min(Count(), 2u) << kCountShift; }

    private:
        static constexpr uint32_t kSet = 0x80000000, kCount = 0x7F800000, kFrame = 0x7FFFFF, kCountShift = 23,
                                  kEnough = 8;
        uint32_t _voxel = 0;
    };

    explicit MonoDepthWalkablePlane(int voxelBufferWidth)
        : VoxelBufferWidth(voxelBufferWidth), Voxels(size_t(voxelBufferWidth) * size_t(voxelBufferWidth)) {}

    const int VoxelBufferWidth;
    std::vector<Voxel> Voxels;  // row by row
    std::vector<int> VoxelIndicesSetLastFrame;

    // A point on the ground, once its height is known.
    const glm::vec3& VoxelAnchor() const { return _voxelAnchor; }
    bool VoxelAnchorFound() const { return _voxelAnchorFound; }
    void SetVoxelAnchor(const glm::vec3& anchor) {
        _voxelAnchor = anchor;
        _voxelAnchorFound = true;
    }

private:
    glm::vec3 _voxelAnchor{0};
    bool _voxelAnchorFound = false;
};

}  // namespace Sightframe
