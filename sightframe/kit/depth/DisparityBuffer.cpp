/*
 * Keeps a picture of floats as the single plane of bytes in an ImageBuffer and gives it out again
 * as floats without copying. Both constructors must leave exactly one plane, since Size and
 * GetAsFloatArray read plane 0 without looking.
 */
#include "sightframe/kit/depth/DisparityBuffer.h"

namespace Sightframe {

static ImageBuffer::Planes OnePlane(const std::vector<float>& values, glm::ivec2 size) {
    const auto* first = reinterpret_cast<const uint8_t*>(values.data());
    // The values are copied, four bytes each: a width of 3 makes rows of 12 bytes.
    return {{size.x, size.y, uint64_t(size.x) * 4, 4, {first, first + values.size() * 4}}};
}

DisparityBuffer::DisparityBuffer(std::vector<float> disparities, glm::ivec2 size, const glm::mat4& viewMatrix,
                                 bool isKeyframe)
    : ImageBuffer(ImageFormat::Grayscale, OnePlane(disparities, size)),
      ViewMatrix(viewMatrix),
      IsKeyframe(isKeyframe) {}

DisparityBuffer::DisparityBuffer(SubSerialized copy)
    : ImageBuffer(std::move(copy.serializedImage)), ViewMatrix(copy.viewMatrix), IsKeyframe(copy.isKeyframe) {
    // GetAsFloatArray reads width * height floats in one run, which needs rows without padding and
    // four bytes per pixel.
    if (AllPlanes().size() != 1 || AllPlanes()[0].bytesPerPixel != 4 ||
        AllPlanes()[0].bytesPerRow != uint64_t(AllPlanes()[0].width) * 4)
        throw StreamError("A depth picture has one plane of floats.");
}

std::span<const float> DisparityBuffer::GetAsFloatArray() const {
    const SerializedPlane& plane = AllPlanes()[0];
    return {reinterpret_cast<const float*>(plane.data.data()), size_t(plane.width) * size_t(plane.height)};
}

DisparityBuffer::SubSerialized DisparityBuffer::SubSerialize() const {
    return {IsKeyframe, SerializeWithCompression(false, 100), ViewMatrix};
}

}  // namespace Sightframe
